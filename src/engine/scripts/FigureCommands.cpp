#include "engine/ball/Figure.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"

#include <stdexcept>

namespace engine {

namespace {

template <class Kind, class... Values>
void store(TriggersMultsManager& manager, const MultFunctionParameters& name, Values... values) {
    manager.updateFiguresDictionary(name.stringParameter, std::make_shared<Kind>(values...));
}

// Beside the unit, figure or ball that the second argument names.
template <class Kind, class... Values>
void storeAtAnchor(TriggersMultsManager& manager, MultArguments args, Values... values) {
    const auto figure = std::make_shared<Kind>(values...);
    manager.createDynamicFigure(args, *figure);
    manager.updateFiguresDictionary(args[0].stringParameter, figure);
}

double number(MultArguments args, size_t index) { return args[index].floatParameter; }

void CreateCircle(TriggersMultsManager& manager, MultArguments args) {
    if (args.size() < 5)
        store<Circle>(manager, args[0], number(args, 1), number(args, 2), number(args, 3));
    else
        storeAtAnchor<DynamicCircle>(manager, args, number(args, 4), number(args, 2), number(args, 3));
}

void CreateLine(TriggersMultsManager& manager, MultArguments args) {
    if (args.size() < 6)
        store<Line>(manager, args[0], number(args, 1), number(args, 2), number(args, 3), number(args, 4));
    else
        storeAtAnchor<DynamicLine>(manager, args, number(args, 2), number(args, 3), number(args, 4), number(args, 5));
}

void CreateRectangle(TriggersMultsManager& manager, MultArguments args) {
    if (args.size() < 6)
        store<Rectangle>(manager, args[0], number(args, 1), number(args, 2), number(args, 3), number(args, 4));
    else
        storeAtAnchor<DynamicRectangle>(manager, args, number(args, 2), number(args, 3), number(args, 4),
                                        number(args, 5));
}

void CreateLine3d(TriggersMultsManager& manager, MultArguments args) {
    store<Line3d>(manager, args[0], number(args, 1), number(args, 2), number(args, 3), number(args, 4), number(args, 5),
                  number(args, 6));
}

void CreateVerticalRectangle(TriggersMultsManager& manager, MultArguments args) {
    store<VerticalRectangle>(manager, args[0], number(args, 1), number(args, 2), number(args, 3), number(args, 4),
                             number(args, 5), number(args, 6));
}

// What a shot is aimed at: the best window of the goal, above the goal, or past its post.
void CreateShotRect(TriggersMultsManager& manager, MultArguments args) {
    constexpr double BEFORE_LINE = 0.075, AHEAD = 0.3, INSIDE_POST = 3.36, UNDER_BAR = 2.14;
    FootballerOnField* shooter = manager.CurrentState().TeamAttack()->closestToBall;
    if (!shooter) throw std::runtime_error("Nobody is near the ball to shoot");

    // Everything here lies in the script frame, where angles to the goal compare.
    const Coords window = manager.Generator().GameLogic().calcBestScatter(*shooter).First;
    const Gates& goal = Geometry::GOAL_IN_SCRIPT_FRAME;
    const Line line = Geometry::getShotLineOnGoal(manager.CurrentState().inverseCoords(shooter->coords), window, goal);
    // From nearer than that the ball would fly along the line, or away from it.
    const double ballX = manager.CurrentState().inverseCoords(manager.CurrentState().ball.Coords().Coords2d()).X;
    const double x = GMath::Max(GMath::Abs(line.x1) - BEFORE_LINE, ballX + AHEAD);

    const std::string& kind = args[1].stringParameter;
    if (kind == "Gate")
        store<VerticalRectangle>(manager, args[0], x, Geometry::clamp(line.y1, -INSIDE_POST, INSIDE_POST), x,
                                 Geometry::clamp(line.y2, -INSIDE_POST, INSIDE_POST), 0.0, UNDER_BAR);
    else if (kind == "AboveGate")
        store<VerticalRectangle>(manager, args[0], x, goal.Post_bottom.Y, x, goal.Post_top.Y, 2.74, 3.04);
    else if (kind == "Poster" && GMath::Greater(line.y1, 0))
        store<VerticalRectangle>(manager, args[0], x, 4.41, x, 4.11, 0.0, UNDER_BAR);
    else if (kind == "Poster")
        store<VerticalRectangle>(manager, args[0], x, -4.11, x, -4.41, 0.0, UNDER_BAR);
    else
        store<VerticalRectangle>(manager, args[0]);
}

void BuildWall(TriggersMultsManager& manager, MultArguments args) {
    const Coords stored = manager.CurrentState().ball.StoredCoords().Coords2d();
    const Coords ball = manager.CurrentState().inverseCoords(stored);
    store<Circle>(manager, args[0], ball.X, ball.Y, Line::WALL_DISTANCE);
    store<Circle>(manager, args[1], ball.X - 2.2, ball.Y, 0.1);

    const Line wall = Line::createWallLine(stored);
    store<Line>(manager, args[2], wall.x1, wall.y1, wall.x2, wall.y2);
    if (args.size() == 4) store<VerticalRectangle>(manager, args[3], wall.x1, wall.y1, wall.x2, wall.y2, 2.0, 2.0);
}

}  // namespace

void addFigureCommands(MultFunctionsDict& commands) {
    commands.insert({
        {"CreateCircle", CreateCircle},
        {"CreateLine", CreateLine},
        {"CreateLine3d", CreateLine3d},
        {"CreateVerticalRectangle", CreateVerticalRectangle},
        {"CreateRectangle", CreateRectangle},
        {"CreateShotRect", CreateShotRect},
        {"BuildWall", BuildWall},
    });
}

}  // namespace engine
