/*
 * Supplies the table that pairs position names with their values, for lookup in either direction.
 */
#include "engine/core/Position.h"

namespace engine {

// The argument is never read; its type alone selects this overload. The span stays valid because
// the array is static.
std::span<const std::pair<std::string_view, Positions>> Names(Positions) {
    using enum Positions;
    // UNDEFINED and the masks have no entry. CD_1_2 combines 0x4, 0x10000 and 0x200000 into
    // 0x210004.
    static constexpr std::pair<std::string_view, Positions> names[] = {
        {"GK", GK},         {"LD", LD},         {"CD", CD},         {"RD", RD},         {"LWD", LWD},
        {"DM", DM},         {"RWD", RWD},       {"LM", LM},         {"CM", CM},         {"RM", RM},
        {"LW", LW},         {"AM", AM},         {"RW", RW},         {"LF", LF},         {"CF", CF},
        {"RF", RF},         {"CD_1_2", CD_1_2}, {"CD_2_2", CD_2_2}, {"CD_1_3", CD_1_3}, {"CD_2_3", CD_2_3},
        {"CD_3_3", CD_3_3}, {"DM_1_2", DM_1_2}, {"DM_2_2", DM_2_2}, {"DM_1_3", DM_1_3}, {"DM_2_3", DM_2_3},
        {"DM_3_3", DM_3_3}, {"CM_1_2", CM_1_2}, {"CM_2_2", CM_2_2}, {"CM_1_3", CM_1_3}, {"CM_2_3", CM_2_3},
        {"CM_3_3", CM_3_3}, {"AM_1_2", AM_1_2}, {"AM_2_2", AM_2_2}, {"AM_1_3", AM_1_3}, {"AM_2_3", AM_2_3},
        {"AM_3_3", AM_3_3}, {"CF_1_2", CF_1_2}, {"CF_2_2", CF_2_2}, {"CF_1_3", CF_1_3}, {"CF_2_3", CF_2_3},
        {"CF_3_3", CF_3_3},
    };
    return names;
}

}  // namespace engine
