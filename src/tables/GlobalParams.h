#pragma once

#include "tables/Rewards.h"

namespace tables {

struct LeagueBest11Parameter {
    int Best11Delta = 0;

    void Describe(auto& d) { d("Best11Delta", Best11Delta); }
};
struct NonOptimalCompositionParameter {
    int League = 0, AutoDelta = 0;

    void Describe(auto& d) { d("League", League)("AutoDelta", AutoDelta); }
};
struct ViewsNonOptComp {
    int League = 0, Views = 0;

    void Describe(auto& d) { d("League", League)("Views", Views); }
};
struct Top100Params {
    int64_t UpdateTime = 0;  // Seconds for which a fetched list holds.
    float LocalCoef = 0;

    void Describe(auto& d) { d("UpdateTime", UpdateTime)("LocalCoef", LocalCoef); }
};
struct ReferralParams {
    int Level = 0;
    int64_t FriendReward = 0;
    std::vector<StepResourcesParameter> Rewards;  // A step is the number of invited friends.

    void Describe(auto& d) { d("Level", Level)("FriendReward", FriendReward)("Rewards", Rewards); }
};

// Values that many features share.
struct GlobalParams {
    std::vector<int64_t> NickRenamePrices;
    float CooldownCoeff = 0, CooldownDegree = 0;
    int MinCountKickers = 0;
    std::vector<LeagueBest11Parameter> NeedTrainingDelta;  // By league.
    std::vector<NonOptimalCompositionParameter> NonOptimalComposition;
    std::vector<ViewsNonOptComp> ViewsTopNonOptComp;
    Top100Params Top100;
    int SaveReplayCount = 0;
    bool Enable3DMatch = false;
    int LengthReplayDescription = 0, MinLengthReplayDescription = 0;
    ReferralParams Referral;

    int64_t NickNameRenamePrice(int renames) const;  // After so many renames.
    int CurrentLeagueBest11Delta(int league) const;
    int CurrentBest11DeltaOnField(int league) const;  // Without a row, that of the highest league; -1 without any.

    // Boosters that finish a timer with so many seconds left.
    int64_t GetBoostCost(float seconds) const;

    void Describe(auto& d) {
        d("NickRenamePrices", NickRenamePrices)("CooldownCoeff", CooldownCoeff)("CooldownDegree", CooldownDegree);
        d("MinCountKickers", MinCountKickers)("NeedTrainingDelta", NeedTrainingDelta);
        d("NonOptimalComposition", NonOptimalComposition)("ViewsTopNonOptComp", ViewsTopNonOptComp)("Top100", Top100);
        d("SaveReplayCount", SaveReplayCount)("Enable3DMatch", Enable3DMatch)("Referral", Referral);
        d("LengthReplayDescription", LengthReplayDescription);
        d("MinLengthReplayDescription", MinLengthReplayDescription);
    }
};

}  // namespace tables
