#pragma once

#include "engine/core/InstantUnitState.h"
#include "engine/units/Run.h"
#include "engine/units/State.h"

#include <functional>
#include <vector>

namespace engine {

class Configuration;
class FootballerOnField;
class TimeGenerator;

enum class RunningType { ON_FOOT, JOGGING, WITH_BALL, AVERAGE, REFEREE_SPEED, MAX_SPEED };

enum class SightDirection {
    DIRECT,
    BALL,
    REFEREE,
    UPPER_TRIBUNE,
    UNDER_TRIBUNE,
    LEFT_TRIBUNE,
    RIGHT_TRIBUNE,
    TEAM_TRIBUNE,   // These two only for footballers: they become the left or right one
    ENEMY_TRIBUNE,  // by the side that his team defends.
};

// How fast a unit is, and how fast it runs when it plans its next run. Metres in a frame.
class UnitSpeed {
public:
    explicit UnitSpeed(const Configuration& config) : _config(config) {}

    const Coords& Speed() const { return _speed; }                  // The step of this frame.
    const Coords& MoveDirection() const { return _moveDirection; }  // Of the last step that was not zero.
    double RunningSpeed() const { return _runningSpeed; }           // That runs are planned with.
    double CurrentSpeed() const { return _currentSpeed; }           // The length of the step.
    double getSpeedAngle() const;

    double getSpeedByRunningType(RunningType runningType, double mod) const;
    void setRunningSpeed(RunningType runningType, double mod);
    void setRunningSpeed(double share, double mod);  // share of the maximum speed.
    void setCurrentSpeed(const UnitMovement& movement);
    bool isRunning() const;
    bool isStanding() const;
    void Stop();

    // A burst of 15 frames, from the next time that the running speed is set.
    void setSprinterState() { _sprinterTimer = 15; }
    void removeSprinterState();
    bool checkRemoveSprinter();  // true in the frame in which the burst ends.
    void RoundToDigits();

private:
    const Configuration& _config;
    Coords _speed;
    Coords _moveDirection;
    double _runningSpeed = 0;
    double _currentSpeed = 0;
    int _sprinterTimer = 0;
};

// Anything that runs on the pitch. It never moves freely: whoever decides where it goes asks for a run, a list of one
// point for each frame, and move() takes the unit one point further.
class Unit {
public:
    explicit Unit(TimeGenerator& generator);
    virtual ~Unit();
    Unit(const Unit&) = delete;
    Unit& operator=(const Unit&) = delete;

    TimeGenerator& Generator() const { return _generator; }
    virtual FootballerOnField* asFootballer() { return nullptr; }  // nullptr: the referee.

    Coords coords;
    bool isScripted = false;  // A script drives it: open play and its own state leave it alone.
    // Called once, in this order, when it next stops.
    std::vector<std::function<void()>> OnStop;

    engine::State* State() const { return _state; }
    // Keeps the present state when the new one is of the same kind. Making a state may already act on the unit.
    virtual void setState(const AnyState& newState);
    bool hasSimpleState() const;  // Open play may send it where it likes.

    InstantUnitState InstantState() const { return _instantState; }
    // Some states stun the unit for some frames: it brakes and stands.
    void SetInstantState(InstantUnitState state);
    engine::SightDirection SightDirection() const { return _sightDirection; }
    void SetSightDirection(engine::SightDirection direction);
    const Coords& SightOnPoint() const { return _sightOnPoint; }

    int ShockCount() const { return _shockCount; }        // Frames for which it is stunned.
    int SlowpokeCount() const { return _slowpokeCount; }  // Frames for which a new run keeps to the old one.
    void SetSlowpokeCount(int count) { _slowpokeCount = count; }
    void setShock(int newShockCount);

    const UnitTrajectory& Trajectory() const { return _run.Points(); }
    int CurrentPointNumber() const { return _currentPointNumber; }
    const Coords& Waypoint() const { return _run.Waypoint(); }  // Where its run ends.
    const Coords& Speed() const { return _unitSpeed.Speed(); }
    const Coords& MoveDirection() const { return _unitSpeed.MoveDirection(); }
    double RunningSpeed() const { return _unitSpeed.RunningSpeed(); }
    double CurrentSpeed() const { return _unitSpeed.CurrentSpeed(); }
    double Angle() const { return _unitSpeed.getSpeedAngle(); }
    const engine::UnitSpeed& UnitSpeed() const { return _unitSpeed; }

    bool isStands() const { return !_run.has(_currentPointNumber + 1); }  // Its run is over.
    bool isStanding() const { return _unitSpeed.isStanding(); }           // It does not move.

    // mod: a footballer puts his own in its place.
    virtual void setRunningType(RunningType runningType, double mod = 1);
    virtual void setRunningSpeed(double share, double mod = 1);  // share of the maximum speed.

    void setTrajectory(const UnitTrajectory& trajectory);
    void setTrajectoryToWaypoint(const Coords& newWaypoint);  // At the running speed that it has.
    void setTrajectoryToWaypoint(const Coords& newWaypoint, double speedShare);
    void setTrajectoryToWaypoint(const Coords& newWaypoint, RunningType runningType);
    // The fastest run to a point, slowed at its end so as not to be there before a ball that takes so many frames.
    void setTrajectoryToDirectWaypoint(const Coords& newWaypoint, int ballTrajectoryCount, RunningType runningType);

    // Plans without setting out. The result is a buffer of this unit: it lasts until the unit plans again.
    const UnitTrajectory& calcTrajectory(const Coords& waypoint, double maxSpeed);      // Stops at the point.
    const UnitTrajectory& calcFastTrajectory(const Coords& waypoint, double maxSpeed);  // Runs through it.
    const UnitTrajectory& calcStopTrajectory();

    // Frames it needs to reach a point, turning and speeding up included; at least 1.
    int getTimeToPoint(const Coords& waypoint, double speed) const;
    // Whether it needs no more than so many frames. Much cheaper for points that are far away.
    bool isInTime(const Coords& waypoint, double speed, int frames) const;

    void putTo(const Coords& newCoords);
    void ClearWaypoint();  // Does nothing while the unit is slowed.
    void Stop();

    virtual void move();  // Once for each frame.
    void resetInstantState(bool runStraightForBall);
    void UpdateSight();
    virtual void RoundToDigits();

protected:
    TimeGenerator& _generator;
    engine::UnitSpeed _unitSpeed;
    InstantUnitState _instantState = InstantUnitState::RUN_STRAIGHT;  // Written here directly, nothing is stunned.

private:
    void beginTrajectory(UnitTrajectory& trajectory) const;
    void plan(Run& run, const Coords& waypoint, double maxSpeed);

    Run _run;
    int _currentPointNumber = 0;
    Run _plannedRun;
    UnitTrajectory _planned;
    UnitTrajectory _plannedFast;
    AnyState _anyState;
    engine::State* _state = &std::get<SimpleState>(_anyState);  // The one in there.
    int _shockCount = 0;
    int _slowpokeCount = 0;
    engine::SightDirection _sightDirection = engine::SightDirection::DIRECT;
    Coords _sightOnPoint;
};

}  // namespace engine
