/*
 * Lets a short generated scene set up the pitch, then checks how single footballers run, mark,
 * reach a loose ball and use their skills. The run and marking tests go on by hand after the scene
 * has ended, calling move() or a state's update() themselves. The other two read what the
 * generated time left behind: the triggers that ran, or the men on the pitch. Footballers are
 * picked by their index in a 4-4-2, so a different scheme would silently pick other men.
 */
#include "Scene.h"
#include "engine/tactics/GameLogic.h"

#include <gmock/gmock.h>

namespace engine {
namespace {

// By their places in a 4-4-2.
FootballerOnField& home(const Scene& scene, size_t index) { return *scene.pitch().teamHome->footballersOnField[index]; }
FootballerOnField& guest(const Scene& scene, size_t index) {
    return *scene.pitch().teamGuest->footballersOnField[index];
}

TEST(Run, IsTheSameStepByStepAsAllAtOnce) {
    Scene scene;
    scene.play("");
    FootballerOnField& runner = home(scene, 5);
    runner.setTrajectoryToWaypoint({0, 0}, RunningType::AVERAGE);
    for (int i = 0; i < 3; ++i) runner.move();
    runner.SetSlowpokeCount(4);

    // The forecast has to be taken before the new waypoint is set, from the same place and speed
    // that the steps start with. Step i must land on planned[i], so the loop starts at 1.
    const UnitTrajectory planned = runner.calcTrajectory({-40, 10}, runner.RunningSpeed());
    runner.setTrajectoryToWaypoint({-40, 10});
    for (size_t i = 1; i < planned.size(); ++i) {
        ASSERT_FALSE(runner.isStands());
        runner.move();
        ASSERT_EQ(runner.coords, planned[i].Coords);
        // The scene leaves him at an x between -40 and -30, so the run to {0, 0} gave him speed
        // towards +x. His first three steps keep that direction although the new waypoint is at x
        // -40.
        if (i < 4) { EXPECT_GT(runner.Speed().X, 0) << "he keeps to his old run at first"; }
    }
    EXPECT_TRUE(runner.isStands());
    EXPECT_EQ(runner.Waypoint(), (Coords{-40, 10}));
}

TEST(Marking, TakesTheEnemyNearestToTheGoalAndLetsGoOfTheFormerOne) {
    Scene scene;
    scene.play("");
    FootballerOnField &marker = guest(scene, 1), &first = home(scene, 9), &second = home(scene, 10);
    for (size_t i = 2; i < 11; ++i) guest(scene, i).isScripted = true;
    // The nearer man stands at x 44 against 40, with y 2 for first and -2 for second. The product
    // of both Y is positive only if the marker's waypoint is on his man's side.
    const auto mark = [&](FootballerOnField& nearer, FootballerOnField& farther) {
        nearer.putTo({44, &nearer == &first ? 2. : -2.});
        farther.putTo({40, 0});
        scene.pitch().Generator().GameLogic().setAttackTeam(TeamType::HOME);
        marker.State()->update();
        EXPECT_EQ(nearer.coveredBy, &marker);
        EXPECT_EQ(farther.coveredBy, nullptr);
        EXPECT_GT(marker.Waypoint().Y * nearer.coords.Y, 0);
    };
    first.isScripted = second.isScripted = true;
    mark(first, second);
    // The swapped places make the marker change his man, so the coveredBy that the former call set
    // on first has to be cleared.
    mark(second, first);
}

TEST(LooseBall, GoesToWhoReachesItOrStartsAContest) {
    const Scripts triggers{{"Tackling", ""}, {"Shot", ""}};
    const auto play = [&](const std::string& places) {
        Scene scene(triggers);
        return scene
            .playFrom(
                "CreateEvent(FadeOut)|CreateCircle(Aside, -40, -25, 2)|"
                "PutUnitsTo(Aside, OthersAttack, OthersDefend)|CreateEvent(StartTime)|" +
                places)
            .triggersRun();
    };
    // The ball at 10.1 is 0.1 from Mate and 0.2 from Back, so both reach it and the result is a
    // contest.
    const std::string defender = put("Back", "NextOtherDefendDefender", "10.3, 0") + "SetFootballerShock(Back, 2)|";
    const std::string attacker = put("Mate", "NextOtherAttackForward", "10, 0") + "SetFootballerShock(Mate, 2)|";
    EXPECT_EQ(play(attacker + defender + "BallTo(10.1, 0)"), "Tackling");
    EXPECT_EQ(play(put("Mate", "NextOtherAttackForward", "40, 0") + "BallTo(40.1, 0)|Sleep(3)"), "Shot");
}

TEST(Skills, CountByThePlaceThatAFootballerHolds) {
    Scene scene;
    Order& order = scene.order.OrderHome();
    const FootballerPtr back = order.FirstTeam[2], substitute = order.Substitutes[1];
    for (const FootballerPtr& footballer : {back, substitute}) {
        footballer->SetPosition(Positions::CD);
        footballer->SetCombinationPosition(Positions::CF);
        for (const auto& skill : footballer->Skills()) footballer->setSkill(skill.First, 10);
    }
    // With a single substitute left, the automatic substitution has nobody else to bring on.
    order.Substitutes = {substitute};
    scene.play("SetRole(Hurt, NextOtherAttackForward)|RemovePlayer(Hurt)|CreateEvent(AutoSubstitution, Hurt)");
    EXPECT_NEAR(home(scene, 2).getCurrentSkill(Skill::SHOOTING), 17.9833, 1e-4);
    // The substitute took a forward's place, and his combination position CF counts there as fully
    // as the back's own CD. At LM, which is neither, he loses 2: 17.9833 becomes 15.9833.
    EXPECT_NEAR(home(scene, 10).getCurrentSkill(Skill::SHOOTING), 17.9833, 1e-4);
    home(scene, 10).position = Positions::LM;
    EXPECT_NEAR(home(scene, 10).getCurrentSkill(Skill::SHOOTING), 15.9833, 1e-4);
}

}  // namespace
}  // namespace engine
