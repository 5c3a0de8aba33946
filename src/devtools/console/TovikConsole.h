#pragma once

#include <functional>
#include <string>
#include <vector>

namespace client {

// The developer console's commands by name. A line is read in lower case, its arguments too, and only blanks part
// words. What a handler throws passes through.
class TovikConsole {
public:
    using Arguments = std::vector<std::string>;
    using CommandFunction = std::function<std::string(const Arguments&)>;
    struct Command {
        std::string Name, Description;
        CommandFunction CommandFunc;

        std::string Definition() const { return "<b>" + Name + ":</b> " + Description; }
    };

    // The two replies that count as failures.
    static constexpr const char *MsgUnknownCommand = "Unknown command!",
                                *MsgArgParsingError = "Arguments parsing error";

    // Throws for a name that is taken, or without a handler.
    void RegisterCommand(const std::string& name, CommandFunction commandFunction, std::string description);
    std::string ExecuteCommand(const std::string& command) const;
    bool HasCommand(const std::string& name) const { return Find(name); }
    std::string GetDefinition(const std::string& name) const;
    std::string GetAllDefinitions() const;  // In the order of their registration.

private:
    const Command* Find(const std::string& name) const;

    std::vector<Command> _commands;
};

}  // namespace client
