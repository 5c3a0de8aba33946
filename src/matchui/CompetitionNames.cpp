#include "matchui/CompetitionNames.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "match/LastMatchInfo.h"
#include "match/replays/ReplayController.h"
#include "tables/Parameters.h"

namespace client {

namespace {
std::string DivisionNumber(const auto& divisions, int id) {
    for (const auto& division : divisions)
        if (division.DivisionID == id) return division.DivisionNumberString();
    return "?";
}
}  // namespace

CompetitionNames::CompetitionNames(const LastMatchInfo& match)
    : CompetitionNames(match.Type, match.MatchStateID, match.MatchStateStage, match.MatchStateTier) {}

CompetitionNames::CompetitionNames(const ReplayInfo& replay)
    : CompetitionNames(static_cast<MatchType>(replay.MatchType), replay.MatchStateID, replay.MatchStateStage,
                       replay.MatchStateTier) {}

CompetitionNames::CompetitionNames(MatchType type, int id, int stageNumber, int tier) {
    const tables::Parameters& all = Game::Parameters();
    const auto text = [](const std::string& key) {
        return Localization::Contains(key) ? Localization::Get(key).String : "";
    };
    const std::string round = text("tour_stage_" + ToText(stageNumber));
    if (type == MatchType::PvPLeague) {
        if (const auto* league = all.LeaguesParameters.GetLeagueParam(stageNumber)) competition = text(league->Name);
    } else if (type == MatchType::PvEChampionship) {
        competition = text("PvPChampionship");
        stage = Localization::Format("champ_division_round", DivisionNumber(all.ChampionshipParameters.Divisions, id),
                                     stageNumber + 1);
    } else if (type == MatchType::PvEWorldTour) {
        if (const auto* country = all.CountriesParams.GetCountryById(id)) competition = text(country->alias);
        stage = round;
    } else if (type == MatchType::PvPTournament) {
        if (const auto* cup = all.PvPTournamentParameters.GetTournamentParameters(id)) competition = text(cup->Name);
        stage = round + ", " + Localization::Format("tier_number", tier);
    } else if (type == MatchType::PvEChampionsLeague) {
        competition = text("PvEChampionsLeague");
        stage = Localization::Format("cl_number", DivisionNumber(all.ChampionsLeagueParameters.Divisions, id)) + ", " +
                round;
    }
}

}  // namespace client
