#pragma once

#include "tables/Rewards.h"

namespace tables {

struct LeagueMatchRules {
    int League = 0;
    int WinElo = 0, DrawElo = 0, LoseElo = 0;
    std::vector<int> SponsorPacks;  // Weights of the packs 4, 5, 6 and 7.

    void Describe(Description& d) {
        d("League", League)("WinElo", WinElo)("DrawElo", DrawElo)("LoseElo", LoseElo)("SponsorPacks", SponsorPacks);
    }
};

// Strength of the footballers of bots' clubs at a rating; in between it rises evenly.
struct OpponentStrength {
    int Elo = 0;
    float Strength = 0;

    void Describe(Description& d) { d("Elo", Elo)("Strength", Strength); }
};

struct MatchRules {
    float DrawCoef = 0, LoseCoef = 0;  // Of what the league pays for a win.
    float SponsorPackChance = 0;       // After a win, while a slot is free.
    int SponsorPackSlots = 0;
    std::vector<LeagueMatchRules> Leagues;
    std::vector<OpponentStrength> Opponents;

    const LeagueMatchRules* GetLeague(int league) const;
    float GetOpponentStrength(int64_t elo) const;

    void Describe(Description& d) {
        d("DrawCoef", DrawCoef)("LoseCoef", LoseCoef)("SponsorPackChance", SponsorPackChance);
        d("SponsorPackSlots", SponsorPackSlots)("Leagues", Leagues)("Opponents", Opponents);
    }
};

struct TrainingTime {
    int Level = 0;  // Up to this level.
    int64_t Seconds = 0;

    void Describe(Description& d) { d("Level", Level)("Seconds", Seconds); }
};

// How dear a footballer is on the market: in wins of the league, by his talent above the league's least one.
struct TransferRules {
    int64_t RenewSeconds = 0;
    std::vector<float> Wins;
    float BoostersChance = 0;  // Such an offer is a rare footballer, paid in boosters.
    std::vector<int64_t> Boosters;
    int LevelBelowOpponents = 0;  // So many levels weaker than the league's bots, so that training stays worthwhile.

    void Describe(Description& d) {
        d("RenewSeconds", RenewSeconds)("Wins", Wins)("BoostersChance", BoostersChance)("Boosters", Boosters);
        d("LevelBelowOpponents", LevelBelowOpponents);
    }
};

struct InjuryRules {
    int64_t LightSeconds = 0, HeavySeconds = 0;
    int64_t MedkitRefillSeconds = 0;

    void Describe(Description& d) {
        d("LightSeconds", LightSeconds)("HeavySeconds", HeavySeconds)("MedkitRefillSeconds", MedkitRefillSeconds);
    }
};

struct NewClubRules {
    std::vector<ResourcesParameter> Resources;
    std::vector<vamra::Position> Squad;
    int Level = 0, Talent = 0, Elo = 0, BuildingSlots = 0;

    void Describe(Description& d) {
        d("Resources", Resources)("Squad", Squad)("Level", Level)("Talent", Talent)("Elo", Elo);
        d("BuildingSlots", BuildingSlots);
    }
};

// What only the game server decides; the other tables tell the client what to expect.
struct ServerRules {
    MatchRules Match;
    std::vector<TrainingTime> TrainingTimes;
    TransferRules Transfers;
    InjuryRules Injuries;
    NewClubRules NewClub;
    int64_t SeasonDays = 0;
    int DailyQuests = 0;

    int64_t GetTrainingSeconds(int level) const;

    void Describe(Description& d) {
        d("Match", Match)("TrainingTimes", TrainingTimes)("Transfers", Transfers)("Injuries", Injuries);
        d("NewClub", NewClub)("SeasonDays", SeasonDays)("DailyQuests", DailyQuests);
    }
};

}  // namespace tables
