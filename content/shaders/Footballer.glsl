// All is painted from the place in the pose at rest: no texture coordinates, and sharp at any distance.
// MATERIAL is 0 for the shirt, 1 for the head, 2 for the rest.
uniform vec3 _Color_1, _Color_2, _Color_3, _Color_shoes;
uniform vec3 shorts, numberColor, skin, hair, beard;
uniform sampler2D _Masks, digits;
uniform vec3 wear;    // The number (0: none); long sleeves; gloves.
uniform vec4 cut;     // How dense the scalp's hair is, and at the sides; how dense the beard is; 1 for a goatee.
uniform vec4 traits;  // Eyes' height, brows' slant, lips' fullness, how light the iris is.
uniform vec2 face;    // Open mouth, closed eyes.
VARYING vec4 rest;    // With the openness to the light.
VARYING vec3 facing, toEye;
VARYING float piece;

--- vertex
void main() {
    vec3 at = (toWorld * vec4(position, 1.0)).xyz;
    rest = color;
    piece = uv.x;
    // Floodlights stand all around, so the brightest is always the one behind the viewer's left shoulder.
    mat3 toViewer = transpose(mat3(viewRight, vec3(0, 1, 0), cross(viewRight, vec3(0, 1, 0))));
    facing = toViewer * (mat3(toWorld) * normal);
    toEye = toViewer * normalize(eye - at);
    gl_Position = toClip * vec4(at, 1.0);
}

--- pixel
#include "Coverage"
// d must be continuous: a jump in it draws a dotted seam.
#define PAINT(paint, d) c = mix(c, paint, inside(d))
const float HEAD_SCALE = 1.14;  // As in footballer.figure.

#if MATERIAL == 0
vec3 kit(vec2 mask) { return mix(mix(_Color_1, _Color_2, mask.r), _Color_3, mask.g); }

vec3 paint(vec3 p, vec3 q, out vec2 finish) {
    // The mask lies on him as the flat picture of the kit does; his back keeps room for the number.
    vec2 place = vec2(80.0 - p.x * 245.0, 149.0 - (p.y - .96) * 245.0);
    float sleeve = step(.176 + max(1.25 - p.y, 0.0), q.x);
    place.x = 80.0 + sign(-p.x) * mix(min(q.x * 245.0, 40.0), clamp(q.x * 245.0, 47.0, 78.0), sleeve);
    vec3 mask = textureLod(_Masks, place / 160.0, log2(fwidth(place.y) * 1.4 + 1e-4)).rgb;
    mask.rg *= 1.0 - step(p.z, 0.0) * step(.15, mask.b) * step(mask.b, .75);  // An emblem is on his chest only.
    vec3 c = kit(mask.rg);
    // Half a number more: 20 / 10 may be a hair less than 2.
    float tens = floor((wear.x + .5) / 10.0), back = step(p.z, 0.0) * step(.5, wear.x), width = tens > 0.0 ? .12 : .06;
    // A plain panel keeps stripes off the number. Of two halves each takes the other's colour, where that is the trim's.
    c = mix(c, _Color_1, back * (1.0 - mask.b) * inside(max(q.x - width - .008, abs(p.y - 1.29) - .122)));
    vec3 onHalves = mix(numberColor, _Color_1, mask.r * mask.b * step(distance(numberColor, _Color_2), .001));
    vec2 cell = vec2(p.x / .115 + (tens > 0.0 ? 1.0 : .5), (1.41 - p.y) / .24);
    float digit = tens > 0.0 && cell.x < 1.0 ? tens : wear.x - tens * 10.0;
    vec2 within = clamp(vec2(cell.x - (tens > 0.0 ? step(1.0, cell.x) : 0.0), cell.y), .02, .98);
    float ink = textureLod(digits, vec2((digit + within.x) / 10.0, within.y), log2(fwidth(cell.y) * 45.0 + 1e-4)).r;
    c = mix(c, onHalves, back * ink * step(q.x, width - .005) * step(abs(p.y - 1.29), .12));

    vec2 cuffs = textureLod(_Masks, vec2(.95), 0.0).rg;
    float along = dot(q.xy - vec2(.18, 1.444), vec2(.616, -.788));
    c = mix(c, kit(cuffs), inside(max(.142 - along, .2 - q.x)) * (cuffs.r + cuffs.g));
    vec2 crest = vec2(abs(p.x + .092), p.y - 1.415);
    float shield = max(max(crest.x - .015, crest.y - .016), max(crest.x * .8 - crest.y * .6 - .014, -p.z));
    PAINT(vec3(.85, .6, .12), shield);
    PAINT(_Color_1 * .4, max(shield + .003, .0025 - abs(crest.y - crest.x * .6 + .002)));
    float neck = length((p - vec3(0, 1.574, .004)) * vec3(1, .9, .9)) + q.x * .2 * smoothstep(-.02, .04, p.z) - .086;
    PAINT(kit(textureLod(_Masks, vec2(.05, .95), 0.0).rg), neck - .016);
    PAINT(skin, neck);
    finish = neck < 0.0 ? vec2(.07, 1) : vec2(.04, 0);
    return c;
}

#elif MATERIAL == 1
vec3 paint(vec3 p, vec3 q, out vec2 finish) {
    q = (q - vec3(0, 1.587, -.002)) / HEAD_SCALE;
    float line = mix(mix(.03, .112, smoothstep(-.06, -.012, q.z)), .158, smoothstep(.035, .062, q.z));
    line -= .04 * fade(.005, .012, abs(q.z - .028));
    line += .007 * fade(.025, .05, q.x) * smoothstep(.0, .035, q.x) * smoothstep(.04, .06, q.z);  // The temples.
    // Single hairs, as long as a pixel is smaller than they are.
    float grain = sin(p.x * 1100.0 + sin(p.y * 640.0) * 2.0) * sin(p.y * 700.0 + sin(p.z * 900.0) * 2.0) * fade(.001, .003, fwidth(p.y));
    float scalp = smoothstep(-.004, .004, q.y - line + grain * .002) * mix(cut.y, cut.x, smoothstep(.07, .15, q.y));
    float cheek = .047 - .014 * fade(0.0, .02, abs(q.x - .04)) + smoothstep(.045, .075, q.x) * .035;
    float jaw = smoothstep(-.04, -.025, q.y - max(.06 - q.z, 0.0) * .8) * smoothstep(.01, .024, q.z);
    jaw *= cut.z * (1.0 - cut.w * smoothstep(.027, .034, q.x)) * smoothstep(-.004, .006, cheek - q.y + grain * .002);
    vec3 c = mix(mix(skin, hair * (1.0 + grain * .3), scalp), beard * (1.15 + grain * .5), jaw * (1.0 + grain * .3 * (1.0 - jaw)));
    vec3 bare = c *= mix(vec3(1), vec3(1.02, .8, .76), fade(0.0, .045, distance(q, vec3(.036, .06, .088))) * .75);

    vec2 e = q.xy - vec2(.032, .089);
    float opening = traits.x * 1.08 * (1.0 - e.x * e.x / .00022), lid = abs(e.y - e.x * .05) - opening;
    float iris = length(e + vec2(.0008, -.0013)), shut = e.y - opening * (1.0 - face.y * 1.9);
    c *= 1.0 - .22 * fade(0.0, .008, lid - e.y * .3);
    vec3 eyelid = c, ring = mix(vec3(.05, .022, .01), vec3(.07, .16, .22), traits.w);
    PAINT(vec3(.02, .012, .01), lid - e.y * .3);
    PAINT(mix(vec3(.7, .66, .64) - e.y * 40.0, ring * inside(.003 - iris), inside(iris - .007)), lid);
    PAINT(vec3(.9), length(vec2(p.x / HEAD_SCALE - sign(p.x) * .031, e.y) - vec2(.002, .0026)) - .001);
    c = mix(c, eyelid, inside(.0008 - shut) * step(.02, face.y));
    float brow = e.y - .0185 - face.x * .004 + e.x * (e.x * 10.0 - traits.y);
    PAINT(beard * .7, max(abs(brow) - .0031 * smoothstep(-.026, -.014, e.x) + max(e.x, 0.0) * .1, abs(e.x) - .02));
    c *= 1.0 - .4 * fade(.002, .005, length((q.xy - vec2(.008, .051)) * vec2(1, 2)));

    vec2 m = vec2(q.x / (.024 + face.x * .003), q.y - .0285 - q.x * q.x * (7.5 + face.x * 4.0) + face.x * .007);
    float gap = abs(m.y) - (.0008 + face.x * .011) * (1.0 - m.x * m.x * m.x * m.x);
    c = mix(c, skin * vec3(.8, .5, .48), fade(-.0015, .0015, gap + m.y * .2 - traits.z * (1.0 - m.x * m.x)));
    PAINT(mix(skin * vec3(.2, .07, .06), vec3(.8), inside(.0035 - m.y)), gap);
    finish = vec2(.07, 1) * (1.0 - max(jaw, scalp));
    return mix(bare, c, step(.05, q.z) * step(q.x, .058));
}

#else
vec3 paint(vec3 p, vec3 q, out vec2 finish) {
    float sock = inside(p.y - .45), band = inside(abs(p.y - .415) - .012), hand = inside(.505 - q.x);
    float seam = inside(max(abs(p.z) - .011, .14 - q.x)), flash = inside(abs(p.y - .05 + (p.z - .03) * .25) - .006);
    float strands = .4 + .34 * stripes(p.xx * 170.0 + sin(p.x * 230.0) * .5 + sin(p.y * 25.0 + p.z * 20.0) * .8, .5).x;
    finish = vec2(.04, 0);
    if (piece < 0.0) return (hair + .008) * (strands * 1.5 - .25 + rest.w * .6);
    if (piece < 2.5) return mix(shorts, _Color_1, seam);
    finish = vec2(.07, 1);
    if (piece < 3.5) return mix(mix(skin, _Color_1, wear.y * (1.0 - hand)), vec3(.85), wear.z * hand);
    finish *= 1.0 - sock;
    if (piece < 4.5) return mix(skin, mix(_Color_1, shorts, band), sock);
    finish = vec2(.35, 0);
    return mix(_Color_shoes, vec3(.8), flash) * (.2 + .8 * step(.011, p.y));
}
#endif

// A warm key light, the sky from above and the grass from below, and a cool rim.
void main() {
    const vec3 KEY = vec3(-.55, .66, -.51);
    vec2 finish;  // Gloss, and how much of it is flesh.
    vec3 c = paint(rest.xyz, vec3(abs(rest.x), rest.yz), finish), n = normalize(facing);
    float lit = dot(n, KEY), edge = clamp(1.0 - dot(n, toEye), 0.0, 1.0);
    float open = clamp(rest.w, 0.0, 1.1);  // Multisampling reads past a triangle's edge.
    vec3 light = mix(vec3(.12, .15, .1), vec3(.26, .3, .42), n.y * .5 + .5) * open;
    light += vec3(1.04, .98, .88) * smoothstep(-.1, 1.05, lit) * (.15 + .85 * open);
    light += (vec3(.17, .17, .19) * (1.0 - edge) + vec3(.14, .02, 0) * finish.y * (1.0 - abs(lit))) * open;
    light += vec3(.1, .015, .01) * finish.y * (1.3 - open - n.y * .4);  // Flesh glows where it lies in the shade.
    float rim = edge * edge * edge * open * open * max(dot(n, vec3(.8, .5, .2)) + .45, 0.0);
    float shine = max(dot(n, normalize(KEY + toEye)), 0.0);
    shine *= shine, shine *= shine, shine *= shine, shine *= shine;
    c = c * light + (c + .06 + finish.x) * vec3(.8, .9, 1.15) * rim + finish.x * shine * open * .8;
    result = vec4(sqrt(max(c, 0.0) * 1.15 / (1.0 + abs(c) * .3)), 1);
}
