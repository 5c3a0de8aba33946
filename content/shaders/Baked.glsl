// What stands still under baked light costs one reading of its light map: see LightMap.h, whose numbers these are.
// GROUND: the map is the ground's, or the part of it that `groundPart` names. UNBAKED: there is none, only sun and sky.
// PICTURE: in a window. Otherwise the distance is hazy.
VARYING vec4 tint;
centroid VARYING vec2 place;  // Or multisampling would read the light of another face along the edges.

--- vertex
uniform vec4 lawn;  // Of a picture: its middle and half its size. Trees that stand beside it are left out.
void main() {
    vec4 inWorld = toWorld * vec4(position, 1.0);
    gl_Position = toClip * inWorld;
    tint = vec4(color.rgb * 1.25, (gl_Position.w - max(390.0, eye.y * 2.5)) / 800.0);
#ifdef PICTURE
    if (uv.zw != vec2(0.0) && any(greaterThan(abs(uv.zw - lawn.xy), lawn.zw))) gl_Position = vec4(0.0, 0.0, 2.0, 1.0);
#endif
#if defined(GROUND)
    place = inWorld.xz;
#else
    place = uv.xy;
#endif
#ifdef UNBAKED
    vec3 facing = normalize(mat3(toWorld) * normal);
    vec3 sky = mix(vec3(0.62, 0.61, 0.62), vec3(0.58, 0.66, 0.80), facing.y * 0.5 + 0.5);
    tint.rgb = color.rgb * (sky + vec3(0.52, 0.42, 0.26) * max(dot(facing, vec3(-0.53, 0.65, -0.55)), 0.0));
#endif
}

--- pixel
uniform sampler2D light;
uniform vec4 groundPart;  // Scale and shift.
void main() {
#if defined(UNBAKED)
    vec3 lit = tint.rgb;
#elif defined(GROUND)
    vec2 bent = place * inversesqrt(place * place + 260.0 * 260.0) * (0.5 / 0.92) + 0.5;
    vec3 lit = tint.rgb * texture(light, bent * groundPart.xy + groundPart.zw).rgb;
#else
    vec3 lit = tint.rgb * texture(light, place).rgb;
#endif
#ifdef PICTURE
    result = vec4(lit, 1.0);
#else
    result = vec4(mix(lit, vec3(0.7, 0.89, 0.98), clamp(tint.a, 0.0, 1.0)), SOLID);
#endif
}
