// For painting edges that are smooth at any distance. Pixel stage only.

// How much of this pixel lies where d < 0.
float inside(float d) { return clamp(.5 - d / (fwidth(d) + 1e-6), 0.0, 1.0); }
float fade(float from, float to, float x) { return 1.0 - smoothstep(from, to, x); }
// The share of a pixel that stripes of period 1 cover; it fades to an even tone instead of shimmering.
vec2 stripes(vec2 x, float duty) {
    vec2 w = fwidth(x) * 1.4 + 1e-4, hi = x + w * .5, lo = x - w * .5;
    return ((floor(hi) - floor(lo)) * duty + min(fract(hi), duty) - min(fract(lo), duty)) / w;
}
