#pragma once

#include "engine/formula/FormulaValue.h"

#include <map>
#include <span>
#include <string>
#include <variant>
#include <vector>

namespace engine {

class TimeGenerator;
struct RpnOperator;

// What a variable ("$Name") and a function ("?Name[...]") ask the running match for. They draw no random
// numbers and keep nothing of their own, so one formula serves matches on many threads.
using ObjectDelegate = FormulaValue (*)(TimeGenerator&);
using ParameterDelegate = FormulaValue (*)(TimeGenerator&, std::span<const FormulaValue>);

// The names that formulas may use; letter case matters.
struct FormulaVocabulary {
    std::map<std::string, ObjectDelegate, std::less<>> variables;
    std::map<std::string, ParameterDelegate, std::less<>> functions;
};

// A function takes the values that its arguments left on the stack.
struct FunctionCall {
    ParameterDelegate function = nullptr;
    size_t argumentCount = 0;
};

// One step of a parsed formula, in the order of evaluation: operands first, then what uses them.
using RpnItem = std::variant<std::monostate, double, std::string, ObjectDelegate, FunctionCall, const RpnOperator*>;

// An expression such as "($DistanceToGoal) * 0.5 + ?Shooting[$PlayerWithBall]", parsed once when the engine's texts
// are loaded. Evaluating it neither parses nor allocates.
class Formula {
public:
    // Throws for an unknown name and for whatever could never be evaluated.
    Formula(std::string humanReadableFormula, const FormulaVocabulary& vocabulary);

    // Any kind of value, as a lone variable gives it.
    FormulaValue calculate(TimeGenerator& generator) const;

    // For weights and conditions: throws for a value that is no number.
    double calculateNumber(TimeGenerator& generator) const;

    // A lone word such as "Left": right as an argument, but it never gives a number.
    bool isText() const { return std::holds_alternative<std::string>(_items.back()); }

private:
    std::string _text;
    std::vector<RpnItem> _items;
};

}  // namespace engine
