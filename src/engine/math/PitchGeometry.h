#pragma once

#include "engine/math/Coordinates.h"
#include "engine/math/PitchMeasures.h"

#include <limits>
#include <optional>

namespace engine {
class Line;
struct Gates;
}  // namespace engine

// Goals, the limits of the pitch, and when runners and balls meet.
//
// Angles to a goal jump from pi to -pi where it lies towards -x, and its posts change places. So whoever compares them,
// as all aiming does, first brings every point into the script frame, where the goal is GOAL_IN_SCRIPT_FRAME.
namespace engine::Geometry {

extern const Gates GOAL_IN_SCRIPT_FRAME;

Coords getNearestPointInGates(const Coords& coords, const Gates& gates);
double getDistanceToGates(const Coords& coords, const Gates& gates);
double getAngleToGates(const Coords& coords, const Gates& gates);

// Two angles are held as Coords: X is the upper one, Y the lower one.

Coords getGatesPostAngles(const Coords& fromCoords, const Gates& gates);
// The part of the goal that an enemy covers who reaches so far to both sides. (0, 0) when he covers none or all of it.
Coords getBlockingAngles(double topPost, double bottomPost, const Coords& ballOwnerCoords, const Coords& enemyCoords,
                         double interceptRadius);
Line getShotLineOnGoal(const Coords& coords, const Coords& angles, const Gates& gates);

bool isCoordsOutOfField(const Coords& coords);
// Footballers are sent no nearer to the edge than 1.5 m.
void putCoordXToFieldLimits(double& x);
void putCoordYToFieldLimits(double& y);
void putCoordsToFieldLimits(Coords& coords);
// Keeps values that lie beyond a bound by less than the tolerance.
double clamp(double value, double min, double max);
inline double getDistanceToLineX(const Coords& coords, double lineX) { return GMath::Abs(lineX - coords.X); }

inline constexpr double NEVER = std::numeric_limits<double>::max();

// When a runner who sets out now meets a target that moves straight on. NEVER, or below 0, if he doesn't.
double getInterceptTime(const Coords& targetBegin, const Coords& targetEnd, double targetSpeed,
                        const Coords& interceptorCoords, double interceptorSpeed);
// Of two who run towards each other.
Coords getMeetingPoint(const Coords& point1, double speed1, const Coords& point2, double speed2);
// Where a footballer takes the ball in this frame. It and he may pass each other between the old points and the new.
std::optional<Coords> canCaptureBall(const Coords& oldCoords, const Coords& coords, const Coords& oldBallCoords,
                                     const Coords& ballCoords, double radius);

}  // namespace engine::Geometry
