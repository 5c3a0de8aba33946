// The club's assistant, painted like the footballer from the place in the pose at rest.
// MATERIAL is 0 for the jacket, 1 for the head, 2 for hands and hair.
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
const vec3 SKIN = vec3(.82, .5, .35), HAIR = vec3(.15, .044, .015), TRIM = vec3(.03, .72, .27), INK = vec3(.02, .008, .005);

#if MATERIAL == 0
vec3 paint(vec3 p, vec3 q) {
    vec3 c = vec3(.03, .13, .5);
    float opening = max(q.x - (p.y - 1.33) * .36, -p.z);
    PAINT(c * .45, max(q.x - .0025, -p.z));
    PAINT(c * .55, opening - .03);
    PAINT(TRIM, opening - .005);
    PAINT(vec3(.9), opening);
    PAINT(SKIN, max(opening, 1.425 + q.x * q.x * 7.0 - p.y));
    float above = dot(q.xy - vec2(.18, 1.444), vec2(.788, .616));
    PAINT(TRIM, max(max(abs(p.z + .004) - .009, .085 - q.x), -max(above, p.y - 1.45)));
    PAINT(TRIM, .435 - dot(q.xy - vec2(.21, 1.444), vec2(.616, -.788)) + max(.3 - q.x, 0.0) * 9.0 + .04);
    vec2 crest = vec2(abs(p.x - .098), p.y - 1.385);
    float shield = max(max(crest.x - .017, crest.y - .017), max(crest.x * .8 - crest.y * .6 - .015, -p.z));
    PAINT(vec3(.95, .58, .05), shield);
    PAINT(vec3(.9), max(length(crest) - .007, -p.z));
    return c;
}

#elif MATERIAL == 1
vec3 paint(vec3 p, vec3 q) {
    q = (q - vec3(0, 1.587, -.002)) / 1.1;
    vec3 c = SKIN * mix(vec3(1), vec3(1.05, .7, .68), fade(0.0, .03, distance(q, vec3(.048, .058, .08))) * .8);
    PAINT(HAIR, min(.165 - q.y, max(q.z + .012, .03 - q.y)));
    PAINT(vec3(1, .7, .15), distance(q, vec3(.088, .06, .006)) - .006);
    vec3 bare = c;

    vec2 e = q.xy - vec2(.0365, .089);
    float opening = .0092 * (1.0 - e.x * e.x / .00036), up = e.y - e.x * .1;
    float lid = max(up - opening, -up - opening * .65), edge = opening * (1.0 - face.y * 1.6);
    float iris = length((e + vec2(.001, -.0016)) * vec2(.9, 1));
    c *= mix(vec3(1), vec3(.8, .7, .7), fade(0.0, .009, lid - up * .4));
    vec3 eyelid = c, ring = mix(vec3(.02, .12, .06), vec3(.08, .38, .17), fade(-.004, .006, e.y));
    PAINT(mix(vec3(.9, .87, .85), ring * inside(.004 - iris), inside(iris - .0084)), lid);
    PAINT(vec3(1), length(vec2(p.x / 1.1 - sign(p.x) * .0355, e.y) - vec2(.003, .0042)) - .0018);
    PAINT(eyelid, max(edge - up, lid - .001));
    PAINT(INK, max(abs(up - max(edge, min(edge, 0.0) * face.y) - .0006) - .0015 - e.x * .04, abs(e.x - .003) - .021));
    float brow = e.y - .0235 - face.x * .002 + e.x * (e.x * 11.0 - .08);
    PAINT(HAIR * .6, max(abs(brow) - .0024 + e.x * .06, abs(e.x) - .021));
    c *= 1.0 - .3 * fade(.0015, .004, length((q.xy - vec2(.007, .0525)) * vec2(1, 2)));

    vec2 m = vec2(q.x / .027, q.y - .028 - q.x * q.x * 11.0 + face.x * .003);
    float wide = 1.0 - m.x * m.x, gap = abs(m.y) - (.003 + face.x * .007) * wide;
    PAINT(vec3(.56, .085, .08), gap + m.y * .12 - .004 * wide - .0003);
    PAINT(mix(vec3(.12, .01, .012), vec3(.95), inside(face.x * .009 - .003 - m.y)), gap);
    return mix(bare, c, step(.045, q.z) * step(q.x, .066));
}

#else
vec3 paint(vec3 p, vec3 q) {
    if (piece >= 0.0) return SKIN;
    float strands = sin(p.x * 260.0 + p.y * 90.0 + sin(p.y * 30.0 + p.z * 25.0) * 3.0);
    vec3 c = HAIR * (.9 + .16 * strands + rest.w * .3);
    PAINT(TRIM, distance(p, vec3(-.066, 1.817, -.094)) - .03);
    return c;
}
#endif

// Soft, as for a portrait: a warm light from the viewer's left, and a cool rim.
void main() {
    const vec3 KEY = vec3(-.42, .45, -.79);
    vec3 c = paint(rest.xyz, vec3(abs(rest.x), rest.yz)), n = normalize(facing);
    float open = .35 + .65 * clamp(rest.w, 0.0, 1.0), edge = clamp(1.0 - dot(n, toEye), 0.0, 1.0);
    vec3 light = vec3(.42, .37, .4) + vec3(.8, .78, .72) * smoothstep(-.2, 1.05, dot(n, KEY));
    float rim = edge * edge * edge * max(n.x + .4, 0.0);
    c = (c * light + (c + .08) * vec3(.6, .75, 1) * rim) * open;
    result = vec4(sqrt(max(c, 0.0) * 1.1 / (1.0 + abs(c) * .25)), 1);
}
