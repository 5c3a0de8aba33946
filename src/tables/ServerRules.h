#pragma once

#include "tables/Buildings.h"
#include "tables/Times.h"

namespace tables {

struct LeagueMatchRules {
    int League = 0;
    int WinElo = 0, DrawElo = 0, LoseElo = 0;
    std::vector<int> SponsorPacks;  // Weights of the packs 4, 5, 6 and 7.

    void Describe(auto& d) {
        d("League", League)("WinElo", WinElo)("DrawElo", DrawElo)("LoseElo", LoseElo)("SponsorPacks", SponsorPacks);
    }
};

// Strength of the footballers of bots' clubs at a rating; in between it rises evenly.
struct OpponentStrength {
    int Elo = 0;
    float Strength = 0;

    void Describe(auto& d) { d("Elo", Elo)("Strength", Strength); }
};

// One of the clubs offered for a match: how much stronger its eleven is, and what that makes of the rating at stake.
struct OpponentChoice {
    int Best11 = 0;
    float WinCoef = 1, LoseCoef = 1;

    void Describe(auto& d) { d("Best11", Best11)("WinCoef", WinCoef)("LoseCoef", LoseCoef); }
};

struct MatchRules {
    float DrawCoef = 0, LoseCoef = 0;  // Of what the league pays for a win.
    int FullPayMatches = 0;            // A day; further ones pay less.
    float LimitedCoef = 0;
    int SponsorPackSlots = 0;  // A win brings a pack while one is free.
    std::vector<LeagueMatchRules> Leagues;
    std::vector<OpponentStrength> Opponents;
    std::vector<OpponentChoice> Choice;

    const LeagueMatchRules* GetLeague(int league) const;
    float GetOpponentStrength(int64_t elo) const;

    void Describe(auto& d) {
        d("DrawCoef", DrawCoef)("LoseCoef", LoseCoef)("FullPayMatches", FullPayMatches)("LimitedCoef", LimitedCoef);
        d("SponsorPackSlots", SponsorPackSlots)("Leagues", Leagues)("Opponents", Opponents)("Choice", Choice);
    }
};

struct TrainingTime {
    int Level = 0;  // Up to this level.
    int64_t Seconds = 0;

    void Describe(auto& d) { d("Level", Level)("Seconds", Seconds); }
};

struct FootballerRules {
    std::vector<TrainingTime> TrainingTimes;
    int SkillPoints = 0;          // For each level, shared out among the five skills.
    int LevelBelowOpponents = 0;  // How much weaker newcomers are than the league's bots, so that training pays.
    int VeteranLoss = 0;          // What each season takes from every skill of those who are past the last age.

    int64_t GetTrainingSeconds(int level) const;

    void Describe(auto& d) {
        d("TrainingTimes", TrainingTimes)("SkillPoints", SkillPoints)("LevelBelowOpponents", LevelBelowOpponents);
        d("VeteranLoss", VeteranLoss);
    }
};

// A kind of footballer on the market: paid in money, so many wins of the league, or in boosters.
struct TransferOffer {
    int Template = 0, Weight = 0;
    float Wins = 0;
    int64_t Boosters = 0;

    void Describe(auto& d) { d("Template", Template)("Weight", Weight)("Wins", Wins)("Boosters", Boosters); }
};
struct TransferRules {
    int64_t RenewSeconds = 0;
    std::vector<TransferOffer> Offers;
    std::vector<float> TalentCoef;  // Of the price, by talent above the league's least one.

    void Describe(auto& d) { d("RenewSeconds", RenewSeconds)("Offers", Offers)("TalentCoef", TalentCoef); }
};

struct InjuryRules {
    int64_t LightSeconds = 0, HeavySeconds = 0;
    int64_t MedkitRefillSeconds = 0;  // One kit each time, up to what the medical centre holds.

    void Describe(auto& d) {
        d("LightSeconds", LightSeconds)("HeavySeconds", HeavySeconds)("MedkitRefillSeconds", MedkitRefillSeconds);
    }
};

struct NewClubRules {
    std::vector<ResourcesParameter> Resources;
    std::vector<vamra::Position> Squad;
    int Level = 0, Talent = 0, Elo = 0, BuildingSlots = 0;
    std::vector<IdLevelPair>
        Buildings;           // The first part of each complex stands as well, also where the complex doesn't.
    float StoresFilled = 0;  // From 0 to 1, so that the first collection is not hours away.

    void Describe(auto& d) {
        d("Resources", Resources)("Squad", Squad)("Level", Level)("Talent", Talent)("Elo", Elo);
        d("StoresFilled", StoresFilled)("BuildingSlots", BuildingSlots)("Buildings", Buildings);
    }
};

struct SeasonRules {
    int64_t Days = 0;
    float EloKept = 0;  // Of what a club has above its league's least rating.

    void Describe(auto& d) { d("Days", Days)("EloKept", EloKept); }
};

// The strength of a division's bots, as shares of the player's best eleven.
struct DivisionStrength {
    int Division = 0;
    float Least = 1, Most = 1;

    void Describe(auto& d) { d("Division", Division)("Least", Least)("Most", Most); }
};

struct DivisionRules {
    std::vector<DivisionStrength> Championship, ChampionsLeague;
    TimeSpan ChampionsLeagueFrom, ChampionsLeagueBefore;  // When its matches can be started each day.
    int64_t WatchSeconds = 0;                             // A match that nobody started can be joined for so long.
    int64_t PatienceSeconds = 0;                          // A match that was left is lost after so long.

    void Describe(auto& d) {
        d("Championship", Championship)("ChampionsLeague", ChampionsLeague)("ChampionsLeagueFrom", ChampionsLeagueFrom);
        d("ChampionsLeagueBefore", ChampionsLeagueBefore)("WatchSeconds", WatchSeconds);
        d("PatienceSeconds", PatienceSeconds);
    }
};

struct TournamentRules {
    int64_t SearchSeconds = 0;    // From joining to the draw.
    int64_t PauseSeconds = 0;     // From the draw, or the end of a match, to the next kick-off.
    int64_t LateSeconds = 0;      // Who comes later than this has lost.
    int64_t PatienceSeconds = 0;  // A match that was left is lost after so long.
    float NoShowChance = 0;       // Of each opponent.

    void Describe(auto& d) {
        d("SearchSeconds", SearchSeconds)("PauseSeconds", PauseSeconds)("LateSeconds", LateSeconds);
        d("PatienceSeconds", PatienceSeconds)("NoShowChance", NoShowChance);
    }
};

// The bots on the leaderboards. Below the hundredth their ratings fall as the client estimates it from `Members`.
struct LadderRules {
    int FirstElo = 0, HundredthElo = 0, Members = 0;
    int DailySwing = 0;  // Of each rating, up or down.

    void Describe(auto& d) {
        d("FirstElo", FirstElo)("HundredthElo", HundredthElo)("Members", Members)("DailySwing", DailySwing);
    }
};

// For those who come back after so many days.
struct ReturnGiftRules {
    int AwayDays = 0, ValidDays = 0;
    std::vector<ResourcesParameter> Rewards;

    void Describe(auto& d) { d("AwayDays", AwayDays)("ValidDays", ValidDays)("Rewards", Rewards); }
};

// What only the game server decides; the other tables tell the client what to expect.
struct ServerRules {
    MatchRules Match;
    FootballerRules Footballers;
    TransferRules Transfers;
    InjuryRules Injuries;
    NewClubRules NewClub;
    SeasonRules Season;
    DivisionRules Divisions;
    TournamentRules Tournaments;
    LadderRules Ladder;
    int DailyQuests = 0;
    float VipPointsForBooster = 0;
    ReturnGiftRules ReturnGift;
    std::vector<ResourcesParameter> KitCompensation;  // In place of a kit that the club has won before.

    void Describe(auto& d) {
        d("Match", Match)("Footballers", Footballers)("Transfers", Transfers)("Injuries", Injuries);
        d("NewClub", NewClub)("Season", Season)("DailyQuests", DailyQuests);
        d("VipPointsForBooster", VipPointsForBooster)("ReturnGift", ReturnGift)("KitCompensation", KitCompensation);
        d("Divisions", Divisions)("Tournaments", Tournaments)("Ladder", Ladder);
    }
};

}  // namespace tables
