#pragma once

#include "protocol/Lineup.h"
#include "server/Commands.h"

// Lineups as the server makes and checks them, for the player's club and for bots alike.
namespace server {

using Kickers = google::protobuf::RepeatedPtrField<vamra::Kicker>;

// The strongest goalkeeper and the ten strongest others, as the client sums them up.
int Best11(const tables::Parameters& tables, const Kickers& squad);

// Not hurt, and not suspended for this kind of match.
bool MayPlay(const vamra::Kicker& kicker, int64_t now, vamra::MatchType type = vamra::UNDEFINED_MATCH_TYPE);

// The squad in this scheme, with bench, set-piece takers and a balanced strategy; the key is left to the caller.
// Everybody given is used: leave out those who may not play.
vamra::Formation LineupIn(const tables::Parameters& tables, const Kickers& squad, const tables::Scheme& scheme);

// The same in the standard scheme where most stand on their own positions, and of those the strongest.
vamra::Formation BestLineup(const tables::Parameters& tables, const Kickers& squad);

// Refuses a lineup with strangers, with two in the goal, with more than eleven, or with a position or a strategy that
// there isn't. An incomplete one passes: the squad screen may save it.
void CheckLineup(const vamra::Formation& lineup, const Kickers& squad);

// The club's saved lineup of this source; an empty one is added when there is none.
vamra::Formation& SavedLineup(Request& request, vamra::FormationSource source);

}  // namespace server
