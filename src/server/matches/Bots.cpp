#include "server/matches/Bots.h"

#include "base/Utf8.h"
#include "server/squad/Footballers.h"
#include "server/squad/Lineups.h"
#include "tables/Rows.h"

#include <cmath>

namespace server {

using namespace vamra;

namespace {
enum Stream { CLUB = 1, SCHEME, FOOTBALLER, LEVELS };  // Apart, so that one choice never shifts another.
constexpr int FIRST_FOOTBALLER_ID = 1'000'000'001;
constexpr int64_t STRENGTHS = 4096, BOT_MARK = STRENGTHS << 32;
constexpr int KIT_COLOURS = 12;
constexpr int STRENGTH_FOR_A_RARITY = 22;  // A club's stars are one rarity better for each so much strength.
constexpr double AT_HOME = 0.7;            // The share of footballers from the club's own country.
constexpr Position BENCH[] = {GK, CD, LD, CM, RM, AM, CF};

const tables::Scheme& SchemeOf(const tables::Parameters& tables, int64_t id) {
    if (tables.AutoSchemeParams.Schemes.empty()) throw std::runtime_error("no schemes to play in");
    FixedDice dice(id, SCHEME);
    return AnyOf(dice, tables.AutoSchemeParams.Schemes);
}

Strategy AnyStrategy(Dice& dice) {
    Strategy strategy;
    strategy.set_general_tactic(5 * dice.Between(5, 15));
    strategy.set_pass_style(100 * dice.Between(2, 4));
    strategy.set_play_style(100 * dice.Between(5, 7));
    strategy.set_pressing(dice.Chance(0.3));
    return strategy;
}

// Uneven, each at least 1, with exactly this sum.
std::vector<int> ShareStrength(int64_t id, int sum, int count) {
    sum = std::max(sum, count);
    std::vector<int> strengths;
    for (int i = 0; i < count; ++i) strengths.push_back((sum + i) / count);
    FixedDice dice(id, LEVELS);
    for (int moves = 4 + sum / 20; moves > 0; --moves) {
        int& from = strengths[dice.Between(0, count - 1)];
        int& to = strengths[dice.Between(0, count - 1)];
        if (from <= 1) continue;
        --from;
        ++to;
    }
    return strengths;
}

int TalentFor(const tables::Parameters& tables, int level) {
    int talent = 1;
    for (const tables::TalentLevelPair& row : tables.PlayersProgress.Progress.MaxLevelForTalent) {
        talent = row.Talent;
        if (row.MaxLevel >= level) break;
    }
    return talent;
}

void AddFootballer(const tables::Parameters& tables, Team& team, Position position, int strength) {
    const tables::PlayersProgress& progress = tables.PlayersProgress;
    const int place = team.kickers_size();
    FixedDice dice(team.profile_id(), FOOTBALLER, place);
    FootballerOrder order{.position = position, .countryId = dice.Chance(AT_HOME) ? team.country_id() : 0};
    order.rarity = std::clamp(strength / STRENGTH_FOR_A_RARITY - dice.Between(0, 1), 0, progress.Limits.BestRarity);
    const bool hasPerk = progress.GetMaxPerks(order.rarity) > 0;
    order.level = strength - tables::Entry(progress.BonusForRarity, order.rarity) -
                  (hasPerk ? tables::Entry(progress.BonusForPerkLevel, 0) : 0);
    order.talent = TalentFor(tables, order.level);

    Kicker made = MakeFootballer(tables, dice, order, team.kickers());
    Kicker& kicker = *team.add_kickers() = std::move(made);
    kicker.set_id(FIRST_FOOTBALLER_ID + place);
    kicker.set_number(place + 1);
    if (!hasPerk) return;
    Perk& perk = *kicker.add_perks();
    perk.set_type(AnyOf(dice, PerksFor(position)));
    perk.set_level(1);
}
}  // namespace

int64_t BotId(uint32_t seed, int best11) {
    return -(BOT_MARK + seed * STRENGTHS + std::clamp<int64_t>(best11, 11, STRENGTHS - 1));
}

uint32_t BotSeed(int64_t id) { return static_cast<uint32_t>((std::abs(id) - BOT_MARK) / STRENGTHS); }

std::optional<BotOrder> BotOf(int64_t id) {
    if (id > 0) id = -id;
    if (id > -BOT_MARK || id <= -2 * BOT_MARK) return std::nullopt;
    return BotOrder{.id = id, .best11 = static_cast<int>(-id % STRENGTHS)};
}

OpponentShortInfo BotInfo(const tables::Parameters& tables, const BotOrder& order) {
    FixedDice dice(order.id, CLUB);
    OpponentShortInfo info;
    info.set_id(order.id);
    info.set_team_name(AnyClubName(tables, dice));
    if (!tables.CountriesParams.Countries.empty())
        info.set_country_id(AnyOf(dice, tables.CountriesParams.Countries).id);
    if (!order.name.empty()) info.set_team_name(order.name);
    if (order.countryId != 0) info.set_country_id(order.countryId);
    info.set_best11(std::max(order.best11, 11));
    info.set_tournament11(info.best11());
    *info.mutable_tshirt() = AnyKit(tables, dice);
    *info.mutable_strategy() = AnyStrategy(dice);

    Formation shape;
    for (const Position position : SchemeOf(tables, order.id).Positions)
        shape.add_players_on_field()->set_value(position);
    info.set_short_formation(protocol::FormationCode(shape));
    return info;
}

Team BotTeam(const tables::Parameters& tables, const BotOrder& order) {
    const OpponentShortInfo info = BotInfo(tables, order);
    Team team;
    team.set_profile_id(order.id);
    team.set_name(info.team_name());
    team.set_country_id(info.country_id());
    *team.mutable_tshirt() = info.tshirt();
    team.set_manager_level(BotManagerLevel(tables, info.best11()));

    const tables::Scheme& scheme = SchemeOf(tables, order.id);
    const auto strengths = ShareStrength(order.id, info.best11(), static_cast<int>(scheme.Positions.size()));
    for (size_t i = 0; i < strengths.size(); ++i) AddFootballer(tables, team, scheme.Positions[i], strengths[i]);
    // Nobody on the bench is better than a starter, so that the best eleven is the one that plays.
    const int weakest = *std::ranges::min_element(strengths);
    for (const Position position : BENCH) AddFootballer(tables, team, position, weakest);

    *team.mutable_formation() = LineupIn(tables, team.kickers(), scheme);
    team.mutable_formation()->mutable_key()->set_source(COMMON_MATCH_BUILDER);
    *team.mutable_formation()->mutable_strategy() = info.strategy();
    return team;
}

int BotBest11(const tables::Parameters& tables, int64_t elo) {
    return static_cast<int>(std::lround(11 * tables.ServerRules.Match.GetOpponentStrength(elo)));
}

int BotManagerLevel(const tables::Parameters& tables, int best11) {
    return std::clamp(best11 / 18, 1, std::max(tables.ManagerProgress.ManagerLevelParmCount(), 1));
}

std::string AnyClubName(const tables::Parameters& tables, Dice& dice, size_t longest) {
    const tables::NamesParams& names = tables.NamesParams;
    if (names.Clubs.empty() || names.Places.empty()) return {};
    std::string name = AnyOf(dice, names.Clubs);
    const std::string& place = AnyOf(dice, names.Places);
    const size_t gap = name.find("{0}");
    if (gap != std::string::npos) name.replace(gap, 3, place);
    return CountCharacters(name) <= longest ? name : place;
}

Tshirt AnyKit(const tables::Parameters& tables, Dice& dice) {
    const auto& designs = tables.PlayerKitsParams.PlayersKits.BaseKits;
    Tshirt kit;
    kit.set_type(designs.empty() ? 0 : AnyOf(dice, designs).Id);
    kit.set_primary_color(dice.Between(0, KIT_COLOURS - 1));
    kit.set_secondary_color((kit.primary_color() + dice.Between(1, KIT_COLOURS - 1)) % KIT_COLOURS);
    kit.set_ternary_color(dice.Between(0, KIT_COLOURS - 1));
    return kit;
}

}  // namespace server
