#include "base/Text.h"
#include "base/Utf8.h"
#include "server/Features.h"
#include "server/competitions/Ladder.h"
#include "server/economy/Resources.h"
#include "server/matches/Bots.h"
#include "server/squad/Footballers.h"
#include "server/squad/Lineups.h"
#include "server/squad/Squad.h"

// How a club shows itself: its name, country and kit, the profile that others see, and the news for its manager.
namespace server {

using namespace vamra;

namespace {
constexpr int PALETTE = 32;

void SetName(Request& request, const std::string& name) {
    if (Trim(name).empty()) throw Refusal(TOO_SHORT_STRING, "a club needs a name");
    if (CountCharacters(name) > LONGEST_NAME) throw Refusal(TOO_LONG_STRING, "the name is too long");
    if (std::ranges::any_of(name, [](unsigned char c) { return c < ' ' || c == 0x7f; }))
        throw Refusal(BAD_REQUEST, "the name cannot be printed");
    request.details.set_display_name(name);
}

void SetCountry(Request& request, int id) {
    if (id == request.info.country_id()) return;
    const tables::Country* country = request.tables.CountriesParams.GetCountryById(id);
    if (!country || !country->UserCanSelect) throw Refusal(BAD_REQUEST, "no such country");
    request.info.set_country_id(id);
}

// The first footballers move with the club. They keep their ids and skills: the client's lineups stay good, and
// founding is no way to get another squad.
InitialTeam NameNewClub(Request& request, const GenerateTeamRequest& wish) {
    if (request.club.squad().named()) throw Refusal(BAD_REQUEST, "the club has its name");
    request.club.mutable_squad()->set_named(true);
    SetName(request, wish.display_name());
    const bool moves = wish.country_id() != request.info.country_id();
    SetCountry(request, wish.country_id());
    for (Kicker& kicker : *request.details.mutable_kickers())
        if (moves && kicker.id() <= std::ssize(request.tables.ServerRules.NewClub.Squad))
            SetOrigin(request.tables, request.dice, kicker, wish.country_id(), request.details.kickers());
    InitialTeam team;
    *team.mutable_kickers() = request.details.kickers();
    return team;
}

ResourceUpdateList Rename(Request& request, const UpdateCommonInfo& wish) {
    if (!request.club.squad().named()) throw Refusal(BAD_REQUEST, "the club has no name yet");
    if (!wish.has_display_name() && !wish.has_country_id()) throw Refusal(BAD_REQUEST, "nothing to change");
    if (wish.has_display_name()) SetName(request, wish.display_name().value());
    if (wish.has_country_id()) SetCountry(request, wish.country_id().value());
    const int renames = request.info.nicknamecount();
    ResourceUpdateList paid;
    if (renames > 0) Change(request, BOOSTERS, -request.tables.GlobalParams.NickNameRenamePrice(renames), paid);
    request.info.set_nicknamecount(renames + 1);
    return paid;
}

void SetKit(Request& request, const Tshirt& kit) {
    const tables::PlayerKitsParams& kits = request.tables.PlayerKitsParams;
    const tables::Kit* design = kits.GetKit(kit.type());
    const bool common = design && design->Visible && !kits.IsExtraKit(kit.type());
    if (!common && !std::ranges::count(request.details.extra_tshirts(), kit.type()))
        throw Refusal(BAD_REQUEST, "the club has no such kit");
    for (const int colour : {kit.primary_color(), kit.secondary_color(), kit.ternary_color()})
        if (colour < 0 || colour >= PALETTE) throw Refusal(BAD_REQUEST, "no such colour");
    *request.details.mutable_tshirt() = kit;
}

void UpdateLook(Request& request, const UpdateCommonInfo& wish) {
    if (wish.has_display_name() || wish.has_country_id()) throw Refusal(BAD_REQUEST, "renaming has its price");
    if (wish.has_t_shirt()) SetKit(request, wish.t_shirt());
    if (wish.language() != L_UNKNOWN && Language_IsValid(wish.language())) request.info.set_language(wish.language());
}

ManagerProfileInfo ProfileOf(const Request& request, const Team& team) {
    ManagerProfileInfo profile;
    profile.set_profile_id(std::abs(team.profile_id()));
    profile.set_display_name(team.name());
    profile.set_country_id(team.country_id());
    profile.set_manager_level(team.manager_level());
    profile.set_vip_level(team.vip_level());
    *profile.mutable_tshirt() = team.tshirt();
    *profile.mutable_kickers() = team.kickers();
    profile.set_best11(Best11(request.tables, team.kickers()));
    profile.set_tournament11(profile.best11());
    // Whoever was sold has left a gap: nobody's favourite is 3-3-3.
    const Formation& saved = team.formation();
    if (saved.players_on_field_size() > 0)
        profile.set_favourite_formation(protocol::FormationCode(
            saved.players_on_field_size() == 11 ? saved : BestLineup(request.tables, team.kickers())));
    profile.set_favourite_tactic(team.formation().strategy().general_tactic());
    return profile;
}

ManagerProfileInfo OwnProfile(Request& request) {
    ManagerProfileInfo profile = ProfileOf(request, OwnTeam(request));
    const ProfilePvPLeague& league = request.details.pvp_league();
    profile.set_pvp_league_level(league.league_level());
    profile.set_pvp_league_points(league.points());
    profile.set_pvp_league_win_count(league.win_count());
    profile.set_elo(league.elo());
    profile.set_max_elo(league.max_elo());
    for (const auto& won : request.details.pvp_tournaments().won_tournaments())
        protocol::Set(*profile.mutable_won_tournaments(), won.key(), won.value());
    profile.set_create_date(request.club.create_date());
    profile.set_online(true);
    profile.set_last_online_date(request.now);
    return profile;
}

// The past that would have led to a club of this strength.
ManagerProfileInfo BotProfile(const Request& request, const Team& team) {
    constexpr int STEP = 5, ELO_FOR_A_WIN = 12, WINS_A_DAY = 4;
    ManagerProfileInfo profile = ProfileOf(request, team);
    const tables::ServerRules& rules = request.tables.ServerRules;
    const int top = rules.Match.Opponents.empty() ? 0 : rules.Match.Opponents.back().Elo;
    int elo = rules.NewClub.Elo;
    while (elo < top && BotBest11(request.tables, elo) < profile.best11()) elo += STEP;
    elo = LadderElo(request.tables, team.profile_id(), request.now).value_or(elo);

    FixedDice dice(team.profile_id());
    profile.set_elo(elo);
    profile.set_max_elo(elo + dice.Between(0, 120));
    profile.set_pvp_league_level(request.tables.LeaguesParameters.GetLeagueNumberByPoints(elo));
    profile.set_pvp_league_win_count((profile.max_elo() - rules.NewClub.Elo) / ELO_FOR_A_WIN + dice.Between(1, 9));
    profile.set_create_date(request.club.create_date() - DAY_MS * (1 + profile.pvp_league_win_count() / WINS_A_DAY));
    profile.set_last_online_date(request.now - dice.Between(1, static_cast<int>(DAY_MS)));
    const double standing = static_cast<double>(profile.pvp_league_level()) /
                            static_cast<double>(request.tables.LeaguesParameters.Leagues.size());
    for (const tables::PvPTournamentParameter& cup : request.tables.PvPTournamentParameters.Tournaments) {
        int tier = 0;
        while (tier < cup.GetMaxTierNumber() && dice.Chance(standing)) ++tier;
        if (tier > 0) protocol::Set(*profile.mutable_won_tournaments(), cup.Id, tier);
    }
    return profile;
}

ManagerProfileInfo GetManagerProfile(Request& request, const Int64Value& id) {
    if (id.value() == request.details.profile_id()) return OwnProfile(request);
    const Team& opponent = request.club.matches().running().opponent();
    if (id.value() > 0 && std::abs(opponent.profile_id()) == id.value()) return BotProfile(request, opponent);
    const std::optional<BotOrder> bot = BotOf(id.value());
    if (!bot) throw Refusal(PROFILE_NOT_FOUND, "no such manager");
    return BotProfile(request, BotTeam(request.tables, *bot));
}

void ReadNotification(Request& request, const Int64Value& id) {
    auto& feed = *request.club.mutable_profile()->mutable_login_notifications()->mutable_feed();
    const auto read = std::ranges::find(feed, id.value(), &FeedNotification::id);
    if (read != feed.end()) feed.erase(read);
}
}  // namespace

void AddClubProfile(Commands& commands) {
    commands.On("generate_team", NameNewClub);
    commands.On("purchase_nickname", Rename);
    commands.On("update_common_info", UpdateLook);
    commands.On("get_manager_profile", GetManagerProfile);
    commands.On("read_notification", ReadNotification);
}

}  // namespace server
