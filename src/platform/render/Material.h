#pragma once

#include "base/Namespaces.h"

#include <array>
#include <string_view>
#include <utility>

namespace platform {

// How a graphic's colours reach the screen: as they are, without their colour, or as light added to what lies behind.
enum class Material : unsigned char { Usual, Grey, Additive };

inline std::array<std::pair<std::string_view, Material>, 3> Names(Material) {
    return {{{"Usual", Material::Usual}, {"Grey", Material::Grey}, {"Additive", Material::Additive}}};
}

}  // namespace platform
