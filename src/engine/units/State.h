#pragma once

#include <memory>
#include <utility>
#include <variant>

namespace engine {

class Ball;
class Figure;
class FootballerOnField;
class TimeGenerator;
class Unit;

enum class StateType { SIMPLE, DEFENDING_GATE, FIDGETY, TO_BALL, COVERING, FOLLOW, IN_WALL, REFEREE };

// What a unit does by itself, once for each frame. It may replace itself, as the last thing that it does.
class State {
public:
    virtual ~State() = default;
    virtual StateType Type() const = 0;
    virtual void update() = 0;

    bool isSimple() const { return Type() == StateType::SIMPLE || Type() == StateType::DEFENDING_GATE; }
};

// Nothing of his own: open play moves him.
class SimpleState : public State {
public:
    StateType Type() const override { return StateType::SIMPLE; }
    void update() override {}
};

// The goalkeeper of the defending team follows the ball across his goal.
class DefendingGateState : public State {
public:
    DefendingGateState(TimeGenerator& generator, FootballerOnField& footballer)
        : _generator(generator), _footballer(footballer) {}
    StateType Type() const override { return StateType::DEFENDING_GATE; }
    void update() override;

private:
    TimeGenerator& _generator;
    FootballerOnField& _footballer;
};

// Runs to a new random point of a figure each time he arrives.
class FidgetyState : public State {
public:
    FidgetyState(TimeGenerator& generator, Unit& unit, std::shared_ptr<const Figure> fidgetyFigure, double speedRatio)
        : _generator(generator), _unit(unit), _fidgetyFigure(std::move(fidgetyFigure)), _speedRatio(speedRatio) {}
    StateType Type() const override { return StateType::FIDGETY; }
    void update() override;

private:
    TimeGenerator& _generator;
    Unit& _unit;
    std::shared_ptr<const Figure> _fidgetyFigure;  // Its script may replace it.
    double _speedRatio;
};

// Runs to the moving ball, at the speed that it has.
class ToBallState : public State {
public:
    ToBallState(TimeGenerator& generator, Unit& unit) : _generator(generator), _unit(unit) {}
    StateType Type() const override { return StateType::TO_BALL; }
    void update() override;

private:
    TimeGenerator& _generator;
    Unit& _unit;
};

// Marks an enemy. Making this state already relieves his former marker and starts the run.
class CoveringState : public State {
public:
    CoveringState(FootballerOnField& footballer, FootballerOnField& covered);
    StateType Type() const override { return StateType::COVERING; }
    void update() override;

private:
    void setCoverWaypoint();

    FootballerOnField& _footballer;
    FootballerOnField& _covered;
};

// Keeps near another unit.
class FollowState : public State {
public:
    FollowState(TimeGenerator& generator, FootballerOnField& footballer, Unit& pursued, double speedRatio,
                double distance);
    StateType Type() const override { return StateType::FOLLOW; }
    void update() override;

private:
    TimeGenerator& _generator;
    FootballerOnField& _footballer;
    Unit& _pursued;
    double _speedRatio;
    double _distance;
};

class InWallState : public State {
public:
    explicit InWallState(FootballerOnField& footballer);
    StateType Type() const override { return StateType::IN_WALL; }
    void update() override;

private:
    FootballerOnField& _footballer;
    bool _standInWall = false;
};

// The referee keeps about 15 m from the ball.
class RefereeBehavior : public State {
public:
    RefereeBehavior(const Ball& ball, Unit& unit) : _ball(ball), _unit(unit) {}
    StateType Type() const override { return StateType::REFEREE; }
    void update() override;

private:
    const Ball& _ball;
    Unit& _unit;
};

// A unit holds its state in place: markers change theirs in almost every frame.
using AnyState = std::variant<SimpleState, DefendingGateState, FidgetyState, ToBallState, CoveringState, FollowState,
                              InWallState, RefereeBehavior>;

}  // namespace engine
