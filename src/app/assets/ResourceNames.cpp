#include "app/assets/ResourceNames.h"

#include "base/EnumNames.h"

namespace client {

std::span<const std::pair<std::string_view, ResourceNames>> Names(ResourceNames) {
    return EnumNames<ResourceNames, static_cast<int>(ResourceNames::ChampionsLeagueCups)>();
}

}  // namespace client
