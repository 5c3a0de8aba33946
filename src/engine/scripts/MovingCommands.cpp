/*
 * Gives units of a match their ways and jumps on the order of a script line. A routine reads its
 * arguments by position, finds the units through the manager and sets a trajectory, a state or
 * both. Most of the running is planned in one go when the command runs: the whole way is handed to
 * the unit, which follows it afterwards. Units are marked as scripted or handed to takeOver along
 * with it. addMovingCommands puts the routines into the dictionary in which parseMult looks up the
 * first word of a line.
 */
#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"
#include "engine/units/State.h"

#include <stdexcept>

namespace engine {

namespace {

void InvolveUnitsTo(TriggersMultsManager& manager, MultArguments args) {
    // The units begin at the third argument, behind place and speed. The waypoint is asked for
    // inside the loop, once for each unit, so they need not share one target.
    forEachUnit(manager, args, 2, [&](Unit& unit) {
        unit.setTrajectoryToWaypoint(manager.getNewWaypoint(args), args[1].floatParameter);
        takeOver(unit);
    });
}

void InvolveUnitsToNearestPoint(TriggersMultsManager& manager, MultArguments args) {
    const CurrentStateOnField& pitch = manager.CurrentState();
    const auto figure = manager.requireFigure(args[0]);
    forEachUnit(manager, args, 2, [&](Unit& unit) {
        // The figure lies in the frame of the script, the unit on the pitch. inverseCoords leads
        // into that frame and, applied again, back out of it, so both calls are needed.
        const Coords place = figure->getNearestPoint(pitch.inverseCoords(unit.coords));
        unit.setTrajectoryToWaypoint(pitch.inverseCoords(place), args[1].floatParameter);
        takeOver(unit);
    });
}

// Arguments 0 and 2 name the two units, argument 4 the gap. The waypoint must be asked for before
// the loop, which reads the running speeds that this call sets.
void InvolveUnitsToMeetingPoint(TriggersMultsManager& manager, MultArguments args) {
    const double gap = args[4].floatParameter;
    const Coords meeting = manager.getNewWaypoint(args);  // Sets their speeds too.
    for (const size_t name : {0, 2}) {
        Unit& unit = manager.requireUnit(args[name]);
        // A negative length shortens the segment, so each stops short of the meeting point. From 0
        // to a meeting at 10 with a gap of 0.5 he halts at 9.5; two who come from opposite sides
        // end 1 apart.
        const Coords stop = Geometry::extendSegmentOnLength(unit.coords, meeting, -gap);
        unit.setTrajectory(Geometry::getTrajectoryWithFixedSpeed(unit.coords, stop, unit.RunningSpeed()));
        takeOver(unit);
    }
}

void InvolveUnitsToWall(TriggersMultsManager& manager, MultArguments args) {
    forEachInWall(manager, args[0], args[2], [&](FootballerOnField& footballer, const Coords& place) {
        footballer.setTrajectoryToWaypoint(place, args[1].floatParameter);
        footballer.setState(InWallState(footballer));
    });
}

void UnitGoToBall(TriggersMultsManager& manager, MultArguments args) {
    constexpr double BEFORE_BALL = 0.4, NEAR_SQUARED = 0.4;
    const Ball& ball = manager.CurrentState().ball;
    Unit* unit = manager.getUnitByName(args[0]);
    // An unknown unit, the owner of the ball or a line without a speed makes the command do
    // nothing instead of failing.
    if (!unit || unit == ball.OwnerUnit() || args.size() < 2) return;

    Coords target = ball.Coords().Coords2d();
    // The distance is compared squared, so 0.4 stands for a length of about 0.63. Farther away he
    // stops 0.4 before the ball: from a distance of 2 he goes 1.6. As 0.63 is more than 0.4, the
    // shortened way can't point backwards.
    if (GMath::Greater(Geometry::calcDistanceToCompare(unit->coords, target), NEAR_SQUARED))
        target = Geometry::extendSegmentOnLength(unit->coords, target, -BEFORE_BALL);
    unit->setTrajectoryToWaypoint(target, args[1].floatParameter);

    // For a resting ball the way just set is enough. For a moving one he gets ToBallState in place
    // of takeOver, so the scripted mark is set by hand.
    if (ball.isZeroSpeed()) {
        takeOver(*unit);
        return;
    }
    unit->isScripted = true;
    unit->setState(ToBallState(manager.Generator(), *unit));
}

// Nothing for a word that names no place of his.
std::optional<Coords> getTacticPlace(const TriggersMultsManager& manager, const FootballerOnField& footballer,
                                     MultFunctionsEnum word) {
    const TacticPositions& places = footballer.tacticPositions;
    switch (word) {
        case MultFunctionsEnum::ATTACK:
            return places.attackCoords + places.shiftFromPositionCoords;
        case MultFunctionsEnum::DEFEND:
            return places.defendCoords + places.shiftFromPositionCoords;
        case MultFunctionsEnum::START:
            // The side is told by comparing addresses of teams. Unlike the two places above, the
            // starting places get no shift.
            return &footballer.team == manager.CurrentState().TeamAttack() ? places.startAttackCoords
                                                                           : places.startDefendCoords;
        default:
            return std::nullopt;
    }
}

void GoToPositions(TriggersMultsManager& manager, MultArguments args) {
    const MultFunctionsEnum where = args[0].enumParameter;
    forEachUnit(manager, args, 2, [&](Unit& unit) {
        std::optional<Coords> place;
        if (where == MultFunctionsEnum::UnderTribune)
            place = manager.getNewWaypoint(args);
        else if (const FootballerOnField* footballer = unit.asFootballer())
            place = getTacticPlace(manager, *footballer, where);
        // Without a place, as for a referee with a tactic word, the old trajectory stays, but he
        // is taken over all the same.
        if (place) unit.setTrajectoryToWaypoint(*place, args[1].floatParameter);
        takeOver(unit);
    });
}

// Pairs of a place and the number of frames in which he gets there; SHOCK in place of a place: he stands.
UnitTrajectory drawRoute(TriggersMultsManager& manager, const Unit& unit, MultArguments args) {
    // The first point is where he stands now, so the route holds one point more than it has
    // frames.
    UnitTrajectory route{{unit.coords, unit.Speed()}};
    for (size_t i = 1; i < args.size(); i += 2) {
        const double frames = args[i + 1].floatParameter;
        // Checked before the division below, which a zero would spoil; the upper bound also limits
        // how many points one pair can add.
        if (frames < 1 || frames > TimeGenerator::MAX_ITERATIONS)
            throw std::runtime_error("A way can't take " + nameOf(args[i + 1]) + " frames");
        Coords step;
        // Measured from the end of the route so far, so every pair continues the one before. From
        // 10 to 16 in 3 frames the step is 2 and the points are 12, 14 and 16.
        if (args[i].enumParameter != MultFunctionsEnum::SHOCK)
            step = (manager.getNewWaypoint(args.only(i)) - route.back().Coords) / frames;
        for (int frame = 0; frame < frames; ++frame) route.push_back({route.back().Coords + step, step});
    }
    return route;
}

void GoByRoute(TriggersMultsManager& manager, MultArguments args) {
    for (Unit* unit : manager.getUnitsByRole(args[0])) {
        unit->isScripted = true;
        unit->setTrajectory(drawRoute(manager, *unit, args));
        // The count of steps without the starting point: a route of 3 frames has 4 points and
        // gives 3.
        unit->SetSlowpokeCount(int(unit->Trajectory().size()) - 1);
    }
}

void ContinueRunning(TriggersMultsManager& manager, MultArguments args) {
    Unit* unit = manager.getUnitByName(args[0]);
    if (!unit) return;
    const double speed = args[1].floatParameter;
    // Must come before the waypoint is worked out, as that reads RunningSpeed.
    unit->setRunningSpeed(speed);
    // Rounded down and one added: 2.5 gives 3 frames, and 3 gives 4. At a running speed of 0.2 the
    // first would put the waypoint 0.6 ahead.
    const int frames = GMath::Floor(args[2].floatParameter) + 1;
    unit->setTrajectoryToWaypoint(unit->coords + unit->MoveDirection() * (unit->RunningSpeed() * frames), speed);
}

void JumpToBall(TriggersMultsManager& manager, MultArguments args) {
    FootballerOnField& footballer = manager.requireFootballer(args[0]);
    footballer.isScripted = true;
    manager.Generator().GameLogic().jumpToBall(footballer);
}

void JumpInWall(TriggersMultsManager& manager, MultArguments) {
    // Only defenders whose state is already IN_WALL jump, so the wall has to be formed by an
    // earlier command.
    for (FootballerOnField* footballer : manager.CurrentState().TeamDefend()->footballersOnField)
        if (footballer->State()->Type() == StateType::IN_WALL) footballer->SetInstantState(InstantUnitState::WALL_JUMP);
}

}  // namespace

void addMovingCommands(MultFunctionsDict& commands) {
    // insert keeps an entry that is already there, so a word entered before by another group would
    // stay with its first routine.
    commands.insert({
        {"InvolveUnitsTo", InvolveUnitsTo},
        {"InvolveUnitsToNearestPoint", InvolveUnitsToNearestPoint},
        {"InvolveUnitsToMeetingPoint", InvolveUnitsToMeetingPoint},
        {"InvolveUnitsToWall", InvolveUnitsToWall},
        {"UnitGoToBall", UnitGoToBall},
        {"GoToPositions", GoToPositions},
        {"GoByRoute", GoByRoute},
        {"ContinueRunning", ContinueRunning},
        {"JumpToBall", JumpToBall},
        {"JumpInWall", JumpInWall},
    });
}

}  // namespace engine
