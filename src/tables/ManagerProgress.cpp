/*
 * Turns a club's experience into manager levels, using thresholds that are each counted from the
 * level before. `AfterReading` must run first: it replaces the 0 of the top level, which any
 * experience would reach.
 */
#include "tables/ManagerProgress.h"

#include <vamra.pb.h>

namespace tables {

const ManagerProgressLevel* ManagerProgress::GetManagerLevelParm(int level) const {
    return level < 1 || level > ManagerLevelParmCount() ? nullptr : &Levels[static_cast<size_t>(level - 1)];
}

void ManagerProgress::RaiseLevels(vamra::ClubInfo& club) const {
    const ManagerProgressLevel* level = GetManagerLevelParm(club.manager_level());
    if (level && level->Experience == NEVER) club.set_manager_xp(0);
    // Each level's cost is taken off before the next is looked at. With costs of 100 and 200, a
    // club on level 1 with 350 ends on level 3 with 50.
    while (level && club.manager_xp() >= level->Experience) {
        club.set_manager_xp(club.manager_xp() - level->Experience);
        club.set_manager_level(club.manager_level() + 1);
        level = GetManagerLevelParm(club.manager_level());
    }
}

void ManagerProgress::AfterReading() {
    for (ManagerProgressLevel& level : Levels)
        if (level.Experience == 0) level.Experience = NEVER;
}

}  // namespace tables
