/*
 * Tests the tool that checks match texts and replays matches. Two tests write or spoil
 * configuration, triggers and scripts in a temporary folder and expect FindMistakes to name each
 * mistake; the third plays a match half by half, stores the orders and expects a replay with the
 * same digest. All of them work in folders of their own, so the delivered texts are only read.
 */
#include "base/Content.h"
#include "base/Files.h"
#include "engine/config/EngineTexts.h"
#include "engine/core/MatchOrderBytes.h"
#include "tools/match-lab/Check.h"
#include "tools/match-lab/Match.h"

#include <gmock/gmock.h>
#include <unistd.h>
#include <cstring>

namespace lab {
namespace {

using testing::HasSubstr;

TEST(MatchLab, ReportsEveryMistakeWithItsLine) {
    // The process number keeps test runs at the same time out of each other's folder.
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("lab" + std::to_string(getpid()));
    const auto write = [&](const char* file, const std::string& text) {
        base::ReplaceFile(folder / file, text, base::Outlives::PROCESS);
    };
    write("config.xml", "<Config/>");
    write("triggers.xml", R"(<Triggers>
        <Trigger Name="Start" Mult="Faulty" NextTrigger="Nowhere"/>
        <Trigger Name="Shot" Mult="Missing" Wieght="1"/>
        <Trigger Name="Out" Weight="$Luck"/>
    </Triggers>)");
    // One mistake on each line, in the order of the messages. The script is started by the trigger
    // Start, so it isn't reported as unused like the next one.
    write("scripts/Faulty.txt", "Slep(1)\nSleep(1\nCreateCircle(Ball, 0, 0, 1)\nPutUnitsTo(Spot, Referee)\n");
    write("scripts/Unused.txt", "Sleep(1)\n");

    // ElementsAre wants exactly these messages in this order, so an extra one fails the test as
    // well.
    EXPECT_THAT(FindMistakes(folder),
                testing::ElementsAre(HasSubstr("triggers.xml:2: no trigger at the top is called Nowhere"),
                                     HasSubstr("triggers.xml:3: no script is called Missing"),
                                     HasSubstr("triggers.xml:3: unknown attribute Wieght"),
                                     HasSubstr("triggers.xml:4: Unknown variable Luck"),
                                     HasSubstr("Faulty.txt:1: unknown command"), HasSubstr("Faulty.txt:2: \")\""),
                                     HasSubstr("Faulty.txt:3: BALL is a fixed word"), HasSubstr("Faulty.txt:4: Spot"),
                                     HasSubstr("Unused.txt:1: no trigger starts it"), HasSubstr("config.xml:1")));
    std::filesystem::remove_all(folder);
}

// The delivered texts with one mistake each, of the kinds that a match doesn't show at once.
TEST(MatchLab, ReportsWhatAMatchWouldPassOver) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("one" + std::to_string(getpid()));
    // Each case replaces the first place where sound occurs in the file. Some are only the
    // beginning of a value: with "0.0" turned into "11", a coefficient of 0.05 would become 115.
    // The last case builds a ring, A to B and from within B back to A, that no script interrupts.
    const struct {
        const char *file, *sound, *spoiled, *message;
    } cases[] = {
        {"triggers.xml", "<Trigger Name=\"ShotOffTarget\"", "<Triger Name=\"ShotOffTarget\"",
         "unknown element <Triger>"},
        {"triggers.xml", "<Conditions><Less Value1=\"?DistanceToBall[$TacklingPlayer]\" Value2=\"4\"/></Conditions>",
         "<Condition/>", "unknown element <Condition>"},
        {"triggers.xml", "TacklingPlayer,TACKLING_MASTER]", "TacklingPlayer,TACKLE_MASTER]",
         "no perk is called TACKLE_MASTER"},
        {"triggers.xml", "$PlayerWithBall,DRIBBLE_MASTER]", "$PlayerWithBall]", "?PerkLevel takes 2 arguments"},
        {"scripts/duels/ClosedDown.txt", "1, 0.45)", "1)", "ClosedDown.txt:4: argument 5 is missing"},
        {"scripts/fouls/Trip.txt", "Sleep(9)", "Sleep()", "Trip.txt:12: argument 1 is missing"},
        {"scripts/duels/ClosedDown.txt", "FOOT_OWN", "HEAD", "ClosedDown.txt:3: HEAD can't stand here"},
        {"scripts/perks/HeaderMaster.txt", "HEADER)", "HEADERS)", "HeaderMaster.txt:1: HEADERS is neither"},
        {"config.xml",
         "<Position Name=\"CD_2_2\" DefendY=\"-5.5\" AttackY=\"-8\" StartDefendX=\"-28\" StartDefendY=\"-5.5\" "
         "StartAttackX=\"-28\" StartAttackY=\"-8\"/>",
         "", "position CD_2_2 expected"},
        {"config.xml", "RealSecondsInTime=\"150\"", "RealSecondsInTime=\"300\"",
         "RealSecondsInTime=\"300\": fewer than 200"},
        {"config.xml", "StaminaCoef=\"0.0", "StaminaCoef=\"-0.0", "StaminaCoef"},
        {"config.xml", "StaminaCoef=\"0.0", "StaminaCoef=\"11", "StaminaCoef"},
        {"scripts/fouls/Trip.txt", "Sleep(9)", "Sleep(-9)", "Trip.txt:12: -9: a number from 1 to 600 expected"},
        {"triggers.xml", "Name=\"Out\"", "Name=\"Out\" Weight=\"-1\"", "a weight can't be negative"},
        {"triggers.xml", "<Trigger Name=\"Start\">",
         "<Trigger Name=\"A\" NextTrigger=\"B\"/><Trigger Name=\"B\"><Trigger NextTrigger=\"A\"/></Trigger><Trigger "
         "Name=\"Start\">",
         "A starts itself without a script"},
    };
    for (const auto& [file, sound, spoiled, message] : cases) {
        SCOPED_TRACE(message);
        // Every case starts from a fresh copy, so the mistake of one can't show up in the next,
        // nor can files left by a run that ended early.
        std::filesystem::remove_all(folder);
        std::filesystem::copy(base::ContentPath("engine"), folder, std::filesystem::copy_options::recursive);
        std::string text = base::ReadFile(folder / file);
        const size_t at = text.find(sound);
        // Stops the test when the delivered text has changed and no longer holds the passage;
        // replace would throw at such a position. The case then has to follow the new wording.
        ASSERT_NE(at, text.npos);
        base::ReplaceFile(folder / file, text.replace(at, std::strlen(sound), spoiled), base::Outlives::PROCESS);
        // Other messages may come along, since one spoiled place can upset several checks.
        EXPECT_THAT(FindMistakes(folder), testing::Contains(HasSubstr(message)));
    }
    std::filesystem::remove_all(folder);
}

TEST(MatchLab, PlaysAStoredMatchAsItWas) {
    using namespace engine;
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("was" + std::to_string(getpid()));
    const auto generator = loadGenerator();
    // Some are booked in its first half.
    constexpr int seed = 1;
    Order home = MakeOrder({}, TeamType::HOME, seed), guest = MakeOrder({}, TeamType::GUEST, seed);
    Match match;
    for (const std::string name : {"FIRST_TIME", "SECOND_TIME"}) {
        // No half has been played yet in the first round, so the empty list tells which half is
        // due.
        const auto time = match.times.empty() ? TimeNumber::FIRST_TIME : TimeNumber::SECOND_TIME;
        MatchOrder order(home, guest, seed, false, MatchType::PLAYOFF);
        // Stored before the half is played, so the file holds exactly what the generator is given.
        base::ReplaceFile(folder / (name + ".order"), writeMatchOrder(order), base::Outlives::PROCESS);
        match.times.push_back(
            generator->generateAutobalancedTime(order, time, match.times.empty() ? nullptr : &match.Stats()));
        // Carries what happened in this half over to the orders of both teams. It must come after
        // the half is added and before the next order is built, or the second half would start
        // from the old state.
        FollowTime(home, match.Stats());
        FollowTime(guest, match.Stats());
    }
    MatchPlan stored;
    stored.order = folder / "SECOND_TIME.order";
    // The plan names only the order of the second half, with that of the first beside it in the
    // folder, yet the digest must equal that of the whole match.
    EXPECT_EQ(Digest(PlayMatch(*generator, stored, 0)), Digest(match));
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace lab
