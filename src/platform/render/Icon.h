#pragma once

#include "platform/render/Picture.h"

namespace platform {

// Fills the paths, circles, ellipses and rectangles of a one-coloured SVG file in white. The system has two thousand
// such icons: too many to draw with every build, and this way each fits its pixels exactly.
// Throws std::runtime_error for a path that it can't read.
Picture DrawIcon(const std::string& svg, ivec2 pixels);

}  // namespace platform
