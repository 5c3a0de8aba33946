#pragma once

#include "devtools/console/TovikConsole.h"
#include "model/squad/PlayerList.h"

#include <optional>

// What the console's commands are written with.
namespace client {

void RegisterAllCommands(TovikConsole& console);  // In the order of the help.

namespace commands {

using Arguments = const TovikConsole::Arguments&;
using List = std::vector<TovikConsole::Command>;

void AddResourceCommands(List& list);  // Through the request "debug".
void AddServerCommands(List& list);    // Through other requests, and the features' own flows.
void AddClientCommands(List& list);

inline const std::string OK = "Ok", BAD_ARGUMENTS = TovikConsole::MsgArgParsingError;

std::optional<int> TryNumber(Arguments arguments, size_t place);  // Counted from 0.
int Number(Arguments arguments, size_t place);                    // Throws when it is missing or no number.
inline int Number(Arguments arguments, size_t place, int otherwise) {
    return place < arguments.size() ? Number(arguments, place) : otherwise;
}

PlayerPtr Wearing(int number);  // Of the squad; nullptr for none.

// A command without arguments that always replies the same.
TovikConsole::Command Plain(std::string name, std::string description, std::function<void()> action,
                            std::string reply = OK);

}  // namespace commands
}  // namespace client
