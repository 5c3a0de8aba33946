#pragma once

#include "engine/formula/Formula.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class OperatorDirection { LEFT, RIGHT };

struct RpnOperator {
    std::string_view symbol;
    int prior;
    double (*func)(double a, double b);  // None for brackets; b is ignored when argCount is 1.
    size_t argCount;
    OperatorDirection direct;
};

// By symbol, letter case ignored; null when there is none.
const RpnOperator* findOperator(std::string_view symbol);

namespace RpnParser {

// The greatest number of values that a formula may hold at one time.
inline constexpr size_t MAX_VALUES = 32;

// Turns the text into steps in reverse Polish order. The rules have edges that authors must know: comparisons
// bind tighter than "+" and "*", commas end nothing ("max(5-1,2)" is max(5, 1-2)... written "max((5-1),2)"), and a
// name runs on until one of + - * ^ ( ) | / & #, so "$A>1" has to be written "($A)>1".
std::vector<RpnItem> parseFormula(std::string formula, const FormulaVocabulary& vocabulary);

}  // namespace RpnParser
}  // namespace engine
