// The club's assistant, painted like the footballer from the place in the pose at rest.
// MATERIAL is 0 for the jacket, 1 for the head, 2 for hands, clipboard and hair.
uniform vec2 face;  // Open mouth, closed eyes.
VARYING vec4 rest;  // With the openness to the light.
VARYING vec3 facing, toEye;
VARYING float piece;

--- vertex
void main() {
    vec3 at = (toWorld * vec4(position, 1.0)).xyz;
    rest = color;
    piece = uv.x;
    facing = mat3(toWorld) * normal;
    toEye = normalize(eye - at);
    gl_Position = toClip * vec4(at, 1.0);
}

--- pixel
#include "Coverage"
#define PAINT(paint, d) c = mix(c, paint, inside(d))
const vec3 SKIN = vec3(.8, .47, .31), HAIR = vec3(.15, .044, .015), TRIM = vec3(.03, .72, .27), INK = vec3(.02, .008, .005);
const vec3 SHADED_SKIN = vec3(.72, .54, .5);  // As a factor.
const float HEAD_SCALE = 1.3;
vec3 onHead(vec3 p) { return (p - vec3(0, 1.587, -.002)) / HEAD_SCALE; }

#if MATERIAL == 0
vec3 paint(vec3 p, vec3 q, out float gloss) {
    const vec3 CLOTH = vec3(.03, .125, .5), FACING = vec3(.014, .052, .23);
    gloss = .02;
    vec3 c = CLOTH * mix(.72, 1.05, smoothstep(1.1, 1.45, p.y));
    vec2 onArm = (q.xy - vec2(.18, 1.444)) * mat2(.616, -.788, .788, .616);  // Down along it, and above it.
    PAINT(TRIM, max(max(abs(p.z + .002) + .004 - .018 * fade(.16, .29, onArm.x), .092 - q.x), -max(onArm.y, p.y - 1.45)));
    PAINT(TRIM, .493 - onArm.x + max(.3 - q.x, 0.0) * 9.0);
    PAINT(FACING * .4, max(q.x - .0022, -p.z));

    float opening = q.x - (p.y - 1.335) * .36, behind = -p.z - .02;
    float belowNotch = max(q.x - (p.y - 1.275) * .68, p.y - 1.432 + (q.x - .07) * .7);
    float aboveNotch = max(q.x - .105 + (p.y - 1.45) * .3, 1.436 + (q.x - .07) * .35 - p.y);
    float lapel = max(min(min(belowNotch, aboveNotch), opening - .028), behind);
    c *= 1.0 - .35 * fade(0.0, .01, lapel);
    PAINT(FACING, lapel);
    PAINT(TRIM, max(max(opening - .003, p.y - 1.42), behind));
    PAINT(vec3(.88, .9, .95), max(opening, behind));
    vec3 skin = SKIN * mix(vec3(1), SHADED_SKIN, smoothstep(1.53, 1.565, p.y - q.x * q.x * 9.0));
    skin *= mix(vec3(1), SHADED_SKIN, .45 * fade(0.0, .006, abs(p.y - 1.462 - q.x * .22)) * smoothstep(.008, .025, q.x));
    PAINT(skin, min(max(max(opening, 1.418 + q.x * q.x * 6.0 - p.y), behind), 1.512 - p.y));

    vec2 crest = vec2(abs(p.x - .106), p.y - 1.345);
    float shield = max(max(crest.y - .022, length(vec2(crest.x + .012, min(crest.y - .003, 0.0))) - .033), -p.z);
    PAINT(vec3(.9), shield);
    PAINT(vec3(.95, .56, .04), shield + .0022);
    PAINT(vec3(.9), max(length(crest) - .0105, -p.z));
    PAINT(vec3(.01, .015, .04), max(length(crest) - .0045, -p.z));
    return piece > .5 ? FACING : c;
}

#elif MATERIAL == 1
vec3 paintEye(vec3 c, vec3 p, vec2 e) {
    float opening = .0102 * (1.0 - e.x * e.x / .00037), up = e.y - e.x * .1;
    float lid = max(up - opening, -up - opening * .72), edge = opening * (1.0 - face.y * 1.7);
    c *= mix(vec3(1), vec3(.78, .64, .62), fade(0.0, .011, lid - up * .5));
    c *= 1.0 - .3 * fade(.0002, .001, abs(up - opening * .85 - .007)) * fade(.01, .019, abs(e.x));
    vec3 eyelid = c;
    float iris = length((e + vec2(.0012, -.001)) * vec2(.94, 1));
    vec3 ring = mix(vec3(.015, .1, .055), vec3(.09, .42, .2), fade(-.005, .006, e.y)) * (1.0 - .7 * smoothstep(.0072, .009, iris));
    PAINT(eyelid * vec3(.5, .34, .3), lid - .0006);
    vec3 eyeball = mix(vec3(.92, .89, .87), ring * inside(.0045 - iris), inside(iris - .0092));
    PAINT(eyeball * (1.0 - .4 * fade(0.0, .004, opening - up)), lid);
    PAINT(vec3(1.1), length(vec2(p.x - sign(p.x) * .0345, e.y) - vec2(.0032, .0042)) - .002);
    PAINT(eyelid, max(edge - up, lid - .001));
    float wing = max(e.x - .013, 0.0), lash = up - max(edge, min(edge, 0.0) * face.y) - .0008 - wing * wing * 75.0;
    PAINT(INK, max(abs(lash) - (.0017 + e.x * .06) * fade(.018, .0255, e.x), abs(e.x - .003) - .0215));
    float brow = e.y - .0255 - face.x * .003 + e.x * (e.x * 12.0 - .02);
    PAINT(HAIR * .55, max(abs(brow) - .0026 * fade(.006, .026, e.x) * smoothstep(-.024, -.016, e.x), abs(e.x - .001) - .022));
    return c;
}

vec3 paintMouth(vec3 c, vec2 at) {
    vec2 m = vec2(at.x / .026, at.y - at.x * at.x * 12.0 + face.x * .003);
    float wide = 1.0 - m.x * m.x, gap = abs(m.y) - (.0036 + face.x * .007) * wide;
    float lips = mix(.0062, .0036 - .0012 * fade(0.0, .22, m.x), step(0.0, m.y));
    c *= mix(vec3(1), SHADED_SKIN, .7 * fade(0.0, .005, length((m - vec2(1.06, .001)) * vec2(.04, 1))));
    float gleam = fade(0.0, .002, length((m + vec2(0, .0068 + face.x * .007)) * vec2(.005, 1)));
    PAINT(mix(vec3(.52, .075, .075), vec3(.85, .33, .3), gleam), gap - lips * wide);
    PAINT(vec3(.14, .012, .014), gap - .0004);
    PAINT(vec3(.97), max(gap + .0002, face.x * .009 - .0026 - m.y));
    return c;
}

vec3 paint(vec3 p, vec3 q, out float gloss) {
    p = onHead(p), q = onHead(q);
    gloss = .07;
    vec3 c = SKIN * mix(vec3(1), vec3(1.06, .72, .7), fade(0.0, .027, length((q - vec3(.047, .054, .08)) * vec3(.85, 1.2, .5))) * .8);
    float fringe = .165 - (p.x > -.026 ? (p.x + .026) * .55 : (-.026 - p.x) * .9) - q.y;
    c *= mix(vec3(1), SHADED_SKIN, fade(0.0, .022, fringe) * .8);
    PAINT(HAIR, min(.17 - q.y, max(q.z + .012, .03 - q.y)));
    PAINT(vec3(1, .7, .15), distance(q, vec3(.088, .052, .01)) - .0062);
    vec3 bare = c;
    c = paintMouth(paintEye(c, p, q.xy - vec2(.0355, .087)), q.xy - vec2(0, .0255));
    c *= mix(vec3(1), vec3(.5, .3, .26), fade(.001, .0036, length((q.xy - vec2(.0065, .0492)) * vec2(1, 1.8))));
    return mix(bare, c, step(.045, q.z) * step(q.x, .066));
}

#else
// A half of a pitch with a move drawn on it, in metres from the board's middle.
vec3 paintClipboard(vec3 p) {
    vec2 at = mat2(-.989, -.149, -.149, .989) * (p.xy - vec2(-.08, 1.2025));
    vec3 c = vec3(.45, .23, .07);
    const vec3 CHALK = vec3(.75, .9, .8), MOVE = vec3(1, .7, .12);
    PAINT(vec3(.02, .36, .13), max(abs(at.x) - .078, abs(at.y + .005) - .118));
    PAINT(CHALK, abs(max(abs(at.x) - .068, abs(at.y + .005) - .106)) - .001);
    PAINT(CHALK, abs(max(abs(at.x) - .032, abs(at.y - .085) - .016)) - .001);
    PAINT(CHALK, min(abs(length(at + vec2(0, .03)) - .02), max(abs(at.y + .03), abs(at.x) - .068)) - .001);
    PAINT(MOVE, max(abs(length(at - vec2(0, .008)) - .045) - .0016, max(at.x + .012, .008 - at.y)));
    PAINT(MOVE, max(abs(at.y - .052) + (at.x + .003) * .6, -.015 - at.x));
    PAINT(vec3(.9), min(length(at - vec2(-.045, 0)), length(at - vec2(.036, .034))) - .006);
    PAINT(vec3(.8, .06, .09), length(at - vec2(.013, .046)) - .006);
    PAINT(vec3(.6, .66, .78), max(abs(at.x) - .031, .115 - at.y));
    return c;
}

// The strands fan out from her parting, and fall straight in the ponytail.
vec3 paintHair(vec3 p) {
    float inTail = inside(length(vec2(p.x + .125, p.z + .068)) - .052 + max(p.x + .085, 0.0) * 9.0);
    vec2 fromParting = p.xy - vec2(-.03, .2);
    float fanned = atan(fromParting.x, (.07 - p.z) * .25 - fromParting.y) + length(fromParting) * 5.0 * sign(fromParting.x);
    float around = mix(fanned, (p.x + sin(p.y * 22.0) * .005) * 22.0, inTail);
    float strands = sin(around * 19.0) * .5 + sin(around * 47.0 + 1.0) * .3 + sin(around * 101.0) * .2;
    vec3 c = HAIR * (1.0 + .24 * strands) * mix(.6, 1.1, smoothstep(-.05, .18, p.y));
    c += vec3(.17, .075, .025) * fade(0.0, .022, abs(p.y - .172 + strands * .009)) * (.6 + .4 * strands);
    c *= 1.0 - .6 * fade(0.0, .003, abs(p.x + .03)) * step(-.03, p.z);
    vec3 fromTie = p - vec3(-.066, .2, -.07);
    PAINT(TRIM, max(abs(dot(fromTie, vec3(-.85, .5, -.15))) - .007, length(fromTie) - .032));
    return c;
}

vec3 paint(vec3 p, vec3 q, out float gloss) {
    vec3 hair = paintHair(onHead(p)), clipboard = paintClipboard(p);
    gloss = piece < 0.0 ? .02 : .04;
    return piece < 0.0 ? hair : piece < 3.5 ? SKIN : clipboard;
}
#endif

// Soft, as for a portrait: a warm light from the viewer's left, warm shades, and a cool rim.
void main() {
    const vec3 KEY = vec3(-.42, .42, -.8);
    float gloss;
    vec3 c = paint(rest.xyz, vec3(abs(rest.x), rest.yz), gloss), n = normalize(facing);
    float open = clamp(rest.w, 0.0, 1.0), edge = clamp(1.0 - dot(n, toEye), 0.0, 1.0);
    vec3 light = vec3(.56, .44, .45) + vec3(.66, .74, .72) * smoothstep(-.25, 1.1, dot(n, KEY));
    float rim = edge * edge * edge * max(n.x + .4, 0.0), shine = pow(max(dot(n, normalize(KEY + toEye)), 0.0), 24.0);
    c = (c * light + (c + .08) * vec3(.5, .65, .9) * rim + gloss * shine) * mix(vec3(.62, .46, .46), vec3(1), open);
    result = vec4(sqrt(max(c, 0.0) * 1.1 / (1.0 + abs(c) * .25)), 1);
}
