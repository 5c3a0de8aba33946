#pragma once

#include "server/competitions/Draws.h"
#include "server/economy/Rewards.h"

#include <functional>

// The knock-out of champions league, PvP tournament and world tour. Rounds count from the first one, which is 0; the
// client's and the tables' stages count from the final.
namespace server {

// The player's club among bots from `least` to `most`. The stronger a bot, the later it can meet him; the strongest
// is named as the host when `hostName` is given.
Draw DrawBracket(const Request& request, uint64_t seed, int rounds, double least, double most,
                 const std::string& hostName = {});

int Rounds(const Draw& bracket);
int RoundsWon(const Request& request, const Draw& bracket);  // By the player.
inline bool IsWon(const Request& request, const Draw& bracket) {
    return Rounds(bracket) > 0 && RoundsWon(request, bracket) == Rounds(bracket);
}
int64_t NextOpponent(const Request& request, const Draw& bracket);  // 0 once he is out, or has won.

void PlayNextRound(const Request& request, Draw& bracket, const OwnMatch& own);
void PlayOut(const Request& request, Draw& bracket);  // All rounds that are left.

// The whole tree. Of a bracket that isn't drawn yet it shows the player alone.
vamra::TournamentSchedule ScheduleOf(const Request& request, const Draw& bracket, int rounds,
                                     const std::function<int64_t(int round)>& kickOff = {});

// Pays for a round with the end of its match, which can bring one pack.
void PayRound(Request& request, std::vector<tables::ResourcesParameter> rows, vamra::MatchFinish& finish);

}  // namespace server
