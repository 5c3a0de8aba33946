// The tail of a fast ball in the 2D view; uv.x runs across it from -1 to 1.
#pragma blend Over
#pragma cull None
#pragma depth Off
--- pixel
void main() { result = vec4(vColor.rgb, 1.0) * vColor.a * (1.0 - vUv.x * vUv.x); }
