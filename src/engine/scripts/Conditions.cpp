#include "engine/scripts/Conditions.h"

#include "engine/math/GMath.h"

#include <algorithm>

namespace engine {

Condition::Condition(ConditionType type, Formula function1, Formula function2)
    : _type(type), _function1(std::move(function1)), _function2(std::move(function2)) {}

bool Condition::computeValue(TimeGenerator& generator) const {
    const double a = _function1.calculateNumber(generator);
    const double b = _function2.calculateNumber(generator);
    switch (_type) {
        case ConditionType::GREATER:
            return GMath::Greater(a, b);
        case ConditionType::LESS:
            return GMath::Less(a, b);
        case ConditionType::EQUAL:
            return GMath::Compare(a, b);
        case ConditionType::GREATEREQUAL:
            return GMath::GreaterOrEqual(a, b);
        case ConditionType::LESSEQUAL:
            return GMath::LessOrEqual(a, b);
    }
    return false;
}

bool Conditions::computeValue(TimeGenerator& generator) const {
    return std::ranges::all_of(conditions, [&](const auto& condition) { return condition->computeValue(generator); });
}

bool ConditionsOperator::computeValue(TimeGenerator& generator) const {
    if (_type == OperatorType::AND) return conditions.computeValue(generator);
    return std::ranges::any_of(conditions.conditions,
                               [&](const auto& condition) { return condition->computeValue(generator); });
}

}  // namespace engine
