#include "tables/reading/TableLoader.h"

namespace tables {

void ReadCompetitionTables(Parameters& tables, const TableLoader& load) {
    load(tables.LeaguesParameters, "pvp");
    load(tables.PvPTournamentParameters, "pvp_tournaments");
    load(tables.TouramentEventsParam, "tournamentsEvents");
    load(tables.ChampionshipParameters, "championship");
    load(tables.ChampionsLeagueParameters, "championsLeague");
    load(tables.SeasonsParams, "seasons");

    WorldTourTeamsNameParameters teamNames;
    WorldTourTeamsParameters worldTour;
    load(teamNames, "Teams");
    load(worldTour, "WorldTour");
    for (auto& country : worldTour.Countries) tables.LeaguesParameters.Fill(country.Rounds);
    tables.WorldTourParameters = {teamNames, std::move(worldTour)};
}

}  // namespace tables
