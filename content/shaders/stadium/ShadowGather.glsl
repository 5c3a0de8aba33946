// uv: the place within a streak, in radii; half of its straight length; its strength.
#pragma blend Darkest
#pragma cull None
#pragma order 30
VARYING vec4 streak;

--- vertex
void main() {
    streak = uv;
    gl_Position = toClip * vec4(position, 1.0);
}

--- pixel
void main() {
    float off = length(vec2(max(abs(streak.x) - streak.z, 0.0), streak.y));
    result = vec4(1, 1, 1, 1.0 - streak.w * (1.0 - smoothstep(.35, 1.0, off)));
}
