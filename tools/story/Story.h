#pragma once

#include "app/Game.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"

#include <string>

namespace client {
class LocalGame;
}

// What the stories are written with. A story plays a stretch of a manager's life, client against local game
// server, prints it, and fails at the first thing that turns out otherwise than it should.
namespace client::story {

void TellSquad(bool everyMatch);
void TellWeek(bool everyMatch);
void TellSeason(bool everyMatch);

inline GameState& State() { return Game::State(); }
inline PlayerTeam& Team() { return State().Team(); }
inline int64_t Has(vamra::ResourceType type) { return State().GetResourceCount(type); }

inline constexpr vamra::ResourceType OWNED[] = {
    vamra::MONEY,  vamra::XP,     vamra::PRO_POINTS,    vamra::BOOSTERS,
    vamra::MEDKIT, vamra::TICKET, vamra::RARE_CONTRACT, vamra::UNIQUE_CONTRACT};
std::string Inventory();  // Level, squad and resources, in words.

void Expect(bool holds, const std::string& what);
void ExpectAllIsWell(LocalGame& game);  // No error so far, and both sides agree on what the club owns.

// All that the client knows of squad, base, quests and packs must be the same afterwards.
enum class Restarted { Client, ClientAndServer };
void RestartAndCompare(LocalGame& game, Restarted who);

}  // namespace client::story
