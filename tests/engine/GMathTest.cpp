/*
 * Pins down the arithmetic under the engine: tolerant comparison, rounding, fixed results where a
 * function has no proper value, and the precision of the elementary functions. The expected
 * numbers are mostly exact, because a match has to come out the same on every machine. One test
 * measures the error against long doubles, and another folds many results into a single digest
 * that changes with any bit. The last one shows how the tolerance carries over to coordinates.
 */
#include "engine/math/Coordinates.h"
#include "engine/math/Elementary.h"
#include "engine/math/GMath.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <limits>

using namespace engine;

namespace {
constexpr double NONE = std::numeric_limits<double>::quiet_NaN();
constexpr double ENDLESS = std::numeric_limits<double>::infinity();
}  // namespace

TEST(GMath, ComparesWithinTheTolerance) {
    struct Case {
        double a, b;
        int order;
    };
    // The tolerance lies between 0.000004, which counts as equal, and 0.0000051, which doesn't. A
    // value that is no number compares as 0, yet it is neither greater or equal nor less or equal.
    for (const auto& [a, b, order] :
         {Case{1.000004, 1.0, 0}, {1.0000051, 1.0, 1}, {1.0, 1.000004, 0}, {1.0, 1.00001, -1}, {NONE, 1, 0}}) {
        // False only for NaN, the one value that differs from itself.
        const bool known = a == a;
        EXPECT_EQ(GMath::CompareTo(a, b), order) << a;
        EXPECT_EQ(GMath::Greater(a, b), order > 0) << a;
        EXPECT_EQ(GMath::Less(a, b), order < 0) << a;
        EXPECT_EQ(GMath::GreaterOrEqual(a, b), known && order >= 0) << a;
        EXPECT_EQ(GMath::LessOrEqual(a, b), known && order <= 0) << a;
    }
    // When both count as equal, the second argument is returned, even if it is the larger one for
    // Min or the smaller one for Max.
    EXPECT_EQ(GMath::Min(1.0, 1.000004), 1.000004);
    EXPECT_EQ(GMath::Max(1.000004, 1.0), 1.0);
    // Within the tolerance of zero the value comes back untouched, sign included.
    EXPECT_EQ(GMath::Abs(-0.000003), -0.000003);
    EXPECT_EQ(GMath::Abs(-0.00001), 0.00001);
}

TEST(GMath, TurnsDoublesIntoCounts) {
    struct Case {
        double value;
        int floor;
    };
    // A value just under a whole number counts as that number: 2.999996 gives 3. Below zero the
    // result goes up instead, and a whole number goes up by one: -1.0 gives 0 and -1.2 gives -1.
    // What doesn't fit an int stops at its limits, and NaN gives 0.
    for (const auto& [value, floor] : {Case{2.999996, 3},
                                       {2.99999, 2},
                                       {2.0, 2},
                                       {-0.5, 0},
                                       {-1.0, 0},
                                       {-1.2, -1},
                                       {NONE, 0},
                                       {1e300, INT32_MAX},
                                       {-ENDLESS, INT32_MIN}}) {
        EXPECT_EQ(GMath::Floor(value), floor) << value;
    }
    // A whole number moves on to the next one, so this isn't the usual ceiling.
    EXPECT_EQ(GMath::Ceil(2.0), 3);
    EXPECT_EQ(GMath::Ceil(0), 1);
}

TEST(GMath, RoundsTiesToEven) {
    struct Case {
        double value, whole;
    };
    // Ties go to the even neighbour, 2.5 to 2 and 3.5 to 4. The largest double below 0.5 still
    // gives 1, a result to be kept as it is.
    for (const auto& [value, whole] :
         {Case{2.5, 2}, {3.5, 4}, {-2.5, -2}, {-3.5, -4}, {-2.6, -3}, {0.49999999999999994, 1}, {1e15 + 0.5, 1e15}})
        EXPECT_EQ(GMath::Round(value), whole) << value;
    // Five decimals are the default, and a tie is judged by the decimal digits as written:
    // 1.234565 goes down to the even 6, 0.123455 goes up to it. A number as large as 1e17 has no
    // decimals to round and stays.
    for (const auto& [value, digits] :
         {Case{1.234565, 1.23456}, {0.123455, 0.12346}, {0.000025, 0.00002}, {0.000015, 0.00002}, {1e17, 1e17}})
        EXPECT_EQ(GMath::RoundToDigits(value), digits) << value;
    EXPECT_THROW(GMath::Round(1, 16), std::out_of_range);
}

TEST(GMath, GivesFixedValuesAtSingularPoints) {
    using namespace GMath;
    struct Case {
        const char* what;
        double result, expected;
    };
    // Arguments within the tolerance of a special point count as that point: Atan2(-0.000001, -1)
    // is PI and not -PI, and Sqrt(0.000004) is 0. A negative base gives itself for the exponents 1
    // and -1 alike.
    for (const auto& [what, result, expected] : {Case{"root of nearly 0", Sqrt(0.000004), 0},
                                                 {"root below 0", Sqrt(-4), 0},
                                                 {"root", Sqrt(4), 2},
                                                 {"power of nearly 0", Pow(0.000004, 2), 0},
                                                 {"0 to the 0", Pow(0, 0), 0},
                                                 {"root of a negative", Pow(-8, 1.0 / 3), 0},
                                                 {"negative to the 1", Pow(-2, 1), -2},
                                                 {"negative to the -1", Pow(-2, -1), -2},
                                                 {"negative square", Pow(-2, 2), 4},
                                                 {"negative cube", Pow(-2, 3), -8},
                                                 {"power", Pow(2, -1), 0.5},
                                                 {"power of infinity", Pow(ENDLESS, -1), 0},
                                                 {"angle to the left", Atan2(0, -1), PI},
                                                 {"just below", Atan2(-0.000001, -1), PI},
                                                 {"no angle", Atan2(0, 0), 0},
                                                 {"up", Atan2(1, 0.000001), PI / 2},
                                                 {"down", Atan2(-1, 0), -PI / 2},
                                                 {"down left", Atan2(-1, -1), -0.75 * PI},
                                                 {"arc above 1", Acos(1.00001), 0},
                                                 {"arc near 1", Acos(0.999996), 0},
                                                 {"arc below -1", Acos(-2), PI},
                                                 {"arc of 0", Acos(0), PI / 2},
                                                 {"log of 0", Log(0, 10), 0},
                                                 {"log10 of nearly 0", Log10(0.000001), 0},
                                                 {"log", Log(8, 2), 3},
                                                 {"log10", Log10(1000), 3}})
        EXPECT_EQ(result, expected) << what;
    // NaN equals nothing, not even itself, so these can't stand in the table above.
    EXPECT_TRUE(std::isnan(Log(2, 1)) && std::isnan(Log(2, 0)) && std::isnan(Sin(ENDLESS)) && std::isnan(Pow(-2, 2.5)));
}

TEST(Elementary, IsRightToTheLastBits) {
    // The extended precision of this library is good enough to measure by, wherever long doubles have it.
    if (std::numeric_limits<long double>::digits < 64) GTEST_SKIP();
    struct Case {
        const char* name;
        double (*ours)(double);
        long double (*exact)(long double);
        double from, to;
    };
    const Case cases[] = {
        {"sin", Elementary::sin, sinl, -7, 7},
        {"sin, far", Elementary::sin, sinl, -1e15, 1e15},
        {"cos", Elementary::cos, cosl, -7, 7},
        {"tan", Elementary::tan, tanl, -7, 7},
        {"exp", Elementary::exp, expl, -740, 709},
        {"ln", Elementary::ln, logl, 1e-9, 4},
        {"log10", Elementary::log10, log10l, 1e-9, 2000},
        {"acos", Elementary::acos, acosl, -1, 1},
        {"atan", [](double x) { return Elementary::atan2(x, 1); }, atanl, -9, 9},
        {"pow", [](double x) { return Elementary::pow(x, 7.3); }, [](long double x) { return powl(x, 7.3); }, 0, 90}};
    for (const Case& test : cases) {
        double worst = 0;
        for (int i = 1; i < 20000; ++i) {
            // Neither end of the range is tried, as i runs from 1 to 19999; pow, for one, is never
            // asked for 0.
            const double x = test.from + (test.to - test.from) * (i / 20000.0);
            const long double exact = test.exact(x);
            // The gap from the exact result to the next double above it. Errors are counted in
            // this unit, so that tiny and huge results are judged alike.
            const double unit = std::fabs(std::nextafter(double(exact), ENDLESS) - double(exact));
            // The difference is taken in long double and narrowed afterwards; narrowing the exact
            // value first would add a rounding error of up to half a unit to the measure.
            worst = std::fmax(worst, std::fabs(double(test.ours(x) - exact)) / unit);
        }
        EXPECT_LT(worst, 2.5) << test.name;
    }
}

// The same figure must come out of every build type, compiler and processor.
TEST(Elementary, GivesTheSameBitsEverywhere) {
    uint64_t digest = 0, state = 1;
    // Works on the bits and not the value, so even 0 and -0 differ. The multiplication after each
    // step makes the order of the values count too.
    const auto add = [&](double value) { digest = (digest ^ std::bit_cast<uint64_t>(value)) * 0x100000001B3; };
    const auto next = [&](double range) {
        // Unsigned arithmetic wraps modulo 2^64 by definition. The top 53 bits times 2^-52 lie in
        // [0, 2), and less 1 in [-1, 1); both steps are exact in a double, so the inputs can't
        // differ between machines.
        state = state * 6364136223846793005 + 1442695040888963407;
        return (double(state >> 11) * 0x1p-52 - 1) * range;
    };
    for (int i = 0; i < 20000; ++i) {
        // Every hundredth angle is drawn from up to 1e12 either way, to cover the reduction of far
        // angles. The three draws follow each other in this order, and swapping them changes the
        // digest.
        const double angle = next(i % 100 ? 10 : 1e12), x = next(50), y = next(50);
        for (const double value : {GMath::Sin(angle), GMath::Cos(angle), GMath::Tan(angle), GMath::Exp(x),
                                   GMath::Atan2(y, x), GMath::Acos(y / 50), GMath::Log(y, 3), GMath::Log10(x),
                                   GMath::Pow(GMath::Abs(x), y / 10), GMath::Sqrt(x), GMath::RoundToDigits(y)})
            add(value);
    }
    // Holds for exactly these functions, in this order, with these inputs; adding or moving one
    // calls for a new number.
    EXPECT_EQ(digest, 7600186790329239588u);
}

TEST(Coordinates, CompareAndDivideWithinTheTolerance) {
    EXPECT_TRUE((Coords{1, 1} == Coords{1.000004, 0.999996}));
    EXPECT_TRUE((Coords{1, 1} != Coords{1.00001, 1}));
    EXPECT_FALSE((Coords3d{1, 1, 1} == Coords3d{1, 1, 1.00001}));
    EXPECT_EQ((Coords{3, 4}).Length(), 5);
    // The squares add up to 0.000002, which counts as zero, so the root is 0 although the true
    // length is about 0.0014.
    EXPECT_EQ((Coords{0.001, 0.001}).Length(), 0);
    // A divisor within the tolerance of zero gives 0 instead of a huge number.
    EXPECT_EQ((Coords{2, 4} / 0.000004).Y, 0);
    EXPECT_EQ((Coords{2, 4} / 2).Y, 2);

    Coords3d point(Coords{0.123455, 1.234565});
    point.RoundToDigits();
    EXPECT_EQ(point.X, 0.12346);
    EXPECT_EQ(point.Y, 1.23456);
    EXPECT_EQ(point.Z, 0);
}
