#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <vector>

namespace vamra {
class ClubInfo;
}

namespace tables {

struct ManagerProgressLevel {
    int64_t Experience = 0;

    void Describe(auto& d) { d("Experience", Experience); }
};

// The manager's levels and what they open.
struct ManagerProgress {
    static constexpr int64_t NEVER = 2147483647;  // The top level can't be completed.

    std::vector<ManagerProgressLevel> Levels;  // Entry L - 1: what completes level L. 0 marks the top.
    int WTLevelUnlock = 0, PvPTourLevelUnlock = 0, ChampLevelUnlock = 0, MarathonUnlock = 0, ChampionsLeagueUnlock = 0;

    const ManagerProgressLevel* GetManagerLevelParm(int level) const;
    int ManagerLevelParmCount() const { return static_cast<int>(Levels.size()); }

    // Turns the club's experience into levels. On the top level it is lost, but not what is left over on reaching it.
    void RaiseLevels(vamra::ClubInfo& club) const;
    void AfterReading();
    void Describe(auto& d) {
        d("Levels", Levels)("WTLevelUnlock", WTLevelUnlock)("PvPTourLevelUnlock", PvPTourLevelUnlock);
        d("ChampLevelUnlock", ChampLevelUnlock)("MarathonUnlock", MarathonUnlock);
        d("ChampionsLeagueUnlock", ChampionsLeagueUnlock);
    }
};

struct VipRank {
    int Lvl = 0;
    int64_t Threshold = 0;  // VIP points from which the club has this level.

    void Describe(auto& d) { d("Lvl", Lvl)("Threshold", Threshold); }
};
struct VipRankParams {
    std::vector<VipRank> VipRanks;

    void Describe(auto& d) { d("VipRanks", VipRanks); }
};

// The file is there, but nothing in it is used.
struct ManagerRankParams {
    void Describe(auto&) {}
};

}  // namespace tables
