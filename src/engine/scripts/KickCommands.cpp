#include "engine/ball/Figure.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"

namespace engine {

namespace {

// None of these balls can be intercepted on its way.
enum class Flight { BY_AIR, BY_GROUND };

void send(TriggersMultsManager& manager, FootballerOnField& kicker, MultArguments args, double speed, Flight flight,
          BallSendType type) {
    manager.sendBall(kicker, args, speed, CurveType::DIRECT, flight == Flight::BY_AIR, false, type);
}

void PassTo(TriggersMultsManager& manager, MultArguments args) {
    FootballerOnField& passer = manager.requireFootballer(args[0]);
    manager.Generator().GameLogic().passTo(passer, manager.requireFootballer(args[1]), false);
}

void MakeReliablePass(TriggersMultsManager& manager, MultArguments args) {
    manager.Generator().GameLogic().makeReliablePass(manager.requireFootballer(args[0]));
}

void ThrowInTo(TriggersMultsManager& manager, MultArguments args) {
    constexpr double SPEED = 2.5;
    Unit* owner = manager.CurrentState().ball.OwnerUnit();
    FootballerOnField* thrower = owner ? owner->asFootballer() : nullptr;
    if (!thrower) return;
    thrower->SetInstantState(InstantUnitState::THROW_IN);
    send(manager, *thrower, args, SPEED, Flight::BY_AIR, BallSendType::Throw);
}

void ShotTo(TriggersMultsManager& manager, MultArguments args) {
    constexpr double VOLLEY_HEIGHT = 1, VOLLEY_SPEED = 3;
    FootballerOnField& kicker = manager.requireFootballer(args[0]);
    kicker.SetInstantState(InstantUnitState::SHOT);
    const bool isVolley = GMath::Greater(manager.CurrentState().ball.Coords().Z, VOLLEY_HEIGHT);
    send(manager, kicker, args, isVolley ? VOLLEY_SPEED : Geometry::getShotSpeed(kicker, false), Flight::BY_AIR,
         BallSendType::Shot);
}

void TerribleShotTo(TriggersMultsManager& manager, MultArguments args) {
    FootballerOnField& kicker = manager.requireFootballer(args[0]);
    kicker.SetInstantState(InstantUnitState::SHOT);
    const bool byGround = args.size() > 2 && GMath::Compare(args[2].floatParameter, 1);
    send(manager, kicker, args, Geometry::getShotSpeed(kicker, true), byGround ? Flight::BY_GROUND : Flight::BY_AIR,
         BallSendType::Shot);
}

// Into nobody's reach, bent away from the middle of the pitch.
void TerribleCrossTo(TriggersMultsManager& manager, MultArguments args) {
    CurrentStateOnField& pitch = manager.CurrentState();
    FootballerOnField& kicker = manager.requireFootballer(args[0]);
    const double speed = Geometry::getShotSpeed(kicker, true);

    Coords3d target;
    if (FootballerOnField* receiver = manager.getFootballerByName(args[1]))
        target = Geometry::getCrossCoordsWithUnit(*receiver, receiver->RunningSpeed(), speed,
                                                  pitch.ball.Coords().Coords2d());
    else
        target = pitch.inverseCoords(manager.requireFigure(args[1])->getCenter());

    kicker.SetInstantState(InstantUnitState::SHOT);
    const CurveType curve = GMath::Less(target.X * target.Y, 0) ? CurveType::RIGHT : CurveType::LEFT;
    pitch.ball.sendByAirTo(&kicker, target, AverageSpeed{speed}, curve, false, BallSendType::Shot);
}

void ForwardingShotTo(TriggersMultsManager& manager, MultArguments args) {
    constexpr double SPEED = 0.8;
    send(manager, manager.requireFootballer(args[0]), args, SPEED, Flight::BY_GROUND, BallSendType::Shot);
}

void DirectCrossTo(TriggersMultsManager& manager, MultArguments args) {
    constexpr double HEADER_HEIGHT = 2, HEADER_SPEED = 3, KICK_SPEED = 4;
    FootballerOnField& kicker = manager.requireFootballer(args[0]);
    const bool isHeader = GMath::GreaterOrEqual(manager.CurrentState().ball.Coords().Z, HEADER_HEIGHT);
    kicker.SetInstantState(isHeader ? InstantUnitState::SHOT : InstantUnitState::CROSS_KICK);
    send(manager, kicker, args, isHeader ? HEADER_SPEED : KICK_SPEED, Flight::BY_AIR, BallSendType::Cross);
}

void ChipShotTo(TriggersMultsManager& manager, MultArguments args) {
    constexpr double SPEED = 2.5;
    FootballerOnField& kicker = manager.requireFootballer(args[0]);
    kicker.SetInstantState(InstantUnitState::CROSS_KICK);
    send(manager, kicker, args, SPEED, Flight::BY_AIR, BallSendType::Shot);
}

void CrossTo(TriggersMultsManager& manager, MultArguments args) {
    GameLogic& logic = manager.Generator().GameLogic();
    FootballerOnField& crosser = manager.requireFootballer(args[0]);
    if (FootballerOnField* receiver = manager.getFootballerByName(args[1])) {
        const auto partOfBody = args.size() > 2 ? TriggersMultsManager::getBallControlTypeEnum(args[2].enumParameter)
                                                : BallInteractionPartOfBody::HAND;
        // Whoever is only hit by the ball, or heads it, sends it on more slowly.
        const double speedShare = args.size() > 3 ? args[3].floatParameter : 1;
        logic.crossTo(crosser, *receiver, manager.CurrentState().getZbyBodyType(partOfBody), speedShare);
    } else if (const auto figure = manager.findFigure(args[1])) {
        logic.crossTo(crosser, getRandomPlaceIn(manager, *figure));
    }
}

}  // namespace

void addKickCommands(MultFunctionsDict& commands) {
    commands.insert({
        {"PassTo", PassTo},
        {"ThrowInTo", ThrowInTo},
        {"MakeReliablePass", MakeReliablePass},
        {"ShotTo", ShotTo},
        {"TerribleShotTo", TerribleShotTo},
        {"TerribleCrossTo", TerribleCrossTo},
        {"ForwardingShotTo", ForwardingShotTo},
        {"DirectCrossTo", DirectCrossTo},
        {"CrossTo", CrossTo},
        {"ChipShotTo", ChipShotTo},
    });
}

}  // namespace engine
