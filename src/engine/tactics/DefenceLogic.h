#pragma once

#include "engine/tactics/LineLogic.h"

#include <vector>

namespace engine {

class CurrentStateOnField;

// Keeps a defending team in shape: places its lines between ball and goal, lets each mark the attackers in its zone,
// and sends everybody else to his place.
class NewDefenceLogic {
public:
    NewDefenceLogic(TeamLogic& teamLogic, CurrentStateOnField& currentState);

    void iterate();          // Once for each frame.
    void inverseBackLine();  // The teams have changed ends.

private:
    double getRequiredBackLine() const;
    double getRequiredFrontLine() const;
    void updateActiveZones();
    void coverEnemies();
    void sendFootballersToDefence();

    TeamLogic& _teamLogic;
    CurrentStateOnField& _currentState;
    double _backLineInDefend;
    std::vector<LineLogic> _lineLogics;  // Of the lines that had footballers when the time began.
};

}  // namespace engine
