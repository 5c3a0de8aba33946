// uv.x: metres from the middle of the line.
#pragma blend Over
#pragma cull None
#pragma order 20
uniform sampler2D grain;

--- pixel
void main() {
    float width = length(vec2(dFdx(vUv.x), dFdy(vUv.x))) * 1.3 + .012;
    float paint = (clamp(vUv.x + width * .5, -.06, .06) - clamp(vUv.x - width * .5, -.06, .06)) / width;
    result = vec4(.95, .97, .93, 1) * paint * min(.42 + texture(grain, vPosition.xz * .9).r, 1.0);
}
