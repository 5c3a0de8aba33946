#pragma cull None
VARYING vec3 tone;

--- vertex
#include "stadium/Grade"
void main() {
    tone = graded(color.rgb);
    gl_Position = toClip * toWorld * vec4(position, 1.0);
}

--- pixel
void main() { result = vec4(tone, 1); }
