#pragma once

#include "engine/core/FixedList.h"
#include "engine/core/Random.h"
#include "engine/math/PitchGeometry.h"
#include "engine/units/Unit.h"

#include <optional>

namespace engine {
class Ball;
}

// Who is near, and who gets where in time.
namespace engine::Geometry {

// Of equally near ones the first. nullptr when nobody is left.
FootballerOnField* getNearestFootballerTo(const FootballerList& footballers, const Coords& coords, bool excludeScripted,
                                          bool excludeSlowpokes, const FootballerOnField* excludeFootballer);
// Nearest first. Fewer when there are no more.
FootballerList getNearestFootballersTo(const FootballerList& footballers, const Coords& coords, int count);

// The first point of the path that the footballer reaches in time; behind its end if there is none.
int getInterceptTime(const UnitTrajectory& trajectory, const FootballerOnField& footballer);
UnitTrajectory getTrajectoryWithFixedSpeed(const Coords& coords, const Coords& waypoint, double speed);
// Where the unit will be when a ball sent to it now arrives.
Coords3d getCrossCoordsWithUnit(Unit& unit, double speed, double ballSpeed, const Coords& ballCoords);

// Where the ball on its way comes closest to somebody, and in how many frames.
struct BallPassing {
    Coords coords;
    int frames = 0;
};
// Nothing when the ball is out of play, or already nearer to his goal than he is.
std::optional<BallPassing> getBallPassing(const FootballerOnField& footballer, const Ball& ball);

double getShotSpeed(const FootballerOnField& footballer, bool isTerrible);

// One draw.
template <class List>
decltype(auto) getRandomElement(Random& random, List& list) {
    return list[GMath::Floor(random.NextDouble() / (1.0 / double(list.size())))];
}

}  // namespace engine::Geometry
