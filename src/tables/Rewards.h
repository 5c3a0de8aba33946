#pragma once

#include "base/Describe.h"
#include "tables/Names.h"

#include <string>
#include <vector>

namespace tables {

// The name under which a reward row gives shop packs; its amount is then the pack's id.
inline constexpr std::string_view PACK_REWARD = "PackId";

struct Range {
    int64_t Min = 0, Max = 0;

    bool IsEmpty() const { return Min == 0 && Max == 0; }
};

// A row of this league stands for one row in each league that has none of its own.
inline constexpr int EVERY_LEAGUE = -1;

// What all reward rows share: the name of a resource or of the pack marker, and how likely and how much it is.
struct RewardRow {
    std::string Type;
    float Wins = 0;              // In place of an amount: so many times what the row's league pays for a match won.
    std::vector<int64_t> Range;  // Shown in place of the amount when it has two numbers.
    float Chance = 0;
    int PackAmount = 1;  // How many such packs; never in a file, summaries count with it.

    vamra::ResourceType ResourceType() const;
    bool IsResourceType() const;  // Else it is a pack.
    tables::Range ResourceRange() const;

    void Describe(auto& d) { d("Type", Type)("Wins", Wins)("Range", Range)("Chance", Chance); }
};

struct ResourcesParameter : RewardRow {
    int64_t Amount = 0;

    ResourcesParameter() = default;
    ResourcesParameter(vamra::ResourceType type, int64_t amount) : Amount(amount) { Type = NameOf(type); }

    void Describe(auto& d) {
        RewardRow::Describe(d);
        d("Amount", Amount);
    }
};

// A coefficient or multiplier, as the table that holds it says.
struct ResourcesFloatParameter : RewardRow {
    float Amount = 0;

    void Describe(auto& d) {
        RewardRow::Describe(d);
        d("Amount", Amount);
    }
};

struct LeagueResourceParameter : ResourcesParameter {
    int League = EVERY_LEAGUE;

    void Describe(auto& d) {
        ResourcesParameter::Describe(d);
        d("League", League);
    }
};

struct StepResourcesParameter : ResourcesParameter {
    int Step = 0;

    void Describe(auto& d) {
        ResourcesParameter::Describe(d);
        d("Step", Step);
    }
};

struct DayResourcesParameter : ResourcesFloatParameter {
    int Day = 0;

    void Describe(auto& d) {
        ResourcesFloatParameter::Describe(d);
        d("Day", Day);
    }
};

// Rewards and when they apply; each table says which of the conditions it uses.
struct ConditionResourcesParam {
    int League = EVERY_LEAGUE;
    int ManagerLevel = 0, Day = 0, Place = 0, Round = 0;
    int FromManagerLevel = 0;  // In place of a row for each level: it holds until the next such row.
    std::vector<ResourcesParameter> Rewards;

    void Describe(auto& d) {
        d("League", League)("ManagerLevel", ManagerLevel)("Day", Day)("Place", Place)("Round", Round);
        d("FromManagerLevel", FromManagerLevel)("Rewards", Rewards);
    }
};

}  // namespace tables
