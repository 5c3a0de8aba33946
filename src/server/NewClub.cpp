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
    request.details.set_display_name(AnyClubName(request.tables, request.dice, LONGEST_NAME));
    *request.details.mutable_tshirt() = AnyKit(request.tables, request.dice);
}

// A first squad is no row of equals. Level and talent count from those of the table, and the order is that of its
// squad: from the goalkeepers to the forwards.
struct Founder {
    int level, talent, age, rarity = 0;
    bool isVersatile = false;
};
constexpr Founder STAR{1, 2, 22, 1}, VETERAN{1, 0, 29, 0, true}, REGULAR{0, 0, 23}, HOPEFUL{0, 1, 20};
constexpr Founder PROSPECT{-2, 2, 17}, UNDERSTUDY{-2, 1, 18}, WEAK_SPOT{-1, 0, 24};
constexpr Founder FOUNDERS[] = {HOPEFUL, UNDERSTUDY, WEAK_SPOT, VETERAN, REGULAR, UNDERSTUDY,
                                REGULAR, WEAK_SPOT,  REGULAR,   VETERAN, HOPEFUL, PROSPECT,
                                REGULAR, PROSPECT,   WEAK_SPOT, STAR,    REGULAR, UNDERSTUDY};

void SignFirstSquad(Request& request) {
    const tables::NewClubRules& rules = request.tables.ServerRules.NewClub;
    for (size_t place = 0; place < rules.Squad.size(); ++place) {
        const Founder& kind = FOUNDERS[place % std::size(FOUNDERS)];
        const FootballerOrder order{rules.Squad[place],         rules.Level + kind.level,
                                    rules.Talent + kind.talent, kind.rarity,
                                    request.info.country_id(),  kind.age + request.dice.Between(0, 2)};
        vamra::Kicker kicker = MakeFootballer(request.tables, request.dice, order, request.details.kickers());
        if (kind.rarity > 0) AddPerk(request.dice, kicker);
        if (kind.isVersatile) AddSecondPosition(request.tables, request.dice, kicker);
        AddToSquad(request, std::move(kicker));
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
