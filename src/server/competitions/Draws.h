#pragma once

#include "server/matches/Bots.h"
#include "server/matches/Matches.h"

#include <tournament.pb.h>

// What leagues and knock-outs have in common: who takes part, and how matches end that no client plays.
namespace server {

// Places in the draw's list of clubs.
struct Pairing {
    int first, second;
};

// Bots whose strength rises evenly from `least` to `most`, under names that all differ.
std::vector<int64_t> DrawBots(const Request& request, uint64_t seed, int count, double least, double most);

BotOrder BotIn(const Draw& draw, int64_t id);
vamra::OpponentShortInfo ClubIn(const Request& request, const Draw& draw, int64_t id);  // A bot, or the player's.

// The player's match of a round ended as it was played. Without that, strength and the draw's seed decide it like all
// others: then the eleven that he has left to play without him counts.
struct OwnMatch {
    const Outcome* played = nullptr;
    int strength = 1;
};

enum class Ties { Stand, ShootOut };
void PlayRound(const Request& request, Draw& draw, const std::vector<Pairing>& round, Ties ties, const OwnMatch& own);

int64_t OpponentIn(const Request& request, const Draw& draw, const std::vector<Pairing>& round);  // 0 for none.

}  // namespace server
