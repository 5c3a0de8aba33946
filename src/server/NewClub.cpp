#include "server/Features.h"
#include "server/economy/Resources.h"
#include "server/matches/Bots.h"
#include "server/squad/Footballers.h"
#include "server/squad/Lineups.h"
#include "server/squad/Squad.h"

// What a club starts with. Its squad is there at once, since market and opponents are measured by it; the player sees
// it when he has given the club a name in place of the made-up one.
namespace server {

namespace {
void FoundClub(Request& request) {
    const tables::NewClubRules& rules = request.tables.ServerRules.NewClub;
    request.info.set_manager_level(1);
    for (const auto& resource : rules.Resources) Change(request, resource.ResourceType(), resource.Amount);

    vamra::ProfilePvPLeague& league = *request.details.mutable_pvp_league();
    league.set_elo(rules.Elo);
    league.set_max_elo(rules.Elo);
    league.set_league_level(request.tables.LeaguesParameters.GetLeagueNumberByPoints(rules.Elo));

    std::vector<int> countries;
    for (const tables::Country& country : request.tables.CountriesParams.Countries)
        if (country.UserCanSelect) countries.push_back(country.id);
    if (!countries.empty()) request.info.set_country_id(AnyOf(request.dice, countries));
    request.details.set_display_name(AnyClubName(request.tables, request.dice));
    *request.details.mutable_tshirt() = AnyKit(request.tables, request.dice);
}

void SignFirstSquad(Request& request) {
    const tables::NewClubRules& rules = request.tables.ServerRules.NewClub;
    for (const vamra::Position position : rules.Squad) {
        const FootballerOrder order{position, rules.Level, rules.Talent, 0, request.info.country_id()};
        AddToSquad(request, MakeFootballer(request.tables, request.dice, order, request.details.kickers()));
    }
    vamra::Formation lineup = BestLineup(request.tables, request.details.kickers());
    for (const auto source : {vamra::TEAM_BUILDER, vamra::COMMON_MATCH_BUILDER}) {
        lineup.mutable_key()->set_source(source);
        SavedLineup(request, source) = lineup;
    }
}
}  // namespace

void AddNewClub(Commands& commands) {
    commands.ForNewClub(FoundClub);
    commands.ForNewClub(SignFirstSquad);
}

}  // namespace server
