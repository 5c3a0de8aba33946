#pragma once

#include <limits>

namespace engine {

// Spares a costly function of one number as long as the number stays exactly the same.
class LastResult {
public:
    double of(double argument, auto function) {
        if (argument != _argument) _result = function(_argument = argument);
        return _result;
    }

private:
    double _argument = std::numeric_limits<double>::quiet_NaN();
    double _result = 0;
};

}  // namespace engine
