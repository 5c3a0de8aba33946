/*
 * Prepares the world tour's countries and answers questions about their rounds and zones.
 * AfterReading first gives countries without rounds the shared ones; the constructor then takes
 * the finished tables and fills in names. The zone queries depend on the order of the list of
 * countries.
 */
#include "tables/WorldTour.h"

#include "tables/Rows.h"

namespace tables {

const ConditionResourcesParam* WorldTourCountryItemParameters::GetRound(int round) const {
    return FindRow(Rounds, &ConditionResourcesParam::Round, round);
}

// Each country gets its own copy of the shared rounds, so the league and pack set below don't
// reach the others.
void WorldTourTeamsParameters::AfterReading() {
    for (auto& country : Countries) {
        const bool shared = country.Rounds.empty();
        if (shared) country.Rounds = Rounds;
        for (auto& round : country.Rounds) round.League = country.League;  // Else there would be one for each league.
        // Only shared rounds get the zone's pack added, since a country's own rounds list their
        // rewards themselves. The check for empty Rounds also protects back() below.
        if (!shared || Rounds.empty() || country.PackId == 0) continue;
        auto& pack = country.Rounds.back().Rewards.emplace_back();
        pack.Type = PACK_REWARD;
        pack.Amount = country.PackId;
    }
}

WorldTourParameters::WorldTourParameters(const WorldTourTeamsNameParameters& teamsName, WorldTourTeamsParameters teams)
    : _teams(std::move(teams)) {
    // A country that the list of names lacks keeps the name it was read with.
    for (auto& country : _teams.Countries)
        if (const auto* named = FindRow(teamsName.Teams, &WorldTourTeamItemParameters::CountryID, country.CountryID))
            country.Name = named->Name;
}

const WorldTourCountryItemParameters* WorldTourParameters::GetCountrisParams(int countryID) const {
    return FindRow(_teams.Countries, &WorldTourCountryItemParameters::CountryID, countryID);
}

// Counts the countries of the same zone that come earlier in the list: with zones 1, 2, 1, 2 the
// fourth country gets 1.
int WorldTourParameters::CountryIdxInZone(int countryId) const {
    const auto* wanted = GetCountrisParams(countryId);
    int index = 0;
    for (const auto& country : _teams.Countries) {
        if (&country == wanted) return index;
        index += wanted && country.ZoneID == wanted->ZoneID;
    }
    return 0;
}

int WorldTourParameters::CountriesCountInZone(int zoneId) const {
    return static_cast<int>(std::count_if(_teams.Countries.begin(), _teams.Countries.end(),
                                          [&](const auto& country) { return country.ZoneID == zoneId; }));
}

int WorldTourParameters::PackIdInZone(int zoneId) const {
    // Searching from the back finds the zone's last country, whose last round holds the pack. If
    // that round gives none, earlier rounds and countries are not tried.
    const auto last = std::find_if(_teams.Countries.rbegin(), _teams.Countries.rend(),
                                   [&](const auto& country) { return country.ZoneID == zoneId; });
    if (last == _teams.Countries.rend() || last->Rounds.empty()) return 0;
    for (const auto& reward : last->Rounds.back().Rewards)
        if (!reward.IsResourceType() && reward.Amount >= 1) return static_cast<int>(reward.Amount);
    return 0;
}

}  // namespace tables
