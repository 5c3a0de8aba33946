#pragma once

#include "engine/scripts/TriggersMultsManager.h"

#include <functional>

namespace engine {

// The 73 command words of the script language. Each subject adds its own: a function named like the word.
void addWaitingCommands(MultFunctionsDict& commands);
void addRoleCommands(MultFunctionsDict& commands);
void addFigureCommands(MultFunctionsDict& commands);
void addPlacingCommands(MultFunctionsDict& commands);
void addMovingCommands(MultFunctionsDict& commands);
void addUnitStateCommands(MultFunctionsDict& commands);
void addBallCommands(MultFunctionsDict& commands);
void addKickCommands(MultFunctionsDict& commands);
void addEventCommands(MultFunctionsDict& commands);
void addSceneCommands(MultFunctionsDict& commands);

// What several subjects use

// Most lines end with the roles that they concern: the units of each in turn. A role is looked up only when it is its
// turn, because it may take the next footballer.
template <class Action>
void forEachUnit(TriggersMultsManager& manager, MultArguments args, size_t firstRole, Action action) {
    for (size_t i = firstRole; i < args.size(); ++i)
        for (Unit* unit : manager.getUnitsByRole(args[i])) action(*unit);
}

// The script drives him from now on; a footballer gives up whatever he was about.
void takeOver(Unit& unit);

// Pairs the footballers of a role with the places in a wall, as far as both go, and takes them out of the others.
void forEachInWall(TriggersMultsManager& manager, const MultFunctionParameters& wallLine,
                   const MultFunctionParameters& role,
                   const std::function<void(FootballerOnField&, const Coords&)>& action);

// A random point of a figure, on the pitch.
Coords3d getRandomPlaceIn(TriggersMultsManager& manager, const Figure& figure);

}  // namespace engine
