// The ground of the 2D view, in metres from the centre spot. Every edge works out how much of its pixel it covers.
#pragma cull None
#pragma depth Off
uniform vec3 ownFans, otherFans;
uniform float sway, excitement;
VARYING vec2 place;

--- vertex
void main() {
    place = position.xz;
    gl_Position = toClip * toWorld * vec4(position, 1.0);
}

--- pixel
float Chance(vec2 cell) {
    vec3 mixed = fract(cell.xyx * 0.1031);
    mixed += dot(mixed, mixed.yzx + 33.33);
    return fract((mixed.x + mixed.y) * mixed.z);
}
float Box(vec2 p, vec2 reach) { return max(p.x - reach.x, p.y - reach.y); }

vec3 Pitch(vec2 p, float pixel) {
    float stripe = clamp((abs(fract(place.x / 11.25 + 0.25) - 0.5) - 0.25) * 11.25 / pixel + 0.5, 0.0, 1.0);
    float band = clamp((abs(fract(place.y / 15.0 + 0.25) - 0.5) - 0.25) * 15.0 / pixel + 0.5, 0.0, 1.0);
    float outline = Box(p, vec2(45.0, 30.0));
    vec3 grass = mix(vec3(0.130, 0.500, 0.275), vec3(0.165, 0.570, 0.315), stripe) * (0.985 + 0.03 * band);
    grass = mix(grass, vec3(0.105, 0.420, 0.245), clamp(outline / pixel, 0.0, 1.0));
    grass *= 1.07 - dot(place, place) * 0.000075;

    vec2 fromGoal = vec2(abs(45.0 - p.x), p.y);
    float area = Box(fromGoal, vec2(16.5, 20.16));
    float spot = length(fromGoal - vec2(11.0, 0.0)), middle = length(p);
    float line = min(min(abs(area), abs(Box(fromGoal, vec2(5.5, 9.16)))), min(p.x, abs(middle - 9.15)));
    line = min(line, min(max(abs(spot - 9.15), -area), abs(length(p - vec2(45.0, 30.0)) - 1.0)));
    line = min(max(min(line, min(spot, middle) - 0.16), outline), abs(outline));
    return mix(grass, vec3(0.90, 0.97, 0.92), 0.88 * clamp((0.085 - line) / pixel + 0.5, 0.0, 1.0));
}

// Rows of heads and shoulders, with gangways between the blocks.
vec3 Stands(vec2 p, float depth, float pixel) {
    vec2 seat = place / vec2(0.95, 1.25);
    seat.x += 0.5 * floor(seat.y);
    vec2 cell = floor(seat);
    float who = Chance(cell), mood = fract(who * 37.0);
    vec2 within = (fract(seat) - 0.5) * vec2(0.95, 1.25);
    within.y -= (abs(fract(sway * (0.7 + mood) + who * 9.0) - 0.5) - 0.25) * (0.16 + 0.6 * excitement);

    vec3 club = place.x + (mood - 0.5) * 24.0 < 12.0 ? ownFans : otherFans;
    vec3 coat = who < 0.58 ? club : who < 0.7 ? vec3(0.85) : vec3(0.20, 0.25, 0.36);
    vec3 skin = mix(vec3(0.92, 0.72, 0.58), vec3(0.42, 0.27, 0.18), mood * mood);
    float along = p.x - 51.0 > p.y - 36.0 ? p.y : p.x;
    float seated = step(0.9, abs(fract(along / 16.0) - 0.5) * 16.0);
    float there = seated * step(who, 0.93);

    vec3 color = mix(vec3(0.13, 0.17, 0.26), vec3(0.05, 0.08, 0.14), seated);
    color = mix(color, coat, there * clamp((0.36 - length(within * vec2(1.0, 1.1) + vec2(0.0, 0.14))) / pixel + 0.5, 0.0, 1.0));
    color = mix(color, skin, there * clamp((0.19 - length(within - vec2(0.0, 0.24))) / pixel + 0.5, 0.0, 1.0));
    return mix(color, vec3(0.03, 0.05, 0.10), clamp(0.42 - 0.22 * excitement + depth * 0.035, 0.0, 0.92));
}

void main() {
    vec2 p = abs(place);
    float pixel = max(fwidth(place.x), fwidth(place.y));
    float beyond = Box(p, vec2(50.0, 35.0));
    vec3 color = vec3(0.045, 0.075, 0.135);
    if (beyond < 0.0)
        color = mix(color, Pitch(p, pixel), clamp(-beyond / pixel, 0.0, 1.0) * clamp(0.72 - beyond * 0.14, 0.0, 1.0));
    else if (beyond > 1.6)
        color = mix(color, Stands(p, beyond, pixel), clamp((beyond - 1.6) * 2.0, 0.0, 1.0));
    result = vec4(color, 1.0);
}
