/*
 * Evaluates the steps of a parsed formula on a stack in a fixed array: operands push values, while
 * operators and calls replace theirs with one result. The constructor has the text parsed, and
 * calculate walks the steps without changing them. calculateNumber adds the demand for a number
 * and names the formula's text in its error.
 */
#include "engine/formula/Formula.h"

#include "base/Text.h"
#include "engine/formula/RpnParser.h"

#include <array>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace engine {
namespace {

// Operators see their operands through 15 significant digits, so 1/3*3 is 0.999999999999999.
double throughFifteenDigits(double value) {
    constexpr double FIFTEEN_DIGITS = 1e15;
    if (std::fabs(value) < FIFTEEN_DIGITS && value == std::trunc(value)) return value;
    if (!std::isfinite(value)) return value;

    std::array<char, 32> digits;
    // One digit before the point and 14 behind it make 15: 2/3 is written as 6.66666666666667e-01
    // and read back.
    const auto written = std::to_chars(digits.begin(), digits.end(), value, std::chars_format::scientific, 14);
    std::from_chars(digits.begin(), written.ptr, value);
    return value;
}

template <typename... Cases>
struct Overloaded : Cases... {
    using Cases::operator()...;
};

}  // namespace

FormulaValue FormulaValue::integer(int32_t value) {
    FormulaValue result;
    result._value = value;
    return result;
}

std::optional<double> FormulaValue::operand() const {
    if (const double* value = number()) return throughFifteenDigits(*value);
    if (const int32_t* value = std::get_if<int32_t>(&_value)) return *value;
    if (const std::string_view* value = text()) return base::ReadNumber(*value);
    return {};
}

std::string_view FormulaValue::kind() const {
    // In the order of the variant's alternatives, since its index picks the name; a new
    // alternative needs its name at the same place.
    static constexpr std::array<std::string_view, 6> KINDS = {"nothing", "a number",     "an integer",
                                                              "a text",  "a footballer", "a zone"};
    return KINDS[_value.index()];
}

// The parser gets a copy, because _text is still needed for error messages.
Formula::Formula(std::string humanReadableFormula, const FormulaVocabulary& vocabulary)
    : _text(std::move(humanReadableFormula)), _items(RpnParser::parseFormula(_text, vocabulary)) {}

FormulaValue Formula::calculate(TimeGenerator& generator) const {
    std::array<FormulaValue, RpnParser::MAX_VALUES> values;  // The parser made sure that they suffice.
    size_t count = 0;

    const auto apply = [&](const RpnOperator* rpnOperator) {
        // The operands lie in written order from the new top: 7-2 has 7 at count and 2 behind it.
        // A one-operand operator gets 0 as its second.
        count -= rpnOperator->argCount;
        std::array<double, 2> operands{};
        for (size_t i = 0; i < rpnOperator->argCount; ++i) {
            const auto operand = values[count + i].operand();
            if (!operand) throw std::runtime_error("Double expected because there are math operators");
            operands[i] = *operand;
        }
        return FormulaValue(rpnOperator->func(operands[0], operands[1]));
    };
    const auto call = [&](const FunctionCall& call) {
        count -= call.argumentCount;
        // The arguments are a view into the stack, so the result may overwrite them only after the
        // call has returned.
        return call.function(generator, std::span(values).subspan(count, call.argumentCount));
    };

    for (const RpnItem& item : _items) {
        const FormulaValue value =
            std::visit(Overloaded{
                           [](std::monostate) { return FormulaValue(); },
                           [](double number) { return FormulaValue(number); },
                           [](const std::string& text) { return FormulaValue(std::string_view(text)); },
                           [&](ObjectDelegate variable) { return variable(generator); },
                           call,
                           apply,
                       },
                       item);
        values[count++] = value;
    }
    return values[0];
}

double Formula::calculateNumber(TimeGenerator& generator) const {
    const FormulaValue value = calculate(generator);
    // An integer is refused here as well, though an operator would accept it as an operand.
    if (!value.number())
        throw std::runtime_error("Formula \"" + _text + "\" gives " + std::string(value.kind()) +
                                 " instead of a number");
    return *value.number();
}

}  // namespace engine
