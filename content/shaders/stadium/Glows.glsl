// A floodlight. uv: the corner, the size and the power.
#pragma blend Over
#pragma cull None
#pragma order 115
VARYING vec4 glow;

--- vertex
void main() {
    glow = uv;
    gl_Position = toClip * vec4(position + (viewRight * uv.x + viewUp * uv.y * .8) * uv.z, 1.0);
}

--- pixel
void main() {
    float off = dot(glow.xy, glow.xy), fall = max(1.0 - off, 0.0);
    result = vec4(vec3(.9, .95, 1) * glow.w * fall * fall * (.25 + .07 / (off + .03)), 0);
}
