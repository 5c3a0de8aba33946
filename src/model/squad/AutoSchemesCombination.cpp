/*
 * Builds lineups by filling every scheme of the table with the players who may be on the field,
 * then ranks them. Assign fills one scheme greedily, Rank compares the results and keeps the top
 * ones, and FullTopSchemes caches that ranking until it is cleared or the match type changes.
 * AutoSetupTeamScheme steps through the cached ranking, one lineup per call, and writes it into
 * the formation.
 */
#include "model/squad/AutoSchemesCombination.h"

#include "app/Game.h"
#include "model/CurrentRows.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"

namespace client {

namespace {
using Assignment = AutoSchemesCombination::Assignment;

// Points at the entry in the squad's list, so it is good only while that list stays unchanged. An
// assignment copies the shared pointer and doesn't depend on it.
struct Candidate {
    const PlayerPtr* player;
    int strength;
};
using Candidates = std::vector<Candidate>;

// Who is at home on the position beats all who are not; then strength counts among the former, talent among equals.
Candidates::iterator Best(Candidates& candidates, vamra::Position position) {
    return std::ranges::max_element(candidates, {}, [position](const Candidate& candidate) {
        const Player& player = **candidate.player;
        const bool natural = player.IsNaturalOn(position);
        // Tuples compare from left to right. A natural with strength 60 beats an outsider with 90;
        // among outsiders strength reads as 0, so talent decides.
        return std::tuple(natural, natural ? candidate.strength : 0, player.Talent());
    });
}

// Takes the candidates by value, since each placed player is erased from them. Positions without a
// natural player wait for a second pass, so that nobody is spent out of place while a later
// position could use him at home.
Assignment Assign(Candidates candidates, const std::vector<vamra::Position>& positions) {
    Assignment assignment;
    const auto place = [&](Candidates::iterator candidate, vamra::Position position) {
        assignment.push_back({*candidate->player, position});
        candidates.erase(candidate);
    };
    std::vector<vamra::Position> open;
    for (const vamra::Position position : positions) {
        const auto best = Best(candidates, position);
        // With no candidates left, Best returns end(), which must be ruled out before it is
        // dereferenced.
        if (best == candidates.end() || !(*best->player)->IsNaturalOn(position)) {
            open.push_back(position);
            continue;
        }
        place(best, position);
        // The spare goalkeepers leave once the goal is filled, or the second pass could put one in
        // the field.
        if (position == vamra::GK)
            std::erase_if(candidates, [](const Candidate& candidate) { return (*candidate.player)->IsGoalkeeper(); });
    }
    // Candidates only become fewer, so nobody left is at home on these positions. If they run out,
    // the assignment stays shorter than the scheme.
    for (const vamra::Position position : open)
        if (!candidates.empty()) place(Best(candidates, position), position);
    return assignment;
}

int GetCountBestPlayer(const Assignment& assignment) {
    return static_cast<int>(std::ranges::count_if(
        assignment, [](const auto& placed) { return placed.player->IsNaturalOn(placed.position); }));
}

int GetPower(const Assignment& assignment) {
    int sum = 0;
    for (const auto& placed : assignment) sum += placed.player->Strength();
    return sum;
}

// The best first, without those that fall short of it by more than the margin.
void KeepTop(std::vector<Assignment>& assignments, int (*worth)(const Assignment&), int margin) {
    if (assignments.empty()) return;
    // Stable, so equals stay in the order they came in.
    std::ranges::stable_sort(assignments, std::greater(), worth);
    // With a best of 800 and a margin of 20, 780 stays and 779 goes. A negative margin counts as
    // 0.
    const int least = worth(assignments.front()) - std::max(margin, 0);
    std::erase_if(assignments, [&](const Assignment& assignment) { return worth(assignment) < least; });
}

std::vector<Assignment> Rank() {
    Candidates candidates;
    for (const PlayerPtr& player : Game::State().Team().TeamList())
        if (player->CanBeOnField()) candidates.push_back({&player, player->Strength()});

    std::vector<Assignment> ranking;
    for (const tables::Scheme& scheme : Game::Parameters().AutoSchemeParams.Schemes) {
        // The greedy pass depends on the order of positions. If X is at home on both A and B, and
        // the weaker Y only on A, going A, B puts X on A and leaves B open; going B, A places both
        // at home. A tie goes to the forward order.
        Assignment forward = Assign(candidates, scheme.Positions);
        Assignment backward = Assign(candidates, {scheme.Positions.rbegin(), scheme.Positions.rend()});
        ranking.push_back(std::move(GetCountBestPlayer(backward) > GetCountBestPlayer(forward) ? backward : forward));
    }
    // The count of naturals comes first with no margin, so strength is compared only among schemes
    // that are equal in it.
    KeepTop(ranking, GetCountBestPlayer, 0);
    KeepTop(ranking, GetPower, CurrentBest11DeltaOnField());
    return ranking;
}
}  // namespace

const std::vector<Assignment>& AutoSchemesCombination::FullTopSchemes() {
    const MatchType type = Game::State().MatchStatus().Type;
    // The exchange stands first so that the new type is stored in any case; behind the other test
    // it could be skipped.
    if (std::exchange(_lastMatchType, type) != type || !_fullTopSchemes) _fullTopSchemes = Rank();
    return *_fullTopSchemes;
}

void AutoSchemesCombination::AutoSetupTeamScheme(Formation& formation) {
    const std::vector<Assignment>& ranking = FullTopSchemes();
    if (ranking.empty()) return;
    // The stored index may come from a longer ranking. With 4 stored and 3 schemes now, the last
    // one, 2, is used and the next call starts at 0.
    const size_t index = std::min(_fullTopSchemesLastIndex, ranking.size() - 1);
    _fullTopSchemesLastIndex = (index + 1) % ranking.size();

    // Shared positions can be numbered only once the whole lineup is known, so it is put together
    // apart before the formation's field is replaced.
    vamra::Formation numbered;
    for (const Placed& placed : ranking[index])
        protocol::Set(*numbered.mutable_players_on_field(), placed.player->PlayerId(), placed.position);
    protocol::NumberSharedPositions(numbered);
    formation.PlayersOnField().Clear();
    for (const auto& entry : numbered.players_on_field()) formation.AddPlayerOnField(entry.key(), entry.value());
}

int AutoSchemesCombination::GetBestSchemePower() {
    return FullTopSchemes().empty() ? 0 : GetPower(FullTopSchemes().front());
}

}  // namespace client
