// The blurred distance of a close-up, wherever nothing sharp has been drawn.
#pragma depth Test
#include "camera/Everything"

--- pixel
uniform sampler2D picture;
void main() { result = vec4(texture(picture, place).rgb, 1.0); }
