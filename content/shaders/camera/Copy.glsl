// What Show and ShowOver share: a camera's picture, the right way up.
#pragma depth Off
#pragma cull None
VARYING vec2 place;

--- vertex
uniform float upwards;
void main() {
    place = position.xy * vec2(0.5, -0.5 * upwards) + 0.5;
    gl_Position = vec4(position.xy, 0.0, 1.0);
}

--- pixel
uniform sampler2D picture;
vec4 Copied() {
#if SAME_SIZE
    vec4 own = texelFetch(picture, ivec2(place * pictureSize), 0);
#else
    vec4 own = texture(picture, place);
#endif
#if SAME_SIZE && SOFTENED
    // In place of multisampling: where brightness jumps, the pixel is mixed with its neighbours along that edge.
    float brightness = dot(own.rgb, vec3(0.4, 0.45, 0.15));
    vec2 slope = vec2(dFdx(brightness), dFdy(brightness));
    float jump = length(slope);
    vec2 along = vec2(-slope.y * dFdx(place.x), slope.x * dFdy(place.y)) * (0.75 / (jump + 0.001));
    vec4 neighbours = (texture(picture, place + along) + texture(picture, place - along)) * 0.5;
    own = mix(own, neighbours, 0.8 * smoothstep(0.05, 0.14, jump));
#endif
    return own;
}
