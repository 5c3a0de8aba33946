/*
 * Script commands that change what units show, where they look and how they behave. Each reads its
 * arguments by position, finds its units through the manager and changes them at once, except
 * SetOnStop, which stores actions in the unit's OnStop list for later. The words for pictures and
 * directions go through two lookups that return nothing for a word they don't know, and the unit
 * is then left as it is. addUnitStateCommands puts the commands into the table under their script
 * names.
 */
#include "engine/ball/Figure.h"
#include "engine/math/GMath.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/units/FootballerOnField.h"
#include "engine/units/State.h"

#include <optional>
#include <stdexcept>

namespace engine {

namespace {

// Nothing for a word that names no state. There are no pictures for red cards.
std::optional<InstantUnitState> getInstantState(MultFunctionsEnum word, bool attackPlaysOnLeft) {
    switch (word) {
// Works only for words spelled alike in both enums; a word with another name or a choice behind it
// needs its own case below.
#define SAME(name)                \
    case MultFunctionsEnum::name: \
        return InstantUnitState::name;
        SAME(GIVE_YELLOW_CARD)
        SAME(DISTURBANCE)
        SAME(DISTURBANCE_2)
        SAME(GOAL_KICK)
        SAME(GOAL_KICK_FROM_HAND)
        SAME(CAUGHT_BALL)
        SAME(CAUGHT_BALL_HIGH)
        SAME(PARRY_BALL)
        SAME(PARRY_HIGH_BALL)
        SAME(GK_JUMP)
        SAME(CROSS_KICK)
        SAME(PASS)
        SAME(GOAL_HAPPY)
        SAME(GOAL_HAPPY_STAND)
        SAME(TACKLING_SUCCESS_DEFENDER)
        SAME(TACKLING_SUCCESS_ATTACKER)
        SAME(TACKLING_FAIL_DEFENDER)
        SAME(TACKLING_FAIL_ATTACKER)
        SAME(TACKLING_FOUL_DEFENDER)
        SAME(TACKLING_FOUL_ATTACKER)
        SAME(FEINT)
        SAME(ONE_ON_ONE_GK_TAKES_BALL)
        SAME(ONE_ON_ONE_ATTACKER_LOOSES_BALL)
        SAME(ONE_ON_ONE_GK_MISS)
        SAME(ONE_ON_ONE_ATTACKER_WIN)
        SAME(GK_PREPARE_TO_PENALTY)
        SAME(GK_PENALTY_JUMP)
        SAME(SHORT_PASS)
        SAME(PANENKA_SHOT)
        SAME(PENALTY_SHOT)
        SAME(PENALTY_CAUGHT_BALL)
        SAME(PENALTY_PARRY_BALL)
        SAME(GOAL_SAD)
        SAME(PAIN)
        SAME(STRUGGLE_ATTACKER)
        SAME(STRUGGLE_DEFENDER)
        SAME(STRUGGLE_FOUL_SUFFERER)
        SAME(STRUGGLE_FOUL_VIOLATOR)
        SAME(STRUGGLE_WIN)
        SAME(STRUGGLE_LOSS)
        SAME(IDLE_WITH_BALL)
        SAME(GET_BALL)
        SAME(RUN_WITH_BALL)
        SAME(STOP_WITH_BALL)
        SAME(PUT_BALL)
#undef SAME
        case MultFunctionsEnum::SHOT_STATE:
            return InstantUnitState::SHOT;
        // The picture depends on the side, not the team: with the attack on the left, the
        // attacking team gives SIDE_LEFT and the defending team SIDE_RIGHT.
        case MultFunctionsEnum::REFEREE_SHOW_ATTACK_TEAM:
            return attackPlaysOnLeft ? InstantUnitState::REFEREE_SHOW_SIDE_LEFT
                                     : InstantUnitState::REFEREE_SHOW_SIDE_RIGHT;
        case MultFunctionsEnum::REFEREE_SHOW_DEFEND_TEAM:
            return attackPlaysOnLeft ? InstantUnitState::REFEREE_SHOW_SIDE_RIGHT
                                     : InstantUnitState::REFEREE_SHOW_SIDE_LEFT;
        default:
            return std::nullopt;
    }
}

// Covers the words that SetSight and the SIGHT action of SetOnStop accept; for others both leave
// the direction alone.
std::optional<SightDirection> getSightDirection(MultFunctionsEnum word) {
    switch (word) {
        case MultFunctionsEnum::DIRECT:
            return SightDirection::DIRECT;
        case MultFunctionsEnum::BALL:
            return SightDirection::BALL;
        case MultFunctionsEnum::Referee:
            return SightDirection::REFEREE;
        case MultFunctionsEnum::UnderTribune:
            return SightDirection::UNDER_TRIBUNE;
        case MultFunctionsEnum::UPPER_TRIBUNE:
            return SightDirection::UPPER_TRIBUNE;
        case MultFunctionsEnum::LEFT_TRIBUNE:
            return SightDirection::LEFT_TRIBUNE;
        case MultFunctionsEnum::RIGHT_TRIBUNE:
            return SightDirection::RIGHT_TRIBUNE;
        case MultFunctionsEnum::TEAM_TRIBUNE:
            return SightDirection::TEAM_TRIBUNE;
        case MultFunctionsEnum::ENEMY_TRIBUNE:
            return SightDirection::ENEMY_TRIBUNE;
        default:
            return std::nullopt;
    }
}

void setInstantState(TriggersMultsManager& manager, const MultFunctionParameters& role, MultFunctionsEnum word) {
    // The attacking side is read when this runs. For an action stored by SetOnStop that is the
    // moment of the stop, not the moment of the command.
    const auto state = getInstantState(word, manager.CurrentState().TeamAttack()->IsLeft());
    for (Unit* unit : manager.getUnitsByRole(role))
        if (state) unit->SetInstantState(*state);
}

void SetInstantState(TriggersMultsManager& manager, MultArguments args) {
    setInstantState(manager, args[0], args[1].enumParameter);
}

void SetSight(TriggersMultsManager& manager, MultArguments args) {
    const auto direction = getSightDirection(args[1].enumParameter);
    for (Unit* unit : manager.getUnitsByRole(args[0]))
        if (direction) unit->SetSightDirection(*direction);
}

// The kind decides which field of the value is read: the number for SHOCK, the word for SIGHT and
// INSTANT_STATE. Numbers and words are copied into the action, but the unit and the manager are
// held by reference and must still exist when it runs.
void addStopAction(TriggersMultsManager& manager, Unit& unit, const MultFunctionParameters& role,
                   MultFunctionsEnum kind, const MultFunctionParameters& value) {
    switch (kind) {
        case MultFunctionsEnum::SHOCK:
            unit.OnStop.push_back([&unit, frames = GMath::Floor(value.floatParameter)] { unit.setShock(frames); });
            break;
        case MultFunctionsEnum::SIGHT:
            // Looked up now, so an unknown word adds no action at all, while INSTANT_STATE looks
            // its word up at the stop.
            if (const auto direction = getSightDirection(value.enumParameter))
                unit.OnStop.push_back([&unit, direction = *direction] { unit.SetSightDirection(direction); });
            break;
        case MultFunctionsEnum::INSTANT_STATE:
            // Of everybody who has the role by then.
            unit.OnStop.push_back(
                [&manager, role, word = value.enumParameter] { setInstantState(manager, role, word); });
            break;
        default:
            break;
    }
}

void SetOnStop(TriggersMultsManager& manager, MultArguments args) {
    for (Unit* unit : manager.getUnitsByRole(args[0])) {
        // Counts the points still ahead plus one: with 20 points and the current number 5 this is
        // 16. Other units, such as the referee, have no such count.
        if (unit->asFootballer())
            unit->SetSlowpokeCount(int(unit->Trajectory().size()) - unit->CurrentPointNumber() + 1);
        // After the role come pairs of kind and value, so the number of arguments must be odd.
        // Five arguments give two pairs, at 1 and 3, and each unit with the role receives both
        // actions.
        for (size_t i = 1; i < args.size(); i += 2)
            addStopAction(manager, *unit, args[0], args[i].enumParameter, args[i + 1]);
    }
}

// A name alone only checks that the footballer exists; the shock is set when exactly one value
// follows it.
void SetFootballerShock(TriggersMultsManager& manager, MultArguments args) {
    if (args.size() == 0) return;
    FootballerOnField* footballer = manager.getFootballerByName(args[0]);
    // The manager's execute catches this and puts the script's name and line in front of it.
    if (!footballer) throw std::runtime_error("Footballer " + nameOf(args[0]) + " is not found.");
    if (args.size() == 2) footballer->setShock(GMath::Floor(args[1].floatParameter));
}

void SetFootballerShockRatio(TriggersMultsManager& manager, MultArguments args) {
    if (args.size() == 0) return;
    FootballerOnField* footballer = manager.getFootballerByName(args[0]);
    if (!footballer) throw std::runtime_error("Footballer " + nameOf(args[0]) + " is not found");
    // Rounded down to a whole number, as the shock itself is: 2.7 becomes 2.
    if (args.size() == 2) footballer->setShockRatio(GMath::Floor(args[1].floatParameter));
}

// The arguments alternate: pursued unit, number, follower, number. Both names are looked up before
// the test, and if either finds nobody, neither unit is changed.
void SetFollowingPlayer(TriggersMultsManager& manager, MultArguments args) {
    Unit* pursued = manager.getUnitByName(args[0]);
    FootballerOnField* follower = manager.getFootballerByName(args[2]);
    if (!pursued || !follower) return;
    // The pursued unit is marked as well as the follower. Footballers and the referee lose the
    // mark in the manager's endMult, which also puts the follower back into a simple state.
    pursued->isScripted = true;
    follower->isScripted = true;
    follower->setState(
        FollowState(manager.Generator(), *follower, *pursued, args[1].floatParameter, args[3].floatParameter));
}

void SetFootballerFidgety(TriggersMultsManager& manager, MultArguments args) {
    // A missing figure is a script error, whereas a role that nobody has just leaves the loop
    // empty.
    const auto figure = manager.requireFigure(args[0]);
    const double speed = args[1].floatParameter;
    for (Unit* unit : manager.getUnitsByRole(args[2])) {
        if (!unit->asFootballer()) continue;
        unit->isScripted = true;
        // The place is drawn anew for each footballer, so men who share a role don't all head for
        // one point. He sets out at once, and the state gets the same figure and speed to go on
        // with.
        unit->setTrajectoryToWaypoint(getRandomPlaceIn(manager, *figure).Coords2d(), speed);
        unit->setState(FidgetyState(manager.Generator(), *unit, figure, speed));
    }
}

void SetSkillsMods(TriggersMultsManager& manager, MultArguments args) {
    FootballerOnField* footballer = manager.getFootballerByName(args[0]);
    // An unknown name is passed over silently here, unlike in the shock commands.
    if (!footballer) return;
    SkillsMods& mods = footballer->skills.Mods();
    mods.enableMods(GMath::Floor(args[1].floatParameter), 0);
    // The levels begin at the third argument and carry no names: they are matched to skills by the
    // order in which Skills() lists them. With four skills they are arguments 2 to 5, so the
    // script line must hold one level for each skill, and a change in that order changes what
    // existing scripts mean.
    size_t next = 2;
    for (const auto& [skill, level] : footballer->footballer->Skills()) mods.setMod(skill, args[next++].floatParameter);
}

}  // namespace

// The strings are the keys of the table. Renaming a C++ function leaves its key as it was, while
// changing a string changes the word it is filed under.
void addUnitStateCommands(MultFunctionsDict& commands) {
    commands.insert({
        {"SetInstantState", SetInstantState},
        {"SetSight", SetSight},
        {"SetOnStop", SetOnStop},
        {"SetFootballerShock", SetFootballerShock},
        {"SetFootballerShockRatio", SetFootballerShockRatio},
        {"SetFollowingPlayer", SetFollowingPlayer},
        {"SetFootballerFidgety", SetFootballerFidgety},
        {"SetSkillsMods", SetSkillsMods},
    });
}

}  // namespace engine
