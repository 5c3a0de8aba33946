/*
 * Orders footballers and picks the strongest from them. The comparisons fall back on one another
 * until shirt number or id decides, and what is still equal keeps its order through the stable
 * sort. GetBest11 and CalcTop both walk a copy sorted by strength, so the list they are given
 * stays as it is.
 */
#include "model/squad/PlayerList.h"

#include "model/squad/TransferManager.h"

#include <algorithm>

namespace client {

namespace {
constexpr size_t ELEVEN = 11;

template <class T>
int Compare(T a, T b) {
    // Gives -1, 0 or 1 without a subtraction of the values, which could overflow.
    return (a > b) - (a < b);
}
}  // namespace

int PlayersIdAndNumberCompare(const Player& a, const Player& b) {
    if (dynamic_cast<const TransferSlot*>(&a) && a.PlayerId() != b.PlayerId())
        return Compare(a.PlayerId(), b.PlayerId());
    return Compare(a.Number(), b.Number());
}

int PlayersBest11Compare(const Player& a, const Player& b) {
    // The arguments are swapped to put the stronger first: 80 against 75 compares 75 with 80 and
    // gives -1.
    const int order = Compare(b.Strength(), a.Strength());
    return order ? order : PlayersIdAndNumberCompare(a, b);
}

int PlayersPositionCompare(const Player& a, const Player& b) {
    const int order = Compare(a.Position(), b.Position());
    return order ? order : PlayersIdAndNumberCompare(a, b);
}

int PlayersAgeCompare(const Player& a, const Player& b) {
    const int order = Compare(a.Age(), b.Age());
    return order ? order : PlayersBest11Compare(a, b);
}

PlayerList PlayerList::SortedList(PlayerOrder order) const {
    PlayerList sorted = *this;
    std::ranges::stable_sort(sorted, [order](const PlayerPtr& a, const PlayerPtr& b) { return order(*a, *b) < 0; });
    return sorted;
}

PlayerPtr PlayerList::GetById(int id) const {
    const auto found = std::ranges::find(*this, id, &Player::PlayerId);
    return found == end() ? nullptr : *found;
}

void PlayerList::RemoveById(int id) {
    const auto found = std::ranges::find(*this, id, &Player::PlayerId);
    if (found != end()) erase(found);
}

PlayerList GetBest11(const PlayerList& players) {
    PlayerList best = players.SortedList(PlayersBest11Compare);
    if (best.size() <= ELEVEN) return best;
    const auto strongest = std::ranges::find_if(best, &Player::IsGoalkeeper);
    if (strongest != best.end()) {
        // Kept in a pointer of its own, because the erase below moves the elements and drops all
        // goalkeepers, him included.
        const PlayerPtr goalkeeper = *strongest;
        std::erase_if(best, std::mem_fn(&Player::IsGoalkeeper));
        best.insert(best.begin(), goalkeeper);
    }
    // Twelve footballers with four goalkeepers leave 1 + 8 = 9 here; a plain resize to eleven
    // would add two null pointers.
    best.resize(std::min(best.size(), ELEVEN));
    return best;
}

bool ContainInBest11(int id, const PlayerList& players) { return GetBest11(players).GetById(id) != nullptr; }

int CalcTop(const PlayerList& players) {
    int top = 0, goalkeepers = 1, others = 10;
    // Each counter falls with every footballer of its kind, so a second goalkeeper meets 0 and
    // adds nothing, even in a short list.
    for (const PlayerPtr& player : players.SortedList(PlayersBest11Compare))
        if ((player->IsGoalkeeper() ? goalkeepers : others)-- > 0) top += player->Strength();
    return top;
}

}  // namespace client
