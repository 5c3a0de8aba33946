#pragma once

#include "engine/ball/BallPhysics.h"
#include "engine/core/Signal.h"
#include "engine/math/Coordinates.h"

#include <vector>

namespace engine {

class FootballerOnField;
class Unit;

enum class BallOwnType { NONE, FOOT, HAND };
enum class BallSendType { None, Pass, Shot, KnockAway, Throw, Cross, Dribble };
enum class BallSoundEvent {
    None,
    BallHitsMesh,
    BallHitsBoard,
    BallHitsGround,
    BallHitsFootballer,
    BallHitsCrossbar,
    Pass,
    Shot,
};
enum class CurveType { RIGHT, LEFT, DIRECT };
enum class BallInteractionPartOfBody { NONE, FOOT, HAND, HEAD, UP_HAND, RANDOM };

// How long a sent ball takes: so many frames, or as many as this speed in metres a frame gives.
struct Frames {
    int count;
};
struct AverageSpeed {
    double speed;
};

// The one ball of a time: held by a unit, or free on a path that was planned when it was sent.
// Whoever sends it settles at once where it will be in every coming frame, bounces included.
class Ball {
public:
    static constexpr double REACHABLE_HEIGHT = 2;  // Up to here a footballer can meet it.

    Signal<> becameInterceptable;  // Both are raised even when nothing changes: their handlers plan runs anew.
    Signal<> becameNotInterceptable;
    Signal<> touch;
    Signal<BallSoundEvent> soundEvent;
    Signal<BallSendType> actionEvent;

    explicit Ball(const BallPhysics& physics);

    const Coords3d& Coords() const { return _coords; }
    const Coords3d& OldCoords() const { return _oldCoords; }  // One frame earlier.
    const Coords3d& StoredCoords() const { return _storedCoords; }
    const Coords3d& Speed() const { return _speed; }  // In a physics step.
    const Coords3d& Spin() const { return _spin; }    // Only for the viewer.
    const std::array<Coords3d, 3>& CoordsForViewer() const { return _coordsForViewer; }

    Unit* OwnerUnit() const { return _ownerUnit; }
    // A footballer becomes the last toucher too, and the ball is no longer interceptable to the listeners.
    void SetOwnerUnit(Unit* unit);
    BallOwnType OwnType() const { return _ownType; }
    void SetOwnType(BallOwnType type) { _ownType = type; }
    void releaseOwner();  // The ball goes on from where he had it.

    FootballerOnField* LastTouchPlayer() const { return _lastTouchPlayer; }  // nullptr before the first touch.
    void SetLastTouchPlayer(FootballerOnField* footballer);
    // Who gets the assist if a goal follows: the man who had the ball before the last toucher, if of the same team.
    FootballerOnField* Assistant() const { return _assistant; }

    bool Interceptable() const { return _interceptable; }
    void SetInterceptable(bool interceptable);
    bool MovingToPassPoint() const { return _movingToPassPoint; }

    // From the frame in which the ball was sent; CurrentPointNumber tells how far it has come.
    const BallTrajectory& Trajectory() const { return _trajectory; }
    int CurrentPointNumber() const { return _currentPointNumber; }

    void move();  // Once for each frame.

    void setCoords(const Coords3d& newCoords);
    void setStoredCoords(const Coords3d& newStoredCoords);
    void moveToStoredCoords() { setCoords(_storedCoords); }
    void setZeroSpeed();
    void setZeroZ() { _coords.Z = 0; }
    // By the sum of the speed's components, so a ball moving diagonally may count as lying.
    bool isZeroSpeed() const;
    void MoveBallInFrontOfUnit(const FootballerOnField& footballer);
    void createHitEvent(BallSoundEvent event) { soundEvent.Raise(event); }
    void RoundToDigits();

    void sendByAirTo(FootballerOnField* kicker, const Coords3d& target, Frames frames, CurveType curve,
                     bool interceptable, BallSendType sendType);
    void sendByAirTo(FootballerOnField* kicker, const Coords3d& target, AverageSpeed speed, CurveType curve,
                     bool interceptable, BallSendType sendType);
    void sendByAirTo(FootballerOnField* kicker, const Coords3d& speedInFrame, bool interceptable,
                     BallSendType sendType);
    void sendByGroundTo(FootballerOnField* kicker, const engine::Coords& target, Frames frames, bool interceptable,
                        BallSendType sendType);
    void sendByGroundTo(FootballerOnField* kicker, const engine::Coords& target, AverageSpeed speed, bool interceptable,
                        BallSendType sendType);
    // With one bounce on the way.
    void sendWithBounceTo(FootballerOnField* kicker, const Coords3d& target, Frames frames, bool interceptable,
                          BallSendType sendType);

    // At an average speed in metres a frame.
    int getIterationsToPoint(const Coords3d& point, double speed) const;

    // Deflections. beta is the angle of the speed above the x axis, gamma that across it.
    double getGamma() const;
    void changeDirection(double beta, double gamma, double damping);
    void reflectTo(FootballerOnField* footballer, const Coords3d& target, double damping);
    void reflectTo(FootballerOnField* footballer, double beta, double gamma, double damping);
    void rebound(const FootballerOnField& footballer, double angle);

private:
    void forgetOwner();
    void moveWithUnit();
    void moveByTrajectory();
    void planTrajectory(const Coords3d& speed, int frames);  // From where it is.
    void calcPathOfCurlerBall(const Coords3d& target, int iterations, CurveType curve);
    Coords3d getNewSpeedByAnglesAndDamping(double beta, double gamma, double damping) const;
    // The end of every sending: frees the ball, notes the kicker and raises the events of the kick.
    void updateState(FootballerOnField* kicker, bool interceptable, BallSendType sendType);

    const BallPhysics& _physics;
    std::array<Coords3d, 3> _coordsForViewer;
    Coords3d _coords;
    Coords3d _oldCoords;
    Coords3d _storedCoords;
    Coords3d _speed;
    Coords3d _spin;
    bool _interceptable = true;
    bool _movingToPassPoint = false;
    Unit* _ownerUnit = nullptr;
    BallOwnType _ownType = BallOwnType::NONE;
    FootballerOnField* _lastTouchPlayer = nullptr;
    FootballerOnField* _assistant = nullptr;
    bool _isRestart = false;  // It was put where it is, and nobody has touched it since.
    BallTrajectory _trajectory;
    int _currentPointNumber = 0;
};

}  // namespace engine
