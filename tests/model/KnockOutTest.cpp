// The world tour and the tournaments.
#include "platform/scene/Scenes.h"
#include "platform/scene/World.h"
#include "rig/AutoMatch.h"
#include "tests/app/TestWindows.h"
#include "tests/model/Competitions.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Status = TournamentPlayerStatus;

TEST_F(Competitions, AWorldTourRoundPaysOnceHoweverOftenItIsWon) {
    WorldTournamentManager& tour = State().WorldTournamentManager();
    const auto& rules = game.Tables().WorldTourParameters;
    game.Ask(ServerCmd::WorldTournamentSchedule);
    EXPECT_FALSE(PlayOnTour(1, 0)->resource_updates().resource_updates().empty());
    PlayOnTour(0, 1);
    EXPECT_EQ(tour.CurrentPlayerStatus(), Status::Lose);
    EXPECT_FALSE(game.Ask(ServerCmd::WorldTournamentJoin, protocol::Bool(false))) << "the team rests";

    const int64_t boosters = Own(vamra::BOOSTERS);
    tour.JoinTournament();
    game.Settle();
    game.Ask(ServerCmd::WorldTournamentJoin, protocol::Bool(true));
    EXPECT_EQ(Own(vamra::BOOSTERS), boosters - rules.Options().SkipCooldownCost);
    EXPECT_TRUE(tour.GetStageRewarded(2));
    EXPECT_TRUE(PlayOnTour(1, 0)->resource_updates().resource_updates().empty());
    PlayOnTour(1, 0);
    EXPECT_EQ(tour.PlayerOpponent()->TeamInfo->display_name(), rules.Countries()[0].Name);
    PlayOnTour(1, 0);
    EXPECT_EQ(tour.CurrentPlayerStatus(), Status::Win);

    tour.JoinTournament();
    game.Settle();
    EXPECT_EQ(tour.CurrentTournamentParam()->CountryID, rules.Countries()[1].CountryID);
    EXPECT_FALSE(tour.GetStageRewarded(2));
}

TEST_F(Competitions, TheLastCountryCompletesTheTour) {
    WorldTournamentManager& tour = State().WorldTournamentManager();
    game.Change([](server::Request& request) {
        server::WorldTourState& state = *request.club.mutable_competitions()->mutable_world_tour();
        state.clear_draw();
        state.set_won_countries(request.tables.WorldTourParameters.CountriesCount() - 1);
    });
    game.Ask(ServerCmd::WorldTournamentJoin, protocol::Bool(false));
    PlayOnTour(1, 0);
    PlayOnTour(1, 0);
    EXPECT_EQ(PlayOnTour(1, 0)->shop_pack_reward().id(), tour.GetShopPackRewardParams()->Id);
    EXPECT_TRUE(tour.WorldTourCompleted());
    EXPECT_EQ(Own(vamra::MONEY), game.Club().profile().detailed_profile().club_info().money());
    game.Ask(ServerCmd::WorldTournamentJoin, protocol::Bool(false));
    EXPECT_EQ(tour.CurrentPlayerStatus(), Status::Win);
}

TEST_F(Competitions, ATierGivesItsPackOnceAndOpensTheNext) {
    for (const bool first : {true, false}) {
        PvPTournamentManager& cup = JoinTournament(1);
        EXPECT_EQ(cup.IsCupReceivedOnStart(), !first);
        std::shared_ptr<vamra::MatchFinish> finish;
        while (cup.CurrentPlayerStatus() == Status::InGame) {
            cup.LeaveTournament();
            cup.PrepareTournament(Event().EventId, Event().TournamentId, 2);
            finish = Play(vamra::PVP_TOURNAMENT, cup.PlayerOpponent()->ProfileID(), 1, 0);
        }
        EXPECT_EQ(finish->won_tournament().tier(), 1);
        EXPECT_EQ(finish->has_shop_pack_reward(), first);
        cup.OnPvpTournamentWin(finish->won_tournament());
        cup.LeaveTournament();
        EXPECT_FALSE(cup.IsInTournament());
    }
    EXPECT_EQ(State().PvPTournamentManager().GetTierForEvent(Event().EventId), 2);
}

TEST_F(Competitions, PrizesPromisedInHappyTimesLastSecondsAreShownAfterARestart) {
    const auto end = game.Tables().PvPTournamentParameters.Options.HappyTime.front().End();
    game.Advance(static_cast<double>(end.count()) - 7 * LocalGame::HOUR - 2);
    game.LogIn();
    JoinTournament(1);
    game.Restart();
    PvPTournamentManager& cup = State().PvPTournamentManager();
    cup.Restore(game.Ask<vamra::PvPTournament>(ServerCmd::PvpTournamentSchedule));
    EXPECT_GT(cup.PrizeMultiplier(), 1);
}

TEST_F(Competitions, JoiningATournamentIsChecked) {
    struct Case {
        int event, tier, price, code;
    };
    const int event = Event().EventId;
    for (const Case& c : {Case{event + 1, 1, 1, vamra::NOT_EXISTED_TOURNAMENT}, Case{event, 2, 2, vamra::WRONG_STAGE},
                          Case{event, 0, 1, vamra::NOT_EXISTED_TOURNAMENT}, Case{event, 1, 0, vamra::BAD_REQUEST},
                          Case{event, 1, 1, 0}, Case{event, 1, 1, vamra::WRONG_STAGE}}) {
        vamra::PvpTournamentJoinRequest wish;
        wish.set_event_id(c.event);
        wish.set_tier(c.tier);
        wish.set_expected_price(c.price);
        game.Ask(ServerCmd::PvpTournamentsJoin, wish);
        EXPECT_EQ(game.refusal.Code, c.code) << c.event << " " << c.tier << " " << c.price;
    }
    EXPECT_EQ(Own(vamra::TICKET), 0);
}

TEST_F(Competitions, TheLineupOpensInTimeAndWhoLetsTheKickOffPassHasLost) {
    TestWindows windows;
    PvPTournamentManager& cup = JoinTournament(1);
    SetOpponentCame(true);
    Game::World().Shared<Scenes>().Load("Main");
    game.Settle();
    game.Advance(static_cast<double>(cup.TimeLeftToOpenBuilder() - 2));
    EXPECT_THAT(windows.asked, IsEmpty());
    ASSERT_TRUE(game.RunUntil([&] { return !windows.asked.empty(); }, 6));
    EXPECT_EQ(windows.arguments.at(0).Get<BuilderType>(0), BuilderType::BeforeMatch);

    game.Advance(10 * LocalGame::MINUTE);
    EXPECT_EQ(cup.CurrentPlayerStatus(), Status::Lose);
    EXPECT_FALSE(game.Club().matches().has_running());
}

TEST_F(Competitions, WinsWithoutAMatchAreShownOnceWithTheirPack) {
    TestWindows windows;
    PvPTournamentManager& cup = JoinTournament(1);
    const int squad = State().Team().PlayersCount();
    for (int round = 0; round < 3; ++round) {
        SetOpponentCame(false);
        game.Advance(static_cast<double>(cup.TimeLeftToOpenBuilder()));
    }
    EXPECT_EQ(cup.CurrentPlayerStatus(), Status::Win);
    EXPECT_THAT(windows.asked, IsEmpty()) << "he is in another scene";

    int packs = 0;
    State().OnShopPackWon.Do(&windows, [&](const vamra::ShopPack&) { ++packs; });
    cup.OpenRewardPlayer();
    cup.OpenRewardPlayer();
    game.Run(2 * LocalGame::MINUTE, 1);  // Each window counts down and makes way for the next.
    EXPECT_EQ(std::ranges::count(windows.asked, PrefabNames::MatchRewardsWindow), 3);
    EXPECT_EQ(packs, 1);
    EXPECT_GT(State().Team().PlayersCount(), squad);
    EXPECT_EQ(State().Team().PlayersCount(), game.Club().profile().detailed_profile().kickers_size());
}

TEST_F(Competitions, ATournamentGoesOnAfterARestart) {
    const int64_t opponent = JoinTournament(1).PlayerOpponent()->ProfileID();
    game.RestartServer();
    game.Restart();
    ASSERT_EQ(Game::DetailedProfile()->pvp_tournaments().tournament_id(), Event().TournamentId);
    PvPTournamentManager& cup = State().PvPTournamentManager();
    cup.Restore(game.Ask<vamra::PvPTournament>(ServerCmd::PvpTournamentSchedule));
    EXPECT_GT(cup.TimeLeftToOpenBuilder(), 0);
    Play(vamra::PVP_TOURNAMENT, opponent, 1, 0);
    EXPECT_EQ(cup.PlayerLastStage(), 1);
}

TEST_F(Competitions, AMatchRefusedForMaintenanceCanBeAskedForAgain) {
    TestWindows windows;
    game.Ask(ServerCmd::WorldTournamentSchedule);
    game.Faults().Set("silent=start_match");
    State().WorldTournamentManager().PlayWithOpponent();
    game.Settle();
    Game::ServerEventSystem().RaiseError(ServerCmd::StartMatch, {vamra::PVP_DISABLED, ""});
    EXPECT_EQ(windows.PopupKey(), "tech_works_soon");

    State().WorldTournamentManager().PlayWithOpponent();
    game.Settle();
    EXPECT_EQ(std::ranges::count(windows.asked, PrefabNames::TeamBuilder), 1);
}

TEST_F(Competitions, TwoStartsAtOnceOpenOneLineup) {
    TestWindows windows;
    RegisterForChampionship();
    WaitFor(Championship());
    game.Ask(ServerCmd::WorldTournamentSchedule);
    State().ChampionshipManager().OpenPreSeasonBuilder();
    State().WorldTournamentManager().PlayWithOpponent();
    game.Settle();
    ASSERT_THAT(windows.asked, ElementsAre(PrefabNames::TeamBuilder));
    EXPECT_EQ(windows.arguments[0].Get<BuilderType>(0), BuilderType::ChampionshipBeforeMatch);
    EXPECT_EQ(&State().Team().TeamList(), &State().ChampionshipManager().PlayerList());
}

}  // namespace
}  // namespace client
