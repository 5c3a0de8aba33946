/*
 * Puts a squad on the positions of a scheme, sums up its strength and checks lineups against the
 * squad. LineupIn and BestLineup both build on Place, so a scheme is judged by the same choice of
 * men that it then gets. Place hands out pointers into the squad, which must stay unchanged until
 * the Formation holds the ids. CheckLineup goes the other way: it takes a finished Formation and
 * throws a Refusal at the first fault.
 */
#include "server/squad/Lineups.h"

#include "server/squad/Footballers.h"

#include <bit>
#include <numeric>
#include <set>

namespace server {

using namespace vamra;

namespace {
constexpr size_t TAKERS = 3;  // Of each set piece.

// The kicker points into the squad and is null until Place finds somebody for the position.
struct Placed {
    const Kicker* kicker;
    Position position;
};

bool IsNatural(const Kicker& kicker, Position position) {
    return kicker.position() == position || kicker.combination() == position;
}

// First everybody who finds his own position, then the strongest of the others; spare goalkeepers last.
std::vector<Placed> Place(const tables::Parameters& tables, const Kickers& squad, const tables::Scheme& scheme) {
    std::vector<const Kicker*> free;
    for (const Kicker& kicker : squad) free.push_back(&kicker);
    // Goalkeepers sort behind everybody else, however strong, since false is less than true. Equal
    // men keep the squad's order.
    std::ranges::stable_sort(free, std::greater(), [&](const Kicker* kicker) {
        return std::pair(kicker->position() != GK, tables.PlayersProgress.GetStrength(*kicker));
    });
    std::vector<Placed> field;
    for (const Position position : scheme.Positions) field.push_back({nullptr, position});
    // Say two goalkeepers of 60 and 50 are the only ones who can keep goal. The first round puts
    // the 60 there; the second takes men from the front of the list, so it reaches the 50 only
    // when nobody else is free.
    for (const bool anybody : {false, true})
        for (Placed& place : field) {
            if (place.kicker) continue;
            const auto found =
                std::ranges::find_if(free, [&](const Kicker* k) { return anybody || IsNatural(*k, place.position); });
            if (found == free.end()) continue;
            place.kicker = *found;
            free.erase(found);
        }
    // A squad smaller than the scheme leaves places open. They are dropped here, so callers may
    // follow each pointer without a check.
    std::erase_if(field, [](const Placed& place) { return !place.kicker; });
    return field;
}

void ChooseTakers(std::vector<Placed> field, TeamRoles& roles) {
    // The field is a copy, because it is cut down here and sorted anew for each skill.
    std::erase_if(field, [](const Placed& place) { return place.position == GK; });
    const auto best = [&](auto skill, std::initializer_list<google::protobuf::RepeatedField<int>*> lists) {
        // For corners, two lists of three take the six best passers: the first, third and fifth go
        // left, the second, fourth and sixth right. Penalties have one list and get the three best
        // shooters in order.
        std::ranges::stable_sort(field, std::greater(), [&](const Placed& p) { return (p.kicker->skill().*skill)(); });
        // Dealt in turn, since nobody takes a set piece from both sides.
        for (size_t i = 0; i < std::min(TAKERS * lists.size(), field.size()); ++i)
            lists.begin()[i % lists.size()]->Add(field[i].kicker->id());
    };
    best(&Skill::passing, {roles.mutable_corner_left(), roles.mutable_corner_right()});
    best(&Skill::shooting, {roles.mutable_free_kick_left(), roles.mutable_free_kick_right()});
    best(&Skill::shooting, {roles.mutable_penalty_shooters()});
}

void Require(bool sound, const char* fault) {
    if (!sound) throw Refusal(BAD_REQUEST, std::string("lineup: ") + fault);
}

// A lineup that was never given a strategy has zeros.
void CheckStrategy(const Strategy& strategy) {
    Require(strategy.general_tactic() >= 0 && strategy.general_tactic() <= 100, "no such tactic");
    Require(std::set{0, 200, 300, 400}.contains(strategy.pass_style()), "no such style of passing");
    Require(std::set{0, 500, 600, 700}.contains(strategy.play_style()), "no such style of play");
}
}  // namespace

int Best11(const tables::Parameters& tables, const Kickers& squad) {
    int goalkeeper = 0;
    std::vector<int> others;
    for (const Kicker& kicker : squad) {
        const int strength = tables.PlayersProgress.GetStrength(kicker);
        if (kicker.position() == GK)
            goalkeeper = std::max(goalkeeper, strength);
        else
            others.push_back(strength);
    }
    std::ranges::sort(others, std::greater());
    // Drops everybody beyond the ten strongest, or fills up with zeros: a goalkeeper of 50 and two
    // others of 40 and 30 make 120.
    others.resize(10);
    return std::accumulate(others.begin(), others.end(), goalkeeper);
}

bool MayPlay(const Kicker& kicker, int64_t now, MatchType type) {
    // A heavy injury bars him until it is cleared, even when its time is over. A light one stops
    // counting as soon as its time has come.
    if (kicker.injury() == HEAVY || (kicker.injury() == LIGHT && kicker.injury_update_time() > now)) return false;
    // The suspension is a set of bits, one or more for the kinds of match that he must miss.
    return (kicker.disqual() & type) == 0;
}

Formation LineupIn(const tables::Parameters& tables, const Kickers& squad, const tables::Scheme& scheme) {
    Formation lineup;
    const std::vector<Placed> field = Place(tables, squad, scheme);
    for (const Placed& place : field)
        protocol::Set(*lineup.mutable_players_on_field(), place.kicker->id(), place.position);
    protocol::NumberSharedPositions(lineup);
    for (const Kicker& kicker : squad)
        if (!protocol::Find(lineup.players_on_field(), kicker.id())) lineup.add_players_in_reserve(kicker.id());
    ChooseTakers(field, *lineup.mutable_roles());
    Strategy& strategy = *lineup.mutable_strategy();
    // CheckStrategy accepts these values, so a lineup made here can be saved back.
    strategy.set_general_tactic(50);
    strategy.set_pass_style(300);
    strategy.set_play_style(600);
    return lineup;
}

Formation BestLineup(const tables::Parameters& tables, const Kickers& squad) {
    const tables::Scheme none, *best = &none;
    // Pairs compare by men on natural positions first, then by strength: 10 and 500 beat 9 and
    // 600. The -1 lets the first scheme win even with an empty squad, and on a tie the earlier
    // scheme stays.
    std::pair bestWorth{-1, 0};
    for (const tables::Scheme& scheme : tables.AutoSchemeParams.Schemes) {
        std::pair worth{0, 0};
        for (const Placed& place : Place(tables, squad, scheme)) {
            worth.first += IsNatural(*place.kicker, place.position);
            worth.second += tables.PlayersProgress.GetStrength(*place.kicker);
        }
        if (worth > bestWorth) std::tie(best, bestWorth) = std::pair(&scheme, worth);
    }
    return LineupIn(tables, squad, *best);
}

void CheckLineup(const Formation& lineup, const Kickers& squad) {
    std::set<int> ours;
    for (const Kicker& kicker : squad) ours.insert(kicker.id());
    const auto allOurs = [&](const auto& ids) {
        // Repeated ids would pass the second test, so the length is limited as well.
        return ids.size() <= squad.size() && std::ranges::all_of(ids, [&](int id) { return ours.contains(id); });
    };
    Require(lineup.players_on_field_size() <= 11, "more than eleven");
    int goalkeepers = 0;
    for (const auto& entry : lineup.players_on_field()) {
        Require(ours.contains(entry.key()), "a stranger on the field");
        // The primary part of a position must be exactly one bit; zero and mixtures are refused.
        Require(Position_IsValid(entry.value()) && std::has_single_bit(unsigned(protocol::Primary(entry.value()))),
                "no such position");
        goalkeepers += entry.value() == GK;
    }
    Require(goalkeepers <= 1, "two in the goal");
    Require(allOurs(lineup.players_in_reserve()), "a stranger on the bench");
    for (const auto* takers : protocol::RoleLists(lineup.roles()))
        Require(allOurs(*takers), "a stranger takes set pieces");
    Require(lineup.substitutions_size() <= squad.size(), "too many substitutions");
    CheckStrategy(lineup.strategy());
}

Formation& SavedLineup(Request& request, FormationSource source) {
    for (Formation& lineup : *request.info.mutable_formations())
        if (lineup.key().source() == source) return lineup;
    // The source is set at once, so that the next call finds this lineup instead of adding a
    // second.
    Formation& lineup = *request.info.add_formations();
    lineup.mutable_key()->set_source(source);
    return lineup;
}

}  // namespace server
