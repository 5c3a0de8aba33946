#include "protocol/StrongestEleven.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>
#include <numeric>
#include <utility>

namespace protocol {

using namespace vamra;

namespace {
constexpr int DEFENCE = LD | CD | RD | LWD | RWD, MIDFIELD = DM | LM | CM | RM | LW | AM | RW, ATTACK = LF | CF | RF;
constexpr int CENTRAL = CD | DM | CM | AM | CF, OUTFIELD = 10;

// The places are bits: five rows of left, centre and right, behind the goalkeeper's.
constexpr std::array PLACES{LD, CD, RD, LWD, DM, RWD, LM, CM, RM, LW, AM, RW, LF, CF, RF};

int Distance(Position a, Position b) {
    const int from = std::countr_zero(unsigned(a)) - 1, to = std::countr_zero(unsigned(b)) - 1;
    return std::abs(from / 3 - to / 3) + std::abs(from % 3 - to % 3);
}

// Fills the field with so many in each line.
class Field {
public:
    Field(std::span<const Candidate> candidates, int defenders, int forwards)
        : _candidates(candidates), _places(candidates.size()),
          _tried(candidates.size()), _lines{{{DEFENCE, defenders},
                                             {MIDFIELD, OUTFIELD - defenders - forwards},
                                             {ATTACK, forwards}}} {}

    // Whoever has a place keeps one, so the strongest must come first: that gives the strongest of all choices.
    void Fill(std::span<const int> order) {
        for (const int who : order) {
            if (_worth.first == OUTFIELD) return;
            std::ranges::fill(_tried, false);
            if (FindPlace(who)) Count(who, 1);
        }
        for (const int who : order)
            if (_places[who] == UNDEFINED_POSITION && (_places[who] = NearestFree(who))) Count(who, 0);
    }

    std::pair<int, int> Worth() const { return _worth; }  // Those on places of their own; everybody's strength.
    const std::vector<Position>& Places() const { return _places; }

private:
    void Count(int who, int atHome) {
        _worth.first += atHome;
        _worth.second += _candidates[who].strength;
    }

    long OnField(int places) const {
        return std::ranges::count_if(_places, [places](Position place) { return place & places; });
    }

    // Those of whom one would have to leave for a newcomer: 0 while there is room for him.
    int Blocking(Position place) const {
        if (OnField(place) >= (place & CENTRAL ? 3 : 1)) return place;
        for (const auto& [line, room] : _lines)
            if (line & place && OnField(line) >= room) return line;
        return 0;
    }

    // On one of his own, for which others may move to their second one.
    bool FindPlace(int who) {
        _tried[who] = true;
        for (const Position place : {_candidates[who].position, _candidates[who].combination}) {
            if (place == UNDEFINED_POSITION || place == GK || place == _places[who]) continue;
            const int blocking = Blocking(place);
            bool isFree = !blocking;
            for (int other = 0; other < std::ssize(_places) && !isFree; ++other)
                isFree = _places[other] & blocking && !_tried[other] && FindPlace(other);
            if (!isFree) continue;
            _places[who] = place;
            return true;
        }
        return false;
    }

    Position NearestFree(int who) const {
        const Position home = _candidates[who].position;
        Position nearest = UNDEFINED_POSITION;
        for (const Position place : PLACES)
            if (!Blocking(place) && (!nearest || Distance(place, home) < Distance(nearest, home))) nearest = place;
        return nearest;
    }

    std::span<const Candidate> _candidates;
    std::vector<Position> _places;
    std::vector<char> _tried;
    std::array<std::pair<int, int>, 3> _lines;
    std::pair<int, int> _worth;
};
}  // namespace

std::vector<Position> StrongestEleven(std::span<const Candidate> candidates) {
    std::vector<int> order(candidates.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(), [&](int who) { return candidates[who].strength; });
    const auto isKeeper = [&](int who) { return candidates[who].position == GK; };
    const auto keeper = std::ranges::find_if(order, isKeeper);
    const int inGoal = keeper == order.end() ? -1 : *keeper;
    std::erase_if(order, isKeeper);

    std::vector<Position> best(candidates.size());
    std::pair bestWorth{-1, 0};
    for (const int defenders : {4, 3, 5})
        for (const int forwards : {2, 1, 3}) {
            Field field(candidates, defenders, forwards);
            field.Fill(order);
            if (field.Worth() <= bestWorth) continue;
            bestWorth = field.Worth();
            best = field.Places();
        }
    if (inGoal >= 0) best[inGoal] = GK;
    return best;
}

}  // namespace protocol
