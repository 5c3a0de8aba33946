/*
 * Stores a run as points and extends it on demand. While _target is set the list is unfinished;
 * addPoint either appends one point or drops _target and fixes the waypoint.
 */
#include "engine/units/Run.h"

namespace engine {

void Run::set(const UnitTrajectory& points) {
    _points = points;
    _target.reset();
    // Needs at least one point, since the last one is read.
    _waypoint = _points.back().Coords;
}

void Run::setTo(const UnitTrajectory& firstPoints, const Coords& target, double maxSpeed) {
    // _waypoint keeps its old value until the run is complete, which is why Waypoint() calls
    // Points() first.
    _points = firstPoints;
    _target = target;
    _maxSpeed = maxSpeed;
}

void Run::clear(const Coords& place) {
    _points.clear();
    _target.reset();
    _waypoint = place;
}

void Run::addPoint() const {
    if (_points.size() < MAX_POINTS && _points.back().Coords != *_target) {
        _points.push_back(_points.back().nextTo(*_target, _maxSpeed, true));
        return;
    }
    // The waypoint is where the run really ends, short of the target if MAX_POINTS cut it off.
    _target.reset();
    _waypoint = _points.back().Coords;
}

const UnitTrajectory& Run::Points() const {
    while (_target) addPoint();
    return _points;
}

const Coords& Run::Waypoint() const {
    Points();
    return _waypoint;
}

void Run::RoundToDigits() {
    Points();  // What follows a point comes from the point as it was.
    _waypoint.RoundToDigits();
    for (UnitMovement& point : _points) point.RoundToDigits();
}

}  // namespace engine
