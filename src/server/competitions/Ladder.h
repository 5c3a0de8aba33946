#pragma once

#include "server/Commands.h"

// The ranking of all clubs. The bots' ratings follow from their seat and the day, the same for every player.
namespace server {

// The place that this rating held on the day of that moment, as the client works it out from the leaderboard.
int PlaceOf(const tables::Parameters& tables, int elo, int64_t moment);

// The rating with which the leaderboards show this bot on that day; nothing for one who has no seat there.
std::optional<int> LadderElo(const tables::Parameters& tables, int64_t botId, int64_t moment);

}  // namespace server
