// Puts a camera's picture onto the screen. Its alpha may have served for something else.
#include "camera/Copy"
void main() { result = vec4(Copied().rgb, 1.0); }
