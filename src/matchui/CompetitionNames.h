#pragma once

#include "model/MatchType.h"

#include <string>

namespace client {

struct LastMatchInfo;
struct ReplayInfo;

// Where a match was played, in the player's language. What the tables no longer know is left out.
struct CompetitionNames {
    explicit CompetitionNames(const LastMatchInfo& match);
    explicit CompetitionNames(const ReplayInfo& replay);

    std::string InOneLine() const { return stage.empty() ? competition : competition + ", " + stage; }

    std::string competition, stage;  // A league match has no stage.

private:
    CompetitionNames(MatchType type, int id, int stageNumber, int tier);
};

}  // namespace client
