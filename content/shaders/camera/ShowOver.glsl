// Lays the picture of a camera with a clear background over those before it.
#pragma blend Over
#include "camera/Copy"
void main() { result = Copied(); }
