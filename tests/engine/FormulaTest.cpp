/*
 * Runs formula texts against a small vocabulary of variables and functions and compares the
 * numbers or error messages that come out. A Situation takes the place of the match: it goes into
 * the formula disguised as a TimeGenerator, and the providers turn it back. The last test shares
 * one compiled formula between threads, each with a Situation of its own.
 */
#include "engine/formula/Formula.h"

#include <gmock/gmock.h>

#include <thread>

namespace engine {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

// What these formulas ask for, in place of a whole match: no provider below looks at more.
struct Situation {
    double distance = 3;

    // Undoes the cast of asGenerator. The reference may only travel through the formula and come
    // back here; a provider that called a member of TimeGenerator on it would find no such object.
    static Situation& of(TimeGenerator& generator) { return reinterpret_cast<Situation&>(generator); }
    TimeGenerator& asGenerator() { return reinterpret_cast<TimeGenerator&>(*this); }
};

const FormulaVocabulary& vocabulary() {
    // Built once, at the first call, and then shared by all formulas here. Minus and IsLeft
    // dereference their arguments at once, so the cases must hand them numbers and text
    // respectively.
    static const FormulaVocabulary vocabulary = {
        {
            {"A", [](TimeGenerator&) { return FormulaValue(3.0); }},
            {"Distance", [](TimeGenerator& generator) { return FormulaValue(Situation::of(generator).distance); }},
            {"Nobody", [](TimeGenerator&) { return FormulaValue(); }},
        },
        {
            {"Count", [](TimeGenerator&, std::span<const FormulaValue> a) { return FormulaValue(double(a.size())); }},
            {"IsNothing",
             [](TimeGenerator&, std::span<const FormulaValue> a) { return FormulaValue(a[0].isNothing()); }},
            {"Minus", [](TimeGenerator&,
                         std::span<const FormulaValue> a) { return FormulaValue(*a[0].number() - *a[1].number()); }},
            {"IsLeft",
             [](TimeGenerator&, std::span<const FormulaValue> a) { return FormulaValue(*a[0].text() == "Left"); }},
            {"Skill", [](TimeGenerator&, std::span<const FormulaValue>) { return FormulaValue::integer(7); }},
        },
    };
    return vocabulary;
}

double calculate(const std::string& text) {
    Situation situation;
    return Formula(text, vocabulary()).calculateNumber(situation.asGenerator());
}

TEST(Formula, GivesExactlyTheValueOfItsRules) {
    // The results are compared exactly. Spaces vanish, so "1 2" is 12; powers group from the
    // right, so 2^3^2 is 2^9 = 512; % cuts both sides to whole numbers first, so 7.9%2.9 is 7%2 =
    // 1. "1+2>2" is 1+(2>2) = 1+0. Dividing by zero gives 0. Empty brackets still hand over one
    // value, which is nothing.
    const std::pair<std::string, double> cases[] = {
        {"0.1", 0.1},
        {"1 2", 12},
        {"-1+2", 1},
        {"2*(-3)", -6},
        {"8-3-2", 3},
        {"2^3^2", 512},
        {"1+2>2", 1},  // Comparisons bind tighter than sums.
        {"(1+2)>2", 1},
        {"(1+2)>4", 0},
        {"max(5-1,2)", 5},  // A comma ends nothing.
        {"max((5-1),2)", 4},
        {"max(1,1.000001)", 1.000001},
        {"SIN(0)", 0},
        {"7/0", 0},
        {"7.9%2.9", 1},
        {"-7%2", -1},
        {"7%0", 0},
        {"(0-3000000000)%(0-1)", 0},
        {"1|0", 1},
        {"0.000001|0", 0},
        {"3==3.000001", 1},
        {"2!=2.00001", 1},
        {"2=>2", 1},
        {"2=<1", 0},
        {"abs(-0.000001)", -0.000001},
        {"sqrt(-4)", 0},
        {"ln(0)", 0},
        {"log(8,2)", 3},
        {"1(2)", 1},
        // Operators see 15 significant digits.
        {"1/3*3", 0.333333333333333 * 3},
        {"(0.1+0.2)*10", 3},
        {"($A)>1", 1},
        {"$A*2", 6},
        {"?Minus[$A,1.5]", 1.5},
        {"?Minus[?Minus[1e1,$A],?Count[1,Left,$A]]", 4},
        {"$A.Count", 1},
        {"?IsNothing[]", 1},
        {"?IsNothing[$Nobody]", 1},
        {"?IsLeft[Left]", 1},
        {"?Skill[]+1", 8},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(calculate(text), value) << text;
}

TEST(Formula, TellsWhatIsWrong) {
    // A variable name runs on through comparison signs and commas, so "$A>1" asks for a variable
    // "A>1"; the brackets in "($A)>1" are what end it. An integer alone is refused as a result,
    // though "?Skill[]+1" passes, as the sum makes it a double.
    const std::pair<std::string, std::string> cases[] = {
        {"", "Formula can not be empty"},
        {"(1", "Formula can not be empty"},
        {"()", "Formula has no items"},
        {"$A>1", "Unknown variable A>1"},
        {"max($A,1)", "Unknown variable A,1"},
        {"$a", "Unknown variable a"},
        {".5", "Unknown function name 5"},
        {"?Count", "Function without square brackets: ?Count"},
        {"?Count[?Count[1]", "square brackets"},
        {"1.2.3", "Malformed number 1.2.3"},
        {"2*-3", "has too few values"},
        {"Left+1", "Double expected because there are math operators"},
        {"$Nobody+1", "Double expected because there are math operators"},
        {"Left", "gives a text instead of a number"},
        {"?Skill[]", "gives an integer instead of a number"},
    };
    // Compiling and calculating both happen inside the lambda, so a message may come from either
    // stage.
    for (const auto& [text, message] : cases)
        EXPECT_THAT([&] { calculate(text); }, ThrowsMessage<std::runtime_error>(HasSubstr(message))) << text;
}

TEST(Formula, ServesMatchesOnManyThreads) {
    // For a distance d this is (d+1)*2-(d-1) = d+3, a different result for each thread and round,
    // so values mixed up between threads would show.
    const Formula formula("($Distance+1)*2-?Minus[$Distance,1]", vocabulary());
    std::vector<std::thread> threads;
    // One counter for each thread: no two threads write to the same element, and the totals are
    // read only after all have been joined.
    std::array<int, 4> faults{};
    for (size_t i = 0; i < faults.size(); ++i)
        threads.emplace_back([&formula, &faults, i] {
            Situation situation;
            for (int round = 0; round < 2000; ++round) {
                // Whole numbers up to 19993, which doubles hold exactly, so the comparison below
                // needs no tolerance.
                situation.distance = round * 10 + double(i);
                faults[i] += formula.calculateNumber(situation.asGenerator()) != situation.distance + 3;
            }
        });
    for (std::thread& thread : threads) thread.join();
    EXPECT_THAT(faults, testing::Each(0));
}

}  // namespace
}  // namespace engine
