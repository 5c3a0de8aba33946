/*
 * Turns the text of a script into a list of routines with their arguments, ready to be run later.
 * parseMult removes block comments, cuts each remaining line at commas and brackets, looks up the
 * first piece as the command and reads the others as arguments. No command runs here. At run time
 * the routines see the arguments through MultArguments, whose checked access reports a missing one
 * as a script error.
 */
#include "engine/scripts/Mult.h"

#include "base/Text.h"
#include "engine/config/TextParsing.h"

#include <algorithm>
#include <stdexcept>

namespace engine {
namespace {

struct ScriptLine {
    std::string text;
    int number = 1;
};

// Block comments vanish together with their line ends, so a command may stand on a later line than its
// beginning; the line numbers go along with the characters.
std::vector<ScriptLine> splitWithoutBlockComments(std::string text) {
    // One line number for each character of the text. Whatever is erased from one must be erased
    // from the other, or later numbers shift.
    std::vector<int> numbers;
    numbers.reserve(text.size());
    int number = 1;
    for (const char c : text) {
        numbers.push_back(number);
        number += c == '\n';
    }

    for (size_t begin; (begin = text.find("/*")) != text.npos;) {
        const size_t close = text.find("*/", begin);
        // A comment that is never closed reaches to the end of the text.
        const size_t length = close == text.npos ? text.size() - begin : close + 2 - begin;
        text.erase(begin, length);
        numbers.erase(numbers.begin() + begin, numbers.begin() + begin + length);
    }

    // Starts with one empty line so that back() is valid from the first character on.
    std::vector<ScriptLine> lines(1);
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\n') {
            lines.emplace_back();
            continue;
        }
        if (base::Trim(lines.back().text).empty()) lines.back().number = numbers[i];
        lines.back().text += text[i];
    }
    return lines;
}

std::vector<std::string_view> splitAtSeparators(std::string_view text) {
    std::vector<std::string_view> parts;
    // "PutUnitsTo(BALL, Referee)" becomes "PutUnitsTo", "BALL", " Referee" and an empty last part.
    // The parts are views, valid only as long as the line they were cut from.
    for (size_t end; (end = text.find_first_of(",()")) != text.npos; text.remove_prefix(end + 1))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

MultFunctionParameters readArgument(std::string_view text) {
    text = base::Trim(text);
    MultFunctionParameters argument;
    // Tried from the narrowest meaning to the widest: what is neither number nor fixed word is
    // kept as text, and whether it names anything is found out only when the command runs.
    if (const auto number = base::ReadNumber(text))
        argument.floatParameter = *number;
    else if (const auto word = readName<MultFunctionsEnum>(text))
        argument.enumParameter = *word;
    else
        argument.stringParameter = text;
    return argument;
}

}  // namespace

std::string nameOf(const MultFunctionParameters& argument) {
    // The value serves as index into the table, which holds the words in the order of the enum.
    if (argument.enumParameter != MultFunctionsEnum::NONE)
        return std::string(Names(argument.enumParameter)[size_t(argument.enumParameter)].first);
    return argument.stringParameter.empty() ? base::ToText(argument.floatParameter) : argument.stringParameter;
}

const MultFunctionParameters& MultArguments::operator[](size_t index) const {
    // Counted from 1 in the message: index 2 on a line with two arguments reports that argument 3
    // is expected.
    if (index >= _arguments.size())
        throw std::runtime_error("Argument " + std::to_string(index + 1) + " expected, but the line has only " +
                                 std::to_string(_arguments.size()));
    return _arguments[index];
}

Mult parseMult(const std::string& name, const std::string& text, const MultFunctionsDict& commands) {
    Mult mult{name, {}};
    for (const ScriptLine& line : splitWithoutBlockComments(text)) {
        std::string_view code = base::Trim(line.text);
        code = code.substr(0, code.find("//"));

        const auto parts = splitAtSeparators(code);
        // Blank lines and lines that hold only a comment end here.
        if (parts[0].empty()) continue;

        const auto command = commands.find(parts[0]);
        if (command == commands.end())
            throw std::runtime_error("Error parsing mult. String: " + std::string(base::Trim(line.text)) +
                                     ". Unknown command \"" + std::string(parts[0]) + "\" in line " +
                                     std::to_string(line.number) + ". File: " + name);

        // What follows the last separator, normally the nothing after ")", is no argument.
        MultFunction function{command->second, {}, std::string(base::Trim(code)), line.number};
        // Empty brackets still yield one argument, an empty one; a command without brackets has
        // none.
        for (size_t i = 1; i + 1 < parts.size(); ++i) function.parameters.push_back(readArgument(parts[i]));
        mult.functions.push_back(std::move(function));
    }
    return mult;
}

}  // namespace engine
