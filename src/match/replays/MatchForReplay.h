#pragma once

#include "match/TacticBalance.h"
#include "model/MatchType.h"

#include <pvp.pb.h>
#include <string>
#include <string_view>
#include <vector>

namespace client {

class BaseTeam;
class OpponentTeam;

struct TimeForReplay {
    engine::TimeNumber TimeNumber = engine::TimeNumber::FIRST_TIME;
    int64_t Seed = 0;
    Bonuses Bonus;
    bool IsGuest = true;                   // Of the opponent.
    vamra::Team PlayerTeam, OpponentTeam;  // After the first time only kit and lineup.
};

// The least from which the match engine generates a match once more, and its form in a file.
struct MatchForReplay {
    static constexpr int GENERATOR_VERSION = 18;

    // Copies the teams as they stand now: what the match does to the footballers is not part of its input.
    void AddTime(engine::TimeNumber time, const BaseTeam& user, const OpponentTeam& opponent, int64_t seed,
                 const Bonuses& bonus);

    // Both throw std::runtime_error: for a footballer without skills, and for bytes that are no replay.
    std::string Serialize() const;
    static MatchForReplay Deserialize(std::string_view bytes);

    int GeneratorVersion = GENERATOR_VERSION;
    client::MatchType MatchType = client::MatchType::None;
    int MatchStateID = 0, MatchStateStage = 0, MatchStateTier = 0;
    std::vector<TimeForReplay> AllTimes;
    float InjuryCoef = 0;
};

}  // namespace client
