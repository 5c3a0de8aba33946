#pragma once

#include "server/Commands.h"

#include <pvp.pb.h>
#include <optional>

// The other clubs. None is stored: the same id always gives the same club, at whatever strength it is asked for.
namespace server {

struct BotOrder {
    int64_t id = -1;     // Its profile id and its seed. The client lets a negative one play as guest.
    int best11 = 55;     // Met exactly, from 11 on.
    int countryId = 0;   // 0: by the id.
    std::string name{};  // Empty: by the id.
};

// An id that tells the club's strength as well, and the way back: the client asks for a manager's profile by the id
// alone, and without its sign. Whoever shows a bot under such an id has its profile answered to match.
int64_t BotId(uint32_t seed, int best11);
uint32_t BotSeed(int64_t id);
std::optional<BotOrder> BotOf(int64_t id);  // Nothing for an id that was not made so.

// Name, country, kit, strategy and scheme, without making its footballers: cheap enough for long tables.
// The rating is left to the caller.
vamra::OpponentShortInfo BotInfo(const tables::Parameters& tables, const BotOrder& order);

// The same club with eighteen footballers, whose ids no player's footballer has, and a complete lineup.
vamra::Team BotTeam(const tables::Parameters& tables, const BotOrder& order);

// The best eleven of a bot at this rating.
int BotBest11(const tables::Parameters& tables, int64_t elo);
int BotManagerLevel(const tables::Parameters& tables, int best11);

// In letters, for a player's club. Bots have longer names too.
constexpr size_t LONGEST_NAME = 16;

// A club whose name would have more letters than `longest` is called after its place alone.
std::string AnyClubName(const tables::Parameters& tables, Dice& dice, size_t longest = SIZE_MAX);
vamra::Tshirt AnyKit(const tables::Parameters& tables, Dice& dice);

}  // namespace server
