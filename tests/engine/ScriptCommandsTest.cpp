/*
 * Checks script commands and the choice of triggers from outside: each test plays a script and
 * looks at frames, coordinates, statistics or the error it throws. The Scripts tests mostly use
 * play(), which puts the men in a corner, suspends play and ends the time right after the script.
 * The Triggers tests that need the tree to go on use playFrom() instead and pass their own Start
 * trigger. Helpers put() and kicker() produce the opening commands, and later commands in the same
 * script rely on the roles they set.
 */
#include "Scene.h"

#include <gmock/gmock.h>

namespace engine {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;
using enum GameEventType;

// After kicker() this is the man who holds the Kicker role, since the tests below look here for
// what was asked of Kicker.
FootballerOnField& forward(const Scene& scene) { return *scene.pitch().teamHome->Line(LineType::FORWARDS)[0]; }

TEST(Scripts, WaitAsLongAsTheySay) {
    // A time without waiting has one frame, and the waits add to it. Sleep(2.9) drops its
    // fraction, so that 1 + 2 + 1 gives 4. Waiting for a role that nobody holds costs nothing. The
    // referee's stop costs one frame at the start but none after a Sleep(1), so that case stays at
    // 2. The route of 10 with a shock of 5 gives 1 + 10 + 5 = 16.
    const std::pair<std::string, int> cases[] = {
        {"Sleep(0)", 1},
        {"Sleep(2.9)|Sleep(1)", 4},
        {"SleepUntilUnitStop(Nobody)", 1},
        {"SleepUntilUnitStop(Referee)", 2},
        {"Sleep(1)|SleepUntilUnitStop(Referee)|SleepUntilAllStop|SleepUntilBallScripted", 2},
        {"CreateCircle(Spot, 0, 0, 1)|GoByRoute(Referee, Spot, 10, SHOCK, 5)|SleepUntilAllStop", 16},
        {kicker("0, 0") + "CreateCircle(Aim, 20, 0, 0)|ChipShotTo(Kicker, Aim)|SleepUntilBallScripted", 10},
    };
    for (const auto& [script, frames] : cases) EXPECT_EQ(Scene().play(script).frames(), frames) << script;
}

TEST(Scripts, TellWhereTheyAreWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"Sleep", "Script Start, line 6: Sleep: Argument 1 expected"},
        {"BallTo(Nowhere)", "No figure is called Nowhere"},
        {"ShotTo(Nobody, Aside)", "No footballer is Nobody"},
        {"UsesRoles(Forward)", "Role 'Forward' not found!"},
        {"SetRole(Kicker)", "2 arguments required to set role!"},
        {"SetCornerSide(HEAD)", "CornerSide not found!"},
        {"CreateEvent(UnderTribune)", "Unknown Event: UnderTribune"},
        {"CreateEvent(PenaltyShootoutGoal)", "no penalty shoot-out"},
        {"ParryBall(GoalkeeperDefend, 1, 2, 3, 4)", "ParryBall incorrect number of params"},
        {"ChangeBallDirection(Random[1], Same, 1)", "Random[from; to]"},
        {"CreateEvent(FadeIn)", "no frames"},
        {"GoByRoute(Referee, SHOCK, 1e9)", "1000000000 frames"},
    };
    // A new Scene for each script keeps one failure from touching the next. The call sits in a
    // lambda because the matcher has to run it to catch what it throws.
    for (const auto& [script, message] : cases)
        EXPECT_THAT([&] { Scene().play(script); }, ThrowsMessage<std::exception>(HasSubstr(message)));
}

TEST(Scripts, BearWhatLeavesNobodyOrNeverEnds) {
    // Forward is not a role until a script sets it, so several of these commands get nobody to act
    // on. They have to pass over that quietly, unlike the commands in the test above that name
    // what is missing. Others ask for a state on stopping or a meeting at a tiny speed, and must
    // still let the time end.
    for (const char* script : {
             "GetCrossBestComrade(Forward, Receiver)|CrossTo(Forward, Receiver)",
             "GetNearestToUnit(Referee, OthersDefend, 40, Last)|SetFootballerShock(Last, 1)",
             "SetRole(Taker, Forward)|SetOnStop(Taker, INSTANT_STATE, GET_BALL)|PutUnitsTo(Aside, Taker)",
             "InvolveUnitsToMeetingPoint(Forward, 0, Referee, 0.000000001, 1)|Sleep(2)",
             "PassTo(Forward, CaptainAttack)|SetInstantState(Referee, STRUGGLE_FOUL_SUFFERER)",
         })
        EXPECT_NO_THROW(Scene().play(script)) << script;
}

TEST(Scripts, HandOutEachFootballerWithoutARoleInTurn) {
    Scene scene;
    // The excluded goalkeeper is left out of both the handing out and the final OthersAttack, so
    // he stays in the corner where play() put him, left of x -30. The first two calls then take
    // indices 1 and 2, and the call from the forwards takes index 10.
    scene.play("ExcludeRoles(GoalkeeperAttack)|" + put("One", "NextOtherAttackFootballer", "1, 0") +
               put("Two", "NextOtherAttackFootballer", "2, 0") +
               put("Last", "NextOtherAttackFootballerFromForward", "9, 0") +
               "CreateCircle(Spot, Last, 0, 3, 0)|PutUnitsTo(Spot, OthersAttack)");
    const FootballerList& team = scene.pitch().teamHome->footballersOnField;
    EXPECT_LT(team[0]->coords.X, -29);
    EXPECT_EQ(team[1]->coords, (Coords{1, 0}));
    EXPECT_EQ(team[2]->coords, (Coords{2, 0}));
    EXPECT_EQ(team[3]->coords, (Coords{9, 3}));
    EXPECT_EQ(team[10]->coords, (Coords{9, 0}));
    EXPECT_FALSE(team[1]->isScripted);
}

TEST(Scripts, BuildAWallOfThreeBeforeTheGoal) {
    Scene scene;
    scene.play("BallTo(25, 0)|StoreBallCoords|BuildWall(Ring, RunUp, Wall)|PutUnitsToWall(Wall, OthersDefend)");
    std::vector<Coords> wall;
    for (const FootballerOnField* defender : scene.pitch().teamGuest->footballersOnField)
        if (defender->InstantState() == InstantUnitState::IDLE_WALL) wall.push_back(defender->coords);
    // The wall stands 9.15 from the ball, 25 + 9.15 = 34.15, with half a metre between its men.
    // The list follows the order of the team, so a change in who takes which place fails here too.
    EXPECT_TRUE((wall == std::vector<Coords>{{34.15, 1.5}, {34.15, 1}, {34.15, 0.5}}));
}

TEST(Scripts, BringARunnerToHisPointAndActWhenHeStops) {
    Scene scene;
    // SetOnStop is given while he is still running; the action waits for the stop, and the last
    // Sleep(1) leaves a frame in which it shows. The shock of 20 comes with GOAL_SAD, as no
    // command here asks for one.
    scene.play(kicker("0, 0") + "CreateCircle(Spot, 12, 5, 0)|InvolveUnitsTo(Spot, 1, Kicker)|" +
               "SetOnStop(Kicker, INSTANT_STATE, GOAL_SAD)|SleepUntilUnitStop(Kicker)|Sleep(1)");
    EXPECT_EQ(forward(scene).coords, (Coords{12, 5}));
    EXPECT_EQ(forward(scene).InstantState(), InstantUnitState::GOAL_SAD);
    EXPECT_EQ(forward(scene).ShockCount(), 20);
}

TEST(Scripts, SendAFootballerAfterTheBallAtHisOwnPace) {
    Scene scene;
    // The pass has to be under way first, so that there is a ball away from him to go after. The
    // speed limit leaves one percent above his average pace.
    scene.play(kicker("0, 0") + "PassTo(Kicker, GoalkeeperDefend)|Sleep(9)|" + "UnitGoToBall(Kicker, 1)|Sleep(6)");
    EXPECT_GT(forward(scene).CurrentSpeed(), 0);
    EXPECT_LT(forward(scene).CurrentSpeed(), 1.01 * forward(scene).getSpeedByRunningType(RunningType::AVERAGE));
}

TEST(Scripts, PassTheBallToWhereARunnerIsInTimeThoughHeHasToTurn) {
    Scene scene;
    // Six frames towards Near take the runner up from y 1. Far at y -3 then sends him back the
    // other way just before the pass, so a forecast that ignored his turn would put the ball where
    // he is not yet.
    scene.play(kicker("38, 21") + put("Runner", "NextOtherAttackForward", "44, 1") +
               "CreateCircle(Near, 42, 9, 0)|InvolveUnitsTo(Near, 1, Runner)|Sleep(6)|" +
               "CreateCircle(Far, 41, -3, 0)|InvolveUnitsTo(Far, 1, Runner)|PassTo(Kicker, Runner)|" +
               "SleepUntilBallScripted");
    const CurrentStateOnField& pitch = scene.pitch();
    // Whoever of the home team is closest must be within 1.5 of the ball at the moment when its
    // flight ends.
    EXPECT_LT((pitch.teamHome->closestToBall->coords - pitch.ball.Coords().Coords2d()).Length(), 1.5);
}

TEST(Scripts, CountWhatTheyReport) {
    Scene scene;
    // The pass and the shot are counted by the commands themselves, the rest by events. A foul is
    // charged to the defending side, here the guests. The second yellow card counts as a red one
    // and not as another yellow, so each of the three guest figures is 1.
    scene.play(kicker("0, 0") + "PassTo(Kicker, GoalkeeperAttack)|ShotTo(Kicker, Aside)|CreateEvent(ShotOnGoal)|" +
               "CreateEvent(Corner)|CreateEvent(Foul)|CreateEvent(YellowCard, CaptainDefend)|" +
               "CreateEvent(SecondYellowCard, CaptainDefend)|CreateEvent(MinorInjury, Kicker)");
    const Statistics& stats = scene.stats();
    for (const Scores& home : {stats.AllPasses, stats.Shots, stats.ShotsOnGoal, stats.Corners})
        EXPECT_EQ(home, (Scores{1, 0}));
    for (const Scores& guest : {stats.Fouls, stats.YellowCards, stats.RedCards}) EXPECT_EQ(guest, (Scores{0, 1}));
    EXPECT_TRUE(forward(scene).isInjured);
    EXPECT_LT(forward(scene).stamina, 1);
}

TEST(Scripts, PassOnTheRolesAndThePlaceOfWhoIsSentOff) {
    Scene scene;
    Order& home = scene.order.OrderHome();
    // The first on the list is the man to be removed and the second sits on the bench. The role
    // has to skip the substitute and reach FirstTeam[2], who is on the pitch.
    home.PenaltyList = {home.FirstTeam[9], home.Substitutes[0], home.FirstTeam[2]};
    scene.play("RemovePlayer(PenaltyPlayer)");
    const TeamOnField& team = *scene.pitch().teamHome;
    EXPECT_EQ(team.penalty->footballer, home.FirstTeam[2]);
    // The other forward moves to the centre once his partner is gone.
    EXPECT_EQ(forward(scene).position, Positions::CF);
    EXPECT_FALSE(scene.record().GetLastFrame()->FootballersInfo.Find(home.FirstTeam[9].get()));
}

TEST(Scripts, KeepEachTeamsLastManOnThePitch) {
    std::string script;
    // The role is handed out anew in each line, so each removal takes another man until the engine
    // refuses.
    for (int i = 0; i < 10; ++i) script += "RemovePlayer(NextOtherDefendFootballerFromForward)|";
    EXPECT_THAT([&] { Scene().play(script); }, ThrowsMessage<std::exception>(HasSubstr("last man")));
}

TEST(Scripts, LetGoOfABallWhereItIs) {
    Scene scene;
    // The ball has an old flight towards x 40 behind it and is then carried by Kicker. On release
    // it must neither take up that flight nor go back to 0: the last step stays under 2 and the
    // ball remains beyond x 3.
    scene.play(kicker("0, 0") + "CreateCircle(Aim, 40, 0, 0)|ShotTo(Kicker, Aim)|Sleep(2)|BallTo(0, 0)|" +
               "CreateCircle(Ahead, 20, 0, 0)|GiveBallTo(Kicker, FOOT_OWN)|InvolveUnitsTo(Ahead, 1, Kicker)|Sleep(9)|" +
               "ReleaseBall|Sleep(2)");
    const auto& frames = scene.record().Frames;
    EXPECT_LT((frames.back()->ballCoords - frames[frames.size() - 2]->ballCoords).Length(), 2);
    EXPECT_GT(frames.back()->ballCoords.X, 3);
}

TEST(Scripts, ReplaceTheInjuredThreeTimesInAMatch) {
    Scene scene;
    Order& home = scene.order.OrderHome();
    // Two substitutions planned for half-time already claim two of the three, which leaves one for
    // the injured.
    home.SubstitutionsInHalfTime.assign(2, {home.Substitutes[0], home.FirstTeam[1]});
    const std::string injury =
        "SetRole(Hurt, NextOtherAttackForward)|RemovePlayer(Hurt)|"
        "CreateEvent(AutoSubstitution, Hurt)|";
    scene.play(injury + injury);
    EXPECT_EQ(scene.events(SUBSTITUTION).size(), 1u);
    // Two men are removed and one comes on: 11 - 2 + 1 = 10. The home count is then 3 - 2 - 1 = 0,
    // while the guests still have 3.
    EXPECT_EQ(scene.pitch().teamHome->footballersOnField.size(), 10u);
    EXPECT_EQ(scene.stats().SubstitutionsRemains, (Scores{0, 3}));
}

TEST(Triggers, GiveWayToEqualAndHigherOnesOnly) {
    const std::string out =
        kicker("0, 25") + "CreateCircle(Aim, 0, 33, 0)|CreateEvent(RunMatch)|ShotTo(Kicker, Aim)|Sleep(9)";
    const auto play = [&](const std::string& priority) {
        // The own Start trigger carries the priority, and textsWith() adds no second one since the
        // name is found. Out has the default priority 1: against 1 it interrupts the running
        // script, against 2 it does not.
        return Scene({{"Out", ""}}, R"(<Trigger Name="Start" Mult="Start" Priority=")" + priority + R"("/>)")
            .play(out)
            .triggersRun();
    };
    EXPECT_EQ(play("1"), "Out");
    EXPECT_EQ(play("2"), "");
}

TEST(Triggers, ChooseAmongTheChildrenWhoseConditionsHold) {
    // Weightless can never be drawn, and Barred fails its condition because 11 is not less than
    // 11, whatever its weight. Chosen has a weight since the ball at (40, 0) lies in the penalty
    // area.
    Scene scene(Scripts{{"End", ""}}, R"(<Trigger Name="Start" Mult="Start">
        <Trigger Name="Weightless" Weight="0"/>
        <Trigger Name="Barred" Weight="1000"><Conditions><Less Value1="$TeamAttackPlayersCount" Value2="11"/></Conditions></Trigger>
        <Trigger Name="Chosen" Weight="?IsBallIn[$PenaltyArea]" NextTrigger="End"/>
    </Trigger>)");
    // Children are chosen once the Start script is over, which play() would prevent by ending the
    // time with the script.
    EXPECT_EQ(scene.playFrom("CreateEvent(FadeOut)|BallTo(40, 0)").triggersRun(), "Chosen End");
}

TEST(Triggers, KnowWhoStandsBetweenBallAndGoal) {
    // In the two Between cases the goalkeeper is nearer to the goal line than the ball. In the
    // others he is not: 43.5 against 43.7, and 37.2 for both.
    const struct {
        const char *keeper, *ball, *place;
    } cases[] = {{"43.4, 0", "36, 3", "Between"},
                 {"43.4, -2", "41, -9", "Between"},
                 {"43.5, 0", "43.7, -2.7", "Beside"},
                 {"37.2, 4.3", "37.2, 5.6", "Beside"}};
    for (const auto& [keeper, ball, place] : cases) {
        // The weights are a value and 1 minus that value, so with 1 or 0 just one child can be
        // drawn and its name tells the result.
        Scene scene(Scripts{{"End", ""}}, R"(<Trigger Name="Start" Mult="Start">
            <Trigger Name="Between" Weight="?IsGoalSide[$GoalkeeperDefend]" NextTrigger="End"/>
            <Trigger Name="Beside" Weight="1-?IsGoalSide[$GoalkeeperDefend]" NextTrigger="End"/>
        </Trigger>)");
        scene.playFrom("CreateEvent(FadeOut)|" + put("Keeper", "GoalkeeperDefend", keeper) + "BallTo(" + ball + ")");
        EXPECT_EQ(scene.triggersRun(), std::string(place) + " End") << ball;
    }
}

TEST(Triggers, InARingWithoutAPauseAreAnError) {
    // Start leads to itself. Without a frame in between nothing could ever stop it, so the engine
    // throws; with a Sleep(1) in each round time passes and the record is cut off instead.
    const std::string ring = R"(<Trigger Name="Start" Mult="Start" NextTrigger="Start"/>)";
    const auto isRing = ThrowsMessage<std::exception>(HasSubstr("ring of triggers"));
    EXPECT_THAT([&] { Scene({}, ring).playFrom("CreateEvent(FadeOut)"); }, isRing);
    EXPECT_TRUE(Scene({}, ring).playFrom("CreateEvent(FadeOut)|Sleep(1)").record().IsCutOff);

    // Giving the ball to a foot near the goal sets off Shot, and Shot's own script gives it again
    // before reaching the end that Scene appended. The ring thus arises from commands, with no
    // NextTrigger involved.
    const std::string shoot = "GiveBallTo(PlayerWithBall, FOOT)";
    EXPECT_THAT([&] { Scene(Scripts{{"Shot", shoot}}).play(kicker("39, 1") + shoot); }, isRing);
}

}  // namespace
}  // namespace engine
