#pragma once

#include "platform/ui/Image.h"

namespace platform {

// An opaque picture. While it fills the screen and is not faded, nothing behind it is drawn, not the cameras' pictures
// either: a software renderer would pay for them pixel by pixel.
class Cover : public Image {};

}  // namespace platform
