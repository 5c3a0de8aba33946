/*
 * Sets units down at a place at once, where the moving commands would send them there. The place
 * comes from a tactic, a fixed word, a figure or the unit's own waypoint, and putTo carries it
 * out. Figures belong to the frame of the script, so routines that work with them directly convert
 * by inverseCoords before they place anybody. As in the moving commands, the manager supplies
 * units, figures and random numbers, and a dictionary entry makes each routine known to the
 * parser.
 */
#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/units/FootballerOnField.h"

#include <optional>

namespace engine {

namespace {

// Where he belongs by his team's tactic. Nothing for other words, and for the referee.
std::optional<Coords> getTacticPlace(const TriggersMultsManager& manager, Unit& unit, const std::string& word) {
    // The words are compared as text, letter case included, because they are not among the fixed
    // words. The places are taken without the shift that the moving commands add for attack and
    // defence.
    const FootballerOnField* footballer = unit.asFootballer();
    if (!footballer) return std::nullopt;
    const TacticPositions& places = footballer->tacticPositions;
    if (word == "AttackPosition") return places.attackCoords;
    if (word == "DefendPosition") return places.defendCoords;
    if (word == "StartPosition")
        return &footballer->team == manager.CurrentState().TeamAttack() ? places.startAttackCoords
                                                                        : places.startDefendCoords;
    return std::nullopt;
}

Coords getPlace(TriggersMultsManager& manager, const MultFunctionParameters& place) {
    if (place.enumParameter == MultFunctionsEnum::UnderTribune)
        return manager.Generator().Config().UnderTribune().getRandomCoords(manager.Random()).Coords2d();
    if (place.enumParameter == MultFunctionsEnum::StoredBallCoords)
        return manager.CurrentState().ball.StoredCoords().Coords2d();
    // Whatever is not one of the two words above has to name a figure.
    return getRandomPlaceIn(manager, *manager.requireFigure(place)).Coords2d();
}

void placeAt(Unit& unit, const Coords& place) {
    unit.putTo(place);
    takeOver(unit);
}

void PutUnitsTo(TriggersMultsManager& manager, MultArguments args) {
    forEachUnit(manager, args, 1, [&](Unit& unit) {
        unit.isScripted = true;
        const auto tacticPlace = getTacticPlace(manager, unit, args[0].stringParameter);
        // Worked out for each unit: a tactic word puts everyone at his own place, and a figure is
        // drawn from anew each time. The referee has no tactic place and goes on to getPlace.
        unit.putTo(tacticPlace ? *tacticPlace : getPlace(manager, args[0]));
    });
}

void PutUnitsToNearestPoint(TriggersMultsManager& manager, MultArguments args) {
    const CurrentStateOnField& pitch = manager.CurrentState();
    const auto figure = manager.requireFigure(args[0]);
    forEachUnit(manager, args, 1, [&](Unit& unit) {
        // Read from the inside: the unit's place goes into the frame of the script, the nearest
        // point is found there, and the result is turned back to the pitch.
        placeAt(unit, pitch.inverseCoords(figure->getNearestPoint(pitch.inverseCoords(unit.coords))));
    });
}

void PutUnitsToWall(TriggersMultsManager& manager, MultArguments args) {
    // There is no speed here, so the second argument already belongs to the wall. The instant
    // state shows them standing in it without a way to run first.
    forEachInWall(manager, args[0], args[1], [](FootballerOnField& footballer, const Coords& place) {
        footballer.putTo(place);
        footballer.SetInstantState(InstantUnitState::IDLE_WALL);
    });
}

void PutAllUnitsToCurrentWaypoint(TriggersMultsManager& manager, MultArguments) {
    CurrentStateOnField& pitch = manager.CurrentState();
    for (const TeamOnField* team : {pitch.teamHome.get(), pitch.teamGuest.get()})
        for (FootballerOnField* footballer : team->footballersOnField) placeAt(*footballer, footballer->Waypoint());
    // The referee belongs to neither team's list and needs a line of his own.
    placeAt(pitch.referee, pitch.referee.Waypoint());
}

void PushOut(TriggersMultsManager& manager, MultArguments args) {
    if (args.size() == 0) return;
    const CurrentStateOnField& pitch = manager.CurrentState();
    const auto figure = manager.requireFigure(args[0]);
    // Whether he has to give way is judged by his waypoint, while the push starts from where he
    // stands. If the waypoint is outside the figure, he is simply put there.
    forEachUnit(manager, args, 1, [&](Unit& unit) {
        // Towards the goal that is attacked.
        placeAt(unit, pitch.isCoordsInFigure(*figure, unit.Waypoint())
                          ? pitch.pushOutCoordsFromFigure(*figure, unit.coords, Geometry::GOAL_IN_SCRIPT_FRAME.Center)
                          : unit.Waypoint());
    });
}

void PushOutAndInvolveTo(TriggersMultsManager& manager, MultArguments args) {
    constexpr int MAX_DRAWS = 100;
    forEachUnit(manager, args, 2, [&](Unit& unit) {
        const auto forbidden = manager.requireFigure(args[0]);
        const auto target = manager.requireFigure(args[1]);
        Coords place;
        // Draws until a place lies outside the forbidden figure. The limit keeps the loop finite
        // when that figure covers the whole target; then the last draw is used although it lies
        // inside. With half of the target covered, about two draws are enough on average.
        for (int i = 0; i < MAX_DRAWS; ++i) {
            place = target->getRandomCoords(manager.Random()).Coords2d();
            if (!forbidden->isCoordsIn(place)) break;
        }
        // Turned only now, because both figures were asked in the frame of the script. The field
        // limits apply to the place on the pitch and so come last.
        place = manager.CurrentState().inverseCoords(place);
        Geometry::putCoordsToFieldLimits(place);
        placeAt(unit, place);
    });
}

}  // namespace

void addPlacingCommands(MultFunctionsDict& commands) {
    // The quoted words are what scripts write. A routine can be renamed freely, but a changed key
    // makes parseMult reject every script that uses the old one.
    commands.insert({
        {"PutUnitsTo", PutUnitsTo},
        {"PutUnitsToNearestPoint", PutUnitsToNearestPoint},
        {"PutUnitsToWall", PutUnitsToWall},
        {"PutAllUnitsToCurrentWaypoint", PutAllUnitsToCurrentWaypoint},
        {"PushOut", PushOut},
        {"PushOutAndInvolveTo", PushOutAndInvolveTo},
    });
}

}  // namespace engine
