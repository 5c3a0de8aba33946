#pragma blend ByTargetAlpha
#pragma cull None
#pragma order 31

--- vertex
void main() { gl_Position = toClip * vec4(position, 1.0); }

--- pixel
void main() { result = vec4(1); }
