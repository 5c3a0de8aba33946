/*
 * Checks the laws of the game: balls that leave the pitch, goals and their scorers, offside, the
 * goalkeeper's hands, added time and the change of ends. A test writes a script in the home team's
 * frame, lets a Scene play it and reads triggers, statistics, events or the pitch afterwards. Many
 * go through inAllOrientations, which repeats the script for several directions of attack and
 * corner sides and hands the check a mirror for pitch coordinates. Scripts played by play() start
 * with play suspended, so a test that wants the rules applied has to send CreateEvent(RunMatch)
 * first.
 */
#include "Scene.h"
#include "engine/tactics/GameLogic.h"

#include <gmock/gmock.h>

namespace engine {
namespace {

using enum GameEventType;

// Which way the home team attacks, and which side of the pitch its scripts see as +y.
struct Orientation {
    // Together with leftTeam this decides the direction: the same left team attacks the other way
    // in the second time.
    TimeNumber time;
    TeamType leftTeam;
    bool cornerSideUp;
};
constexpr Orientation ORIENTATIONS[] = {
    {TimeNumber::FIRST_TIME, TeamType::HOME, true},   {TimeNumber::FIRST_TIME, TeamType::HOME, false},
    {TimeNumber::FIRST_TIME, TeamType::GUEST, true},  {TimeNumber::FIRST_TIME, TeamType::GUEST, false},
    {TimeNumber::SECOND_TIME, TeamType::HOME, false},
};

// Plays the script in each of them; check gets the factors that take a point of the pitch into the script's frame.
void inAllOrientations(const std::string& script, const Scripts& others, auto check) {
    for (const auto& [time, leftTeam, cornerSideUp] : ORIENTATIONS) {
        const bool isFirst = time == TimeNumber::FIRST_TIME;
        // X is 1 when the home team attacks towards +x. For FIRST_TIME with HOME on the left, true
        // == true gives 1; for SECOND_TIME with HOME on the left, false == true gives -1, since
        // the ends have changed. Multiplying by the mirror works both ways, from script to pitch
        // and back.
        const Coords mirror{isFirst == (leftTeam == TeamType::HOME) ? 1. : -1., cornerSideUp ? 1. : -1.};
        SCOPED_TRACE(testing::Message() << script << "\nmirrored by " << mirror.X << ", " << mirror.Y);
        Scene scene(others);
        scene.time = time;
        scene.order.LeftTeam = leftTeam;
        // The team that did not begin the match kicks off the second time. Naming GUEST there
        // keeps the home team in attack, so that roles such as NextOtherAttackForward mean the
        // same men in each orientation.
        scene.order.TeamBeginsMatch = isFirst ? TeamType::HOME : TeamType::GUEST;
        scene.cornerSideUp = cornerSideUp;
        check(scene.play(script), mirror);
    }
}

// Empty scripts still end the time, because Scene appends EndGeneration to them. The first restart
// therefore stops the scene, and the pitch stays as the decision left it.
const Scripts RESTARTS = {{"Out", ""}, {"Corner", ""}, {"GoalKick", ""}, {"Celebration", ""}};

// A ball over the side line goes to the opponents of whoever kicked it. Beside or above the goal,
// as at y 12 or height 4, an attacker's kick gives a goal kick and a defender's a corner. Between
// the posts the attacking team scores, whoever kicked.
TEST(Rules, JudgeABallThatLeavesThePitch) {
    const struct {
        const char* kicker;
        const char* aim;
        const char* trigger;
        TeamType attacks;
        Scores scores;
    } cases[] = {
        {"NextOtherAttackForward", "38, 33, 0", "Out", TeamType::GUEST, {}},
        {"NextOtherDefendDefender", "38, 33, 0", "Out", TeamType::HOME, {}},
        {"NextOtherAttackForward", "46, 12, 0", "GoalKick", TeamType::GUEST, {}},
        {"NextOtherAttackForward", "46, 0, 4", "GoalKick", TeamType::GUEST, {}},
        {"NextOtherDefendDefender", "46, 12, 0", "Corner", TeamType::HOME, {}},
        {"NextOtherAttackForward", "46, 3, 1", "Celebration", TeamType::HOME, {1, 0}},
        {"NextOtherDefendDefender", "46, 3, 1", "Celebration", TeamType::HOME, {1, 0}},
    };
    for (const auto& kick : cases) {
        const std::string aim = kick.aim;
        // The line gets the same point for both its ends, so the shot has just one place to go and
        // the outcome does not depend on a random choice along it.
        inAllOrientations(kicker("35, 2", kick.kicker) + "CreateLine3d(Aim, " + aim + ", " + aim +
                              ")|CreateEvent(RunMatch)|ShotTo(Kicker, Aim)|Sleep(30)",
                          RESTARTS, [&](const Scene& scene, Coords) {
                              EXPECT_EQ(scene.triggersRun(), kick.trigger);
                              EXPECT_EQ(scene.pitch().TeamAttack()->TeamType(), kick.attacks);
                              EXPECT_EQ(scene.stats().Scores, kick.scores);
                          });
    }
}

TEST(Rules, KeepThePlaceOfAThrowInAndJudgeNothingWhilePlayIsSuspended) {
    // Kicker and aim share x 10, so the ball crosses the side line at x 10 and the throw-in has to
    // be stored there, at y 30.75 and on the ground.
    const std::string kick = kicker("10, 20") + "CreateCircle(Aim, 10, 32, 0)|ShotTo(Kicker, Aim)|Sleep(20)";
    // The same kick without RunMatch runs no trigger, although the ball is aimed just as far
    // beyond the line.
    EXPECT_EQ(Scene(RESTARTS).play(kick).triggersRun(), "");
    EXPECT_EQ(Scene(RESTARTS).play("CreateEvent(RunMatch)|" + kick).pitch().ball.StoredCoords(),
              Coords3d(10, 30.75, 0));
}

TEST(Rules, GiveAThrowInForABallThatLayAHairBeyondTheLine) {
    Scene scene(RESTARTS);
    // The ball is already across when play starts to run, so the shot never carries it over the
    // line from inside. The throw-in must be given all the same, at the usual y 30.75.
    scene.play(kicker("10, 29") +
               "BallTo(10, 30.000004)|CreateEvent(RunMatch)|CreateCircle(Aim, 10, 30.5, 0)|ForwardingShotTo(Kicker, "
               "Aim)|Sleep(20)");
    EXPECT_EQ(scene.triggersRun(), "Out");
    EXPECT_EQ(scene.pitch().ball.StoredCoords(), Coords3d(10, 30.75, 0));
}

TEST(Rules, NameScorerAndAssistantAndCountOwnGoalsApart) {
    const std::string intoGoal = "ShotTo(Kicker, Aim)|SleepUntilBallScripted|";
    // This script runs when play itself has counted a goal, and it reports one more. That is why
    // the own goal at the end yields two events.
    Scene scene(Scripts{{"Celebration", "CreateEvent(Goal)"}});
    // Play is suspended for the first shot, so goals 0 and 1 come from the two commands alone. The
    // goalkeeper has the ball right before Kicker, which makes him the assistant. After RunMatch
    // the shot at x -46 enters the home team's own goal and is counted without a command as goal
    // 2; the Celebration script then adds goal 3.
    scene.play(kicker("35, 0") + "CreateCircle(Aim, 46, 0, 0)|GiveBallTo(GoalkeeperAttack, FOOT_OWN)|" +
               "GiveBallTo(Kicker, FOOT_OWN)|" + intoGoal + "CreateEvent(Goal)|CreateEvent(PenaltyGoal)|Sleep(2)|" +
               "CreateCircle(Aim, -46, 0, 0)|BallTo(-40, 0)|CreateEvent(RunMatch)|" + intoGoal);
    const auto goals = scene.events(GOAL);
    ASSERT_EQ(goals.size(), 4u);
    const auto goal = [&](int i) { return *goals[i]->As<GoalEventParams>(); };
    EXPECT_EQ(goal(0).Assistant, scene.pitch().teamHome->goalkeeper->footballer);
    EXPECT_EQ(goal(1).GoalType, PENALTY_GOAL);
    EXPECT_EQ(goal(1).GoalsScored, 2);
    EXPECT_EQ(goal(2).GoalType, AUTOGOAL);
    EXPECT_EQ(goal(2).Scores, (Scores{2, 1}));
    // The own goal went to the guests, making it 2:1, and left GoalsScored alone: the count goes
    // from 2 to 3 across it.
    EXPECT_EQ(goal(3).GoalsScored, 3);
}

TEST(Rules, NameNoAssistantFromBeforeTheRestart) {
    Scene scene;
    // The BallTo between the goalkeeper's touch and the shot breaks the chain of passes. Without
    // it he would be named, as in the test before.
    scene.play(kicker("35, 0") + "CreateCircle(Aim, 46, 0, 0)|GiveBallTo(GoalkeeperAttack, FOOT_OWN)|" +
               "BallTo(35, 0)|ShotTo(Kicker, Aim)|CreateEvent(Goal)");
    ASSERT_EQ(scene.events(GOAL).size(), 1u);
    EXPECT_FALSE(scene.events(GOAL)[0]->As<GoalEventParams>()->Assistant);
}

TEST(Rules, OffsideIsBeyondHalfwayLineBallAndLastDefender) {
    // In the script's frame the attack goes towards +x and halfway is x 0. An attacker at 20.1 is
    // beyond the defender at 20 and the ball at 10, while 20 is level and allowed. At 24 he is
    // behind the ball at 25, and at -1 he is in his own half. The goalkeeper at 44 is deeper than
    // all of these places, so he is not the one who sets the line.
    const struct {
        int defender, ball;
        double attacker;
        bool isOffside;
    } cases[] = {{20, 10, 20.1, true}, {20, 10, 20, false}, {20, 25, 24, false}, {-20, -25, -1, false}};
    for (const auto& place : cases)
        inAllOrientations(put("Last", "NextOtherDefendDefender", std::to_string(place.defender) + ", 9") +
                              put("Keeper", "GoalkeeperDefend", "44, 0") + "BallTo(" + std::to_string(place.ball) +
                              ", 0)|CreateEvent(RunMatch)",
                          {}, [&](const Scene& scene, Coords mirror) {
                              const Coords attacker = Coords{place.attacker, 5} * mirror;
                              EXPECT_EQ(scene.pitch().isCoordsInOffside(attacker), place.isOffside);
                              // The same place stops being offside as soon as play is suspended,
                              // which also shows that the cases above need their RunMatch.
                              scene.pitch().SetMatchIsRunning(false);
                              EXPECT_FALSE(scene.pitch().isCoordsInOffside(attacker));
                          });
}

TEST(Rules, AGoalkeeperUsesHisHandsInTheAreaThatHeDefendsNow) {
    // He may hold the ball at x 40, inside his area, if an opponent kicked it last. A team-mate's
    // kick or a place at x 20 outside the area leaves him without hands.
    const struct {
        const char* keeper;
        const char* kicker;
        BallOwnType held;
    } cases[] = {{"40, 0", "NextOtherAttackForward", BallOwnType::HAND},
                 {"40, 0", "NextOtherDefendDefender", BallOwnType::NONE},
                 {"20, 0", "NextOtherAttackForward", BallOwnType::NONE}};
    for (const auto& ball : cases)
        inAllOrientations(put("Keeper", "GoalkeeperDefend", ball.keeper) + kicker("30, 0", ball.kicker) +
                              "GiveBallTo(Kicker, FOOT_OWN)|SetAttackTeam(NextOtherHomeFootballer)|BallTo(" +
                              ball.keeper + ")",
                          {{"GoalkeeperThrowIn", ""}}, [&](const Scene& scene, Coords) {
                              CurrentStateOnField& pitch = scene.pitch();
                              pitch.teamGuest->goalkeeper->captureBall(pitch.ball);
                              EXPECT_EQ(pitch.ball.OwnType(), ball.held);
                              // The attack passes to the guests in all three cases, also where he
                              // may not use his hands.
                              EXPECT_EQ(pitch.TeamAttack(), pitch.teamGuest.get());
                          });
}

// The clock runs, and nobody plays.
const std::string IDLE = "CreateEvent(FadeOut)|CreateEvent(StartTime)|CreateEvent(SuspendMatch)|";

TEST(Rules, AddAMinuteForEachSlowEpisodeAndWaitForAnAttack) {
    const auto play = [](int episodes, int ballX) {
        // The Start script ends without EndGeneration, so the time runs on until the EndTime
        // trigger or until the record is cut off.
        std::string start = IDLE + "BallTo(" + std::to_string(ballX) + ", 0)|";
        for (int i = 0; i < episodes; ++i) start += "CreateEvent(StartSlowmode)|CreateEvent(EndSlowmode)|";
        Scene scene(Scripts{{"EndTime", ""}});
        return scene.playFrom(start).record();
    };
    // Two episodes add two minutes to the 45. Nine add only six, so the extra minutes have an
    // upper limit.
    EXPECT_EQ(play(2, 9).GetLastFrame()->currentGameSeconds, 47 * 60);
    EXPECT_EQ(play(9, -20).GetLastFrame()->currentGameSeconds, 51 * 60);
    EXPECT_FALSE(play(0, 9).IsCutOff);
    // With the ball lying idle at x 11 the time waits for an attack that never finishes, and the
    // record is cut off. At x 9 it ends by itself.
    EXPECT_TRUE(play(0, 11).IsCutOff);
}

TEST(Rules, ChangeEndsAndKickOffWithinExtraTime) {
    Scene scene(Scripts{{"EndTime", ""}});
    scene.time = TimeNumber::EXTRA_TIME;
    scene.playFrom(IDLE);
    // The Start listed here is the kick-off after the change of ends. EndTime follows once, after
    // the second part, and the clock then shows 120 minutes.
    EXPECT_EQ(scene.triggersRun(), "Start EndTime");
    EXPECT_EQ(scene.record().GetLastFrame()->currentGameSeconds, 120 * 60);
    EXPECT_EQ(scene.pitch().TeamAttack(), scene.pitch().teamGuest.get());
    // The home goalkeeper's zone now lies at +40, on the side that his team attacked before.
    EXPECT_TRUE(scene.pitch().teamHome->goalkeeper->activeZone().isCoordsIn({40, 0}));
    EXPECT_TRUE(scene.pitch().teamGuest->goalkeeper->activeZone().isCoordsIn({-40, 0}));
}

TEST(Sides, PlayAScriptAlike) {
    const std::string goal =
        put("Keeper", "GoalkeeperDefend", "44, 1") + put("Back", "NextOtherDefendDefender", "38, 2");
    const std::string shot = goal + kicker("30, 6");
    const std::string scripts[] = {
        shot + "CreateShotRect(Aim, Gate)|ShotTo(Kicker, Aim)|SleepBeforeJump(Keeper)|JumpToBall(Keeper)|Sleep(9)",
        shot + "CreateShotRect(Aim, Poster)|TerribleShotTo(Kicker, Aim, 1)|Sleep(9)",
        shot + "CreateShotRect(Aim, AboveGate)|ChipShotTo(Kicker, Aim)|Sleep(9)",
        shot + "ShotTo(Kicker, Keeper, HAND)|Sleep(2)|ParryBall(Keeper, Random[10; 30], Random[120; 170], 1)|Sleep(9)",
        shot + "ShotTo(Kicker, Keeper, HAND)|Sleep(2)|ChangeBallDirection(Same, Same, 0.5)|Sleep(9)",
        goal + kicker("44, 29") + "CreateCircle(Aim, 36, 0, 3)|CrossTo(Kicker, Aim)|Sleep(9)",
        shot + "StoreBallCoords|BuildWall(Ring, RunUp, Wall)|InvolveUnitsToWall(Wall, 1, OthersDefend)|Sleep(20)",
        shot + "CreateCircle(Ring, BALL, 0, 0, 10)|PushOut(Ring, Back, Kicker)|Sleep(1)",
    };
    for (const std::string& script : scripts) {
        // The first orientation fills this list and the others are held against it, so it has to
        // start empty for each script.
        std::vector<Coords> first;
        inAllOrientations(script, {}, [&](const Scene& scene, Coords mirror) {
            std::vector<Coords> places;
            for (const auto& frame : scene.record().Frames) {
                // Mirroring brings the ball and each man back into the script's frame, where the
                // orientations must agree frame by frame. Random choices agree too, because each
                // Scene is built with the same seed.
                places.push_back(frame->ballCoords.Coords2d() * mirror);
                for (const auto& [footballer, unit] : frame->FootballersInfo) places.push_back(unit.Coords * mirror);
            }
            if (first.empty()) first = places;
            EXPECT_TRUE(places == first);
        });
    }
}

TEST(Sides, AimAtWhatGoalkeeperAndDefendersLeaveOpen) {
    const auto aim = [](const std::string& blockers, auto check) {
        inAllOrientations(blockers + kicker("33, 0"), {}, [&](const Scene& scene, Coords) {
            const CurrentStateOnField& pitch = scene.pitch();
            // No mirror is applied to the window: its side has to come out in the shooter's own
            // frame, with the same sign in each orientation.
            const auto [window, openness] =
                pitch.Generator().GameLogic().calcBestScatter(*pitch.teamHome->closestToBall);
            check(window.X + window.Y, openness);
        });
    };
    // A goalkeeper at y 2 leaves the negative side open, and fully so. A defender at y 0.5 close
    // to the ball also turns the aim to the negative side, and a goalkeeper two metres before the
    // ball leaves no window fully open.
    aim(put("Keeper", "GoalkeeperDefend", "44, 2"), [](double side, double openness) {
        EXPECT_LT(side, 0);
        EXPECT_NEAR(openness, 1, 1e-9);
    });
    aim(put("Back", "NextOtherDefendDefender", "35, 0.5"), [](double side, double) { EXPECT_LT(side, 0); });
    aim(put("Keeper", "GoalkeeperDefend", "35, 0"), [](double, double openness) { EXPECT_LT(openness, 0.99); });
}

TEST(Sides, LetAStandingFootballerShootAtEitherGoal) {
    inAllOrientations(kicker("39, 1") + "GiveBallTo(Kicker, FOOT)", {{"Shot", ""}},
                      [](const Scene& scene, Coords) { EXPECT_EQ(scene.triggersRun(), "Shot"); });
}

}  // namespace
}  // namespace engine
