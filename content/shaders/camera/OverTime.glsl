// Smooths edges by blending in where each pixel was a picture ago. Its depth comes in the alpha channel.
#pragma depth Off
#pragma cull None
uniform mat4 back;  // From this picture's clip space to that of the last.
VARYING vec4 before, perDepth;

--- vertex
void main() {
    before = back * vec4(position.xy, -1.0, 1.0);
    perDepth = back[2] * 2.0;
    gl_Position = vec4(position.xy, 0.0, 1.0);
}

--- pixel
uniform sampler2D fresh, past;
uniform float kept;
void main() {
    vec4 now = texelFetch(fresh, ivec2(gl_FragCoord.xy), 0);
    vec4 was = before + perDepth * now.a;
    vec2 at = was.xy / was.w;
    float share = max(abs(at.x), abs(at.y)) < 1.0 ? kept : 0.0;
    result = vec4(mix(now.rgb, texture(past, at * 0.5 + 0.5).rgb, share), 1.0);
}
