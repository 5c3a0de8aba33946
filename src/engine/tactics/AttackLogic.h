#pragma once

#include "engine/math/Coordinates.h"

namespace engine {

class CurrentStateOnField;
class FootballerOnField;
class TeamLogic;
struct ShiftRatioKeeper;

// Keeps an attacking team in shape: moves its lines with the ball and the last defender, and sends everybody idle to
// his place.
class NewAttackLogic {
public:
    NewAttackLogic(TeamLogic& teamLogic, CurrentStateOnField& currentState);

    void iterate();          // Once for each frame.
    void inverseBackLine();  // The teams have changed ends.

private:
    void updateRequiredLinesInAttacking();
    void sendFootballersToAttack();
    Coords getAttackWaypoint(FootballerOnField& footballer, const Coords& ball, const ShiftRatioKeeper& keeper) const;

    TeamLogic& _teamLogic;
    CurrentStateOnField& _currentState;
    double _backLineInAttack;
};

}  // namespace engine
