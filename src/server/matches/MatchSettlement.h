#pragma once

#include "server/matches/Matches.h"

namespace server {

const Competition& CompetitionOf(const Request& request, vamra::MatchType type);  // Refuses an unknown one.

// The championship and the champions league are played by copies of the footballers, always fit and never banned.
inline bool PlaysWithCopies(vamra::MatchType type) {
    return type == vamra::CHAMPIONSHIP || type == vamra::CHAMPIONS_LEAGUE;
}

// Whether the last time has been reported, so that only the asking for the reward is left.
bool IsDecided(const RunningMatch& match);

// Ends the running match for good: injuries, suspensions, the competition's result and reward, quests.
vamra::MatchFinish Settle(Request& request, Outcome::End end);

// The part of it that needs no match: the competition takes the outcome and pays for it, and quests count it.
void EnterOutcome(Request& request, const Outcome& outcome, vamra::MatchFinish& finish);

}  // namespace server
