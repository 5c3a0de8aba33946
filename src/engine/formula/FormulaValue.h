#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string_view>
#include <variant>

namespace engine {

class Figure;
class FootballerOnField;

// What a formula can hold: a number, an integer, a text, a footballer, a zone or nothing.
// Only a number may decide something; the other kinds serve as arguments of functions.
class FormulaValue {
public:
    FormulaValue() = default;
    FormulaValue(double number) : _value(number) {}
    FormulaValue(std::same_as<bool> auto truth) : _value(truth ? 1.0 : 0.0) {}
    FormulaValue(std::string_view text) : _value(text) {}

    // A null pointer is nothing, not an absent footballer.
    FormulaValue(FootballerOnField* footballer) {
        if (footballer) _value = footballer;
    }
    FormulaValue(const Figure* zone) {
        if (zone) _value = zone;
    }

    // Named, because an integer is refused where a number is wanted: nobody should get one by accident.
    static FormulaValue integer(int32_t value);

    bool isNothing() const { return std::holds_alternative<std::monostate>(_value); }
    const double* number() const { return std::get_if<double>(&_value); }
    const std::string_view* text() const { return std::get_if<std::string_view>(&_value); }
    FootballerOnField* footballer() const { return pointer<FootballerOnField*>(); }
    const Figure* zone() const { return pointer<const Figure*>(); }

    // As an operator takes it: rounded to 15 significant digits; none for whatever is no number.
    std::optional<double> operand() const;

    // For messages: "the text \"Left\"", "a footballer".
    std::string_view kind() const;

private:
    template <typename Pointer>
    Pointer pointer() const {
        const Pointer* found = std::get_if<Pointer>(&_value);
        return found ? *found : nullptr;
    }

    std::variant<std::monostate, double, int32_t, std::string_view, FootballerOnField*, const Figure*> _value;
};

}  // namespace engine
