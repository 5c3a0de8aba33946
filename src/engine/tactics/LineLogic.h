#pragma once

#include "engine/core/FixedList.h"
#include "engine/pitch/TeamOnField.h"

namespace engine {

class TeamLogic;

// One line of a defending team: its depth, its zone of the pitch, and who marks whom in it.
class LineLogic {
public:
    LineLogic(const FootballerList& footballers, LineType line, int generalTactic, TeamLogic& teamLogic);

    double requiredX = 0;

    void updateRequiredLineInDefence(double backLine, double frontLine);
    void updateActiveZone(double beginX, double endX);
    FootballerList getFreeEnemies(const FootballerList& allEnemies) const;
    // Marks the most dangerous ones and returns those left for the next line.
    FootballerList coverEnemies(const FootballerList& enemies);

private:
    static void setCoveringDefenders(const FootballerList& defenders, const FootballerList& enemies);
    static void setCovering(FootballerOnField& defender, FootballerOnField& enemy);

    const FootballerList& _footballers;  // The team's own list: it follows substitutions.
    LineType _line;
    double _beginX = 0;
    double _endX = 0;
    double _lineShiftInDefend;
    TeamLogic& _teamLogic;
};

}  // namespace engine
