#pragma once

#include "model/squad/Formation.h"

namespace client {

// The automatic lineup. It fills every standard scheme with those who may play, keeps the schemes in which most stand
// on a position of their own, and of those the ones that are nearly as strong as the best.
class AutoSchemesCombination {
public:
    struct Placed {
        PlayerPtr player;
        vamra::Position position;
    };
    using Assignment = std::vector<Placed>;  // In the order in which they were placed.

    const std::vector<Assignment>& FullTopSchemes();  // The strongest first; kept until the team changes.
    void ClearSchemes() { _fullTopSchemes.reset(); }

    // Fills its field, with another of the good schemes each time. Bench, set pieces and strategy stay.
    void AutoSetupTeamScheme(Formation& formation);
    int GetBestSchemePower();

private:
    std::optional<std::vector<Assignment>> _fullTopSchemes;
    size_t _fullTopSchemesLastIndex = 0;  // What the next press writes.
    MatchType _lastMatchType = MatchType::None;
};

}  // namespace client
