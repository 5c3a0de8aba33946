/*
 * Turns the parameters of script commands into things of the running match: footballers, units,
 * figures, waypoints, angles and passes. Name lookup is the common base, with the find and get
 * methods reporting a miss by null or an empty list and the require methods throwing. The manager
 * keeps user roles, figures, the others lists and the enumerators over them; updateUserRoles keeps
 * the roles, lists and enumerators in step. Everything else is read from the generator's current
 * state, and random choices use the generator's Random.
 */
#include "base/Text.h"
#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/units/FootballerOnField.h"

#include <stdexcept>

namespace engine {
CurrentStateOnField& TriggersMultsManager::CurrentState() const { return _generator.CurrentState(); }

engine::Random& TriggersMultsManager::Random() const { return _generator.Random(); }

void TriggersMultsManager::createGoalEvent() {
    const Ball& ball = CurrentState().ball;
    // Whoever touched the ball last is the scorer, whichever side he plays for.
    FootballerOnField* scorer = CurrentState().lastToucher();
    RaisedEvent event{};
    event.type = GameEventType::GOAL;
    event.player = scorer;
    // For a goal this field carries the assistant. It stays empty when there is none, or when the
    // scorer would be assisting himself.
    if (ball.Assistant() && ball.Assistant() != scorer) event.footballer = ball.Assistant()->footballer;
    createGameEvent(event);
}

FootballerOnField* TriggersMultsManager::getFootballerByName(const MultFunctionParameters& name) {
    using enum MultFunctionsEnum;
    // Tells three kinds of name apart: NONE means a user role found by its text, the NextOther
    // words take a man from an enumerator, and all others are resolved by the pitch. Null means
    // nobody was found.
    switch (name.enumParameter) {
        case NONE: {
            const auto role = _userRoles.find(name.stringParameter);
            return role == _userRoles.end() ? nullptr : role->second;
        }
        case NextOtherAttackFootballer:
            // Not a pure lookup: repeating the call with the same word can give another man. Keep
            // the result if he is needed twice.
            return _multEnumerators.othersAttackFromGoalkeeper.next();
        case NextOtherDefendFootballer:
            return _multEnumerators.othersDefendFromGoalkeeper.next();
        case NextOtherAttackFootballerFromForward:
            return _multEnumerators.othersAttackFromForward.next();
        case NextOtherDefendFootballerFromForward:
            return _multEnumerators.othersDefendFromForward.next();
        case NextOtherHomeFootballer:
            return _multEnumerators.othersHome.next();
        case NextOtherGuestFootballer:
            return _multEnumerators.othersGuest.next();
        case NextOtherAttackDefender:
            return _multEnumerators.defendersAttack.next();
        case NextOtherDefendDefender:
            return _multEnumerators.defendersDefend.next();
        case NextOtherAttackForward:
            return _multEnumerators.forwardsAttack.next();
        case NextOtherDefendForward:
            return _multEnumerators.forwardsDefend.next();
        default:
            return CurrentState().getFootballerByName(name.enumParameter);
    }
}

Unit* TriggersMultsManager::getUnitByName(const MultFunctionParameters& name) {
    // The referee is a Unit but no footballer, so he has to be caught before getFootballerByName.
    if (name.enumParameter == MultFunctionsEnum::Referee) return &CurrentState().referee;
    return getFootballerByName(name);
}

UnitList TriggersMultsManager::getUnitsByRole(const MultFunctionParameters& name) {
    const Scores& scores = _generator.TimeRecord().Stats.Scores;
    // On a level score both words mean the guests.
    const auto homeIf = [this](bool home) -> const FootballerList& {
        return CurrentState().Team(home ? TeamType::HOME : TeamType::GUEST).footballersOnField;
    };
    // The pointers are copied into a new list, so a caller can change the others lists while
    // walking through the result.
    UnitList units;
    const auto addAll = [&units](const FootballerList& footballers) {
        for (FootballerOnField* footballer : footballers) units.push_back(footballer);
    };
    switch (name.enumParameter) {
        case MultFunctionsEnum::OthersAttack:
            addAll(_othersAttack);
            break;
        case MultFunctionsEnum::OthersDefend:
            addAll(_othersDefend);
            break;
        case MultFunctionsEnum::WinnerTeam:
            addAll(homeIf(scores.Home > scores.Guest));
            break;
        case MultFunctionsEnum::LoserTeam:
            // At 2:1 the test 2 < 1 is false and gives the guests; at 0:1 it is true and gives the
            // home team.
            addAll(homeIf(scores.Home < scores.Guest));
            break;
        default:
            // Any other word is a single unit. A name nobody answers to gives an empty list, not
            // an error.
            if (Unit* unit = getUnitByName(name)) units.push_back(unit);
    }
    return units;
}

FootballerOnField& TriggersMultsManager::requireFootballer(const MultFunctionParameters& name) {
    if (FootballerOnField* footballer = getFootballerByName(name)) return *footballer;
    throw std::runtime_error("No footballer is " + nameOf(name));
}

Unit& TriggersMultsManager::requireUnit(const MultFunctionParameters& name) {
    if (Unit* unit = getUnitByName(name)) return *unit;
    throw std::runtime_error("Nobody is " + nameOf(name));
}

// Gives the role to a new holder. An earlier holder of the same name stays scripted and does not
// return to the others. Only a pointer is stored, so the man has to outlive the role.
void TriggersMultsManager::updateUserRoles(const std::string& name, FootballerOnField& footballer) {
    footballer.isScripted = true;
    _userRoles[name] = &footballer;
    // Any side but the attacking one counts as defending. The true has the enumerators updated at
    // once, so the next NextOther word already works on the shortened list.
    if (&footballer.team == CurrentState().TeamAttack())
        removeFromOthersAttack(footballer, true);
    else
        removeFromOthersDefend(footballer, true);
}

// The enumerators are updated only when he really was in the list; taking out someone already gone
// leaves them alone. Callers removing several men pass false and must update the enumerators
// themselves afterwards.
void TriggersMultsManager::removeFromOthersAttack(FootballerOnField& footballer, bool updateEnumerators) {
    if (_othersAttack.remove(&footballer) && updateEnumerators)
        _multEnumerators.updateOthersAttackIEnumerators(_othersAttack);
}

void TriggersMultsManager::removeFromOthersDefend(FootballerOnField& footballer, bool updateEnumerators) {
    if (_othersDefend.remove(&footballer) && updateEnumerators)
        _multEnumerators.updateOthersDefendIEnumerators(_othersDefend);
}

// A second figure of the same name replaces the first. Whoever still holds the old one by
// shared_ptr can go on using it.
void TriggersMultsManager::updateFiguresDictionary(const std::string& name, std::shared_ptr<Figure> figure) {
    _figures[name] = std::move(figure);
}

// Goes by the text of the parameter alone and ignores its enum value.
std::shared_ptr<Figure> TriggersMultsManager::findFigure(const MultFunctionParameters& name) const {
    const auto figure = _figures.find(name.stringParameter);
    return figure == _figures.end() ? nullptr : figure->second;
}

std::shared_ptr<Figure> TriggersMultsManager::requireFigure(const MultFunctionParameters& name) const {
    if (auto figure = findFigure(name)) return figure;
    throw std::runtime_error("No figure is called " + nameOf(name));
}

// Moves the figure to its anchor, the second argument. Units are tried before figures, so a user
// role wins over a figure of the same name, and the ball words come last. An anchor that fits none
// of these leaves the figure where it is.
void TriggersMultsManager::createDynamicFigure(MultArguments args, Figure& newFigure) {
    const Ball& ball = CurrentState().ball;
    const MultFunctionParameters& anchor = args[1];
    if (const Unit* unit = getUnitByName(anchor))
        newFigure.moveByCoords(CurrentState().inverseCoords(unit->coords));
    else if (const auto figure = findFigure(anchor))
        newFigure.moveByCoords(figure->getCenter().Coords2d());
    else if (anchor.enumParameter == MultFunctionsEnum::BALL)
        newFigure.moveByCoords(CurrentState().inverseCoords(ball.Coords().Coords2d()));
    else if (anchor.enumParameter == MultFunctionsEnum::StoredBallCoords)
        newFigure.moveByCoords(CurrentState().inverseCoords(ball.StoredCoords().Coords2d()));
}

// One argument is enough for a figure, the stored ball position or the place under the tribune.
// Otherwise four are read, as unit, speed, unit, speed, and the result is where the two meet.
Coords TriggersMultsManager::getNewWaypoint(MultArguments args) {
    if (const auto figure = findFigure(args[0]))
        return CurrentState().inverseCoords(figure->getRandomCoords(Random()).Coords2d());
    // The stored position is already in pitch coordinates, so unlike a point from a figure it is
    // not converted.
    if (args[0].enumParameter == MultFunctionsEnum::StoredBallCoords)
        return CurrentState().ball.StoredCoords().Coords2d();
    if (args[0].enumParameter == MultFunctionsEnum::UnderTribune)
        return _generator.Config().UnderTribune().getRandomCoords(Random()).Coords2d();

    Unit& first = requireUnit(args[0]);
    // This changes the units themselves: both keep the new running speed after the call. The first
    // is already changed if the second turns out not to exist.
    first.setRunningSpeed(args[1].floatParameter);
    Unit& second = requireUnit(args[2]);
    second.setRunningSpeed(args[3].floatParameter);
    return Geometry::getMeetingPoint(first.coords, first.RunningSpeed(), second.coords, second.RunningSpeed());
}

// Gives an angle in radians from a range in whole degrees. For "Random[30;60]" the bracket is at
// 6, the semicolon at 9 and the closing bracket at 12, so the pieces are "30" and "60". Next(30)
// is added to 30, which gives 30 to 59 degrees, since the upper end is excluded.
double TriggersMultsManager::getRandomAngle(const std::string& randomString) {
    const std::string_view text = randomString;
    const size_t open = text.find('['), middle = text.find(';'), close = text.find(']');
    // A missing semicolon fails at middle < close, because npos is the largest value. A missing
    // closing bracket would pass that test for the same reason, hence the extra comparison with
    // npos.
    if (text.starts_with("Random[") && middle < close && close != text.npos) {
        const auto from = base::ReadInteger(text.substr(open + 1, middle - open - 1));
        const auto to = base::ReadInteger(text.substr(middle + 1, close - middle - 1));
        if (from && to)
            return GMath::PI * static_cast<double>(*from + Random().Next(static_cast<int>(*to - *from))) / 180;
    }
    throw std::runtime_error("\"Random[from; to]\" with whole degrees expected in place of \"" + randomString + "\"");
}

// RANDOM is passed on as a value of its own and not drawn here. Words that name no part of the
// body give NONE.
BallInteractionPartOfBody TriggersMultsManager::getBallControlTypeEnum(MultFunctionsEnum word) {
    switch (word) {
        case MultFunctionsEnum::FOOT:
            return BallInteractionPartOfBody::FOOT;
        case MultFunctionsEnum::HAND:
            return BallInteractionPartOfBody::HAND;
        case MultFunctionsEnum::HEAD:
            return BallInteractionPartOfBody::HEAD;
        case MultFunctionsEnum::UP_HAND:
            return BallInteractionPartOfBody::UP_HAND;
        case MultFunctionsEnum::RANDOM:
            return BallInteractionPartOfBody::RANDOM;
        default:
            return BallInteractionPartOfBody::NONE;
    }
}

// Sends the ball to the second argument, which is tried as a footballer first and then as a
// figure. If it is neither, requireFigure throws and the ball is not sent.
void TriggersMultsManager::sendBall(FootballerOnField& sender, MultArguments args, double sendSpeed,
                                    CurveType crossType, bool sendByAir, bool interceptable, BallSendType sendType) {
    Ball& ball = CurrentState().ball;
    // Along the ground the height of the target is dropped and crossType is not used.
    const auto sendTo = [&](const Coords3d& target) {
        if (sendByAir)
            ball.sendByAirTo(&sender, target, AverageSpeed{sendSpeed}, crossType, interceptable, sendType);
        else
            ball.sendByGroundTo(&sender, target.Coords2d(), AverageSpeed{sendSpeed}, interceptable, sendType);
    };

    if (FootballerOnField* receiver = getFootballerByName(args[1])) {
        // The target is worked out from the receiver's running speed and the speed of the ball, so
        // a moving man is met on his way and not where he stands now.
        Coords3d target =
            Geometry::getCrossCoordsWithUnit(*receiver, receiver->RunningSpeed(), sendSpeed, ball.Coords().Coords2d());
        const auto partOfBody =
            args.size() >= 3 ? getBallControlTypeEnum(args[2].enumParameter) : BallInteractionPartOfBody::FOOT;
        // The height comes from the part of the body that is to take the ball, FOOT unless a third
        // argument names another.
        target.Z = CurrentState().getZbyBodyType(partOfBody);
        sendTo(target);
        receiver->isScripted = true;
        return;
    }
    // A pass into a figure goes to a random point of it, converted to pitch coordinates. Nobody is
    // marked as scripted, and a third argument is not read.
    sendTo(CurrentState().inverseCoords(requireFigure(args[1])->getRandomCoords(Random())));
}

}  // namespace engine
