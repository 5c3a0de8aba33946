/*
 * Checks how a club's team is picked, kept up to date and handed to the match engine, and how the
 * opponent's shirt and the balance between two orders are worked out. The tests run on a local
 * game whose squad is first made equal, so that one changed man explains a changed result. They
 * reach the team through the global game state, and the type of the current match kept there
 * decides whose men and lineup it answers with. Half times go in a fixed order: prepare the first,
 * report its statistics, prepare the second, then ask for the order.
 */
#include "engine/core/Statistics.h"
#include "match/OpponentTeam.h"
#include "match/TacticBalance.h"
#include "model/GameState.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TeamNameHelper.h"
#include "rig/LocalGame.h"
#include "server/matches/Bots.h"
#include "tests/model/EvenSquad.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using engine::TeamType;
using engine::TimeNumber;
using testing::ElementsAre;

PlayerTeam& OwnTeam() { return Game::State().Team(); }

// A new club: 1 and 2 keep goal, 3 to 7 defend, 8 to 14 are in midfield, 15 to 18 attack; all are of strength 5.
struct TeamsTest : testing::Test {
    // The tables are handed over here because LocalGame takes them when it is constructed; the
    // squad is evened out afterwards.
    explicit TeamsTest(std::map<std::string, std::string> tables = {}) : game({.tables = std::move(tables)}) {
        EvenOutSquad(game);
    }
    // The id must be in the squad, as the pointer is dereferenced at once. During a competition
    // this is the competition's copy, not the club's own man.
    static Player& Man(int id) { return *OwnTeam().GetPlayer(id); }
    // Keeps the lineup's own order, on which the ElementsAre checks depend.
    static std::vector<int> Field(const Formation& lineup) {
        std::vector<int> ids;
        for (const auto& entry : lineup.PlayersOnField()) ids.push_back(entry.key());
        return ids;
    }
    static int PlaceOf(const Formation& lineup, int id) { return protocol::Find(lineup.PlayersOnField(), id)->value(); }
    std::shared_ptr<vamra::Team> Bot() { return std::make_shared<vamra::Team>(server::BotTeam(game.Tables(), {})); }

    LocalGame game;
};

// The terms are level 5, 4 for rarity 2, 3 for the perk's level, and 2 off because base tackling
// lies two above the present value. The team's skill sums its best eleven: ten men of 5 and this
// one of 10 make 60.
TEST_F(TeamsTest, StrengthCountsRarityPerksAndLostSkill) {
    auto kicker = std::make_shared<vamra::Kicker>(Man(3).Kicker());
    kicker->set_rarity(2);
    kicker->add_perks()->set_level(3);
    kicker->mutable_base_skill()->set_tackling(kicker->skill().tackling() + 2);
    Man(3).UpdateFromKicker(kicker);
    EXPECT_EQ(Man(3).Strength(), 5 + 4 + 3 - 2);
    EXPECT_EQ(Man(3).StrengthPenalty(), 2);
    EXPECT_EQ(Man(3).Skills().size(), 5u);
    EXPECT_EQ(OwnTeam().Skill(), 60);

    Man(2).Kicker().set_level(6);
    // Keeper 2 comes first with strength 6 although 3 has 10, so the goal is filled before
    // strength decides, and the weaker keeper is left out.
    const PlayerList best = GetBest11(OwnTeam().TeamList());
    EXPECT_EQ(best[0]->PlayerId(), 2);
    EXPECT_EQ(best[1]->PlayerId(), 3);
    EXPECT_FALSE(ContainInBest11(1, OwnTeam().TeamList()));
}

// Causes pile up and none is taken away, so each new answer shows that the latest cause outranks
// those before it.
TEST_F(TeamsTest, TheFirstReasonThatKeepsHimOffTheFieldIsTold) {
    using enum CanBeOnFieldProblem;
    Player& man = Man(4);
    Formation lineup(vamra::TEAM_BUILDER);
    man.SetInjury(vamra::LIGHT, Player::Validation::Required);
    man.SetDisqualificationFlag(vamra::PVP_LEAGUE | vamra::WORLD_TOUR);
    // Neither cause counts yet: the injury's update time doesn't lie ahead, and the current match
    // isn't of a type he is disqualified from.
    EXPECT_EQ(man.FieldProblem(&lineup), None);
    Game::State().MatchStatus().Type = MatchType::PvEWorldTour;
    EXPECT_EQ(man.FieldProblem(&lineup), Disqualification);
    man.RedCards = 1;
    EXPECT_EQ(man.FieldProblem(&lineup), RedCard);
    man.Kicker().set_injury_update_time(game.Now() + 5000);
    EXPECT_EQ(man.FieldProblem(&lineup), Injury);
    lineup.Substitutions().Add()->set_who_id(4);
    EXPECT_EQ(man.FieldProblem(&lineup), Substitution);
}

TEST_F(TeamsTest, AnInjuryOfTheRunningMatchWaitsForItsFinish) {
    Man(4).SetInjury(vamra::LIGHT, Player::Validation::Required);
    vamra::MatchFinish finish;
    // This message lies inside finish and the lambda captures it by reference, so a change to it
    // shows both in the next push and in the list given to UpdatePlayersAfterMatch.
    vamra::InjuryKicker& news = *finish.add_kickers_injuries();
    news.set_kicker_id(4);
    const auto push = [&] {
        game.Change([&](server::Request& request) { request.Push("injury_update_event", news); });
    };
    // This push leaves the light injury as it was; the one after UpdatePlayersAfterMatch takes
    // effect.
    push();
    EXPECT_TRUE(Man(4).IsInjured());
    news.set_injury(vamra::HEAVY);
    OwnTeam().UpdatePlayersAfterMatch(finish.kickers_injuries(), {});
    EXPECT_EQ(Man(4).Injury(), vamra::HEAVY);
    news.set_injury(vamra::NONE);
    push();
    EXPECT_FALSE(Man(4).IsInjured());
}

TEST_F(TeamsTest, ThoseWhoShareAPositionAreCountedOff) {
    Formation lineup(vamra::TEAM_BUILDER);
    lineup.UpdatePlayerFromField(vamra::CM, std::array{11, 10});
    lineup.AddPlayerOnField(12, vamra::CM);
    // A man can stand on the field once, even if the second position is another one. The failed
    // call leaves him at CM.
    EXPECT_THROW(lineup.AddPlayerOnField(12, vamra::CF), std::runtime_error);
    const Formation copy(lineup);
    // Three men at CM become CM_1_3 to CM_3_3. The list keeps its order 11, 10, 12, though the
    // places run 12, 11, 10. A man left alone gets plain CM back.
    lineup.RefreshPositionsOnField();
    EXPECT_THAT(Field(lineup), ElementsAre(11, 10, 12));
    EXPECT_THAT((std::array{PlaceOf(lineup, 12), PlaceOf(lineup, 11), PlaceOf(lineup, 10)}),
                ElementsAre(vamra::CM_1_3, vamra::CM_2_3, vamra::CM_3_3));
    EXPECT_FALSE(lineup.Equals(copy));

    lineup.RemovePlayer(11);
    lineup.RemovePlayer(12);
    lineup.RefreshPositionsOnField();
    EXPECT_EQ(PlaceOf(lineup, 10), vamra::CM);
    EXPECT_EQ(lineup.FormationCode(), "0-1-0");
}

TEST_F(TeamsTest, TheLineupFollowsWhatHappenedAndNoSubstitutionIsMadeTwice) {
    OpponentTeam opponent(Bot(), false, OwnTeam());
    OwnTeam().PrepareForTime(TimeNumber::FIRST_TIME);
    Formation& lineup = *OwnTeam().HalfTimeFormation;
    // Copies, because the lineup they come from is changed below.
    const std::vector<int> eleven = Field(lineup),
                           bench(lineup.PlayersInReserve().begin(), lineup.PlayersInReserve().end());
    const int place = PlaceOf(lineup, eleven[1]);
    const engine::Order first = OwnTeam().GetOrder(TeamType::GUEST, nullptr).value();
    // A guest's ids are negated in the order. Eleven men of strength 5 make 55, and 18 less 11
    // leave 7 substitutes.
    EXPECT_EQ(first.FirstTeam[3]->FootballerId(), -eleven[3]);
    EXPECT_EQ(first.BestEleven, 55);
    EXPECT_EQ(first.Substitutes.size(), 7u);

    engine::Statistics stats;
    stats.Substitutions.push_back({OwnTeam().GetPlayer(eleven[1]), OwnTeam().GetPlayer(bench[1])});
    opponent.TeamList()[0]->Kicker().set_id(eleven[0]);  // The same id is not the same man.
    // The opponent's man now has the id of eleven[0]. Matching by id alone would take off two of
    // ours and leave nine, not ten.
    stats.RedCardFootballers = {OwnTeam().GetPlayer(eleven[10]), opponent.TeamList()[0]};
    Man(eleven[10]).RedCards = 1;
    OwnTeam().UpdateHalfTimeFormation(stats);
    EXPECT_EQ(PlaceOf(lineup, bench[1]), place);
    EXPECT_EQ(lineup.PlayersOnField().size(), 10);

    vamra::Substitution& planned = *lineup.Substitutions().Add();
    planned.set_who_id(eleven[2]);
    planned.set_by_whom_id(bench[2]);
    // Nobody in the squad has this id, so GetOrder passes over him: eleven entries on the field
    // give ten men.
    lineup.AddPlayerOnField(999, vamra::RF);
    OwnTeam().PrepareForTime(TimeNumber::SECOND_TIME);
    const engine::Order second = OwnTeam().GetOrder(TeamType::GUEST, &stats).value();
    EXPECT_EQ(second.FirstTeam.size(), 10u);
    EXPECT_EQ(second.Substitutes.size(), 6u);
    // The change made in the first half stands in the statistics and isn't ordered again; what
    // remains is the planned one.
    ASSERT_EQ(second.SubstitutionsInHalfTime.size(), 1u);
    EXPECT_EQ(second.SubstitutionsInHalfTime[0].Second, OwnTeam().GetPlayer(bench[2]));
    EXPECT_THAT(Field(*OwnTeam().BeforeMatchFormation()), testing::ElementsAreArray(eleven));
}

TEST_F(TeamsTest, ABotIsTheGuestAndWearsAnotherColour) {
    constexpr int COLOURS = 12, GREEN = 3, BLACK = 8, PURPLE = 9, CLARET = 10;
    // Our primary colour is the quotient and the bot's the remainder, which covers all 144 pairs.
    // The bot changes colour exactly when the contrast is too low, and the new colour must reach
    // the least contrast.
    for (int colours = 0; colours < COLOURS * COLOURS; ++colours) {
        const auto bot = Bot();
        bot->mutable_tshirt()->set_primary_color(colours / COLOURS);
        OwnTeam().SetTshirt(bot->tshirt());
        bot->mutable_tshirt()->set_primary_color(colours % COLOURS);
        // Copied before the opponent is made, so the comparison holds even if that step repaints
        // the bot's shirt.
        const vamra::Tshirt before = bot->tshirt();
        const bool clashes = Contrast(before, OwnTeam().GetTshirt()) < LEAST_CONTRAST;
        const OpponentTeam opponent(bot, false, OwnTeam());
        const vamra::Tshirt& worn = OpponentTeam(opponent).GetTshirt();
        EXPECT_TRUE(opponent.IsGuest());
        EXPECT_EQ(worn.primary_color() != before.primary_color(), clashes) << colours;
        EXPECT_GE(Contrast(worn, OwnTeam().GetTshirt()), LEAST_CONTRAST) << colours;
        // Claret against claret is pair 10 * 12 + 10 = 130, where the replacement has to be black;
        // the other pairs pass here.
        EXPECT_TRUE(colours != CLARET * COLOURS + CLARET || worn.primary_color() == BLACK);
        EXPECT_EQ(opponent.GetTshirt(opponent.TeamList()[0].get()).primary_color(), 31);
    }

    // The two shirts have the same colours in exchanged places. That counts as a clash too, so the
    // bot can't keep its purple.
    const auto mirrored = Bot();
    mirrored->mutable_tshirt()->set_primary_color(PURPLE);
    mirrored->mutable_tshirt()->set_secondary_color(GREEN);
    vamra::Tshirt kit = mirrored->tshirt();
    kit.set_primary_color(GREEN);
    kit.set_secondary_color(PURPLE);
    OwnTeam().SetTshirt(kit);
    EXPECT_NE(OpponentTeam(mirrored, false, OwnTeam()).GetTshirt().primary_color(), PURPLE);
}

TEST_F(TeamsTest, ACompetitionPlaysWithCopiesWhileNewsReachesTheOriginals) {
    struct Championship : Target, CompetitionSquad {
        PlayerList& Players() override { return players; }
        FormationPtr Lineup() override { return lineup; }
        bool IsPlaying() const override { return true; }
        // Copies of the club's men, so the game must be running before this struct is constructed.
        PlayerList players = OwnTeam().ClearCopyTeamList();
        FormationPtr lineup = std::make_shared<Formation>(vamra::CHAMPIONSHIP_BUILDER);
    } championship;
    championship.lineup->AddPlayerOnField(5, vamra::CD);
    OwnTeam().SetCompetitionSquad(MatchType::PvEChampionship, &championship);
    // Fetched before the match type changes, since afterwards the same id gives the copy. The
    // training still has to be completed on the original.
    const PlayerPtr original = OwnTeam().GetPlayer(4);
    OwnTeam().TrainPlayer(*original);
    Game::State().MatchStatus().Type = MatchType::PvEChampionship;
    game.Settle();
    game.Advance(LocalGame::MINUTE);
    EXPECT_NE(OwnTeam().GetPlayer(4), original);
    EXPECT_TRUE(original->IsTrainingComplete());

    OwnTeam().SaveFormations(championship.lineup.get(), nullptr);
    // The saved lineup of one man goes to the competition, and the club's own keeps its eleven.
    EXPECT_EQ(OwnTeam().BeforeMatchFormation()->PlayersOnField().size(), 11);
    OwnTeam().PrepareForTime(TimeNumber::FIRST_TIME);
    EXPECT_THAT(Field(*OwnTeam().HalfTimeFormation), ElementsAre(5));
    // Man(5) is the copy by now. The sale takes him out of the competition as well: 18 men become
    // 17, and the lineup, which held him alone, is empty.
    OwnTeam().SellPlayer(Man(5));
    game.Settle();
    EXPECT_EQ(championship.players.size(), 17u);
    EXPECT_TRUE(championship.lineup->PlayersOnField().empty());
}

struct SchemesTest : TeamsTest {
    SchemesTest()
        : TeamsTest({{"standartSchemes", R"({"Schemes": [
              {"Name": "A", "Positions": ["GK", "CD", "CD", "LWD"]}, {"Name": "B", "Positions": ["GK", "LD", "LWD", "CF"]},
              {"Name": "C", "Positions": ["GK", "RD", "LWD", "AM"]}, {"Name": "D", "Positions": ["GK", "LD", "LWD", "RWD"]}]})"},
                     {"powerForTactics", R"({"Tactics": [{"Name": "N", "Range": [0, 100]}], "OtherFormation": 7,
              "BonusCoeff": 0.5, "DeltaCoeff": 0.5, "Deltas": {"A_N_COMBO_MID_0": 5},
              "EnemyFormation": {"A": {"N_COMBO_MID": 4}}, "EnemyTactic": {"N": {"A_N": 2}}})"}}) {}

    // Successive calls move on through the good schemes, so the result depends on the calls made
    // before it in the same game.
    std::vector<int> Press() {
        Game::State().SchemesCombination().AutoSetupTeamScheme(lineup);
        return Field(lineup);
    }
    Formation lineup{vamra::TEAM_BUILDER};
};

TEST_F(SchemesTest, TheAutomaticLineupGoesRoundTheGoodSchemes) {
    Man(2).Kicker().set_talent(9);  // Keeps goal; his colleague never plays in the field.
    Man(1).Kicker().set_talent(8);
    Man(12).Kicker().set_talent(2);  // Fills the place that nobody is at home on.
    Man(6).Kicker().set_level(9);
    Man(17).Kicker().set_level(7);
    Man(4).SetInjury(vamra::HEAVY, Player::Validation::NotNeeded);

    // Scheme A gives 5 + 9 + 5 + 5 for 2, 6, 5 and 12. Talent isn't part of the sum.
    EXPECT_EQ(Game::State().SchemesCombination().GetBestSchemePower(), 24);
    EXPECT_THAT(Press(), ElementsAre(2, 6, 5, 12));
    EXPECT_EQ(PlaceOf(lineup, 5), vamra::CD_2_2);
    // Scheme B. Man 12 comes last though LWD is third in the scheme: men at home on a place are
    // put there before the gap is filled.
    EXPECT_THAT(Press(), ElementsAre(2, 3, 17, 12));
    EXPECT_THAT(Press(), ElementsAre(2, 6, 5, 12));  // C is too weak, and D has too few at home.
}

TEST_F(SchemesTest, TheBalanceRoundsHalvesToEvenAndKnowsUnnamedSchemes) {
    const auto order = [](std::initializer_list<engine::Positions> positions) {
        engine::Order made(TeamType::HOME);
        for (const engine::Positions position : positions)
            made.FirstTeam.emplace_back(std::make_shared<engine::Footballer>())->SetCurrentPositionOnField(position);
        return made;
    };
    using enum engine::Positions;
    // The first is scheme A in another order, with CD_1_2 and CD_2_2 both counting as CD. The
    // second matches no scheme, so OtherFormation, 7, is used for it.
    engine::Order named = order({LWD, CD_2_2, GK, CD_1_2}), wild = order({GK, CF});
    // The result is written to the first argument, hence one call each way round.
    CalcBalance(named, wild);
    CalcBalance(wild, named);
    // Both coefficients are 0.5, so the delta 5 gives 2.5 and becomes 2, where rounding halves up
    // would give 3.
    EXPECT_EQ(named.FormationMod, 2);  // 2.5
    EXPECT_EQ(named.TacticBonus, 4);   // (7 + 2) / 2
    EXPECT_EQ(wild.FormationMod, -4);  // -3.5
    EXPECT_EQ(wild.TacticBonus, -2);   // (4 - 7) / 2

    // Pressing turns the last digit of the key from 0 to 1. The table has no such delta, so the
    // modifier is 0 and the key is logged.
    named.Tactic.Pressing = true;
    CalcBalance(named, wild);
    EXPECT_EQ(named.FormationMod, 0);
    EXPECT_THAT(game.problems, testing::Contains(testing::HasSubstr("Can't find Deltas for A A_N_COMBO_MID_1")));
}

TEST(TeamNameHelper, CorrectsAndCleansNames) {
    // Leading blanks go, the first letter is raised even outside ASCII, and 16 characters are
    // kept, which are 17 bytes in UTF-8.
    EXPECT_EQ(TeamNameHelper::CorrectedName("  østerbro boldklub af 1894"), "Østerbro boldklu");
    // The emoji goes as a whole, so no broken part of it is left at the end.
    EXPECT_EQ(TeamNameHelper::CorrectedName("123456789012345😀"), "123456789012345");
    std::string name = "bad worse bad club";
    // The second "bad " stands at the start once the words before it have gone, which makes three
    // removals. The empty match of x*$ at the end isn't counted and mustn't cause an endless loop.
    EXPECT_EQ(TeamNameHelper::RegxReplace("^bad |worse |x*$", name), 3);
    EXPECT_EQ(name, "club");
}

}  // namespace
}  // namespace client
