// Metal is nothing but what it mirrors: here a studio of three tall lamps, a bright ceiling and a dark floor.
// With SCREEN the faces show `picture`, which is `pictureSpan` wide and high around `pictureMiddle`.
--- pixel
uniform sampler2D picture;
uniform vec2 pictureMiddle, pictureSpan;

float Lamp(float off, float width) { return 1.0 - smoothstep(width * 0.6, width, abs(off)); }

void main() {
    vec3 facing = normalize(vNormal + vec3(0.0, 1e-5, 0.0));
    vec3 mirrored = reflect(normalize(vPosition - eye), facing);
    float around = atan(mirrored.x, 1e-6 - mirrored.z);
    float walls = 0.16 * cos(around * 2.0 + 1.2) + 0.85 * Lamp(around + 0.85, 0.42) + 0.5 * Lamp(around - 1.75, 0.36) +
                  0.3 * Lamp(around + 2.3, 0.3);
    float room = 0.24 + 0.42 * smoothstep(-0.35, 0.5, mirrored.y) + walls * smoothstep(0.1, 0.7, length(mirrored.xz));
    room *= 1.0 - 0.38 * smoothstep(0.45, 0.8, mirrored.y);  // Or all that leans back would be white.
    float lit = 0.7 + 0.45 * dot(facing, vec3(-0.5, 0.6, -0.6));
#ifdef SCREEN
    vec4 shown = texture(picture, (vUv.xy - pictureMiddle) / pictureSpan * vec2(1.0, -1.0) + 0.5);
    vec3 own = shown.rgb + vec3(0.85, 0.62, 0.16) * (1.0 - shown.a);
#else
    vec3 own = clamp(vColor.rgb, 0.0, 1.0);
#endif
    vec3 metal = mix(own * own * own * 0.3, own, min(room * 1.25, 1.0)) + max(room - 0.75, 0.0) * 0.8;
    vec3 paint = own * lit + max(room - 0.6, 0.0) * 0.25;
    result = vec4(mix(paint, metal, clamp(vColor.a, 0.0, 1.0)), SOLID);
}
