/*
 * Computes the elementary functions from basic arithmetic and square roots alone. A function first
 * settles special arguments or shrinks its argument to a narrow range, evaluates a short
 * polynomial there, and then undoes the shrinking with a sign, a table entry or a power of two.
 * What plain doubles would lose on the way travels along in pairs of doubles; pow, for one, chains
 * logarithm, an exact product and exponential through such pairs. No state is kept between calls.
 * The order of the operations is part of the result: regrouping a sum changes the last bits or
 * wipes out an error term.
 */
#include "engine/math/Elementary.h"

#include <array>
#include <bit>
#include <cfloat>
#include <cmath>
#include <cstdint>
#include <limits>

namespace engine::Elementary {
namespace {

// With wider intermediate results, sums would be rounded at other places, and the error terms of
// sumOf and productOf would no longer be what was lost.
static_assert(FLT_EVAL_METHOD == 0 && std::numeric_limits<double>::is_iec559, "needs plain 64-bit doubles");

constexpr double INFINITE = std::numeric_limits<double>::infinity();
constexpr double NOT_A_NUMBER = std::numeric_limits<double>::quiet_NaN();

// A value of about 106 bits: the exact sum of its two halves, `low` being what `high` was rounded by.
struct Precise {
    double high;
    // Tiny beside `high` once sumOf has joined the two; between such calls corrections just pile
    // up here.
    double low;
};

// Recovers the rounding error from the sum itself, whichever of the two is larger. With a = 2^53
// and b = 1 the sum stays 2^53 and `low` becomes 1.
Precise sumOf(double a, double b) {
    const double sum = a + b;
    const double ofB = sum - a;
    return {sum, (a - (sum - ofB)) + (b - ofB)};
}

// Splits both factors and subtracts the rounded product from the partial products, largest first,
// which leaves its error. Factors near the top of the range overflow in the split, so callers must
// stay well below it.
Precise productOf(double a, double b) {
    // Halves of 26 bits, whose products are exact.
    constexpr double SPLITTER = 0x1p27 + 1;
    const double aTimes = a * SPLITTER, aHigh = aTimes - (aTimes - a), aLow = a - aHigh;
    const double bTimes = b * SPLITTER, bHigh = bTimes - (bTimes - b), bLow = b - bHigh;
    const double product = a * b;
    return {product, ((aHigh * bHigh - product) + aHigh * bLow + aLow * bHigh) + aLow * bLow};
}

// The coefficients come lowest power first: horner(2, 1, 3, 5) is 1 + 2 * (3 + 2 * 5) = 27. The
// series below call it for even and odd terms apart, with the square of their variable as x.
template <class... Rest>
double horner(double x, double first, Rest... rest) {
    if constexpr (sizeof...(rest) == 0)
        return first;
    else
        return first + x * horner(x, rest...);
}

// Ties to even; for values below 2^51.
double nearestWhole(double x) {
    // Between 2^52 and 2^53 doubles lie 1 apart, so the addition itself rounds the fraction away:
    // 2.5 gives 2. The extra half of 2^52 keeps negative values in that range too.
    constexpr double SHIFT = 0x1.8p52;
    return (x + SHIFT) - SHIFT;
}

// ---- Sine, cosine, tangent

constexpr double QUARTER_PI = 0x1.921fb54442d18p-1;

// An angle as quarter turns and a rest between -pi/4 and pi/4.
struct ReducedAngle {
    Precise rest;
    // Only the last two bits count, so wrapping around is harmless: -1 becomes 0xFFFFFFFF, whose
    // last bits are 3, the same direction.
    unsigned quarters;
};

// For any size of angle: multiplies by those binary digits of 2/pi that decide the quarter turn and all behind it.
ReducedAngle reduceLarge(double angle) {
    // The digits after the binary point, 32 to a word. The largest double has exponent 971, and
    // its window reaches index 36.
    static constexpr std::array<uint32_t, 38> TWO_OVER_PI{
        0xA2F9836E, 0x4E441529, 0xFC2757D1, 0xF534DDC0, 0xDB629599, 0x3C439041, 0xFE5163AB, 0xDEBBC561,
        0xB7246E3A, 0x424DD2E0, 0x06492EEA, 0x09D1921C, 0xFE1DEB1C, 0xB129A73E, 0xE88235F5, 0x2EBB4484,
        0xE99C7026, 0xB45F7E41, 0x3991D639, 0x835339F4, 0x9C845F8B, 0xBDF9283B, 0x1FF897FF, 0xDE05980F,
        0xEF2F118B, 0x5A0A6D1F, 0x6D367ECF, 0x27CB09B7, 0x4F463F66, 0x9E5FEA2D, 0x7527BAC7, 0xEBE5F17B,
        0x3D0739F7, 0x8A5292EA, 0x6BFB5FB1, 0x1F8D5D08, 0x56033046, 0xFC7B6BAB};
    constexpr int WORDS = 6;

    const uint64_t bits = std::bit_cast<uint64_t>(angle);
    // The sign is left out here and put back at the end. Adding the hidden leading bit is right
    // because zeros and subnormal numbers don't get here.
    const uint64_t digits = (bits & 0xFFFFFFFFFFFFF) | 0x10000000000000;
    const int exponent = int(bits >> 52 & 0x7FF) - 1075;  // angle = digits * 2^exponent

    // Digits of 2/pi before this one only add full turns. A first digit of -n means n leading zeros.
    const int firstDigit = exponent - 2;
    std::array<uint32_t, WORDS> window;
    for (int i = 0; i < WORDS; ++i) {
        // For 1000 the exponent is -43 and firstDigit -45, so the window starts at 19, within the
        // two words of zeros.
        const int at = firstDigit + 32 * i + 64;  // Shifted by two words, so that it is never negative.
        const auto word = [](int index) { return index < 2 ? 0 : uint64_t(TWO_OVER_PI[index - 2]); };
        window[i] = uint32_t((word(at / 32) << 32 | word(at / 32 + 1)) >> (32 - at % 32));
    }

    // turns = digits * window, of which the overflow drops out. Its first two bits count quarter turns.
    std::array<uint32_t, WORDS> turns{};
    uint64_t carry = 0;
    for (int i = WORDS - 1; i >= 0; --i) {
        carry += uint64_t(window[i]) * uint32_t(digits);
        turns[i] = uint32_t(carry);
        carry >>= 32;
    }
    carry = 0;
    // The upper half of `digits` weighs one word more, so window[i + 1] lands in turns[i].
    // Product, old word and carry together just fit into 64 bits.
    for (int i = WORDS - 2; i >= 0; --i) {
        carry += uint64_t(window[i + 1]) * uint32_t(digits >> 32) + turns[i];
        turns[i] = uint32_t(carry);
        carry >>= 32;
    }

    // Adding half a quarter turn rounds to the nearest one. For 0x30000000, three quarters of a
    // quarter turn, this gives 1, and the signed difference below gives -0.25.
    const unsigned quarters = (turns[0] + 0x20000000u) >> 30;
    Precise part = {double(int32_t(turns[0] - (quarters << 30))) * 0x1p-30, 0};
    double weight = 0x1p-62;
    // Gathers the lower words with their rounding errors, since after cancellation in the first
    // word they hold the leading digits of the rest.
    for (int i = 1; i < WORDS; ++i, weight *= 0x1p-32) {
        const Precise sum = sumOf(part.high, turns[i] * weight);
        part = {sum.high, part.low + sum.low};
    }
    // From quarter turns to radians: times pi/2, itself taken in two halves.
    Precise rest = productOf(part.high, 2 * QUARTER_PI);
    rest.low += part.high * 0x1.1a62633145c07p-54 + part.low * (2 * QUARTER_PI);
    rest = sumOf(rest.high, rest.low);
    // Sine and cosine of a negative angle follow from turning back, so both the rest and the count
    // change sign.
    return angle < 0 ? ReducedAngle{{-rest.high, -rest.low}, 0u - quarters} : ReducedAngle{rest, quarters};
}

ReducedAngle reduce(double angle) {
    if (std::fabs(angle) <= QUARTER_PI) return {{angle, 0}, 0};
    // Up to 1000 there are at most 637 quarter turns, 10 bits, which fit beside the 33 bits of
    // each part. For 3 the count is 2 and the rest 3 - pi, about -0.1416.
    if (std::fabs(angle) < 1000) {
        // The first two parts of pi/2 have 33 bits, so that their products with the quarter turns are exact.
        const double quarters = nearestWhole(angle * 0x1.45f306dc9c883p-1);
        Precise rest = sumOf(angle - quarters * 0x1.921fb544p+0, -quarters * 0x1.0b4611a6p-34);
        rest = sumOf(rest.high, rest.low - quarters * 0x1.3198a2e037073p-69);
        return {rest, unsigned(int(quarters))};
    }
    // Infinity has no direction; the rest carries the missing number through both polynomials.
    if (!std::isfinite(angle)) return {{NOT_A_NUMBER, 0}, 0};
    return reduceLarge(angle);
}

// Adds x.high last, so that the small terms hardly feel their own rounding. The low half enters as
// low * cos(high), with 1 - square / 2 for the cosine.
double sinOfRest(Precise x) {
    const double square = x.high * x.high, fourth = square * square;
    const double series = horner(fourth, -0.16666666666666632, -0.0001984126982985553, -2.5050760065460235e-08) +
                          square * horner(fourth, 0.008333333333322488, 2.7557313706004284e-06, 1.589689838583754e-10);
    return x.high + (square * (x.high * series - 0.5 * x.low) + x.low);
}

double cosOfRest(Precise x) {
    const double square = x.high * x.high, fourth = square * square;
    const double series =
        horner(fourth, 0.0416666666666666, 2.480158728966916e-05, 2.0875729128345734e-09) +
        square * horner(fourth, -0.0013888888888874472, -2.755731440010366e-07, -1.135992516397043e-11);
    const double half = 0.5 * square, most = 1 - half;
    // (1 - most) - half is what rounding took from 1 - half. The low half of the angle changes the
    // cosine by -high * low.
    return most + (((1 - most) - half) + (fourth * series - x.high * x.low));
}

// ---- Exponential and logarithm

constexpr double LN2 = 0x1.62e42fefa39efp-1;
constexpr double LN2_HIGH = 0x1.62e42fefa38p-1;  // 42 bits: exact when multiplied by an exponent
constexpr double LN2_LOW = 0x1.ef35793c7673p-45;

// Writes the exponent field directly, so it holds only for exponents from -1022 to 1023.
double powerOfTwo(int exponent) { return std::bit_cast<double>(uint64_t(exponent + 1023) << 52); }

// Takes out whole powers of two and leaves a rest within about 0.35 of 0. For 1 that is one power
// and a rest of 0.3069: 1.3591 * 2 = 2.7183.
double exponential(Precise x) {
    // The negated test also catches what is no number. Results between the largest double and
    // e^710 overflow in the last multiplication instead.
    if (!(x.high < 710)) return x.high != x.high ? NOT_A_NUMBER : INFINITE;
    if (x.high < -746) return 0;
    const double twos = nearestWhole(x.high * (1 / LN2));
    const Precise rest = sumOf(x.high - twos * LN2_HIGH, x.low - twos * LN2_LOW);

    const double r = rest.high, square = r * r;
    const double series = horner(square, 0.5, 0.0416666666666667, 0.0013888888888864978, 2.480158736547129e-05,
                                 2.755723837432447e-07, 2.0925767747014912e-09) +
                          r * horner(square, 0.16666666666666682, 0.008333333333316807, 0.00019841269896952367,
                                     2.755723430234337e-06, 2.511222733303919e-08);
    const double result = 1 + (r + (rest.low + square * series));

    // In two steps, because results near both ends of the range have exponents that a double alone can't hold.
    const int exponent = int(twos), half = exponent / 2;
    // For 709.7 the exponent is 1024, which powerOfTwo can't build, but 512 twice works. Near the
    // lower end only the second factor leads into the subnormal numbers, so the result loses bits
    // once.
    return result * powerOfTwo(half) * powerOfTwo(exponent - half);
}

// Of a positive finite number.
Precise logarithm(double x) {
    int exponent = 0;
    // Subnormal numbers lack the hidden bit that the split below counts on, so they are scaled up
    // and the exponent makes up for it.
    if (x < DBL_MIN) {
        x *= 0x1p54;
        exponent = -54;
    }
    // x = 2^exponent * (1 + f) with 1 + f between the roots of 1/2 and 2
    constexpr uint64_t ROOT_OF_HALF = 0x3FE6A09E667F3BCD;
    const uint64_t bits = std::bit_cast<uint64_t>(x);
    // The shift rounds down, and subtracting the root's bits moves the border from 1 to the root.
    // So 6 is 0.75 * 2^3, not 1.5 * 2^2, and f stays small on both sides of 0.
    const int64_t twos = int64_t(bits - ROOT_OF_HALF) >> 52;
    exponent += int(twos);
    const double mantissa = std::bit_cast<double>(bits - (uint64_t(twos) << 52));

    // ln(1 + f) = 2 artanh s = 2s + s(2/3 s^2 + 2/5 s^4 + ...) with s = f / (2 + f)
    const double f = mantissa - 1;
    const Precise divisor = sumOf(1, mantissa);
    Precise s = {f / divisor.high, 0};
    const Precise back = productOf(s.high, divisor.high);
    // The remainder of the division, divided once more, gives the digits that s.high lacks.
    s.low = (((f - back.high) - back.low) - s.high * divisor.low) / divisor.high;

    Precise square = productOf(s.high, s.high);
    square.low += 2 * s.high * s.low;
    const double z = square.high;
    Precise series = productOf(z, 0x1.5555555555555p-1);
    series.low += z * 0x1.5555555555555p-55 + square.low * 0x1.5555555555555p-1 +
                  z * z *
                      horner(z, 0.4000000000000227, 0.2857142857009119, 0.22222222521492027, 0.18181784224008044,
                             0.15386764060704566, 0.13256662270249137, 0.13197718968526642);
    const Precise tail = productOf(s.high, series.high);
    Precise result = sumOf(2 * s.high, tail.high);
    result.low += 2 * s.low + tail.low + s.high * series.low + s.low * series.high;

    // An exponent of up to 11 bits times the 42 of LN2_HIGH is exact. For 1 all terms are 0, so
    // its logarithm is exactly 0.
    const Precise whole = sumOf(exponent * LN2_HIGH, result.high);
    return sumOf(whole.high, whole.low + (result.low + exponent * LN2_LOW));
}

// From 2^53 on all doubles are even, and the limit also keeps the conversion to an integer in
// range.
bool isOdd(double whole) { return std::fabs(whole) < 0x1p53 && int64_t(whole) % 2 != 0; }

}  // namespace

// Each quarter turn leads from sine to cosine to -sine to -cosine: bit 0 picks the polynomial, bit
// 1 the sign. For 3, two quarters and a rest of -0.1416 give 0.1411.
double sin(double radians) {
    const ReducedAngle angle = reduce(radians);
    const double size = angle.quarters & 1 ? cosOfRest(angle.rest) : sinOfRest(angle.rest);
    return angle.quarters & 2 ? -size : size;
}

double cos(double radians) {
    const ReducedAngle angle = reduce(radians);
    const double size = angle.quarters & 1 ? sinOfRest(angle.rest) : cosOfRest(angle.rest);
    // Cosine runs one quarter ahead of sine, so it is negative for counts 1 and 2.
    return (angle.quarters + 1) & 2 ? -size : size;
}

double tan(double radians) {
    const ReducedAngle angle = reduce(radians);
    const double sine = sinOfRest(angle.rest), cosine = cosOfRest(angle.rest);
    // A quarter turn further, the tangent is the negative reciprocal.
    return angle.quarters & 1 ? -cosine / sine : sine / cosine;
}

// Folds the direction into an eighth of a turn, where small / large is at most 1, and takes the
// nearest table entry plus a short series. For y = 1, x = -2 the ratio is exactly 2/4, the rest 0,
// and row 1 gives 2.6779.
double atan2(double y, double x) {
    // The arc tangents of 0, 1/4, 2/4, 3/4 and 1, as they stand and mirrored into the other three eighths of a half
    // turn.
    static constexpr Precise ARCS[4][5] = {{{0x0p+0, 0x0p+0},
                                            {0x1.f5b75f92c80ddp-3, 0x1.8ab6e3cf7afbdp-57},
                                            {0x1.dac670561bb4fp-2, 0x1.a2b7f222f65e2p-56},
                                            {0x1.4978fa3269ee1p-1, 0x1.2419a87f2a458p-56},
                                            {0x1.921fb54442d18p-1, 0x1.1a62633145c07p-55}},
                                           {{0x1.921fb54442d18p+1, 0x1.1a62633145c07p-53},
                                            {0x1.72c43f4b1650ap+1, 0x1.c1b6f4f44e10bp-53},
                                            {0x1.56c6e7397f5aep+1, 0x1.660b64ece6f4bp-53},
                                            {0x1.3fc176b7a8560p+1, -0x1.441a3bd3f1083p-58},
                                            {0x1.2d97c7f3321d2p+1, 0x1.a79394c9e8a0ap-54}},
                                           {{0x1.921fb54442d18p+0, 0x1.1a62633145c07p-54},
                                            {0x1.5368c951e9cfdp+0, -0x1.96f47948a99f1p-54},
                                            {0x1.1b6e192ebbe44p+0, 0x1.b1b466a88828ep-54},
                                            {0x1.dac670561bb4fp-1, 0x1.a2b7f222f65e2p-55},
                                            {0x1.921fb54442d18p-1, 0x1.1a62633145c07p-55}},
                                           {{0x1.921fb54442d18p+0, 0x1.1a62633145c07p-54},
                                            {0x1.d0d6a1369bd34p+0, -0x1.a23602a65700cp-57},
                                            {0x1.0468a8ace4df6p+1, 0x1.0620bf7406affp-55},
                                            {0x1.1b6e192ebbe44p+1, 0x1.b1b466a88828ep-53},
                                            {0x1.2d97c7f3321d2p+1, 0x1.a79394c9e8a0ap-54}}};

    // An infinite side outweighs a finite one, and two of them count as equal, giving a diagonal.
    // The signs stay, zeros included.
    if (std::isinf(x) || std::isinf(y)) {
        x = std::copysign(std::isinf(x) ? 1.0 : 0.0, x);
        y = std::copysign(std::isinf(y) ? 1.0 : 0.0, y);
    }
    const double across = std::fabs(x), up = std::fabs(y);
    const bool steep = up > across, back = std::signbit(x);
    const double small = steep ? across : up, large = steep ? up : across;

    // With t the nearest quarter, atan(small / large) = atan(t) + atan((small - t * large) / (large + t * small)).
    const int quarter =
        (small > 0.125 * large) + (small > 0.375 * large) + (small > 0.625 * large) + (small > 0.875 * large);
    const double t = 0.25 * quarter;
    const double rest = (small - t * large) / (large + t * small);
    const double square = rest * rest, fourth = square * square;
    const double series =
        horner(fourth, -0.3333333333333333, -0.14285714283173764, -0.09090803851940978, -0.0632012082922906) +
        square * horner(fourth, 0.19999999999995954, 0.11111110395271025, 0.07683905880085551);
    const double curve = rest * square * series;

    // The row says whether the axes were swapped and whether x is negative. In rows 1 and 2 the
    // angle falls as the ratio grows, so the rest is subtracted there.
    const Precise arc = ARCS[2 * steep + back][quarter];
    const double angle = steep != back ? arc.high + ((arc.low - curve) - rest) : arc.high + ((arc.low + curve) + rest);
    return std::copysign(angle, y);
}

// The angle whose cosine is x and whose sine is the root. The factored form keeps digits near 1
// and -1 that 1 - x * x would lose, and the two arguments are never both 0.
double acos(double x) { return atan2(std::sqrt((1 - x) * (1 + x)), x); }

double exp(double x) { return exponential({x, 0}); }

double ln(double x) {
    if (!(x > 0)) return x == 0 ? -INFINITE : NOT_A_NUMBER;
    return x == INFINITE ? x : logarithm(x).high;
}

double log10(double x) {
    if (!(x > 0) || x == INFINITE) return ln(x);
    const Precise natural = logarithm(x);
    const Precise product = productOf(natural.high, 0x1.bcb7b1526e50ep-2);
    // Multiplies by 1 / ln(10) in two halves, so that the low half of the logarithm still counts.
    return product.high + (product.low + natural.high * 0x1.95355baaafad3p-57 + natural.low * 0x1.bcb7b1526e50ep-2);
}

double pow(double base, double exponent) {
    // Comes before the test for missing numbers: these two cases give 1 whatever the other
    // argument is.
    if (exponent == 0 || base == 1) return 1;
    if (exponent == 1) return base;
    if (exponent == 2) return base * base;
    if (exponent == 0.5 && base > 0) return std::sqrt(base);
    if (base != base || exponent != exponent) return NOT_A_NUMBER;

    const bool wholeExponent = std::trunc(exponent) == exponent;
    const double size = std::fabs(base), sign = base < 0 && wholeExponent && isOdd(exponent) ? -1 : 1;
    if (size == 1 && std::isinf(exponent)) return 1;
    // Infinity for a size above 1 with a positive exponent or below 1 with a negative one, else 0.
    // Must precede the next test, since an infinite negative base has a result for fractions too.
    if (size == 0 || size == INFINITE || std::isinf(exponent))
        return (size > 1) == (exponent > 0) ? sign * INFINITE : sign * 0.0;
    if (base < 0 && !wholeExponent) return NOT_A_NUMBER;

    // Any exponent beyond 2^80 leaves the range of doubles, and exact products need room above.
    const double power = std::fmax(-0x1p80, std::fmin(exponent, 0x1p80));
    const Precise natural = logarithm(size);
    Precise product = productOf(power, natural.high);
    product.low += power * natural.low;
    // The exponential magnifies an error in its argument up to about 700 times, so a logarithm of
    // one double would cost some ten bits here.
    return sign * exponential(sumOf(product.high, product.low));
}

}  // namespace engine::Elementary
