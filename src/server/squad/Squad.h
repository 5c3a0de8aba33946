#pragma once

#include "server/Commands.h"

#include <pvp.pb.h>

// The footballers of the player's club, for the features that bring, hurt or show them.
namespace server {

int NewId(Request& request);

// Gives him an id and a free shirt number. Asks for no room: a reward is never lost to a full squad.
vamra::Kicker& AddToSquad(Request& request, vamra::Kicker kicker);

// Refuses when the squad has reached its limit.
void RequireRoomInSquad(Request& request);

// Refuses while a match is under way: after a restart the client must find the squad that began it.
void RequireNoMatch(const Request& request);

// Hurts him for as long as the rules say for this kind; NONE heals. Gives what to tell the client.
vamra::InjuryKicker Injure(Request& request, vamra::Kicker& kicker, vamra::InjuryType injury);

// A season has passed: everybody is a year older, and veterans lose skill. Gives the footballers as they are now.
vamra::UpdatedKickers AgeSquad(Request& request);

// The club as a side of a match, in this saved lineup.
vamra::Team OwnTeam(Request& request, vamra::FormationSource lineup = vamra::COMMON_MATCH_BUILDER);

}  // namespace server
