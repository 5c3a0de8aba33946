// Smooths edges by blending in where each pixel was a picture ago. Its depth comes in the alpha channel.
// While something moves, a colour that is no longer near the pixel is that of what has gone from there: a trail.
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
uniform float kept, moves;

vec3 Beside(int x, int y) {
    return texelFetch(fresh, clamp(ivec2(gl_FragCoord.xy) + ivec2(x, y), ivec2(0), textureSize(fresh, 0) - 1), 0).rgb;
}

void main() {
    vec4 now = texelFetch(fresh, ivec2(gl_FragCoord.xy), 0);
    vec4 was = before + perDepth * now.a;
    vec2 at = was.xy / was.w;
    float share = max(abs(at.x), abs(at.y)) < 1.0 ? kept : 0.0;
    vec3 last = texture(past, at * 0.5 + 0.5).rgb;
    if (moves > 0.0) {
        vec3 left = Beside(-1, 0), right = Beside(1, 0), above = Beside(0, -1), below = Beside(0, 1);
        last = clamp(last, min(now.rgb, min(min(left, right), min(above, below))),
                     max(now.rgb, max(max(left, right), max(above, below))));
    }
    result = vec4(mix(now.rgb, last, share), 1.0);
}
