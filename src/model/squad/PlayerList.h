#pragma once

#include "model/squad/Player.h"
#include "protocol/Records.h"

#include <span>

namespace client {

// How two footballers stand in a list: below 0 when the first comes first.
using PlayerOrder = int (*)(const Player&, const Player&);
int PlayersIdAndNumberCompare(const Player& a, const Player& b);  // By shirt number; offers of the market by their id.
int PlayersBest11Compare(const Player& a, const Player& b);       // The stronger first.
int PlayersPositionCompare(const Player& a, const Player& b);
int PlayersAgeCompare(const Player& a, const Player& b);

// Footballers in the order in which they came. A copy of the list holds the same footballers.
class PlayerList : public std::vector<PlayerPtr> {
public:
    using vector::vector;

    // A footballer for each record within `whole`; the records are not copied.
    template <class Whole>
    PlayerList(const std::shared_ptr<Whole>& whole, google::protobuf::RepeatedPtrField<vamra::Kicker>* kickers) {
        for (KickerPtr& kicker : protocol::Parts(whole, kickers))
            push_back(std::make_shared<Player>(std::move(kicker)));
    }

    PlayerList SortedList(PlayerOrder order) const;
    PlayerPtr GetById(int id) const;  // nullptr for none.
    void RemoveById(int id);
};

// The strongest goalkeeper, then the strongest others up to eleven. Eleven or fewer are given whole, by strength.
PlayerList GetBest11(const PlayerList& players);
bool ContainInBest11(int id, const PlayerList& players);

// The strengths of the best goalkeeper and the ten best others, as far as there are any.
int CalcTop(const PlayerList& players);

}  // namespace client
