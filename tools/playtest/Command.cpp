/*
 * Finds the command that the first word names and runs it with the rest as its arguments. Commands
 * enter themselves in a shared map when they are constructed, so RunCommand needs no list of them.
 */
#include "playtest/Command.h"

#include <iostream>
#include <stdexcept>
#include <utility>

namespace client::playtest {

namespace {
// Made on first use, so it is there for a Command constructed before main, whichever source file
// comes first.
std::map<std::string, const Command*>& AllCommands() {
    static std::map<std::string, const Command*> commands;
    return commands;
}
}  // namespace

int RunCommand(std::span<char*> words) {
    const auto command = AllCommands().find(words.empty() ? "" : words[0]);
    if (command == AllCommands().end()) {
        for (const auto& [name, known] : AllCommands()) std::cerr << "playtest " << name << ' ' << known->usage << '\n';
        return 2;
    }
    const std::string& usage = command->second->usage;
    // The usage text is also the list of allowed options: one that it does not mention is refused.
    for (const std::string_view word : words)
        if (word.starts_with("--") && usage.find(word) == usage.npos)
            throw std::invalid_argument("what is " + std::string(word) + "? " + usage);
    return command->second->run(Arguments(words.subspan(1)));
}

Command::Command(const std::string& name, std::string usage, std::function<int(const Arguments&)> run)
    : usage(std::move(usage)), run(std::move(run)) {
    // The map keeps the address, so a command has to stay where it is for as long as commands are
    // run.
    AllCommands()[name] = this;
}

Arguments::Arguments(std::span<char*> words) {
    // Where the next word goes if it belongs to an option. An option takes one word at most:
    // "--seed 5 a.txt" leaves a.txt as a file, but "--loud a.txt" makes it the option's value, so
    // files go before an option without a value.
    std::string* value = nullptr;
    for (const std::string word : words) {
        if (word.starts_with("--"))
            value = &_options[word];
        else if (value)
            *std::exchange(value, nullptr) = word;
        else
            files.push_back(word);
    }
}

std::string Arguments::Text(const std::string& option, const std::string& otherwise) const {
    return Has(option) ? _options.at(option) : otherwise;
}

int64_t Arguments::Number(const std::string& option, int64_t otherwise) const {
    const auto number = Has(option) ? ReadInteger(Text(option)) : otherwise;
    if (!number) throw std::invalid_argument(option + ": a number expected");
    return *number;
}

}  // namespace client::playtest
