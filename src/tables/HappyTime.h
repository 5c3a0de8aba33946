#pragma once

#include "tables/PvPTournaments.h"

namespace tables {

// Whether any moment between these two was happy time. A tournament's prizes, once raised, stay so to its end: client
// and game server ask from its start until now.
bool IsHappyTime(const PvPTournamentOptionsParameter& options, int64_t from, int64_t until);

}  // namespace tables
