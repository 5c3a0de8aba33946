/*
 * Fixes the exact values of the engine's small building blocks: the random stream, packed
 * positions, copied footballers, the match order and the records of a time. The random values
 * matter to the rest, since a match order draws from such a stream and the same seed has to give
 * the same match.
 */
#include "engine/core/Autobalance.h"
#include "engine/core/Generator.h"
#include "engine/core/MatchOrder.h"
#include "engine/core/TimeGenerator.h"
#include "engine/core/TimeRecord.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/tactics/ShiftRatios.h"
#include "engine/units/Goalkeeper.h"
#include "engine/units/SpeedMods.h"
#include "engine/units/State.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

FootballerPtr footballer(int id, Positions position = Positions::CD) {
    auto made = std::make_shared<Footballer>();
    made->SetFootballerId(id);
    made->SetPosition(position);
    return made;
}

}  // namespace

TEST(RandomTest, GivesTheSameStreamEverywhere) {
    Random random(0);
    EXPECT_EQ(random.getRandom(), 12345u);
    EXPECT_EQ(random.getRandom(), 1373378174u);
    EXPECT_EQ(random.getRandom(), 1292117983u);

    Random doubles(0);
    // EXPECT_EQ compares doubles exactly, so a rounding difference in the last bit fails too.
    EXPECT_EQ(doubles.NextDouble(), 0.00001 * 0.99995);
    EXPECT_EQ(doubles.NextDouble(), 0.64968 * 0.99995);

    Random whole(1);
    EXPECT_EQ(whole.Next(100), 52);
    EXPECT_EQ(whole.Next(100), 16);
    EXPECT_EQ(whole.Next(100), 61);

    EXPECT_EQ(Random(-1).getRandom(), 1010426316u);
}

TEST(PositionTest, PacksIndexAndCount) {
    EXPECT_EQ(Position::Generate(Positions::CD, 2, 3), Positions::CD_2_3);
    // In hex this is 0x320004: 3 for the count, 2 for the index and 4 for CD itself.
    EXPECT_EQ(int(Positions::CD_2_3), 3276804);
    EXPECT_EQ(Position::GetPrimaryPosition(Positions::CD_2_3), Positions::CD);
    EXPECT_EQ(Position::GetSecondaryPosition(Positions::CD_2_3), 2);
    EXPECT_EQ(Position::GetSecondaryPosition(Positions::GK), 0);
}

TEST(FootballerTest, CopyTakesWhatADerivedFootballerSaysOfHimself) {
    // The overrides answer without the base's fields being set, so the copy is right only if it
    // asks the virtual methods of its source instead of copying fields.
    struct Player : Footballer {
        int Number() const override { return 9; }
        Positions Position() const override { return Positions::CF; }
    } player;
    player.setSkill(Skill::SHOOTING, 7);

    const Footballer copy(player);
    EXPECT_EQ(copy.Number(), 9);
    EXPECT_EQ(copy.Position(), Positions::CF);
    EXPECT_EQ(copy.getSkill(Skill::SHOOTING), 7);
    EXPECT_EQ(copy.getSkill(Skill::PASSING), 0);
}

TEST(MatchOrderTest, TellsFootballersTheirTeamAndDrawsWhoBegins) {
    Order home(TeamType::HOME), guest(TeamType::GUEST);
    home.BestEleven = 300;
    home.TacticBonus = -12;
    home.FormationMod = 5;
    guest.Substitutes.push_back(footballer(1));

    // The second value of the stream begun with 0 is the first of that begun with 12345.
    MatchOrder order(home, guest, 12345, false, MatchType::PLAYOFF);
    EXPECT_EQ(order.TeamBeginsMatch, TeamType::GUEST);
    EXPECT_EQ(order.OrderGuest().Substitutes[0]->TeamType(), TeamType::GUEST);
    // 300 - 12 = 288: the tactic bonus counts, the formation's 5 does not.
    EXPECT_EQ(order.OrderHome().RealBestEleven(), 288);
    // Drawing who begins used up 1373378174, the first value after 12345, so the next one is this.
    EXPECT_EQ(order.Random().getRandom(), 1292117983u);
}

TEST(TimeRecordTest, GoesOnFromTheStatisticsBeforeIt) {
    Statistics before;
    before.Scores = {1, 0};
    TimeRecord record({MatchType::PLAYOFF, TimeNumber::SECOND_TIME}, &before);
    record.Stats.Scores.AddScoreTo(TeamType::HOME);
    EXPECT_EQ(record.Stats.Scores, (Scores{2, 0}));
    // The record counts on its own copy, so the statistics it was given stay at 1:0.
    EXPECT_EQ(before.Scores, (Scores{1, 0}));
    EXPECT_EQ(record.GetLastFrame(), nullptr);

    for (int i = 0; i < 9; ++i) record.incSlowmodeCount();
    record.addCompensateMinutes();
    EXPECT_EQ(record.AddedMinutes(), TimeRecord::MAX_COMPENSATED_MINUTES);
    EXPECT_TRUE(record.IsTimeCompensated());

    PenaltyShootoutRecord shootout(nullptr);
    shootout.addSuccessAttempt(TeamType::HOME);
    shootout.addFailAttempt(TeamType::GUEST);
    EXPECT_EQ(shootout.scores, (Scores{1, 0}));
    // A miss leaves the score alone but is kept as false among the attempts.
    EXPECT_EQ(shootout.guestTeamAttempts, std::vector<bool>{false});
}
