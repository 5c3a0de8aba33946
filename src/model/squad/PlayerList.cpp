#include "model/squad/PlayerList.h"

#include "model/squad/TransferManager.h"
#include "protocol/StrongestEleven.h"

#include <algorithm>

namespace client {

namespace {
template <class T>
int Compare(T a, T b) {
    return (a > b) - (a < b);
}
}  // namespace

int PlayersIdAndNumberCompare(const Player& a, const Player& b) {
    if (dynamic_cast<const TransferSlot*>(&a) && a.PlayerId() != b.PlayerId())
        return Compare(a.PlayerId(), b.PlayerId());
    return Compare(a.Number(), b.Number());
}

int PlayersBest11Compare(const Player& a, const Player& b) {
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

PlayerList GetBest11(const PlayerList& players, MatchType competition) {
    PlayerList fit;
    for (const PlayerPtr& player : players)
        if (player->IsFitFor(competition)) fit.push_back(player);
    PlayerList best;
    for (int i = 0; const vamra::Position place : PlacesOfStrongest(fit)) {
        if (place != vamra::UNDEFINED_POSITION) best.push_back(fit[i]);
        ++i;
    }
    best = best.SortedList(PlayersBest11Compare);
    std::ranges::stable_partition(best, &Player::IsGoalkeeper);
    return best;
}

std::vector<vamra::Position> PlacesOfStrongest(const PlayerList& players) {
    std::vector<protocol::Candidate> candidates;
    for (const PlayerPtr& player : players)
        candidates.push_back({player->Kicker().position(), player->Kicker().combination(), player->Strength()});
    return protocol::StrongestEleven(candidates);
}

bool ContainInBest11(int id, const PlayerList& players) { return GetBest11(players).GetById(id) != nullptr; }

int CalcTop(const PlayerList& players, MatchType competition) {
    int top = 0;
    for (const PlayerPtr& player : GetBest11(players, competition)) top += player->Strength();
    return top;
}

}  // namespace client
