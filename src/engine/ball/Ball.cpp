/*
 * Keeps the state of one ball and steps it on once a frame. move() saves the old place, then
 * either ties the ball to its owner or takes the next waypoint of the planned path; when the path
 * is used up a new short one is planned, so a free ball keeps going. Kicks and placements follow
 * one order: plan from the current place, then call updateState, which frees the ball, restarts
 * the waypoint count and raises the signals. The reverse order would lose the mark of a pass,
 * since planning clears it.
 */
#include "engine/ball/Ball.h"

#include "engine/math/Geometry3d.h"
#include "engine/math/PitchGeometry.h"
#include "engine/units/FootballerOnField.h"

#include <utility>

namespace engine {

namespace {

constexpr int FRAMES_AHEAD = 10;  // How far a ball that nobody sent is planned.
constexpr double CARRIED_AHEAD = 0.4;
constexpr double CARRIED_HEIGHT = 1.9;  // In the hands.
constexpr double TAKEN_AHEAD = 0.25;

std::array<Coords3d, 3> getInterpolatedViewerCoords(const Coords3d& from, const Coords3d& to) {
    return {Geometry::linearInterpolation(from, to, 1 / 3.0), Geometry::linearInterpolation(from, to, 2 / 3.0),
            Geometry::linearInterpolation(from, to, 3 / 3.0)};
}

}  // namespace

Ball::Ball(const BallPhysics& physics) : _physics(physics) {}

// A unit that is no footballer holds the ball without a touch being counted, and nullptr just
// takes the owner away; neither raises a signal here. The value behind Interceptable() stays as it
// was, as only the listeners are told.
void Ball::SetOwnerUnit(Unit* unit) {
    _ownerUnit = unit;
    FootballerOnField* footballer = unit ? unit->asFootballer() : nullptr;
    if (!footballer) return;
    SetLastTouchPlayer(footballer);
    becameNotInterceptable.Raise();
}

void Ball::releaseOwner() {
    if (!_ownerUnit) return;
    forgetOwner();
    // What was planned before he had it would take the ball back there.
    planTrajectory(_speed, FRAMES_AHEAD);
    _currentPointNumber = 0;
}

void Ball::forgetOwner() {
    _ownerUnit = nullptr;
    _ownType = BallOwnType::NONE;
}

void Ball::SetLastTouchPlayer(FootballerOnField* footballer) {
    // Whoever touches the ball again keeps the assistant that he has.
    if (footballer != _lastTouchPlayer) {
        // Example: A passes to B of his team, so A becomes the assistant. B's second touch changes
        // nothing, and a touch by an opponent clears it. The first touch after setCoords gives no
        // assistant, whoever had the ball before.
        const bool isPassed =
            !_isRestart && footballer && _lastTouchPlayer && &footballer->team == &_lastTouchPlayer->team;
        _assistant = isPassed ? _lastTouchPlayer : nullptr;
    }
    _isRestart = false;
    _lastTouchPlayer = footballer;
    touch.Raise();
}

void Ball::SetInterceptable(bool interceptable) {
    _interceptable = interceptable;
    (interceptable ? becameInterceptable : becameNotInterceptable).Raise();
}

void Ball::planTrajectory(const Coords3d& speed, int frames) {
    _physics.calcTrajectory(_coords, speed, frames, _trajectory);
    _movingToPassPoint = false;
}

void Ball::move() {
    _oldCoords = _coords;
    if (_ownerUnit)
        moveWithUnit();
    else
        moveByTrajectory();
}

void Ball::moveWithUnit() {
    const bool inHands = _ownType == BallOwnType::HAND;
    const engine::Coords ground = _ownerUnit->coords + _ownerUnit->MoveDirection() * CARRIED_AHEAD;
    _coords = {ground.X, ground.Y, inHands ? CARRIED_HEIGHT : 0};
    _coordsForViewer = getInterpolatedViewerCoords(_oldCoords, _coords);
    _speed = Coords3d(_ownerUnit->Speed() * 0.5);
    _spin = inHands ? Coords3d() : BallPhysics::getBallSpinBySpeed(_speed);
}

void Ball::moveByTrajectory() {
    const int point = _currentPointNumber;
    // The path is empty before the first plan. The ball then stays where it is, and the end of
    // this method plans for it.
    if (point < int(_trajectory.size())) {
        _coords = _trajectory[point].Point();
        _coordsForViewer = _trajectory[point].Points;
        // The speed of a physics step that would have brought it here.
        _speed = {(_coords.X - _oldCoords.X) / 3, (_coords.Y - _oldCoords.Y) / 3,
                  (_coords.Z - _oldCoords.Z + _physics.gravity * -0.5 * 3) / 3};
    }
    // In the air it keeps the spin that it was kicked with.
    if (GMath::Less(_coords.Z, 0.15) || point == 0) _spin = BallPhysics::getBallSpinBySpeed(_speed);

    // With ten waypoints the count reaches 10 in the frame that used number 9, so the next frame
    // begins with waypoint 0 of a new plan.
    ++_currentPointNumber;
    if (_currentPointNumber < int(_trajectory.size())) return;
    planTrajectory(_speed, FRAMES_AHEAD);
    updateState(nullptr, true, BallSendType::None);
}

void Ball::updateState(FootballerOnField* kicker, bool interceptable, BallSendType sendType) {
    // Goes first, so that whoever hears the signals below finds the ball free.
    forgetOwner();
    if (kicker) SetLastTouchPlayer(kicker);
    _currentPointNumber = 0;

    switch (sendType) {
        case BallSendType::Pass:
            soundEvent.Raise(BallSoundEvent::Pass);
            actionEvent.Raise(BallSendType::Pass);
            _movingToPassPoint = true;
            break;
        case BallSendType::Shot:
            soundEvent.Raise(BallSoundEvent::Shot);
            actionEvent.Raise(BallSendType::Shot);
            break;
        // To the listeners of actionEvent a throw is a pass, but it makes no sound.
        case BallSendType::Throw:
            actionEvent.Raise(BallSendType::Pass);
            _movingToPassPoint = true;
            break;
        case BallSendType::KnockAway:
        case BallSendType::Cross:
            soundEvent.Raise(BallSoundEvent::Shot);
            break;
        case BallSendType::None:
        case BallSendType::Dribble:
            break;
    }
    // Comes last, so that handlers find the owner, the toucher and the waypoint count settled.
    SetInterceptable(interceptable);
}

void Ball::setCoords(const Coords3d& newCoords) {
    _coords = newCoords;
    _coordsForViewer = {newCoords, newCoords, newCoords};
    _speed = {};
    planTrajectory({}, FRAMES_AHEAD);
    _assistant = nullptr;
    // Holds until the next touch: updateState gets no kicker here and so does not clear it.
    _isRestart = true;
    updateState(nullptr, true, BallSendType::None);
}

void Ball::setStoredCoords(const Coords3d& newStoredCoords) { _storedCoords = Coords3d(newStoredCoords.Coords2d()); }

void Ball::setZeroSpeed() {
    _speed = {};
    _spin = {};
}

bool Ball::isZeroSpeed() const { return GMath::LessOrEqual(GMath::Abs(_speed.X + _speed.Y + _speed.Z), 0.003); }

void Ball::MoveBallInFrontOfUnit(const FootballerOnField& footballer) {
    const engine::Coords& direction = footballer.MoveDirection();
    const double angle = GMath::Atan2(direction.Y, direction.X);
    // Going through the angle gives a direction of length 1, so the ball lies 0.25 ahead whatever
    // the length of MoveDirection.
    const engine::Coords place = footballer.coords + engine::Coords{GMath::Cos(angle), GMath::Sin(angle)} * TAKEN_AHEAD;
    if (Geometry::isCoordsOutOfField(place)) return;

    _coords.SetCoords2d(place);
    _coordsForViewer = getInterpolatedViewerCoords(_oldCoords, _coords);
}

void Ball::RoundToDigits() {
    for (Coords3d* value : {&_coords, &_oldCoords, &_storedCoords, &_speed}) value->RoundToDigits();
    for (BallWaypoint& waypoint : _trajectory) waypoint.RoundToDigits();
}

}  // namespace engine
