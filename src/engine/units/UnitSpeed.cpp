/*
 * Keeps the step a unit makes in a frame apart from the speed that its next run is planned with.
 * setCurrentSpeed takes over the step from a movement, while setRunningSpeed derives the planned
 * speed from the configured maximum. A burst raises planned speeds by SPRINT while its timer runs.
 */
#include "engine/config/Configuration.h"
#include "engine/math/Geometry.h"
#include "engine/units/Unit.h"

namespace engine {

namespace {

constexpr double SPRINT = 1.2;

}  // namespace

double UnitSpeed::getSpeedAngle() const { return GMath::Atan2(_speed.Y, _speed.X); }

double UnitSpeed::getSpeedByRunningType(RunningType runningType, double mod) const {
    const double speed =
        _config.getRunningTypeSpeed(RunningType::MAX_SPEED) * _config.getRunningTypeSpeed(runningType) * mod;
    return _sprinterTimer >= 1 ? speed * SPRINT : speed;
}

void UnitSpeed::setRunningSpeed(RunningType runningType, double mod) {
    setRunningSpeed(_config.getRunningTypeSpeed(runningType), mod);
}

// Worked out from the configuration again at each call, so that SPRINT doesn't pile up when the
// speed is set repeatedly in one burst.
void UnitSpeed::setRunningSpeed(double share, double mod) {
    _runningSpeed = _config.getRunningTypeSpeed(RunningType::MAX_SPEED) * (share * mod);
    if (_sprinterTimer > 0) _runningSpeed = _runningSpeed * SPRINT;
}

void UnitSpeed::setCurrentSpeed(const UnitMovement& movement) {
    _speed = movement.Speed;
    _currentSpeed = _speed.Length();
    if (GMath::Greater(_currentSpeed, 0)) _moveDirection = Geometry::vectorNormalize(_speed);
}

bool UnitSpeed::isRunning() const { return GMath::Greater(_currentSpeed, 0) || GMath::Greater(_runningSpeed, 0); }

bool UnitSpeed::isStanding() const { return GMath::Compare(_currentSpeed, 0); }

// The direction and the burst's timer stay as they were.
void UnitSpeed::Stop() {
    _runningSpeed = 0;
    _currentSpeed = 0;
    _speed = {};
}

void UnitSpeed::removeSprinterState() {
    if (_sprinterTimer < 1) return;
    _sprinterTimer = 0;
    _runningSpeed = _runningSpeed / SPRINT;
}

// From 15, fourteen calls count down to 1. The next returns true and leaves the 1, so that
// removeSprinterState still finds a burst to take back.
bool UnitSpeed::checkRemoveSprinter() {
    if (_sprinterTimer <= 0) return false;
    if (_sprinterTimer == 1) return true;
    --_sprinterTimer;
    return false;
}

void UnitSpeed::RoundToDigits() {
    _speed.RoundToDigits();
    _moveDirection.RoundToDigits();
    _runningSpeed = GMath::RoundToDigits(_runningSpeed);
    _currentSpeed = GMath::RoundToDigits(_currentSpeed);
}

}  // namespace engine
