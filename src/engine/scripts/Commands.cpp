#include "engine/scripts/Commands.h"

#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/formula/PitchVocabulary.h"
#include "engine/math/Geometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/units/FootballerOnField.h"
#include "engine/units/State.h"

#include <stdexcept>

namespace engine {

namespace {

// Where the men of a wall stand, on the pitch. They fill the half of the line next to its first end.
std::vector<Coords> getWallPositions(const CurrentStateOnField& pitch, const Line& wall) {
    const Coords begin{wall.x1, wall.y1}, end{wall.x2, wall.y2};
    const double width = Configuration::getFootballerWidth();
    std::vector<Coords> positions;
    for (int place = GMath::Floor(Geometry::calcDistance(begin, end) / width); int(positions.size()) < place; --place)
        positions.push_back(pitch.inverseCoords(Geometry::setSegmentLength(end, begin, width * place)));
    return positions;
}

}  // namespace

const ScriptLanguage& scriptLanguage() {
    static const ScriptLanguage language = [] {
        ScriptLanguage words{{}, pitchVocabulary()};
        for (const auto add :
             {addWaitingCommands, addRoleCommands, addFigureCommands, addPlacingCommands, addMovingCommands,
              addUnitStateCommands, addBallCommands, addKickCommands, addEventCommands, addSceneCommands})
            add(words.commands);
        return words;
    }();
    return language;
}

void takeOver(Unit& unit) {
    unit.isScripted = true;
    if (unit.asFootballer()) unit.setState(SimpleState());
}

void forEachInWall(TriggersMultsManager& manager, const MultFunctionParameters& wallLine,
                   const MultFunctionParameters& role,
                   const std::function<void(FootballerOnField&, const Coords&)>& action) {
    const auto figure = manager.requireFigure(wallLine);
    const Line* wall = dynamic_cast<const Line*>(figure.get());
    if (!wall) throw std::runtime_error("A wall needs a line");

    const std::vector<Coords> positions = getWallPositions(manager.CurrentState(), *wall);
    const UnitList units = manager.getUnitsByRole(role);
    for (size_t i = 0; i < positions.size() && i < units.size(); ++i) {
        FootballerOnField* footballer = units[i]->asFootballer();
        if (!footballer) throw std::runtime_error("The referee can't stand in a wall");
        manager.removeFromOthersDefend(*footballer, false);
        footballer->isScripted = true;
        action(*footballer, positions[i]);
    }
    manager.MultEnumerators().othersDefendFromGoalkeeper = FootballerIterator::over(manager.OthersDefend());
}

Coords3d getRandomPlaceIn(TriggersMultsManager& manager, const Figure& figure) {
    return manager.CurrentState().inverseCoords(figure.getRandomCoords(manager.Random()));
}

}  // namespace engine
