#include "devtools/console/TovikConsole.h"

#include "base/Text.h"
#include "base/Utf8.h"

#include <algorithm>
#include <stdexcept>

namespace client {

const TovikConsole::Command* TovikConsole::Find(const std::string& name) const {
    const auto found = std::ranges::find(_commands, LowerCase(name), &Command::Name);
    return found == _commands.end() ? nullptr : &*found;
}

void TovikConsole::RegisterCommand(const std::string& name, CommandFunction commandFunction, std::string description) {
    if (HasCommand(name)) throw std::logic_error("Command with name " + LowerCase(name) + " already registered");
    if (!commandFunction) throw std::logic_error("Command with name " + LowerCase(name) + " not have delegate");
    _commands.push_back({LowerCase(name), std::move(description), std::move(commandFunction)});
}

std::string TovikConsole::ExecuteCommand(const std::string& command) const {
    if (command.empty()) return "Command IsNullOrEmpty!";
    const std::string line = LowerCase(command);
    Arguments words;
    for (const std::string_view word : Split(line, ' '))
        if (!word.empty()) words.emplace_back(word);
    const Command* known = words.empty() ? nullptr : Find(words[0]);
    return known ? known->CommandFunc({words.begin() + 1, words.end()}) : MsgUnknownCommand;
}

std::string TovikConsole::GetDefinition(const std::string& name) const {
    const Command* command = Find(name);
    return command ? command->Definition() : "Command with name " + LowerCase(name) + " not registered";
}

std::string TovikConsole::GetAllDefinitions() const {
    std::string all;
    for (const Command& command : _commands) all += command.Definition() + "\n";
    return all;
}

}  // namespace client
