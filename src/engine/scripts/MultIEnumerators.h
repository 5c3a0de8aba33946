#pragma once

#include "engine/core/FixedList.h"

#include <optional>

namespace engine {

class CurrentStateOnField;

// Steps through a list of footballers, and after the last begins again with the first.
class FootballerIterator {
public:
    FootballerIterator() = default;

    // Walks the list itself: who joins or leaves it meanwhile counts.
    static FootballerIterator over(const FootballerList& list) { return FootballerIterator(&list, std::nullopt); }
    static FootballerIterator overCopy(const FootballerList& list) { return FootballerIterator(nullptr, list); }
    static FootballerIterator fromLast(const FootballerList& list);  // A copy, the other way round.

    FootballerOnField* next();  // nullptr when the list is empty.

private:
    FootballerIterator(const FootballerList* list, std::optional<FootballerList> copy) : _list(list), _copy(copy) {}

    const FootballerList* _list = nullptr;  // none: walks the copy.
    std::optional<FootballerList> _copy;
    size_t _next = 0;
};

// Whom the words "NextOther..." of a script name. Each use of a word takes the next one.
class MultIEnumerators {
public:
    // othersAttack and othersDefend: those without a role. Both must stay where they are.
    void setMultIEnumerators(const CurrentStateOnField& currentState, const FootballerList& othersAttack,
                             const FootballerList& othersDefend);
    // After somebody left these lists. Both begin with the first again.
    void updateOthersAttackIEnumerators(const FootballerList& othersAttack);
    void updateOthersDefendIEnumerators(const FootballerList& othersDefend);

    FootballerIterator othersAttackFromGoalkeeper;
    FootballerIterator othersDefendFromGoalkeeper;
    FootballerIterator othersAttackFromForward;
    FootballerIterator othersDefendFromForward;
    FootballerIterator othersHome;
    FootballerIterator othersGuest;
    FootballerIterator defendersAttack;
    FootballerIterator defendersDefend;
    FootballerIterator forwardsAttack;
    FootballerIterator forwardsDefend;
};

}  // namespace engine
