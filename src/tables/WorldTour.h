#pragma once

#include "tables/Rewards.h"

namespace tables {

struct WorldTourTeamItemParameters {
    int CountryID = 0;
    std::string Name;

    void Describe(auto& d) { d("CountryID", CountryID)("Name", Name); }
};
struct WorldTourTeamsNameParameters {
    std::vector<WorldTourTeamItemParameters> Teams;

    void Describe(auto& d) { d("Teams", Teams); }
};

struct WorldTourOptionsParameters {
    int64_t SkipCooldownCost = 0;  // Boosters.
    int64_t Cooldown = 0;          // Seconds after a lost bracket.

    void Describe(auto& d) { d("SkipCooldownCost", SkipCooldownCost)("Cooldown", Cooldown); }
};

struct WorldTourCountryItemParameters {
    std::string Name;
    int CountryID = 0;
    int Best11 = 0;  // The strength that it takes.
    int ZoneID = 0;
    std::string ZoneAlias;
    std::vector<ConditionResourcesParam> Rounds;  // Round 0 is the final.

    // What a file gives in place of rounds: those that all countries share pay in wins of this league; the last one
    // adds the zone's pack.
    int League = 1, PackId = 0;

    const ConditionResourcesParam* GetRound(int round) const;

    void Describe(auto& d) {
        d("Name", Name)("CountryID", CountryID)("Best11", Best11)("ZoneID", ZoneID)("ZoneAlias", ZoneAlias);
        d("Rounds", Rounds)("League", League)("PackId", PackId);
    }
};
struct WorldTourTeamsParameters {
    WorldTourOptionsParameters Options;
    std::vector<ConditionResourcesParam> Rounds;  // Of every country that has none of its own; the final comes last.
    std::vector<WorldTourCountryItemParameters> Countries;

    void AfterReading();
    void Describe(auto& d) { d("Options", Options)("Rounds", Rounds)("Countries", Countries); }
};

// The countries of the tour, in the order in which they are played.
class WorldTourParameters {
public:
    WorldTourParameters() = default;
    WorldTourParameters(const WorldTourTeamsNameParameters& teamsName, WorldTourTeamsParameters teams);

    const WorldTourOptionsParameters& Options() const { return _teams.Options; }
    const std::vector<WorldTourCountryItemParameters>& Countries() const { return _teams.Countries; }
    int CountriesCount() const { return static_cast<int>(_teams.Countries.size()); }
    const WorldTourCountryItemParameters* GetCountrisParams(int countryID) const;

    int CountryIdxInZone(int countryId) const;  // 0 also for a country that the tour does not visit.
    int CountriesCountInZone(int zoneId) const;
    int PackIdInZone(int zoneId) const;  // What the last round of the zone's last country gives; 0 for none.

private:
    WorldTourTeamsParameters _teams;
};

}  // namespace tables
