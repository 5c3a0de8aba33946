#pragma once

#include "protocol/Fwd.h"

#include <memory>
#include <vector>

// What the current time of a match does to the footballers, and what the server is told of it.
namespace client {

class Match;
class Player;

// Once for each time. Gives the user's footballers who were hurt or sent off in it.
std::vector<std::shared_ptr<Player>> UpdatePlayersFromStatistics(const Match& match);
vamra::PvPTimeView GetTimeResult(const Match& match, const std::vector<std::shared_ptr<Player>>& changed);

}  // namespace client
