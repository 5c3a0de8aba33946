// Eight readings along a spiral.
#pragma depth Off
#include "camera/Everything"

--- pixel
uniform sampler2D picture;
void main() {
    vec2 stride = vec2(pictureSize.y / pictureSize.x, 1.0) * 0.0025;
    vec3 sum = vec3(0.0);
    for (float i = 0.5; i < 8.0; i++) sum += texture(picture, place + sin(i * 2.4 + vec2(0.0, 1.57)) * sqrt(i) * stride).rgb;
    result = vec4(sum / 8.0, 1.0);
}
