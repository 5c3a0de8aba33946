// The sheet has 32 persons side by side: four frames of each, and below them four of his joy. What is blue in it takes
// the card's colour.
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
    float chance = fract(uv.z), second = fract(chance * 37.0);
    bool cheers = uv.w >= 0.0 && second < max(mix(joy.x, joy.y, uv.w), .025);
    float frame = floor(fract(crowdTime * (cheers ? .8 : .5 + chance * .7) + chance * 7.0) * 4.0) + (cheers ? 4.0 : 0.0);
    // Empty corners cost as much as full ones, so the card hugs one who keeps his arms down.
    bool isTall = cheers || mod(floor(uv.z), 4.0) == 3.0;
    vec2 corner = isTall ? mix(vec2(.02), vec2(.98), uv.xy) : mix(vec2(.1, .02), vec2(.9, .78), uv.xy);
    cell = vec3((floor(uv.z) + corner.x) / 32.0, (frame + 1.0 - corner.y) / 8.0, color.a);
    shirt = graded(color.rgb) * 1.1 - vec3(0, 0, 1);
    gl_Position = toClip * vec4(position + viewRight * (corner.x - .5) * .72 + vec3(0, corner.y * 1.44, 0), 1.0);
}

--- pixel
void main() {
    vec4 fan = texture(sheet, cell.xy);
    vec3 dressed = fan.rgb + shirt * max(fan.b - max(fan.r, fan.g), 0.0);
    result = vec4(dressed * cell.z * .92 + vec3(.03, .04, .07) * fan.a, fan.a);
}
