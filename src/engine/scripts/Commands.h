#pragma once

#include "engine/scripts/Mult.h"

namespace engine {

// The 73 command words of the script language. Each subject adds its own.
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

}  // namespace engine
