#pragma once

#include "engine/math/Coordinates.h"

#include <optional>
#include <vector>

namespace engine {

// Where a unit is in one frame of its run, and the step that brought it there.
struct UnitMovement {
    engine::Coords Coords;
    engine::Coords Speed;

    // One frame later, when braking or speeding up straight on.
    UnitMovement next(double maxSpeed, bool accelerate) const;
    // One frame later, on the way to a point; decelerate: so as to stop there.
    UnitMovement nextTo(const engine::Coords& waypoint, double maxSpeed, bool decelerate) const;
    void RoundToDigits();
};

using UnitTrajectory = std::vector<UnitMovement>;  // One point for each frame, the first being where the unit stands.

// The way that a unit is on. A run to a point is worked out only as far as somebody asks: markers get a new one in
// every frame and take a single step of it. The points are the same whenever they are asked for.
class Run {
public:
    static constexpr size_t MAX_POINTS = 100;  // A run to a point ends here even if it isn't there yet.

    void set(const UnitTrajectory& points);
    // Goes on from the last of these points so as to stop at the target.
    void setTo(const UnitTrajectory& firstPoints, const Coords& target, double maxSpeed);
    void clear(const Coords& place);

    bool has(int pointNumber) const {
        while (_target && pointNumber >= int(_points.size())) addPoint();
        return pointNumber < int(_points.size());
    }
    const UnitMovement& operator[](int pointNumber) const { return _points[size_t(pointNumber)]; }  // One that it has.
    const UnitTrajectory& Points() const;
    const Coords& Waypoint() const;  // Where it ends.
    void RoundToDigits();

private:
    void addPoint() const;

    mutable UnitTrajectory _points;
    mutable std::optional<Coords> _target;  // None once all points are there.
    mutable Coords _waypoint;
    double _maxSpeed = 0;
};

}  // namespace engine
