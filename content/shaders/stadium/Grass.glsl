// It fills most of the picture: keep the pixel stage short.
#pragma order 2
uniform sampler2D grain;
VARYING vec3 tone;
VARYING vec4 place;  // On the pitch, and askew for the clumps, which would show their grid.

--- vertex
#include "stadium/Grade"
void main() {
    gl_Position = toClip * vec4(position, 1.0);
    vec2 fromMiddle = clamp(gl_Position.xy / max(gl_Position.w, 1.0), -1.2, 1.2);
    tone = graded(color.rgb) * (1.07 - dot(fromMiddle, fromMiddle) * .11);
    place = vec4(position.xz, mat2(.07, .045, -.045, .07) * position.xz);
}

--- pixel
#include "Coverage"
void main() {
    vec2 mown = stripes(place.xy / vec2(10.0, 12.0), .5) - .5;
    float blades = texture(grain, place.xy * .9, -.7).r + texture(grain, place.zw, -.7).g - 1.0;
    result = vec4(tone * (1.0 + mown.x * .15 + mown.y * .04 + blades * vec3(.75, .5, .55)), 1);
}
