#pragma once

#include "tables/Rewards.h"
#include "tables/Times.h"

namespace tables {

struct BaseOptionsParameter {
    int64_t TimeoutBeforeMatchStart = 0, TimeInStatsScreen = 0, TimeoutBeforeNextTime = 0;  // Seconds.

    void Describe(auto& d) {
        d("TimeoutBeforeMatchStart", TimeoutBeforeMatchStart)("TimeInStatsScreen", TimeInStatsScreen);
        d("TimeoutBeforeNextTime", TimeoutBeforeNextTime);
    }
};

struct BaseDivisionsParams {
    int DivisionID = 0;
    int DivisionNum = 0;  // The rank that the user sees.

    std::string DivisionNumberString() const;

    void Describe(auto& d) { d("DivisionID", DivisionID)("DivisionNum", DivisionNum); }
};

// A daily slot in which matches can be played, in UTC.
struct TimeChoiceParam {
    int id = 0;
    TimeSpan From, Before;

    std::string FromLocal() const { return ToLocalTimeOfDay(From); }
    std::string BeforeLocal() const { return ToLocalTimeOfDay(Before); }

    void Describe(auto& d) { d("id", id)("From", From)("Before", Before); }
};

struct BaseRewardsParams {
    int League = EVERY_LEAGUE;
    std::vector<ResourcesFloatParameter> Rewards;

    const ResourcesFloatParameter* GetResourcesByType(vamra::ResourceType type) const;

    void Describe(auto& d) { d("League", League)("Rewards", Rewards); }
};

struct RewardsCoefsParams {
    int Place = 0;  // The last place that the row covers.
    std::vector<ResourcesFloatParameter> Rewards;

    void Describe(auto& d) { d("Place", Place)("Rewards", Rewards); }
};

struct DivisionsParams : BaseDivisionsParams {
    int PlayersWinCount = 0, PlayersLoseCount = 0;  // So many rise and fall.
    int Members = 0;                                // The game server fills a division up to so many.
    std::vector<TimeChoiceParam> TimeChoice;
    std::vector<BaseRewardsParams> BaseRewards;
    std::vector<RewardsCoefsParams> RewardsCoefs;  // In ascending order of places.

    const BaseRewardsParams* GetBaseRewards(int league) const;

    // What a season pays in this league: one list for each row of `RewardsCoefs`.
    std::vector<std::vector<ResourcesParameter>> GetSortedRewards(int league) const;

    void AfterReading();
    void Describe(auto& d) {
        BaseDivisionsParams::Describe(d);
        d("PlayersWinCount", PlayersWinCount)("PlayersLoseCount", PlayersLoseCount)("TimeChoice", TimeChoice);
        d("Members", Members)("BaseRewards", BaseRewards)("RewardsCoefs", RewardsCoefs);
    }
};

struct ChampionshipParameters {
    BaseOptionsParameter Options;
    std::vector<DivisionsParams> Divisions;

    const DivisionsParams* GetDivision(int id) const;

    void Describe(auto& d) { d("Options", Options)("Divisions", Divisions); }
};

struct CLOptionsParameter : BaseOptionsParameter {
    int RoundWinners = 0;  // Who reaches this stage (the final is 0) counts as a winner.

    void Describe(auto& d) {
        BaseOptionsParameter::Describe(d);
        d("RoundWinners", RoundWinners);
    }
};

struct CLDivisionParams : BaseDivisionsParams {
    int StartDivision = 0;  // 1: users enter the champions league here.
    std::vector<ConditionResourcesParam> Rounds;

    const ConditionResourcesParam* PrizeByRound(int round) const;

    void Describe(auto& d) {
        BaseDivisionsParams::Describe(d);
        d("StartDivision", StartDivision)("Rounds", Rounds);
    }
};

struct ChampionsLeagueParameters {
    CLOptionsParameter Options;
    std::vector<CLDivisionParams> Divisions;

    const CLDivisionParams* GetDivision(int id) const;

    void Describe(auto& d) { d("Options", Options)("Divisions", Divisions); }
};

}  // namespace tables
