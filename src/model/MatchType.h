#pragma once

#include "protocol/Fwd.h"

#include <string_view>

namespace client {

// Single bits with the protocol's numbers, so that a footballer can be suspended for several.
enum class MatchType {
    None = 0,
    PvPLeague = 1,
    PvEChampionship = 2,
    PvEWorldTour = 4,
    PvPTournament = 8,
    PvEChampionsLeague = 16,
};

inline vamra::MatchType TovamraMatch(MatchType type) { return static_cast<vamra::MatchType>(type); }

// All that footballers and teams know of the match flow, which keeps these here and nowhere else.
struct MatchStatus {
    MatchType Type = MatchType::None;
    bool IsReplay = false;
    bool IsBeingRestored = false;

    // These two are played by rested copies of the footballers, in a lineup of their own.
    bool HasOwnSquad() const { return Type == MatchType::PvEChampionship || Type == MatchType::PvEChampionsLeague; }
};

}  // namespace client
