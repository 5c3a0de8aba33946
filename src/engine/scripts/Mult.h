#pragma once

#include "engine/scripts/MultFunctionsEnum.h"

#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace engine {

class TriggersMultsManager;

// One argument of a script line: a number, a fixed word or, when the word is NONE, a text.
struct MultFunctionParameters {
    double floatParameter = 0;
    MultFunctionsEnum enumParameter = MultFunctionsEnum::NONE;
    std::string stringParameter;
};

std::string nameOf(const MultFunctionParameters& argument);  // For messages.

// The arguments of one script line. Asking for one that the line lacks is a script error.
class MultArguments {
public:
    MultArguments(std::span<const MultFunctionParameters> arguments) : _arguments(arguments) {}
    MultArguments(const std::vector<MultFunctionParameters>& arguments) : _arguments(arguments) {}

    const MultFunctionParameters& operator[](size_t index) const;
    MultArguments only(size_t index) const { return _arguments.subspan(index, 1); }
    size_t size() const { return _arguments.size(); }
    auto begin() const { return _arguments.begin(); }
    auto end() const { return _arguments.end(); }

private:
    std::span<const MultFunctionParameters> _arguments;
};

using MultRoutine = void (*)(TriggersMultsManager&, MultArguments);

// Command word to routine; words are matched exactly.
using MultFunctionsDict = std::map<std::string, MultRoutine, std::less<>>;

// One command line of a script.
struct MultFunction {
    MultRoutine func = nullptr;
    std::vector<MultFunctionParameters> parameters;
    std::string text;  // As written, for messages.
    int line = 0;
};

// A script: the commands that play one set piece or stoppage. Shared by all matches, so never changed after loading.
struct Mult {
    std::string name;
    std::vector<MultFunction> functions;
};

// Throws when a command word is unknown; the message names script and line.
Mult parseMult(const std::string& name, const std::string& text, const MultFunctionsDict& commands);

}  // namespace engine
