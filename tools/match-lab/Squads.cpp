/*
 * Makes up teams for a match from a plan and a seed, and later brings a lineup up to date with
 * what happened in play. MakeOrder starts one row of dice and hands it by reference through each
 * step: scheme, levels, skill points, perks. The order of the draws is therefore part of the
 * result: a draw added, dropped or moved changes all that comes after it for the same seed.
 * FollowTime changes such an order in place, and both end by numbering those who share a position.
 */
#include "Squads.h"

#include <algorithm>
#include <array>
#include <map>
#include <numeric>
#include <random>
#include <stdexcept>

namespace lab {
namespace {

using namespace engine;
using enum Positions;
using Dice = std::mt19937;  // Without distributions: theirs are other numbers on another platform.

// Each list must name eleven positions, since MakeOrder walks them with the eleven levels and
// checks no bounds. Schemes are drawn by their place in the map, which is sorted by name, so a new
// one changes what old seeds draw.
const std::map<std::string, std::vector<Positions>> SCHEMES = {
    {"4-4-2", {GK, LD, CD, CD, RD, LM, CM, CM, RM, CF, CF}},
    {"4-3-3", {GK, LD, CD, CD, RD, CM, CM, CM, LF, CF, RF}},
    {"4-2-3-1", {GK, LD, CD, CD, RD, DM, DM, LW, AM, RW, CF}},
    {"4-1-2-1-2", {GK, LD, CD, CD, RD, DM, LM, RM, AM, CF, CF}},
    {"3-5-2", {GK, CD, CD, CD, LWD, RWD, CM, CM, AM, CF, CF}},
    {"5-4-1", {GK, LD, CD, CD, CD, RD, LM, CM, CM, RM, CF}},
};
constexpr std::array BENCH{GK, CD, LD, DM, CM, RM, CF};

using Skills = std::array<Skill, 5>;
// The order here and in KEEPER_SKILLS is that of the columns in LeaningAt: points are matched to
// skills by place alone.
constexpr Skills OUTFIELD_SKILLS{Skill::TACKLING, Skill::PASSING, Skill::SHOOTING, Skill::TECHNICAL,
                                 Skill::ATHLETICISM};
constexpr Skills KEEPER_SKILLS{Skill::ONE_ON_ONE, Skill::REACTION, Skill::GK_TECHNICAL, Skill::POSITIONING,
                               Skill::ATHLETICISM};
constexpr std::array KEEPER_PERKS{Perk::GK_ONE_ON_ONE_MASTER, Perk::GK_PENALTY_MASTER,        Perk::GK_CORNER_MASTER,
                                  Perk::GK_FREEKICK_MASTER,   Perk::GK_KICK_FROM_GOAL_MASTER, Perk::GK_JUMP_MASTER};

// Of a hundred points, how many tend to go to each of his five skills. As the game server makes footballers.
std::array<int, 5> LeaningAt(Positions position) {
    // Each row adds up to a hundred. The comparisons lean on the order in which Positions are
    // declared, and AM is named so that it gets the last row and not that of the forwards.
    if (position == GK) return {21, 22, 19, 21, 17};
    if (position <= RWD) return {28, 19, 14, 17, 22};
    if (position >= LW && position != AM) return {13, 18, 27, 22, 20};
    return {17, 25, 18, 21, 19};
}

// Everybody starts with one point in each skill, and five more for each level above the first are
// drawn one by one. The mean of the five is thus exactly the level: at level 31 there are 5 + 150
// = 155 points, 31 for each skill. At level 100 the points run out just as the last skill is full,
// so the sum of the leanings is not zero while there is still something to draw.
std::array<int, 5> SharePoints(Positions position, int level, Dice& dice) {
    constexpr int POINTS_FOR_A_LEVEL = 5, MAX_SKILL = 100;
    std::array<int, 5> leaning = LeaningAt(position), points{1, 1, 1, 1, 1};
    for (int left = (std::min(level, MAX_SKILL) - 1) * POINTS_FOR_A_LEVEL; left > 0; --left) {
        int lot = int(dice() % uint32_t(std::accumulate(leaning.begin(), leaning.end(), 0)));
        // Walks the leanings until the lot falls within one. For a keeper a lot of 50 leaves 29
        // after the first skill and 7 after the second, which is below 19, so the third gets the
        // point.
        size_t skill = 0;
        while (lot >= leaning[skill]) lot -= leaning[skill++];
        // A full skill no longer takes part: with a leaning of zero the walk steps over it, and
        // the next lot is drawn from a smaller sum.
        if (++points[skill] == MAX_SKILL) leaning[skill] = 0;
    }
    return points;
}

void GivePerks(Footballer& footballer, const TeamPlan& plan, Dice& dice) {
    const auto suits = [&](Perk perk) {
        // The count is 0 or 1, so keepers' perks suit only the keeper and the others only outfield
        // men.
        return std::ranges::count(KEEPER_PERKS, perk) == (footballer.Position() == GK);
    };
    const Perk drawn = Perk(dice() % int(Perk::NONE));
    const int level = 1 + int(dice() % 3);
    // The dice are asked before the perk is, so each man uses up three draws here whether or not
    // he gets anything. A planned perk thus leaves the draws of the others as they were.
    if (dice() % 2 == 0 && suits(drawn)) footballer.setPerkLevel(drawn, level);
    if (plan.perk && suits(*plan.perk)) footballer.setPerkLevel(*plan.perk, 3);
}

FootballerPtr MakeFootballer(Positions position, int level, const TeamPlan& plan, Dice& dice) {
    // The position is set first because GivePerks asks the footballer for it.
    const auto footballer = std::make_shared<Footballer>();
    footballer->SetPosition(position);
    const std::array<int, 5> points = SharePoints(position, level, dice);
    const Skills& skills = position == GK ? KEEPER_SKILLS : OUTFIELD_SKILLS;
    // The ten points of the plan come on top of the shared ones, so no other skill pays for them.
    // A man whose five skills do not include the planned one gets nothing.
    for (size_t i = 0; i < skills.size(); ++i)
        footballer->setSkill(skills[i], points[i] + (plan.skill == skills[i] ? 10 : 0));
    GivePerks(*footballer, plan, dice);
    return footballer;
}

std::vector<int> LevelsOfEleven(int strength, Dice& dice) {
    std::vector<int> levels;
    // Shares the strength without losing a remainder: 332 gives nine men level 30 and two level
    // 31.
    for (int i = 0; i < 11; ++i) levels.push_back((strength + i) / 11);
    // Moves single levels between men drawn by lot, which keeps the sum. Nobody gives away his
    // last level, and a man drawn as both giver and taker stays as he was.
    for (int i = 0; i < 22; ++i) {
        int& giver = levels[dice() % 11];
        int& taker = levels[dice() % 11];
        if (giver > 1) --giver, ++taker;
    }
    return levels;
}

// Of those who share a position each gets his index.
void NumberPositions(const std::vector<FootballerPtr>& lineup) {
    // Grouped by primary position, because the men may still carry an index from an earlier
    // numbering.
    std::map<Positions, std::vector<Footballer*>> sharing;
    for (const FootballerPtr& footballer : lineup)
        sharing[Position::GetPrimaryPosition(footballer->CurrentPositionOnField())].push_back(footballer.get());
    // Two men at CD become the first and second of two. When one of them leaves, the next
    // numbering gives the other the plain CD again.
    for (const auto& [position, men] : sharing)
        for (int i = 0, count = int(men.size()); i < count; ++i)
            men[i]->SetCurrentPositionOnField(count == 1 ? position : Position::Generate(position, i + 1, count));
}

std::vector<FootballerPtr> BestAt(Skill skill, std::vector<FootballerPtr> footballers) {
    // Stable, so that men of equal skill stay in lineup order and a seed gives the same takers
    // everywhere.
    std::ranges::stable_sort(footballers, std::greater(),
                             [&](const FootballerPtr& man) { return man->getSkill(skill); });
    footballers.resize(3);
    return footballers;
}

}  // namespace

Order MakeOrder(const TeamPlan& plan, TeamType team, int seed) {
    Dice dice(uint32_t(seed) * 2 + uint32_t(team));
    // Drawn even when the plan names a scheme, so that naming one does not shift the later draws.
    auto scheme = std::next(SCHEMES.begin(), int(dice() % SCHEMES.size()));
    if (!plan.scheme.empty()) scheme = SCHEMES.find(plan.scheme);
    if (scheme == SCHEMES.end()) throw std::runtime_error("No scheme is called " + plan.scheme);

    Order order(team);
    order.BestEleven = plan.strength;
    order.Tactic = plan.tactic;
    int number = 0;
    // Numbers run on from the eleven to the bench, 1 to 11 and then 12 to 18. The hundreds in the
    // id keep the two teams apart.
    const auto add = [&](std::vector<FootballerPtr>& list, Positions position, int level) {
        list.push_back(MakeFootballer(position, level, plan, dice));
        list.back()->SetNumber(++number);
        list.back()->SetFootballerId(number + 100 * int(team));
    };
    const std::vector<int> levels = LevelsOfEleven(plan.strength, dice);
    for (size_t i = 0; i < levels.size(); ++i) {
        add(order.FirstTeam, scheme->second[i], levels[i]);
        order.FirstTeam.back()->SetCurrentPositionOnField(scheme->second[i]);
    }
    // A twelfth instead of an eleventh makes the bench a little weaker: 27 against a mean of 30
    // for a strength of 330.
    for (const Positions position : BENCH) add(order.Substitutes, position, plan.strength / 12);
    NumberPositions(order.FirstTeam);

    order.LeftCornerList = order.RightCornerList = BestAt(Skill::PASSING, order.FirstTeam);
    order.LeftFreekickList = order.RightFreekickList = order.PenaltyList = BestAt(Skill::SHOOTING, order.FirstTeam);
    return order;
}

void FollowTime(Order& order, const Statistics& stats) {
    for (const auto& [off, on] : stats.Substitutions) {
        const auto place = std::ranges::find(order.FirstTeam, off);
        // Whoever is not in this eleven, perhaps because he was replaced in an earlier call, is
        // passed over.
        if (place == order.FirstTeam.end()) continue;
        on->SetCurrentPositionOnField(off->CurrentPositionOnField());
        *place = on;
        std::erase(order.Substitutes, on);
    }
    // Comes after the substitutions, so that a man who came on and was then sent off is already in
    // the lineup and can be taken out.
    for (const auto* gone : {&stats.RedCardFootballers, &stats.SeriousInjuredFootballers})
        for (const FootballerPtr& footballer : *gone) std::erase(order.FirstTeam, footballer);
    NumberPositions(order.FirstTeam);
}

std::string PositionName(const Footballer& footballer) {
    for (const auto& [name, position] : Names(Positions()))
        if (position == footballer.Position()) return std::string(name);
    return {};
}

}  // namespace lab
