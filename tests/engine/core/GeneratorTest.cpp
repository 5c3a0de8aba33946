/*
 * Runs the generator mostly on tiny scripts whose possible results are known in advance. A fixture
 * supplies a fresh order, counts the generated versions through the order's callback and silences
 * the log. The tests generate times and look at the score, the footballers' stamina or the error,
 * which covers retries, later times, refusals and shoot-outs.
 */
#include "engine/core/Generator.h"

#include "../Scene.h"
#include "base/Log.h"
#include "tools/match-lab/Match.h"

#include <gmock/gmock.h>

#include <future>

namespace engine {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;
using enum TimeNumber;

// Times of one frame. What the scripts report is chosen by equal weights.
Generator generatorOf(const std::vector<std::string>& outcomes, const std::string& top = "Start") {
    Scripts scripts{{"Begin", "CreateEvent(FadeOut)|BallTo(0, 0)"}};
    std::string triggers = "<Trigger Name=\"" + top + "\" Mult=\"Begin\">";
    // An outcome listed twice gets two triggers and so twice the chance. EndGeneration is appended
    // to each script, which ends the time after that one outcome; an empty text is a time in which
    // nothing happens.
    for (size_t i = 0; i < outcomes.size(); ++i) {
        const std::string name = "Outcome" + std::to_string(i);
        scripts[name] = outcomes[i] + "|CreateEvent(EndGeneration)";
        triggers += "<Trigger Name=\"" + name + "\" Mult=\"" + name + "\"/>";
    }
    const EngineTexts texts = textsWith(scripts, triggers + "</Trigger>");
    return {texts.config, texts.triggers, texts.mults};
}

const std::string HOME_GOAL = "GiveBallTo(NextOtherHomeFootballer, HAND)|CreateEvent(Goal)|";
const std::string GUEST_GOAL = "GiveBallTo(NextOtherGuestFootballer, HAND)|CreateEvent(Goal)|";

class GeneratorTest : public testing::Test {
protected:
    GeneratorTest() {
        order.OnVersionGenerated = [this](const TimeRecord*) { ++versions; };
    }
    ~GeneratorTest() override { base::SetLogSink(_formerSink); }

    MatchOrder order = makeMatchOrder();
    int versions = 0;

private:
    // Installing the silent sink returns the one it replaces, which the destructor puts back for
    // the tests that follow.
    base::LogSink _formerSink = base::SetLogSink([](base::LogLevel, std::string_view) {});
};

TEST_F(GeneratorTest, PlaysTheSameMatchOnAnyThreadAndWithDebugFrames) {
    const auto generator = loadGenerator();
    const auto play = [&](int seed, bool isDebug) {
        lab::MatchPlan plan;
        plan.withTriggers = isDebug;
        return lab::Digest(lab::PlayMatch(*generator, plan, seed));
    };
    const std::string alone = play(1, false);
    auto other = std::async(std::launch::async, play, 2, false);
    auto same = std::async(std::launch::async, play, 1, true);
    EXPECT_EQ(same.get(), alone);
    EXPECT_NE(other.get(), alone);
}

TEST_F(GeneratorTest, MakesAFarStrongerTeamWinEachLaterTime) {
    const Generator generator = generatorOf({HOME_GOAL, HOME_GOAL, "", "", GUEST_GOAL});
    order.OrderGuest().BestEleven += generator.Config().LevelDiffToWin;
    generator.generateAutobalancedTime(order, FIRST_TIME, nullptr);
    EXPECT_EQ(versions, 5);

    order.OrderGuest().TacticBonus = 1;
    Statistics before;
    before.Scores = {0, 3};
    // The first time may end 0:0 or 0:1. The second starts from 0:3 and must be won for itself, so
    // keeping the old lead is not enough and 0:4 is the only score accepted.
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(generator.generateAutobalancedTime(order, FIRST_TIME, nullptr)->Stats.Scores.Home, 0);
        EXPECT_EQ(generator.generateAutobalancedTime(order, SECOND_TIME, &before)->Stats.Scores, (Scores{0, 4}));
    }
}

TEST_F(GeneratorTest, TakesTheNearestOfThirtyAttemptsAtAResultThatNeverComes) {
    // The guest scores in each outcome, so neither a draw nor a home win can come and both calls
    // spend thirty attempts. A 0:1 is one outcome in three; missing it thirty times running has a
    // chance of about five in a million.
    const Generator generator = generatorOf({GUEST_GOAL + GUEST_GOAL, GUEST_GOAL + GUEST_GOAL, GUEST_GOAL});
    EXPECT_EQ(generator.generateTutorialTimeWithDraw(order, FIRST_TIME, nullptr)->Stats.Scores, (Scores{0, 1}));
    EXPECT_EQ(generator.generateTutorialTimeWithWinner(order, SECOND_TIME, true, nullptr)->Stats.Scores,
              (Scores{0, 1}));
    EXPECT_EQ(versions, 60);
}

TEST_F(GeneratorTest, PassesOverVersionsThatFail) {
    // The goal is scored before the unknown figure makes the script fail, so a version kept in
    // spite of its error would show 1:0. Five rounds make it likely that the failing outcome is
    // drawn.
    const Generator generator = generatorOf({HOME_GOAL + "BallTo(Nowhere)", "", ""});
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(generator.generateAutobalancedTime(order, FIRST_TIME, nullptr)->Stats.Scores, Scores{});
}

TEST_F(GeneratorTest, LetsTheOtherTeamBeginTheSecondTimeWhateverItsOrderDrew) {
    const Generator generator = generatorOf({"CreateEvent(Corner)"});
    const auto first = generator.generateAutobalancedTime(order, FIRST_TIME, nullptr);
    // Each time yields one corner and the second goes on from the first's statistics, so 1:1 means
    // that different teams began. Naming the guest here must not matter once a time has been
    // played.
    order.TeamBeginsMatch = TeamType::GUEST;
    EXPECT_EQ(generator.generateAutobalancedTime(order, SECOND_TIME, &first->Stats)->Stats.Corners, (Scores{1, 1}));
}

TEST_F(GeneratorTest, RestsFootballersBeforeATimeAndLeavesThemTired) {
    const Generator generator = generatorOf({"CreateEvent(MinorInjury, PenaltyPlayer)|RemovePlayer(PenaltyPlayer)"});
    // The order holds pointers, so these references see what the generator writes back. The
    // substitute shows the rest alone: 0.5 becomes 0.6 before extra time, and he is back at 1 with
    // a first time.
    Footballer &hurt = *order.OrderHome().PenaltyList[0], &other = *order.OrderGuest().Substitutes[0];
    other.SetStamina(0.5);
    generator.generateAutobalancedTime(order, EXTRA_TIME, nullptr);
    EXPECT_DOUBLE_EQ(other.Stamina(), 0.6);
    EXPECT_DOUBLE_EQ(hurt.Stamina(), 1 - generator.Config().MinorInjuryStaminaLoss);
    generator.generateAutobalancedTime(order, FIRST_TIME, nullptr);
    EXPECT_EQ(other.Stamina(), 1);
}

TEST_F(GeneratorTest, RefusesAFaultyOrderAndChangesNothing) {
    const std::pair<void (*)(Order&), const char*> cases[] = {
        {[](Order& team) { team.FirstTeam.resize(6); }, "Incorrect footballers count in first team: 6"},
        {[](Order& team) { team.FirstTeam.push_back(team.Substitutes[1]); }, "first team: 12"},
        {[](Order& team) { team.FirstTeam.erase(team.FirstTeam.begin()); }, "goalkeepers count in first team: 0"},
        {[](Order& team) { team.FirstTeam[1]->SetCurrentPositionOnField(Positions::GK); }, "first team: 2"},
        {[](Order& team) { team.FirstTeam[1]->SetCurrentPositionOnField({}); }, "Position 0 not found"},
        {[](Order& team) { team.BestEleven = 0; }, "Incorrect strength of the team: 0"},
    };
    const Generator generator = generatorOf({""});
    const auto expectFailure = [](const Generator& generator, MatchOrder& order, const char* message) {
        Footballer& tired = *order.OrderHome().FirstTeam[3];
        tired.SetStamina(0.5);
        // A copy of the stream taken before the call: if the failed generation had drawn even one
        // number, the next values of the two would differ.
        Random random = order.Random();
        EXPECT_THAT([&] { generator.generateAutobalancedTime(order, SECOND_TIME, nullptr); },
                    ThrowsMessage<std::exception>(HasSubstr(message)));
        EXPECT_EQ(tired.Stamina(), 0.5) << message;
        EXPECT_EQ(order.Random().getRandom(), random.getRandom()) << message;
    };
    for (const auto& [spoil, message] : cases) {
        MatchOrder faulty = makeMatchOrder();
        spoil(faulty.OrderGuest());
        expectFailure(generator, faulty, message);
    }
    // The first command is valid and the second fails, so here generation has already begun when
    // the error comes, and stamina and stream still have to be as before.
    expectFailure(generatorOf({"BallTo(UnderTribune)|BallTo(Nowhere)"}), order, "No figure is called Nowhere");
    EXPECT_NO_THROW(generator.generateAutobalancedTime(order, SECOND_TIME, nullptr));
}

TEST_F(GeneratorTest, PlaysWithSevenAFieldPlayerInGoalAndTakersWhoAreMissing) {
    Order home = order.OrderHome();
    home.FirstTeam = {home.FirstTeam[10], home.FirstTeam[1], home.FirstTeam[2], home.FirstTeam[3],
                      home.FirstTeam[4],  home.FirstTeam[5], home.FirstTeam[6]};
    home.FirstTeam[0]->SetCurrentPositionOnField(Positions::GK);
    // One taker is null and the other leaves the squad when the substitutes are cleared below, so
    // the penalty list names nobody who is on the field.
    home.PenaltyList = {nullptr, home.Substitutes[0]};
    home.LeftCornerList.clear();
    home.Substitutes.clear();
    MatchOrder weak(home, order.OrderGuest(), 3, false, MatchType::PLAYOFF);
    weak.OnVersionGenerated = [](const TimeRecord* version) { EXPECT_TRUE(version); };
    const auto generator = loadGenerator();
    for (const TimeNumber time : {FIRST_TIME, PENALTY_SHOOTOUT})
        generator->generateAutobalancedTime(weak, time, nullptr);
}

TEST_F(GeneratorTest, RefusesABrokenConfigurationWithItsPlace) {
    // The cases with Old put a new value in front and push the former one into an attribute of
    // that name, so the XML stays well formed and the value alone is at fault.
    const std::array<std::string, 3> cases[] = {
        {"<Config>", "<?xml version=\"1.0\"?><Config>", "config.xml:1: the root element has to come first"},
        {"</Config>", "", "config.xml:"},
        {"<TacticLines", "<Lines", "element <TacticLines> expected"},
        {"Gravity=\"-", "Gravity=\"", "a number from -1 to -0.001 expected"},
        {"SlowModeRatio=\"", "SlowModeRatio=\"0\" Old=\"", "SlowModeRatio=\"0\""},
        {"OnFoot=\"", "OnFoot=\"0\" Old=\"", "a number from 0.01 to 3 expected"},
        {"Name=\"RD\"", "Name=\"LD\"", "a position that has no other entry"},
        {"Name=\"EndField\"", "Name=\"Midfield\"", "zone EndField expected"},
    };
    for (const auto& [right, wrong, message] : cases) {
        EngineTexts texts = textsWith({});
        texts.config.replace(texts.config.find(right), right.size(), wrong);
        EXPECT_THAT([&] { Generator(texts.config, texts.triggers, texts.mults); },
                    ThrowsMessage<std::exception>(HasSubstr(message)));
    }
    EXPECT_NO_THROW(generatorOf({}));
}

TEST_F(GeneratorTest, EndsAShootOutWithTheKickThatDecidesIt) {
    const Generator generator =
        generatorOf({"CreateEvent(PenaltyShootoutGoal)", "CreateEvent(PenaltyShootoutFail)"}, "PenaltyShootout");
    std::set<int> lengths;
    order.OnVersionGenerated = [&](const TimeRecord* version) {
        const auto& record = dynamic_cast<const PenaltyShootoutRecord&>(*version);
        const int kicks = int(record.homeTeamAttempts.size() + record.guestTeamAttempts.size());
        lengths.insert(kicks);
        EXPECT_EQ(record.Stats.Scores, record.scores);
        for (const auto& kick : record.Frames) {
            const auto& frame = dynamic_cast<const PenaltyShootoutFrame&>(*kick);
            const int home = int(frame.homeTeamAttempts.size()), guest = int(frame.guestTeamAttempts.size());
            // A team is due five kicks, or as many as either side has taken if that is more. Home
            // leading 3:0 after three kicks each leaves the guest 5 - 3 = 2, and 3 > 2 decides it.
            // At six kicks against five, a lead of 1 does not exceed the one kick left, so the
            // guest still shoots.
            const int due = std::max({5, home, guest}), lead = frame.penaltyScores.Home - frame.penaltyScores.Guest;
            EXPECT_LE(std::abs(home - guest), 1);
            EXPECT_EQ(lead > due - guest || -lead > due - home, home + guest == kicks);
        }
    };
    for (int i = 0; i < 10; ++i) generator.generateAutobalancedTime(order, PENALTY_SHOOTOUT, nullptr);
    EXPECT_LT(*lengths.begin(), 10);
    EXPECT_GT(*lengths.rbegin(), 12);
}

TEST_F(GeneratorTest, GivesUpAShootOutThatNobodyMisses) {
    // Without a miss each pair leaves the score level and the deciding rule never holds, so
    // generation must stop by itself, here at 49:49.
    const Generator generator = generatorOf({"CreateEvent(PenaltyShootoutGoal)"}, "PenaltyShootout");
    EXPECT_EQ(generator.generateAutobalancedTime(order, PENALTY_SHOOTOUT, nullptr)->Stats.Scores, (Scores{49, 49}));
}

}  // namespace
}  // namespace engine
