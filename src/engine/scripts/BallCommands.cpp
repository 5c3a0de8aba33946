#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"

#include <optional>
#include <stdexcept>

namespace engine {

namespace {

void BallTo(TriggersMultsManager& manager, MultArguments args) {
    CurrentStateOnField& pitch = manager.CurrentState();
    if (args.size() > 1) {
        const double height = args.size() > 2 ? args[2].floatParameter : 0;
        pitch.ball.setCoords(pitch.inverseCoords(Coords3d(args[0].floatParameter, args[1].floatParameter, height)));
    } else if (args[0].enumParameter == MultFunctionsEnum::StoredBallCoords) {
        pitch.ball.moveToStoredCoords();
    } else if (args[0].enumParameter == MultFunctionsEnum::UnderTribune) {
        pitch.ball.setCoords(manager.Generator().Config().UnderTribune().getRandomCoords(manager.Random()));
    } else {
        pitch.ball.setCoords(getRandomPlaceIn(manager, *manager.requireFigure(args[0])));
    }
    pitch.ball.releaseOwner();
    pitch.ball.setZeroSpeed();
    pitch.TeamAttack()->calcClosestFootballersToBall();
    pitch.TeamDefend()->calcClosestFootballersToBall();
}

void BallToNearestPoint(TriggersMultsManager& manager, MultArguments args) {
    CurrentStateOnField& pitch = manager.CurrentState();
    const Coords ball = pitch.inverseCoords(pitch.ball.Coords().Coords2d());
    pitch.ball.setCoords(Coords3d(pitch.inverseCoords(manager.requireFigure(args[0])->getNearestPoint(ball))));
    pitch.ball.releaseOwner();
    pitch.ball.setZeroSpeed();
}

void StoreBallCoords(TriggersMultsManager& manager, MultArguments) {
    Ball& ball = manager.CurrentState().ball;
    ball.setStoredCoords(ball.Coords());
}

void GiveBallTo(TriggersMultsManager& manager, MultArguments args) {
    Ball& ball = manager.CurrentState().ball;
    GameLogic& logic = manager.Generator().GameLogic();
    const MultFunctionsEnum how = args[1].enumParameter;
    Unit* unit = manager.getUnitByName(args[0]);
    if (!unit) return;
    FootballerOnField* footballer = unit->asFootballer();

    if (how == MultFunctionsEnum::HAND || how == MultFunctionsEnum::FOOT_OWN) {
        ball.SetOwnerUnit(unit);
        ball.SetOwnType(how == MultFunctionsEnum::HAND ? BallOwnType::HAND : BallOwnType::FOOT);
    }
    if (footballer) {
        // Before he decides: a shot of his may end in the goalkeeper's hands at once, and with him the possession.
        logic.setAttackTeam(footballer->team.TeamType());
        if (how == MultFunctionsEnum::FOOT) {
            // A fast ball for which he stretched in passing is metres away by the end of the frame.
            constexpr double WITHIN_REACH = 2;
            if (GMath::Greater((footballer->coords - ball.Coords().Coords2d()).Length(), WITHIN_REACH))
                ball.MoveBallInFrontOfUnit(*footballer);
            // He may start another script, so that this one is over.
            logic.makeDecisionWithBall(*footballer);
        }
    }
    if (how != MultFunctionsEnum::FOOT) ball.setZeroSpeed();
}

void ReleaseBall(TriggersMultsManager& manager, MultArguments) {
    Ball& ball = manager.CurrentState().ball;
    if (!ball.OwnerUnit()) return;
    ball.setZeroZ();
    ball.releaseOwner();
}

void SetAttackTeam(TriggersMultsManager& manager, MultArguments args) {
    const UnitList units = manager.getUnitsByRole(args[0]);
    if (units.empty()) return;
    const FootballerOnField* footballer = units[0]->asFootballer();
    if (!footballer) throw std::runtime_error("The referee has no team");
    manager.Generator().GameLogic().setAttackTeam(footballer->team.TeamType());
}

void Dribble(TriggersMultsManager& manager, MultArguments args) {
    FootballerOnField* footballer = manager.getFootballerByName(args[0]);
    if (!footballer) return;
    GameLogic& logic = manager.Generator().GameLogic();
    manager.CurrentState().ball.setZeroSpeed();
    logic.updateStateBeforeMakeDecision(*footballer);
    const int duration = footballer->getNewDecisionCountValue(6);
    logic.dribblingTo(*footballer, logic.calcDribblingDecision(*footballer, duration));
}

// Nothing for another word: the ball keeps the angle that it has.
std::optional<double> readRandomAngle(TriggersMultsManager& manager, const MultFunctionParameters& angle) {
    if (!angle.stringParameter.starts_with("Random")) return std::nullopt;
    return manager.getRandomAngle(angle.stringParameter);
}

// Up and across, on the pitch. Draws in this order.
Pair<double, double> readAngles(TriggersMultsManager& manager, MultArguments args, size_t first) {
    // In the script frame, so that "back" is away from the goal at either end.
    const CurrentStateOnField& pitch = manager.CurrentState();
    const Coords3d speed = pitch.inverseCoords(pitch.ball.Speed());
    const double beta = readRandomAngle(manager, args[first]).value_or(GMath::Atan2(speed.Z, speed.X));
    const double gamma = readRandomAngle(manager, args[first + 1]).value_or(GMath::Atan2(speed.Y, speed.X));
    return {beta, pitch.inverseY(pitch.TeamAttack()->IsRight() ? GMath::PI - gamma : gamma)};
}

void ParryBall(TriggersMultsManager& manager, MultArguments args) {
    if (args.size() < 3) return;
    FootballerOnField* goalkeeper = manager.getFootballerByName(args[0]);
    if (!goalkeeper) return;
    if (args.size() > 4) throw std::runtime_error("ParryBall incorrect number of params");

    constexpr double HIGH = 2;
    Ball& ball = manager.CurrentState().ball;
    goalkeeper->SetInstantState(GMath::Greater(ball.Coords().Z, HIGH) ? InstantUnitState::PARRY_HIGH_BALL
                                                                      : InstantUnitState::PARRY_BALL);
    if (args.size() == 3) {
        ball.reflectTo(goalkeeper, getRandomPlaceIn(manager, *manager.requireFigure(args[1])), args[2].floatParameter);
        return;
    }
    const auto [beta, gamma] = readAngles(manager, args, 1);
    ball.reflectTo(goalkeeper, beta, gamma, args[3].floatParameter);
}

void ChangeBallDirection(TriggersMultsManager& manager, MultArguments args) {
    const auto [beta, gamma] = readAngles(manager, args, 0);
    manager.CurrentState().ball.changeDirection(beta, gamma, args[2].floatParameter);
}

}  // namespace

void addBallCommands(MultFunctionsDict& commands) {
    commands.insert({
        {"BallTo", BallTo},
        {"BallToNearestPoint", BallToNearestPoint},
        {"StoreBallCoords", StoreBallCoords},
        {"GiveBallTo", GiveBallTo},
        {"ReleaseBall", ReleaseBall},
        {"SetAttackTeam", SetAttackTeam},
        {"Dribble", Dribble},
        {"ParryBall", ParryBall},
        {"ChangeBallDirection", ChangeBallDirection},
    });
}

}  // namespace engine
