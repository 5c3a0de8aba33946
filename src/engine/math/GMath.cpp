/*
 * Puts the engine's tolerance and fixed results in front of the elementary functions. Arguments
 * close to an edge are answered at once, mostly with 0, PI or the value itself, and the others are
 * passed on. Rounding settles ties itself and needs no rounding mode.
 */
#include "engine/math/GMath.h"

#include "engine/math/Elementary.h"

#include <cmath>
#include <limits>
#include <stdexcept>
#include <string>

namespace engine::GMath {

double Round(double value) {
    const double whole = std::trunc(value);
    const double half = value >= 0 ? 0.5 : -0.5;
    // 2.5 gives 2, 3.5 gives 4 and -1.5 gives -2.
    if (value - whole == half) return std::fmod(whole, 2) == 0 ? whole : whole + 2 * half;
    // The sum is rounded itself: the largest double below 0.5 becomes 1.
    return value >= 0 ? std::floor(value + half) : std::ceil(value + half);
}

double Round(double value, int decimals) {
    static constexpr double POWERS[] = {1e0, 1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                        1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
    if (decimals < 0 || decimals > 15)
        throw std::out_of_range("a number is rounded to 0 to 15 decimals, not " + std::to_string(decimals));
    // Negated, so that what is no number comes back unchanged as well.
    if (!(std::fabs(value) < 1e16)) return value;
    // Ties are judged after scaling: 0.125 to 2 decimals is 12.5, then 12, so 0.12.
    return Round(value * POWERS[decimals]) / POWERS[decimals];
}

double Pow(double value, double power) {
    // Comes first, so a base near 0 gives 0 even for the power 0.
    if (std::fabs(value) <= EPSILON) return 0;
    if (value < -EPSILON) {
        const double size = std::fabs(power);
        if (size > EPSILON && size < 0.999995) return 0;
        if (std::fabs(size - 1) <= EPSILON) return value;
    }
    return Elementary::pow(value, power);
}

double Exp(double value) { return Elementary::exp(value); }

double Sin(double radians) { return Elementary::sin(radians); }

double Cos(double radians) { return Elementary::cos(radians); }

double Tan(double radians) { return Elementary::tan(radians); }

double Acos(double value) {
    if (value < -1.000005 || std::fabs(value + 1) <= EPSILON) return PI;
    if (value > 1.000005 || std::fabs(value - 1) <= EPSILON) return 0;
    return Elementary::acos(value);
}

double Atan2(double y, double x) {
    // A y of nearly 0 below gives PI, not -PI, and two values near 0 give 0.
    if (std::fabs(y) <= EPSILON) return x < -EPSILON ? PI : 0;
    if (std::fabs(x) <= EPSILON) return y > EPSILON ? PI / 2 : -PI / 2;
    return Elementary::atan2(y, x);
}

double Log(double value, double newBase) {
    if (value <= EPSILON) return 0;
    // For the bases 0 and infinity, 1 still has the logarithm 0.
    if (newBase == 1 || (value != 1 && (newBase == 0 || std::isinf(newBase))))
        return std::numeric_limits<double>::quiet_NaN();
    return Elementary::ln(value) / Elementary::ln(newBase);
}

double Log10(double value) { return value <= EPSILON ? 0 : Elementary::log10(value); }

}  // namespace engine::GMath
