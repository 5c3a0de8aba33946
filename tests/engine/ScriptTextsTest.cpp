/*
 * Checks the two parsers that turn configuration texts into commands and triggers, without playing
 * a match. For scripts, describe() writes the parsed commands as one line to compare with the
 * expected one. For triggers, the TriggersText fixture wraps a fragment in a small document,
 * parses it with a tiny vocabulary and computes the formulas found in it. Error tests compare
 * messages, including the line numbers, so the shape of the wrapping text matters.
 */
#include "engine/scripts/TriggerParser.h"

#include <gmock/gmock.h>

namespace engine {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

// Each routine also stands for its name, since describe() finds the word by comparing routines.
// That works across calls because the same lambda gives the same function each time.
MultFunctionsDict commands() {
    // Routines that differ, since equal ones may be folded into one.
    return {
        {"Sleep", [](TriggersMultsManager&, MultArguments) {}},
        {"UnscriptAll", [](TriggersMultsManager&, MultArguments a) { a[0]; }},
        {"SetRole", [](TriggersMultsManager&, MultArguments a) { a[1]; }},
    };
}

// "Sleep 5|SetRole <Keeper> word:29": numbers plain, texts in angle brackets.
std::string describe(const Mult& mult) {
    const MultFunctionsDict dict = commands();
    std::string result;
    for (const MultFunction& function : mult.functions) {
        result += result.empty() ? "" : "|";
        // A Mult does not give the command's name here, so it is looked up backwards through the
        // dictionary. Two equal routines would write both names.
        for (const auto& [word, routine] : dict)
            if (routine == function.func) result += word;
        for (const MultFunctionParameters& argument : function.parameters) {
            // The kinds are told apart in this order: a known word first, then a number other than
            // 0, then text. A plain 0 would therefore appear as text, and none of the cases uses
            // one.
            if (argument.enumParameter != MultFunctionsEnum::NONE)
                result += " word:" + std::to_string(static_cast<int>(argument.enumParameter));
            else if (argument.floatParameter != 0)
                result += " " + std::to_string(static_cast<int>(argument.floatParameter));
            else
                result += " <" + argument.stringParameter + ">";
        }
    }
    return result;
}

TEST(ScriptText, BecomesCommands) {
    const std::pair<std::string, std::string> cases[] = {
        {"Sleep(5)", "Sleep 5"},
        {"  Sleep( 1e3 ) // wait", "Sleep 1000"},
        {"// Sleep(5)\r\n\r\n(Sleep)\r\nSleep(1)\r\nSleep(2)", "Sleep 1|Sleep 2"},
        {"UnscriptAll", "UnscriptAll"},
        {"UnscriptAll()", "UnscriptAll <>"},
        {"Sleep(5", "Sleep"},  // What follows the last separator is no argument.
        {"Sleep(1,5)", "Sleep 1 5"},
        {"SetRole(Keeper, PlayerWithBall)", "SetRole <Keeper> word:29"},
        {"SetRole(ball, put_ball)", "SetRole word:8 word:155"},
        {"Sleep(1)\n/* Sleep(2)\nSleep(3) */\nSleep(4)\n/* Sleep(5)", "Sleep 1|Sleep 4"},
        {"/*/Sleep(1)", "Sleep 1"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(describe(parseMult("Corner", text, commands())), expected) << text;
}

TEST(ScriptText, NamesAnUnknownCommandWithItsPlace) {
    const auto parse = [](const char* text) { return [text] { parseMult("Corner", text, commands()); }; };
    EXPECT_THAT(parse("Sleep(1)\n/* two\nlines */ Sleep (2)"),
                ThrowsMessage<std::runtime_error>(
                    "Error parsing mult. String: Sleep (2). Unknown command \"Sleep \" in line 3. File: Corner"));
    // Names of commands have to match in upper and lower case.
    EXPECT_THAT(parse("sleep(1)"), ThrowsMessage<std::runtime_error>(HasSubstr("Unknown command \"sleep\"")));
}

TEST(ScriptText, RefusesAnArgumentThatTheLineLacks) {
    // A routine that asks for an argument beyond those in the line gets an exception, which is how
    // a command notices a missing one without counting first.
    const Mult mult = parseMult("Corner", "Sleep(1)", commands());
    const MultArguments arguments = mult.functions[0].parameters;
    EXPECT_EQ(arguments[0].floatParameter, 1);
    EXPECT_THROW(arguments[1], std::runtime_error);
}

class TriggersText : public testing::Test {
protected:
    TriggersText() {
        // Throws as soon as it is computed, so a condition with $Fail shows whether the evaluation
        // got that far.
        const auto fail = [](TimeGenerator&) -> FormulaValue { throw std::runtime_error("evaluated"); };
        vocabulary.variables = {{"Fail", fail}};
        mults.emplace("Corner", Mult{"Corner", {}});
    }

    TriggersDict parse(const std::string& triggers) const {
        return parseTriggers("<?xml version=\"1.0\"?>\n<!-- the tree -->\n<Triggers>\n" + triggers + "</Triggers>",
                             mults, vocabulary);
    }

    bool holds(const std::string& conditions) const {
        const TriggersDict triggers = parse("<Trigger Name='T'><Conditions>" + conditions + "</Conditions></Trigger>");
        return triggers.at("T").conditions.computeValue(nobody());
    }

    // No formula here asks the match for anything.
    static TimeGenerator& nobody() {
        static double nothing;
        return reinterpret_cast<TimeGenerator&>(nothing);
    }

    FormulaVocabulary vocabulary;
    MultsDict mults;
};

TEST_F(TriggersText, BecomesTheTree) {
    // Header points back to its own parent and Out to a trigger above it; both have to lead to the
    // very entry in the dictionary, not to a copy. A NextTrigger that names nothing gives a null
    // pointer and no error.
    const TriggersDict triggers = parse(R"(
        <Trigger Name="Corner" Mult="Corner" Weight="2*3" Priority=" 2 ">
          <Trigger Name="Header" NextTrigger="Corner"/>
          <Trigger Name="Clear" NextTrigger="Nowhere"/>
        </Trigger>
        <Trigger Name="Out" NextTrigger="Corner"/>)");

    const Trigger& corner = triggers.at("Corner");
    EXPECT_EQ(corner.mult, &mults.at("Corner"));
    EXPECT_EQ(corner.weight.calculateNumber(nobody()), 6);
    EXPECT_EQ(corner.priority, 2);
    ASSERT_EQ(corner.childTriggers.size(), 2);
    EXPECT_EQ(corner.childTriggers[0].nextTrigger, &corner);
    EXPECT_EQ(corner.childTriggers[1].nextTrigger, nullptr);

    // Out leaves its attributes away and shows the defaults: no script, priority 1, weight 1 and
    // conditions that hold.
    const Trigger& out = triggers.at("Out");
    EXPECT_EQ(out.nextTrigger, &corner);
    EXPECT_EQ(out.mult, nullptr);
    EXPECT_EQ(out.priority, 1);
    EXPECT_EQ(out.weight.calculateNumber(nobody()), 1);
    EXPECT_TRUE(out.conditions.computeValue(nobody()));
    // Children are reached through their parent only, not by name in the dictionary.
    EXPECT_FALSE(triggers.contains("Header"));
}

TEST_F(TriggersText, ConditionsHoldWithinTheTolerance) {
    // A difference of 0.000004 still counts as equal and 0.00001 no longer does. Greater therefore
    // refuses 1.000004 against 1, and greaterequal accepts it. Upper and lower case make no
    // difference in the names of elements or in Type.
    const std::string holding = "<Equal Value1='1' Value2='1.000004'/>",
                      failing = "<EQUAL Value1='1' Value2='1.00001'/>";
    const std::string error = "<Equal Value1='$Fail' Value2='1'/>";
    const std::pair<std::string, bool> cases[] = {
        {holding, true},
        {failing, false},
        {"<Greater Value1='1.000004' Value2='1'/>", false},
        {"<greaterequal Value1='1.000004' Value2='1'/>", true},
        {"<Less Value1='1' Value2='2'/>", true},
        {"<LessEqual Value1='2' Value2='1'/>", false},
        {"<Operator Type='or'/>", false},
        {"<Operator Type='AND'/>", true},
        {"<Operator Type='OR'>" + failing + holding + error + "</Operator>", true},
        {holding + "<Operator Type='AND'>" + failing + error + "</Operator>" + error, false},
    };
    for (const auto& [conditions, expected] : cases) EXPECT_EQ(holds(conditions), expected) << conditions;
    // Here nothing fails before the error, so it is reached and thrown. Without this line the
    // cases above could pass with a $Fail that does nothing.
    EXPECT_THROW(holds(holding + error), std::runtime_error);
}

TEST_F(TriggersText, TellsFileLineAndWhatIsWrong) {
    // The fixture knows only the script Corner, so corner in lower case is refused, and its
    // vocabulary has no variable B. A trigger with children may not name a next one.
    const std::pair<std::string, std::string> cases[] = {
        {"<Trigger Name='A' Mult='corner'/>", "Mult corner is not exist!"},
        {"<Trigger Name='A' NextTrigger='B'><Trigger Name='C'/></Trigger>",
         "Parent trigger A must not have NextTrigger attribute!"},
        {"<Trigger/>", "attribute Name expected"},
        {"<Trigger Name='A'/><Trigger Name='A'/>", "second trigger A"},
        {"<!-- no -->", "only elements may stand in <Triggers>"},
        {"<Trigger Name='A' Weight=''/>", "Formula can not be empty"},
        {"<Trigger Name='A' Weight='High'/>", "Weight=\"High\": a formula that gives a number expected"},
        {"<Trigger Name='A' Priority='1.5'/>", "Priority=\"1.5\": a whole number expected"},
        {"<Trigger Name='A'><Conditions><Same Value1='1' Value2='1'/></Conditions></Trigger>", "<Same>: Operator, "},
        {"<Trigger Name='A'><Conditions><Operator Type='XOR'/></Conditions></Trigger>", "AND or OR expected"},
        {"<Trigger Name='A'><Conditions><Less Value1='$B' Value2='1'/></Conditions></Trigger>",
         "Value1=\"$B\": Unknown variable B"},
        {"<Trigger Name='A'><Conditions><Less Value1='1'/></Conditions></Trigger>", "attribute Value2 expected"},
        {"<Trigger Name='A'>", "mismatch"},
    };
    for (const auto& [triggers, message] : cases)
        EXPECT_THAT([&] { parse(triggers); },
                    ThrowsMessage<std::runtime_error>(AllOf(HasSubstr("triggers.xml:4: "), HasSubstr(message))));

    // The document is well formed, so parse() accepts it; the missing trigger is noticed only by
    // findCommonTriggers(), whose message has no line to name.
    EXPECT_THAT([&] { findCommonTriggers(parse("<Trigger Name='Shot'/>")); },
                ThrowsMessage<std::runtime_error>("triggers.xml: top-level trigger ShotTerrible expected"));
}

}  // namespace
}  // namespace engine
