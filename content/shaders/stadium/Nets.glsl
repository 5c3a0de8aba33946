// uv counts the meshes. The ball pushes the netting out along `normal`, which is 0 where it is tied.
#pragma blend Over
#pragma cull None
#pragma order 120
uniform vec3 ballAt;
VARYING vec3 cord;

--- vertex
void main() {
    vec3 off = position - ballAt;
    cord = vec3(uv.xy + .05, color.a);
    gl_Position = toClip * vec4(position + normal * .42 * exp(-dot(off, off) * 1.1), 1.0);
}

--- pixel
#include "Coverage"
void main() {
    vec2 covered = stripes(cord.xy, .1);
    result = vec4(.92, .94, .96, 1) * (covered.x + covered.y - covered.x * covered.y) * cord.z;
}
