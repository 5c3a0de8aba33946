/*
 * Makes new footballers from dice and tables. The MakeFootballer that takes a request turns a
 * template, a league and the present squad into an order with position, talent and level; the
 * other one fills such an order in with origin, looks, skills and rarity. Perks and a second
 * position come last. Both the level and GainFor are measured against WeakestRival, so a newcomer
 * is fitted to the squad that he is made for. Skills pass between the records and this code as
 * five numbers in the order of SkillsOf.
 */
#include "server/squad/Footballers.h"

#include "tables/Looks.h"
#include "tables/Rows.h"

#include <climits>
#include <cmath>

namespace server {

using namespace vamra;
using tables::Entry;

namespace {
constexpr int TRIES_FOR_LOOKS = 4, GROWN_UP_AGE = 22, ROOM_TO_GROW = 3;
constexpr int LEAST_RIVAL = 9;  // The levels below are trained within minutes: nobody would pay for them.
constexpr double PERK_CHANCE = .6, SECOND_POSITION_CHANCE = .2;
constexpr int DEFENDERS = LD | CD | RD | LWD | RWD | DM, FORWARDS = LF | CF | RF | LW | RW;

// As often as the standard formations ask for them.
Position AnyPosition(const tables::Parameters& tables, Dice& dice) {
    // Drawing a scheme first and then a place in it makes a position likelier the more often it
    // appears: two CD among eleven places get 2 chances in 11. Without schemes it is CM.
    const auto& schemes = tables.AutoSchemeParams.Schemes;
    return schemes.empty() ? CM : AnyOf(dice, AnyOf(dice, schemes).Positions);
}

// How his points tend to fall, in the order of SkillsOf.
Skills LeaningOf(Position position) {
    // Each row adds up to 100 and its numbers are weights: of 100 points a defender's tackling
    // gets about 28, a forward's only 13.
    if (position == GK) return {21, 22, 19, 21, 17};
    if (position & DEFENDERS) return {14, 19, 17, 28, 22};
    if (position & FORWARDS) return {27, 18, 22, 13, 20};
    return {18, 25, 21, 17, 19};
}

Skills SharePoints(const tables::Parameters& tables, Dice& dice, Position position, int level) {
    const int most = tables.PlayersProgress.MaxSkill;
    Skills leaning = LeaningOf(position), skills;
    skills.fill(1);
    // The five skills start at 1, which takes 5 points off the total: 50 points leave 45 to draw.
    for (int left = level * tables.ServerRules.Footballers.SkillPoints - 5; left > 0; --left) {
        const int place = dice.Pick(leaning);
        if (place < 0) break;
        // A skill at MaxSkill loses its weight, so that no later point falls on it; when nothing
        // can be picked, the points left over are dropped.
        if (++skills[place] >= most) leaning[place] = 0;
    }
    return skills;
}

// A last name is used twice only when teammates hold the whole list. The result refers into the
// list, which must outlive it and must not be empty.
const std::string& UnusedName(Dice& dice, const std::vector<std::string>& names, const Kickers& teammates) {
    std::vector<const std::string*> unused;
    for (const std::string& name : names)
        if (!std::ranges::count(teammates, name, &Kicker::last_name_en)) unused.push_back(&name);
    return unused.empty() ? AnyOf(dice, names) : *AnyOf(dice, unused);
}

int TeamTalent(const DetailedProfile& details) {
    std::vector<int> goalkeepers, others;
    for (const Kicker& kicker : details.kickers())
        (kicker.position() == GK ? goalkeepers : others).push_back(kicker.talent());
    return tables::GetTeamTalent(goalkeepers, std::move(others));
}

int RollTalent(Request& request, const tables::PlayersTemplate& row, int league) {
    const tables::GenerationOptions& options = request.tables.PlayersGenerationParams.Options;
    const int least = Entry(options.LeagueMinTalents, league);
    const int most = std::max(Entry(options.LeagueMaxTalents, league), least);
    const int base = row.TalentDependsOnTeam ? std::max(TeamTalent(request.details), least) : least;
    const auto* above = ByWeight(request.dice, row.DistributionParameters.Talents);
    // With bounds 3 and 6, a team talent of 5 and a drawn 2 make 7, which is cut to 6.
    return std::clamp(base + (above ? above->Talent : 0), least, most);
}

int NewcomerLevel(const tables::Parameters& tables, int league) {
    const tables::ServerRules& rules = tables.ServerRules;
    const tables::League* row = tables.LeaguesParameters.GetLeagueParam(league);
    const float opponents = rules.Match.GetOpponentStrength(std::max(row ? row->MinPoints : 0, rules.NewClub.Elo));
    return std::max(static_cast<int>(std::lround(opponents)) - rules.Footballers.LevelBelowOpponents, 1);
}

// The strength that a newcomer must beat to be one of the best eleven, and stay so.
int WeakestRival(const Request& request, Position position) {
    std::vector<int> rivals;
    for (const Kicker& kicker : request.details.kickers())
        if ((kicker.position() == GK) == (position == GK))
            rivals.push_back(request.tables.PlayersProgress.GetStrength(kicker));
    const size_t places = position == GK ? 1 : 10;
    std::ranges::sort(rivals, std::greater());
    // For a goalkeeper the best one counts, for others the tenth best. With only nine outfield
    // players a place is free, and the floor of 9 applies.
    return std::max(rivals.size() < places ? 0 : rivals[places - 1], LEAST_RIVAL);
}

int HighestLevel(const tables::Parameters& tables, int talent) {
    const auto* limit =
        tables::FindRow(tables.PlayersProgress.Progress.MaxLevelForTalent, &tables::TalentLevelPair::Talent, talent);
    return limit ? limit->MaxLevel : INT_MAX;
}

// Teammates are told apart by their hair, and a youngster should look like one.
void SetLooks(Dice& dice, Kicker& kicker, const Kickers& teammates) {
    std::array<int, 6> best{};
    ptrdiff_t fewestAlike = PTRDIFF_MAX;
    for (int tries = 0; tries < TRIES_FOR_LOOKS; ++tries) {
        const tables::Looks looks = tables::AnyLooks(kicker.race(), static_cast<uint32_t>(dice.Next()));
        // Baldness under 22 costs more than sharing hair with the whole squad, so it is kept only
        // if all tries come out bald.
        const bool looksOld = looks.hair == tables::HairStyle::Bald;
        const auto alike =
            (looksOld && kicker.age() < GROWN_UP_AGE ? teammates.size() + 1 : 0) +
            std::ranges::count(teammates, looks.hair, [](const Kicker& k) { return tables::LooksOf(k).hair; });
        // std::exchange returns the old minimum, so the comparison is strict: on a tie the earlier
        // looks stay, and the first try is taken in any case.
        if (alike < std::exchange(fewestAlike, std::min(fewestAlike, alike))) best = looks.HeadParts();
    }
    kicker.mutable_head_parts()->Assign(best.begin(), best.end());
}
}  // namespace

// Above 0 he beats that rival; one who is already in the squad is measured against rivals that
// include himself.
int GainFor(const Request& request, const Kicker& kicker) {
    return request.tables.PlayersProgress.GetStrength(kicker) - WeakestRival(request, kicker.position());
}

void AddPerk(Dice& dice, Kicker& kicker) {
    std::vector<PerkType> open = PerksFor(kicker.position());
    std::erase_if(open, [&](PerkType type) { return std::ranges::count(kicker.perks(), type, &Perk::type) > 0; });
    if (open.empty()) return;
    Perk& perk = *kicker.add_perks();
    perk.set_type(AnyOf(dice, open));
    perk.set_level(1);
}

void AddSecondPosition(const tables::Parameters& tables, Dice& dice, Kicker& kicker) {
    if (kicker.position() == GK) return;
    const auto& near = tables.PlayersProgress.GetPossibleCombinations(kicker.position(), 2);
    if (!near.empty()) kicker.set_combination(AnyOf(dice, near));
}

Kicker MakeFootballer(const tables::Parameters& tables, Dice& dice, const FootballerOrder& order,
                      const Kickers& teammates) {
    Kicker kicker;
    kicker.set_position(order.position == UNDEFINED_POSITION ? AnyPosition(tables, dice) : order.position);
    // Zero in level, talent or age leaves it to this code: the first two become 1, the age is
    // drawn below StartRetirement.
    kicker.set_level(std::max(order.level, 1));
    kicker.set_talent(std::max(order.talent, 1));
    kicker.set_age(order.age > 0 ? order.age
                                 : dice.Between(tables.PlayersGenerationParams.Options.YoungestAge(),
                                                tables.PlayersProgress.Progress.StartRetirement - 1));
    // Needs the age set, since SetLooks judges baldness by it.
    SetOrigin(tables, dice, kicker, order.countryId, teammates);

    SetSkills(*kicker.mutable_skill(), kicker.position(), SharePoints(tables, dice, kicker.position(), kicker.level()));
    *kicker.mutable_base_skill() = kicker.skill();
    // Comes after base_skill is copied, for it adds the bonus to both records itself.
    SetRarity(tables, kicker, order.rarity);
    return kicker;
}

Kicker MakeFootballer(Request& request, int templateId, Position position, int league, Worth worth) {
    const tables::PlayersTemplate* row = request.tables.PlayersGenerationParams.GetTemplate(templateId);
    if (!row) throw std::runtime_error("no footballer template " + std::to_string(templateId));
    if (league < 0) league = request.details.pvp_league().league_level();
    const tables::Parameters& tables = request.tables;
    Dice& dice = request.dice;

    FootballerOrder order{.position = position, .talent = RollTalent(request, *row, league), .rarity = row->Rarity};
    // Settled here rather than in the other MakeFootballer, because WeakestRival needs it.
    if (position == UNDEFINED_POSITION) order.position = AnyPosition(tables, dice);
    const bool reinforces = worth == Worth::Reinforcement || order.rarity > 0;
    const int rival = WeakestRival(request, order.position),
              bonus = Entry(tables.PlayersProgress.BonusForRarity, order.rarity);
    // With newcomers at 20, a rival of 25 and a bonus of 4, a reinforcement gets 25 to 26 and an
    // ordinary one 22 to 26. Half the bonus is taken off here, while SetRarity later adds it to
    // each skill.
    order.level = std::max(NewcomerLevel(tables, league) + dice.Between(0, 2),
                           rival + (reinforces ? dice.Between(2, 3) - bonus / 2 : dice.Between(-3, 1)));
    if (worth == Worth::Reinforcement) {
        // With no more talent than his level needs, he stays affordable.
        order.talent = std::max(Entry(tables.PlayersGenerationParams.Options.LeagueMinTalents, league), 1);
        const int mostTalent = Entry(tables.PlayersGenerationParams.Options.LeagueMaxTalents, league);
        // For level 30 this stops at the first talent whose highest level is 33 or more, or at the
        // league's most.
        while (order.talent < mostTalent && HighestLevel(tables, order.talent) < order.level + ROOM_TO_GROW)
            ++order.talent;
    }
    // Still needed after the loop, which may stop at mostTalent, and for a rolled talent that
    // allows less.
    order.level = std::min(order.level, HighestLevel(tables, order.talent));

    Kicker kicker = MakeFootballer(tables, dice, order, request.details.kickers());
    // One place stays free for a master class, unless he has only one.
    const int places = tables.PlayersProgress.GetMaxPerks(order.rarity);
    // Three places give two tries, one gives one and none gives none; each try succeeds at
    // PERK_CHANCE.
    for (int place = 0; place < std::max(places - 1, std::min(places, 1)); ++place)
        if (dice.Chance(PERK_CHANCE)) AddPerk(dice, kicker);
    if (dice.Chance(SECOND_POSITION_CHANCE)) AddSecondPosition(tables, dice, kicker);
    return kicker;
}

void SetOrigin(const tables::Parameters& tables, Dice& dice, Kicker& kicker, int countryId, const Kickers& teammates) {
    const tables::Country* country = tables.CountriesParams.GetCountryById(countryId);
    // An unknown id means any country; with no countries at all he stays without country, name and
    // looks.
    if (!country && !tables.CountriesParams.Countries.empty()) country = &AnyOf(dice, tables.CountriesParams.Countries);
    if (!country) return;
    kicker.set_country_id(country->id);
    if (country->names.empty()) return;
    const tables::NameList* names = tables.NamesParams.GetList(AnyOf(dice, country->names));
    if (!names || names->First.empty() || names->Last.empty() || names->Races.empty()) return;
    kicker.set_first_name_en(AnyOf(dice, names->First));
    kicker.set_last_name_en(UnusedName(dice, names->Last, teammates));
    kicker.set_first_name_ru(kicker.first_name_en());
    kicker.set_last_name_ru(kicker.last_name_en());
    kicker.set_race(AnyOf(dice, names->Races));
    SetLooks(dice, kicker, teammates);
}

void SetRarity(const tables::Parameters& tables, Kicker& kicker, int rarity) {
    const int bonus = Entry(tables.PlayersProgress.BonusForRarity, rarity);
    const Skills before = SkillsOf(kicker.extra_skill(), kicker.position());
    for (Skill* record : {kicker.mutable_skill(), kicker.mutable_base_skill(), kicker.mutable_extra_skill()}) {
        Skills skills = SkillsOf(*record, kicker.position());
        // The extra skill holds the bonus in force, so only the difference is added: at skill 40,
        // extra 2 and a new bonus of 5 the skill becomes 43 and the extra 5. Setting the same
        // rarity twice changes nothing more.
        for (size_t i = 0; i < skills.size(); ++i) skills[i] += bonus - before[i];
        SetSkills(*record, kicker.position(), skills);
    }
    kicker.set_rarity(rarity);
}

const std::vector<PerkType>& PerksFor(Position position) {
    static const std::vector goalkeeper{GK_ONE_ON_ONE_MASTER, GK_PENALTY_MASTER,        GK_CORNER_MASTER,
                                        GK_FREEKICK_MASTER,   GK_KICK_FROM_GOAL_MASTER, GK_JUMP_MASTER};
    static const std::vector outfield{
        PENALTIST,          CORNER_MASTER,   FREEKICK_MASTER, TERRIBLE_SHOT,   PLAYMAKER, DRIBBLE_MASTER,
        INTERCEPTOR_MASTER, TACKLING_MASTER, SPRINTER,        STRUGGLE_MASTER, HEADER,    TARGET_MAN};
    return position == GK ? goalkeeper : outfield;
}

// Index i means the same skill here, in SetSkills and in LeaningOf, so their order must change
// together.
Skills SkillsOf(const Skill& record, Position position) {
    if (position == GK)
        return {record.one_on_one(), record.reaction(), record.gk_technical(), record.positioning(),
                record.athleticism()};
    return {record.shooting(), record.passing(), record.dribbling(), record.tackling(), record.athleticism()};
}

// Writes only the five fields of his position; the others in the record keep their values.
void SetSkills(Skill& record, Position position, const Skills& skills) {
    if (position == GK) {
        record.set_one_on_one(skills[0]);
        record.set_reaction(skills[1]);
        record.set_gk_technical(skills[2]);
        record.set_positioning(skills[3]);
    } else {
        record.set_shooting(skills[0]);
        record.set_passing(skills[1]);
        record.set_dribbling(skills[2]);
        record.set_tackling(skills[3]);
    }
    record.set_athleticism(skills[4]);
}

}  // namespace server
