#pragma once

#include "base/Text.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace client::playtest {

// What follows a command's name: "--seed 7" and "--json" by their names, the rest in its order.
class Arguments {
public:
    explicit Arguments(std::span<char*> words);

    bool Has(const std::string& option) const { return _options.contains(option); }
    std::string Text(const std::string& option, const std::string& otherwise = {}) const;
    int64_t Number(const std::string& option, int64_t otherwise) const;

    std::vector<std::string> files;

private:
    std::map<std::string, std::string> _options;
};

// Makes "playtest NAME ..." known. `run` gives the exit code; only options that the usage names are accepted.
struct Command {
    Command(const std::string& name, std::string usage, std::function<int(const Arguments&)> run);

    std::string usage;
    std::function<int(const Arguments&)> run;
};

int RunCommand(std::span<char*> words);  // The first one names it.

}  // namespace client::playtest
