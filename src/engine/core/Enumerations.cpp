/*
 * Pairs enumeration values with their names for lookups in either direction. The argument only
 * selects the overload, and its value is ignored.
 */
#include "engine/core/Enumerations.h"

namespace engine {

std::span<const std::pair<std::string_view, TeamType>> Names(TeamType) {
    using enum TeamType;
    // Static, because the returned span points into the table and must outlive the call.
    static constexpr std::pair<std::string_view, TeamType> names[] = {
        {"HOME", HOME},
        {"GUEST", GUEST},
    };
    return names;
}

std::span<const std::pair<std::string_view, TimeNumber>> Names(TimeNumber) {
    using enum TimeNumber;
    static constexpr std::pair<std::string_view, TimeNumber> names[] = {
        {"FIRST_TIME", FIRST_TIME},
        {"SECOND_TIME", SECOND_TIME},
        {"EXTRA_TIME", EXTRA_TIME},
        {"PENALTY_SHOOTOUT", PENALTY_SHOOTOUT},
    };
    return names;
}

}  // namespace engine
