#pragma once

#include "base/Namespaces.h"

#include <string_view>

namespace platform {

// How a graphic's colours reach the screen: as they are, without their colour, or as light added to what lies behind.
enum class Material : unsigned char { Usual, Grey, Additive };

}  // namespace platform
