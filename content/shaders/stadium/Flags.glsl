// uv: the place on the cloth; 0 for the home side, 1 for the guests, -1 for a corner flag; a number of chance.
// `normal` runs along the cloth.
#pragma cull None
uniform float crowdTime;
uniform vec3 homeColor, homeTrim, guestColor, guestTrim;
VARYING vec4 cloth;
VARYING vec3 first, second;

--- vertex
void main() {
    float wave = uv.x * 6.0 - crowdTime * 5.236 + uv.w * 40.0 + uv.y;
    vec3 across = vec3(normal.z, length(normal) * .55, -normal.x);
    first = uv.z < 0.0 ? vec3(1, .85, .15) : mix(homeColor, guestColor, uv.z);
    second = uv.z < 0.0 ? vec3(.95, .25, .15) : mix(homeTrim, guestTrim, uv.z);
    vec2 fields = uv.z < 0.0 ? vec2(1) : uv.w < .4 ? vec2(2, 1.5) : uv.w < .7 ? vec2(.4, 2.5) : vec2(1);
    cloth = vec4(uv.xy * fields + .001, .78 + .16 * cos(wave), 0);
    gl_Position = toClip * vec4(position + across * sin(wave) * .13 * uv.x - vec3(0, uv.x * uv.x * .1, 0), 1.0);
}

--- pixel
#include "Coverage"
void main() {
    vec2 field = stripes(cloth.xy, .5);
    result = vec4(mix(first, second, field.x + field.y - 2.0 * field.x * field.y) * cloth.z, 1);
}
