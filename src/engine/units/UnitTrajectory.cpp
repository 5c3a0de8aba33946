#include "engine/math/Geometry.h"
#include "engine/units/Unit.h"

#include <algorithm>

namespace engine {

// Where the unit stands now. A slowed one keeps to its old run for a while.
void Unit::beginTrajectory(UnitTrajectory& trajectory) const {
    trajectory.clear();
    for (int i = _currentPointNumber; i < _currentPointNumber + _slowpokeCount && _run.has(i); ++i)
        trajectory.push_back(_run[i]);
    if (trajectory.empty()) trajectory.push_back({coords, Speed()});
}

void Unit::plan(Run& run, const Coords& waypoint, double maxSpeed) {
    if (coords == waypoint)
        _planned.assign(1, {coords, Speed()});
    else
        beginTrajectory(_planned);
    run.setTo(_planned, waypoint, maxSpeed);
}

const UnitTrajectory& Unit::calcTrajectory(const Coords& waypoint, double maxSpeed) {
    plan(_plannedRun, waypoint, maxSpeed);
    return _plannedRun.Points();
}

const UnitTrajectory& Unit::calcFastTrajectory(const Coords& waypoint, double maxSpeed) {
    if (coords == waypoint) {
        _plannedFast.assign(1, {coords, Speed()});
        return _plannedFast;
    }
    beginTrajectory(_plannedFast);

    UnitMovement from = _plannedFast.front();  // Also when the old run was kept for a while.
    while (_plannedFast.size() < Run::MAX_POINTS) {
        const UnitMovement to = from.nextTo(waypoint, maxSpeed, false);
        _plannedFast.push_back(to);
        if (Geometry::isPointInSegment(from.Coords, to.Coords, waypoint)) break;
        from = to;
    }

    // When the last step goes well beyond the point, the last two are made anew, so as to end near it.
    constexpr double CLOSE_SQUARED = 0.8 * 0.8;
    if (_plannedFast.size() > 2 &&
        GMath::Greater(Geometry::calcDistanceToCompare(_plannedFast.back().Coords, waypoint), CLOSE_SQUARED)) {
        _plannedFast.resize(_plannedFast.size() - 2);
        const double left = Geometry::calcDistance(_plannedFast.back().Coords, waypoint);
        const double step = _plannedFast.back().Speed.Length();
        const double speed = step + (left - 2 * step) / 3;
        for (int i = 0; i < 2; ++i) _plannedFast.push_back(_plannedFast.back().nextTo(waypoint, speed, false));
    }
    return _plannedFast;
}

const UnitTrajectory& Unit::calcStopTrajectory() {
    _planned.assign(1, {coords, Speed()});
    if (!isStands() && _unitSpeed.isRunning() && coords != Waypoint()) {
        const double brake = GMath::Greater(RunningSpeed(), 0)
                                 ? RunningSpeed()
                                 : _unitSpeed.getSpeedByRunningType(RunningType::AVERAGE, 1);
        while (GMath::Greater(_planned.back().Speed.Length(), 0))
            _planned.push_back(_planned.back().next(brake, false));
    }
    // It stands for as long as it is stunned.
    const UnitMovement last = _planned.back();
    while (int(_planned.size()) - 1 < _shockCount) _planned.push_back(last);
    return _planned;
}

void Unit::setTrajectoryToDirectWaypoint(const Coords& newWaypoint, int ballTrajectoryCount, RunningType runningType) {
    setRunningType(runningType);
    const double maxSpeed = RunningSpeed();

    calcFastTrajectory(newWaypoint, maxSpeed);
    UnitTrajectory& fast = _plannedFast;
    if (int(fast.size()) - 1 >= ballTrajectoryCount) {
        setTrajectory(fast);
        return;
    }
    const UnitTrajectory& stopping = calcTrajectory(newWaypoint, maxSpeed);
    if (stopping.size() == fast.size() || int(stopping.size()) - 1 == ballTrajectoryCount) {
        setTrajectory(stopping);
        return;
    }

    // He would be there before the ball: the end of the run is made anew, braking step by step.
    const double change = maxSpeed * 0.3;
    const double beyond = Geometry::calcDistance(newWaypoint, fast.back().Coords);
    const int steps = std::min(GMath::Ceil(GMath::Sqrt(beyond * 8 / change + 1) * 0.5), int(fast.size()) - 1);
    double lost = 0;
    double slower = 0;
    for (int i = 1; i < steps; ++i) {
        slower = slower + change * i;
        lost = lost + slower;
    }
    fast.resize(fast.size() - size_t(steps));
    double speed = maxSpeed - (beyond - lost) / steps;
    for (int i = 0; i <= steps; ++i) {
        fast.push_back(fast.back().nextTo(newWaypoint, speed, false));
        speed = speed - change;
    }
    setTrajectory(fast);
}

}  // namespace engine
