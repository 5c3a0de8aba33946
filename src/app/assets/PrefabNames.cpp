#include "app/assets/PrefabNames.h"

#include "base/EnumNames.h"

namespace client {

std::span<const std::pair<std::string_view, PrefabNames>> Names(PrefabNames) {
    return EnumNames<PrefabNames, static_cast<int>(PrefabNames::ChampionsLeagueScheduleWindow)>();
}

}  // namespace client
