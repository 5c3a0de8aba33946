#pragma cull None
uniform float _ReflectionStrength;
VARYING vec3 onBall, facing;

--- vertex
void main() {
    onBall = normal;
    facing = normalize(mat3(toWorld) * normal);
    gl_Position = toClip * toWorld * vec4(position, 1.0);
}

--- pixel
#include "Coverage"
void main() {
    vec3 p = abs(normalize(onBall)), v = p * .8507 + p.yzx * .5257;
    vec3 lead = v - max(max(v.yzx, v.zxy), v - p.yzx * 1.0514);  // Pentagons around the corners of an icosahedron.
    float patches = inside(.245 - max(lead.x, max(lead.y, lead.z))), lit = dot(facing, vec3(-.5, .7, -.5));
    vec3 leather = mix(vec3(1), vec3(.12, .15, .32), patches) * (.84 + .26 * lit);
    result = vec4(leather + smoothstep(.8, 1.0, lit) * .18 * _ReflectionStrength, 1);
}
