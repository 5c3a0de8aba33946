/*
 * Defines the operators of formulas in one table: symbol, priority, calculation, number of
 * operands and direction. The parser finds them through findOperator and orders them by priority
 * and direction; the evaluation then calls their functions. Truth is expressed as 1 or 0, so
 * comparisons can be used in sums and products.
 */
#include "engine/config/TextParsing.h"
#include "engine/formula/RpnParser.h"
#include "engine/math/GMath.h"

#include <cstdint>
#include <limits>

namespace engine {
namespace {

double truth(bool holds) { return holds ? 1.0 : 0.0; }

// A divisor that compares equal to 0 gives 0, so 5/0 is 0 and not infinity.
double divide(double a, double b) { return GMath::Compare(b, 0) ? 0.0 : a / b; }

double remainder(double a, double b) {
    // In 64 bits the smallest int divided by -1 is harmless.
    const int64_t divisor = GMath::Floor(b);
    // Both sides are floored first: 7.9 % 3.2 is 7 % 3, so 1, and a divisor of 0.5 becomes 0 and
    // gives 0.
    return divisor == 0 ? 0.0 : static_cast<double>(GMath::Floor(a) % divisor);
}

using enum OperatorDirection;

// Comparisons bind tighter than arithmetic: 1+2>2 is 1+(2>2), which is 1. "=>" and "=<" begin with
// "=" because reading stops at the first complete operator, and ">=" would end at ">". Brackets
// have no function, which is how the parser knows them on its stack.
constexpr RpnOperator OPERATORS[] = {
    {"+", 1, [](double a, double b) { return a + b; }, 2, LEFT},
    {"-", 1, [](double a, double b) { return a - b; }, 2, LEFT},
    {"*", 2, [](double a, double b) { return a * b; }, 2, LEFT},
    {"/", 2, divide, 2, LEFT},
    {"%", 2, remainder, 2, LEFT},
    {"^", 3, [](double a, double b) { return GMath::Pow(a, b); }, 2, RIGHT},
    {"|", 3, [](double a, double b) { return truth(!GMath::Compare(a, 0) || !GMath::Compare(b, 0)); }, 2, LEFT},
    {"(", 0, nullptr, 0, LEFT},
    {")", 0, nullptr, 0, LEFT},
    {"sin", 4, [](double a, double) { return GMath::Sin(a); }, 1, RIGHT},
    {"cos", 4, [](double a, double) { return GMath::Cos(a); }, 1, RIGHT},
    {"max", 4, [](double a, double b) { return GMath::Max(a, b); }, 2, RIGHT},
    {"min", 4, [](double a, double b) { return GMath::Min(a, b); }, 2, RIGHT},
    {"pow", 3, [](double a, double b) { return GMath::Pow(a, b); }, 2, RIGHT},
    {"sqrt", 3, [](double a, double) { return GMath::Sqrt(a); }, 1, RIGHT},
    {"abs", 4, [](double a, double) { return GMath::Abs(a); }, 1, RIGHT},
    {"ln", 4, [](double a, double) { return GMath::Log(a, GMath::E); }, 1, RIGHT},
    {"lg", 4, [](double a, double) { return GMath::Log10(a); }, 1, RIGHT},
    {"log", 4, [](double a, double b) { return GMath::Log(a, b); }, 2, RIGHT},
    {"exp", 4, [](double a, double) { return GMath::Exp(a); }, 1, RIGHT},
    {">", 4, [](double a, double b) { return truth(GMath::Greater(a, b)); }, 2, LEFT},
    {"<", 4, [](double a, double b) { return truth(GMath::Less(a, b)); }, 2, LEFT},
    {"=>", 4, [](double a, double b) { return truth(GMath::GreaterOrEqual(a, b)); }, 2, LEFT},
    {"=<", 4, [](double a, double b) { return truth(GMath::LessOrEqual(a, b)); }, 2, LEFT},
    {"==", 4, [](double a, double b) { return truth(GMath::Compare(a, b)); }, 2, LEFT},
    {"!=", 4, [](double a, double b) { return truth(!GMath::Compare(a, b)); }, 2, LEFT},
};

}  // namespace

// The pointer leads into the static table, so parsed formulas may keep it. Null is an ordinary
// answer, as readWord asks after every character.
const RpnOperator* findOperator(std::string_view symbol) {
    for (const RpnOperator& candidate : OPERATORS)
        if (equalsIgnoringCase(candidate.symbol, symbol)) return &candidate;
    return nullptr;
}

}  // namespace engine
