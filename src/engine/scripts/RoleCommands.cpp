/*
 * Implements the script commands that give out roles. The handlers that pick a man resolve their
 * arguments through the manager, search one side or list, and hand the result to setRole, which
 * stores him under a role name. Storing a role also marks him as scripted and takes him out of the
 * others of his side, so the choice of one command narrows what later ones find there. UsesRoles
 * and ExcludeRoles deal with fixed roles before they are needed, and UnscriptAll clears the marks
 * again. addRoleCommands enters the handlers in the dictionary through which they are reached.
 */
#include "engine/core/Random.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/Goalkeeper.h"

#include <stdexcept>

namespace engine {

namespace {

// With nobody to assign, the role keeps its earlier holder. If it never had one, the name stays
// unknown and a later requireFootballer on it throws.
void setRole(TriggersMultsManager& manager, const MultFunctionParameters& role, FootballerOnField* footballer) {
    if (footballer) manager.updateUserRoles(role.stringParameter, *footballer);
}

// Only these words can be used up in advance. nullptr: another word.
FootballerOnField* getPlayerWithTask(TriggersMultsManager& manager, MultFunctionsEnum word) {
    using enum MultFunctionsEnum;
    // These words are resolved by the pitch itself, so asking here neither reads user roles nor
    // takes a man from the NextOther enumerators.
    switch (word) {
        case GoalkeeperAttack:
        case GoalkeeperDefend:
        case CaptainAttack:
        case CaptainDefend:
        case CornerPlayer:
        case StandartsPlayer:
        case PenaltyPlayer:
            return manager.CurrentState().getFootballerByName(word);
        default:
            return nullptr;
    }
}

// Callers deal with all their arguments first and call this once at the end, so the enumerators
// are handed the finished lists and not each step in between.
void updateEnumerators(TriggersMultsManager& manager) {
    manager.MultEnumerators().updateOthersAttackIEnumerators(manager.OthersAttack());
    manager.MultEnumerators().updateOthersDefendIEnumerators(manager.OthersDefend());
}

[[noreturn]] void failForRole(const MultFunctionParameters& role) {
    throw std::runtime_error("Role '" + nameOf(role) + "' not found!");
}

void UsesRoles(TriggersMultsManager& manager, MultArguments args) {
    for (const MultFunctionParameters& role : args) {
        // The words for a group mark everyone in the list and leave the list itself as it is; an
        // empty list is no error. Referee fits in this branch because getUnitsByRole returns a
        // list of one for him.
        if (role.enumParameter == MultFunctionsEnum::OthersAttack ||
            role.enumParameter == MultFunctionsEnum::OthersDefend || role.enumParameter == MultFunctionsEnum::Referee)
            for (Unit* unit : manager.getUnitsByRole(role)) unit->isScripted = true;
        else if (FootballerOnField* footballer = getPlayerWithTask(manager, role.enumParameter))
            footballer->isScripted = true;
        else
            failForRole(role);
    }
    updateEnumerators(manager);
}

void ExcludeRoles(TriggersMultsManager& manager, MultArguments args) {
    for (const MultFunctionParameters& role : args) {
        FootballerOnField* footballer = getPlayerWithTask(manager, role.enumParameter);
        // The words for a group end here too, since getPlayerWithTask gives null for them: only
        // single fixed roles can be excluded.
        if (!footballer) failForRole(role);
        // His side is not asked, so both lists are tried. The false puts off the enumerators until
        // updateEnumerators below. Unlike UsesRoles, this does not mark him as scripted.
        manager.removeFromOthersAttack(*footballer, false);
        manager.removeFromOthersDefend(*footballer, false);
    }
    updateEnumerators(manager);
}

void SetRole(TriggersMultsManager& manager, MultArguments args) {
    // The first argument is the new role name, the second says who gets it and may itself be an
    // earlier user role or a NextOther word, which takes a man from its enumerator.
    if (args.size() != 2) throw std::runtime_error("2 arguments required to set role!");
    setRole(manager, args[0], manager.getFootballerByName(args[1]));
}

void GetRandomAttackPlayerIn(TriggersMultsManager& manager, MultArguments args) {
    const CurrentStateOnField& pitch = manager.CurrentState();
    const auto figure = manager.requireFigure(args[0]);
    // The third argument is optional. Without it, or when it names nobody, null goes on as the
    // exception and nobody is left out.
    const Unit* except = args.size() > 2 ? manager.getUnitByName(args[2]) : nullptr;
    setRole(manager, args[1],
            pitch.getRandomFootballerInsideFigure(*figure, pitch.TeamAttack()->footballersOnField, except));
}

// The man with the ball is taken to be closestToBall of the attacking side, and he is passed as
// the exception.
void GetRandomAttackPlayerWithoutBallIn(TriggersMultsManager& manager, MultArguments args) {
    const CurrentStateOnField& pitch = manager.CurrentState();
    const TeamOnField& team = *pitch.TeamAttack();
    setRole(manager, args[1],
            pitch.getRandomFootballerInsideFigure(*manager.requireFigure(args[0]), team.footballersOnField,
                                                  team.closestToBall));
}

void GetRandomDefendPlayerIn(TriggersMultsManager& manager, MultArguments args) {
    const CurrentStateOnField& pitch = manager.CurrentState();
    setRole(manager, args[1],
            pitch.getRandomFootballerInsideFigure(*manager.requireFigure(args[0]),
                                                  pitch.TeamDefend()->footballersOnField, nullptr));
}

// Same search as GetRandomDefendPlayerIn, with the side's goalkeeper as the exception in place of
// null.
void GetRandomDefendPlayerExcludeGoalkeeperIn(TriggersMultsManager& manager, MultArguments args) {
    const CurrentStateOnField& pitch = manager.CurrentState();
    const TeamOnField& team = *pitch.TeamDefend();
    setRole(manager, args[1],
            pitch.getRandomFootballerInsideFigure(*manager.requireFigure(args[0]), team.footballersOnField,
                                                  team.goalkeeper));
}

void GetRandomDefendCanSave(TriggersMultsManager& manager, MultArguments args) {
    const CurrentStateOnField& pitch = manager.CurrentState();
    const FootballerList able = pitch.TeamDefend()->getDefendersCanSave(pitch.ball.Coords().Coords2d());
    // With nobody able to save, no random number is drawn and the role stays as it was.
    // GetCrossBestComrade differs: it draws in either case.
    if (!able.empty()) setRole(manager, args[0], able[manager.Random().Next(int(able.size()))]);
}

void GetNearestToUnit(TriggersMultsManager& manager, MultArguments args) {
    Unit& unit = manager.requireUnit(args[0]);
    // Any word other than OthersAttack selects the defending side, so a mistyped word is not
    // reported.
    const bool attack = args[1].enumParameter == MultFunctionsEnum::OthersAttack;
    const TeamOnField* team = attack ? manager.CurrentState().TeamAttack() : manager.CurrentState().TeamDefend();
    const FootballerList& others = attack ? manager.OthersAttack() : manager.OthersDefend();

    // The rank counts from 1 and fractions are cut off, so 2.7 asks for the second nearest.
    // Example: rank 1 is asked for an attacker who is himself in OthersAttack. The rank becomes 2,
    // the search returns him and his neighbour, and back() is the neighbour.
    int rank = GMath::Floor(args[2].floatParameter);
    // He is nearest to himself.
    if (const FootballerOnField* footballer = unit.asFootballer(); footballer && &footballer->team == team) ++rank;
    const FootballerList nearest = Geometry::getNearestFootballersTo(others, unit.coords, rank);
    // The farthest one when there are not so many.
    if (!nearest.empty()) setRole(manager, args[3], nearest.back());
}

void GetCrossBestComrade(TriggersMultsManager& manager, MultArguments args) {
    const FootballerList receivers =
        manager.Generator().GameLogic().getFootballersForCross(manager.requireFootballer(args[0]), false);
    // The draw belongs to the match even when there is nobody to choose from.
    const int chosen = manager.Random().Next(int(receivers.size()));
    // The check must stay behind the draw. With an empty list the bound was 0 and the number drawn
    // is never used as an index.
    if (!receivers.empty()) setRole(manager, args[1], receivers[chosen]);
}

// Clears only the isScripted marks. User roles stay assigned, and men taken out of the others
// lists are not put back.
void UnscriptAll(TriggersMultsManager& manager, MultArguments) {
    CurrentStateOnField& pitch = manager.CurrentState();
    pitch.referee.isScripted = false;
    for (const TeamOnField* team : {pitch.TeamAttack(), pitch.TeamDefend()})
        for (FootballerOnField* footballer : team->footballersOnField) footballer->isScripted = false;
}

}  // namespace

// The string is the name by which a command is found, so a function can be renamed freely while
// its key has to stay the same for existing scripts.
void addRoleCommands(MultFunctionsDict& commands) {
    commands.insert({
        {"UsesRoles", UsesRoles},
        {"ExcludeRoles", ExcludeRoles},
        {"SetRole", SetRole},
        {"GetRandomAttackPlayerIn", GetRandomAttackPlayerIn},
        {"GetRandomAttackPlayerWithoutBallIn", GetRandomAttackPlayerWithoutBallIn},
        {"GetRandomDefendPlayerIn", GetRandomDefendPlayerIn},
        {"GetRandomDefendPlayerExcludeGoalkeeperIn", GetRandomDefendPlayerExcludeGoalkeeperIn},
        {"GetRandomDefendCanSave", GetRandomDefendCanSave},
        {"GetNearestToUnit", GetNearestToUnit},
        {"GetCrossBestComrade", GetCrossBestComrade},
        {"UnscriptAll", UnscriptAll},
    });
}

}  // namespace engine
