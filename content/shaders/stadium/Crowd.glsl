// The sheet is the picture stadium/crowd. A card's `color` is his shirt's and the light on his seat; uv.z is his column
// with a fraction of chance, and uv.w how often a second he goes through his frames, negative for a guest.
#pragma blend Over
#pragma cull None
#pragma order 110
uniform sampler2D sheet;
uniform float crowdTime;
uniform vec2 joy;  // The share of the home crowd, and of the guests, that is on its feet.
VARYING vec3 cell, shirt;

--- vertex
#include "stadium/Grade"
void main() {
    const vec2 CELL = vec2(.75, 2.25);
    float chance = fract(uv.z), scale = abs(normal.x) * 2.0 / CELL.x;
    bool cheers = fract(chance * 37.0) < max(uv.w > 0.0 ? joy.x : joy.y, .004) && position.y > .1;
    float frame = floor(fract(crowdTime * abs(uv.w) + chance * 7.0) * 4.0) + (cheers ? 4.0 : 0.0);
    // Empty corners cost as much as full ones, so the card hugs him.
    vec2 corner = vec2(.5 + (uv.x - .5) * (cheers ? .94 : .88), max(cheers ? uv.y * .995 : normal.y / scale / CELL.y, .01));
    cell = vec3((floor(uv.z) + corner.x) / 32.0, (frame + 1.0 - corner.y) / 8.0, color.a * mix(.6, 1.1, uv.y));
    shirt = graded(color.rgb) * 1.15 - vec3(0, 0, 1);
    vec2 metres = (corner - vec2(.5, 0)) * CELL * scale;
    gl_Position = toClip * vec4(position + viewRight * metres.x + vec3(0, metres.y, 0), 1.0);
}

--- pixel
void main() {
    vec4 fan = texture(sheet, cell.xy, -.3);
    vec3 dressed = fan.rgb + shirt * max(fan.b - max(fan.r, fan.g), 0.0);
    result = vec4(dressed * cell.z + vec3(.03, .04, .07) * fan.a, fan.a);
}
