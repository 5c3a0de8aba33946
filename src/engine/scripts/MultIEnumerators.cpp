/*
 * Prepares the endless walks over footballers from which a script draws one after another. A walk
 * either points at a list that lives elsewhere and follows its changes, or owns a copy that stays
 * as it was. setMultIEnumerators starts all of them, and the two update methods restart those over
 * one side's footballers without a role.
 */
#include "engine/scripts/MultIEnumerators.h"

#include "engine/pitch/CurrentStateOnField.h"
#include "engine/units/FootballerOnField.h"

#include <algorithm>

namespace engine {
namespace {

FootballerIterator overDefenders(const TeamOnField& team, const FootballerList& others) {
    // A tactic without a line of defenders falls back on all without a role except the goalkeeper.
    const FootballerList& defenders = team.Line(LineType::DEFENDERS);
    if (!defenders.empty()) return FootballerIterator::over(defenders);

    FootballerList outfield;
    for (FootballerOnField* footballer : others)
        if (footballer->position != Positions::GK) outfield.push_back(footballer);
    // The filtered list ends with this function, so the walk must own a copy of it.
    return FootballerIterator::overCopy(outfield);
}

FootballerIterator overForwards(const TeamOnField& team, const FootballerList& others) {
    const FootballerList& forwards = team.Line(LineType::FORWARDS);
    // Without a line of forwards the others are taken from the back of their list.
    return forwards.empty() ? FootballerIterator::fromLast(others) : FootballerIterator::over(forwards);
}

}  // namespace

FootballerIterator FootballerIterator::fromLast(const FootballerList& list) {
    FootballerList reversed = list;
    std::reverse(reversed.begin(), reversed.end());
    return overCopy(reversed);
}

FootballerOnField* FootballerIterator::next() {
    // A walk that was never set has neither list nor copy and yields nullptr.
    const FootballerList* list = _list ? _list : _copy ? &*_copy : nullptr;
    if (!list || list->empty()) return nullptr;
    // Checked before the access, since a list walked in place may have shrunk since the last call.
    // Three footballers come as 0, 1, 2, 0; if one leaves after the third call, the next still
    // starts at 0.
    if (_next >= list->size()) _next = 0;
    return (*list)[_next++];
}

void MultIEnumerators::setMultIEnumerators(const CurrentStateOnField& currentState, const FootballerList& othersAttack,
                                           const FootballerList& othersDefend) {
    updateOthersAttackIEnumerators(othersAttack);
    updateOthersDefendIEnumerators(othersDefend);
    othersHome = FootballerIterator::over(currentState.teamHome->footballersOnField);
    othersGuest = FootballerIterator::over(currentState.teamGuest->footballersOnField);

    const TeamOnField& attack = *currentState.TeamAttack();
    const TeamOnField& defend = *attack.enemyTeam;
    defendersAttack = overDefenders(attack, othersAttack);
    defendersDefend = overDefenders(defend, othersDefend);
    forwardsAttack = overForwards(attack, othersAttack);
    forwardsDefend = overForwards(defend, othersDefend);
}

void MultIEnumerators::updateOthersAttackIEnumerators(const FootballerList& othersAttack) {
    othersAttackFromGoalkeeper = FootballerIterator::over(othersAttack);
    // This one is a snapshot, so somebody who leaves the list stays in the walk until it is made
    // anew here.
    othersAttackFromForward = FootballerIterator::fromLast(othersAttack);
}

void MultIEnumerators::updateOthersDefendIEnumerators(const FootballerList& othersDefend) {
    othersDefendFromGoalkeeper = FootballerIterator::over(othersDefend);
    othersDefendFromForward = FootballerIterator::fromLast(othersDefend);
}

}  // namespace engine
