/*
 * Passes each call on to the attack or the defence logic, whichever was set last; a new team
 * starts in defence. The back line is inversed in both, so that a later switch finds them alike.
 */
#include "engine/tactics/TeamLogic.h"

#include "engine/algorithms/Voronoi.h"
#include "engine/core/TimeGenerator.h"
#include "engine/units/FootballerOnField.h"

namespace engine {

// Both logics receive this object while it is still being built; _generator and _team are declared
// before them and so are already set.
TeamLogic::TeamLogic(TimeGenerator& generator, TeamOnField& team)
    : _generator(generator), _team(team), _attackLogic(*this, generator.CurrentState()),
      _defenceLogic(*this, generator.CurrentState()) {}

TeamLogic::~TeamLogic() = default;

void TeamLogic::setAttackLogic() {
    _attacks = true;
    iterate();
}

void TeamLogic::setDefenceLogic() {
    _attacks = false;
    iterate();
}

void TeamLogic::iterate() {
    if (_attacks)
        _attackLogic.iterate();
    else
        _defenceLogic.iterate();
}

void TeamLogic::inverseBackLine() {
    _attackLogic.inverseBackLine();
    _defenceLogic.inverseBackLine();
}

FootballerList TeamLogic::getIdleFootballers() const {
    FootballerList idle;
    for (FootballerOnField* footballer : _team.footballersOnField)
        if (footballer->hasSimpleState() && !footballer->isScripted && footballer->isStands() &&
            footballer->SlowpokeCount() == 0)
            idle.push_back(footballer);
    return idle;
}

}  // namespace engine
