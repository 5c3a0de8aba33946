#pragma once

#include "base/Describe.h"
#include "tables/Names.h"

#include <map>
#include <vector>

namespace tables {

struct Scheme {
    std::string Name;
    std::vector<vamra::Position> Positions;  // In ascending order, as a lineup spells its own.
    std::string StringPositions;             // "GKLDCDCD...": made of them after reading.

    const std::vector<vamra::Position>& EnumPositions() const { return Positions; }

    void AfterReading();
    void Describe(auto& d) { d("Name", Name)("Positions", Positions); }
};

// The standard formations.
struct AutoSchemeParams {
    std::vector<Scheme> Schemes;

    const std::string* NameByStringPositions(std::string_view positions) const;

    void Describe(auto& d) { d("Schemes", Schemes); }
};

struct TacticRange {
    std::string Name;
    std::vector<int> Range;  // Both ends belong to it.

    void Describe(auto& d) { d("Name", Name)("Range", Range); }
};

// How well something goes with each tactic, style of play and style of passing; their sum counts.
struct TacticFit {
    std::string Scheme;
    std::vector<int> Tactics;     // In the order of the table's tactics.
    std::vector<int> GameStyles;  // TECH, COMBO, SHOOT.
    std::vector<int> PassStyles;  // SHORT, MID, LONG.
    int Pressing = 0;

    void Describe(auto& d) {
        d("Scheme", Scheme)("Tactics", Tactics)("GameStyles", GameStyles)("PassStyles", PassStyles);
        d("Pressing", Pressing);
    }
};

// What one formation and tactic is worth against another.
struct PowerForTactics {
    using Values = std::map<std::string, int, std::less<>>;

    // The three maps at the end have thousands of keys. What a file doesn't spell out there is summed up from these.
    std::vector<TacticFit> Own;                                  // A formation with its own tactic.
    std::vector<TacticFit> Enemy;                                // A tactic against that formation.
    std::map<std::string, std::vector<int>, std::less<>> Duels;  // A tactic against the enemy's, by his.

    std::vector<TacticRange> Tactics;
    int OtherFormation = 0;
    float BonusCoeff = 0, DeltaCoeff = 0;
    Values Deltas;
    std::map<std::string, Values, std::less<>> EnemyFormation, EnemyTactic;

    std::string TacticName(int tactic) const;

    void AfterReading();
    void Describe(auto& d) {
        d("Tactics", Tactics)("OtherFormation", OtherFormation)("BonusCoeff", BonusCoeff)("DeltaCoeff", DeltaCoeff);
        d("Own", Own)("Enemy", Enemy)("Duels", Duels)("Deltas", Deltas)("EnemyFormation", EnemyFormation)("EnemyTactic",
                                                                                                          EnemyTactic);
    }
};

}  // namespace tables
