#pragma once

#include "platform/ui/Image.h"

namespace platform {

// An opaque picture over the whole screen, outside any mask. While it is not faded, its canvas leaves out all that
// lies behind it, which a software renderer would pay for pixel by pixel.
class Cover : public Image {};

}  // namespace platform
