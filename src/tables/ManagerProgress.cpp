#include "tables/ManagerProgress.h"

namespace tables {

const ManagerProgressLevel* ManagerProgress::GetManagerLevelParm(int level) const {
    return level < 1 || level > ManagerLevelParmCount() ? nullptr : &Levels[static_cast<size_t>(level - 1)];
}

void ManagerProgress::AfterReading() {
    for (ManagerProgressLevel& level : Levels)
        if (level.Experience == 0) level.Experience = NEVER;
}

}  // namespace tables
