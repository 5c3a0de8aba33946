#pragma once

#include "tables/Actions.h"
#include "tables/Championship.h"
#include "tables/Prizes.h"

namespace tables {

struct League {
    int LeagueNumber = 0;  // 0 is the tutorial's.
    std::string Name;
    int MinPoints = 0;                        // The rating from which a club plays in it.
    int BaseTalent = 0;                       // Least talent on its transfer market.
    std::vector<ResourcesParameter> Rewards;  // For a match won.

    void Describe(auto& d) {
        d("LeagueNumber", LeagueNumber)("Name", Name)("MinPoints", MinPoints)("BaseTalent", BaseTalent);
        d("Rewards", Rewards);
    }
};

struct LeaguesParameters {
    std::vector<League> Leagues;

    const League* GetLeagueParam(int idx) const;
    int GetLeagueNumberByPoints(int64_t points) const;

    // What a row gives in a league, whether it tells an amount or wins.
    int64_t GetAmount(const ResourcesParameter& reward, int league) const;

    // Other tables: rows for the other leagues in place of one that names none, amounts in place of wins.
    void Fill(std::vector<LeagueResourceParameter>& rows) const;
    void Fill(std::vector<ConditionResourcesParam>& rows) const;
    void Fill(std::vector<BaseRewardsParams>& rows) const;

    void Describe(auto& d) { d("Leagues", Leagues); }

private:
    float GetWins(vamra::ResourceType type, float wins, int league) const;
    template <class Row>
    void AddEveryLeague(std::vector<Row>& rows) const;
};

// What a season's end pays by final place.
struct SeasonsParams {
    int64_t MinElo = 0;
    PrizeParams Prize;

    std::string GetPlaceRangeByIndex(int index) const;  // "1", "2-3", "4-10", "10+".

    void Describe(auto& d) { d("MinElo", MinElo)("Prize", Prize); }
};

struct MarathonThresholdParam {
    int Score = 0;
    std::vector<LeagueResourceParameter> Rewards;

    const LeagueResourceParameter* GetCurrentLeagueReward(int league) const;

    void Describe(auto& d) { d("Score", Score)("Rewards", Rewards); }
};

struct MarathonParam {
    int Id = 0;
    std::string Name, Banner, Background, UIStyle, PointsAlias;
    std::vector<MarathonThresholdParam> Thresholds;
    std::vector<int> PointsForActions;

    // The game server's side: what each of these points is for, and when the marathon runs.
    std::vector<Action> Actions;
    Moment Start;
    int Days = 0, RepeatDays = 0;

    void Describe(auto& d) {
        d("Id", Id)("Name", Name)("Banner", Banner)("Background", Background)("UIStyle", UIStyle);
        d("PointsAlias", PointsAlias)("Thresholds", Thresholds)("PointsForActions", PointsForActions);
        d("Actions", Actions)("Start", Start)("Days", Days)("RepeatDays", RepeatDays);
    }
};

struct MarathonParams {
    std::vector<MarathonParam> Marathons;

    const MarathonParam* GetParamById(int id) const;

    void Describe(auto& d) { d("Marathons", Marathons); }
};

}  // namespace tables
