#pragma once

#include "engine/formula/Formula.h"

#include <memory>
#include <string_view>
#include <vector>

namespace engine {

// What must hold for a trigger to be chosen. Asking changes nothing and draws no random numbers.
class ComputableCondition {
public:
    virtual ~ComputableCondition() = default;
    virtual bool computeValue(TimeGenerator& generator) const = 0;
};

enum class ConditionType { GREATER, LESS, EQUAL, GREATEREQUAL, LESSEQUAL };

// Compares two formulas within the engine's tolerance. Both are always evaluated.
class Condition : public ComputableCondition {
public:
    Condition(ConditionType type, Formula function1, Formula function2);
    bool computeValue(TimeGenerator& generator) const override;

private:
    ConditionType _type;
    Formula _function1;
    Formula _function2;
};

// Holds when all do, so also when there are none. Nothing is evaluated after the first that fails.
class Conditions : public ComputableCondition {
public:
    bool computeValue(TimeGenerator& generator) const override;

    std::vector<std::unique_ptr<ComputableCondition>> conditions;
};

enum class OperatorType { AND, OR };

// An OR without conditions never holds.
class ConditionsOperator : public ComputableCondition {
public:
    explicit ConditionsOperator(OperatorType type) : _type(type) {}
    bool computeValue(TimeGenerator& generator) const override;

    Conditions conditions;

private:
    OperatorType _type;
};

}  // namespace engine
