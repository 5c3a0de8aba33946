#include "ui/SharedFlows.h"

#include "app/EventManager.h"
#include "app/assets/Preloader.h"
#include "app/assets/SceneLoader.h"
#include "app/services/TovikLogger.h"
#include "model/GameState.h"
#include "model/KitManager.h"
#include "model/squad/PlayerTeam.h"
#include "rig/LocalGame.h"
#include "server/economy/Resources.h"
#include "server/matches/Bots.h"
#include "tables/Kits.h"
#include "tests/app/TestWindows.h"
#include "ui/windows/FeedNotificationManager.h"

#include <gmock/gmock.h>
#include <algorithm>

namespace client {
namespace {

using testing::ElementsAre;

struct SharedFlowsTest : testing::Test {
    LocalGame game;
    TestWindows windows;
};

TEST_F(SharedFlowsTest, BoostersAreSpentOnlyWhenTheyAreThereAndThePlayerAgrees) {
    std::vector<bool> answers;
    const auto spend = [&](int64_t boosters) {
        TryToSpendBoostersWithConfirmation(boosters, Confirmation::Ask, [&](bool yes) { answers.push_back(yes); });
        game.Run(1);
    };
    spend(Game::ClubInfo().boosters() + 1);
    EXPECT_THAT(windows.asked, ElementsAre(PrefabNames::NotEnoughBoosters));
    spend(Game::ClubInfo().boosters());
    EXPECT_EQ(windows.PopupKey(), "spend_boosters_confirm");
    windows.Confirm();
    game.Run(1);
    spend(1);
    windows.Decline();
    game.Run(1);
    spend(1);
    WindowsManager::OpenPopup("game_exit");  // It takes the question's place.
    EXPECT_THAT(answers, ElementsAre(false, true, false, false));
}

TEST_F(SharedFlowsTest, APackIsBoughtOnlyWithTheBoostersForIt) {
    const auto& packs = Game::Parameters().PacksParameters.ShopPacks;
    const tables::ShopPack& pack = *std::ranges::find_if(packs, [](const auto& row) { return row.BoosterPrice > 0; });
    game.Give(vamra::BOOSTERS, pack.BoosterPrice - Game::ClubInfo().boosters());
    EXPECT_TRUE(TryBuyShopPack(pack));
    game.Settle();
    EXPECT_FALSE(TryBuyShopPack(pack));
    EXPECT_THAT(windows.asked, ElementsAre(PrefabNames::NotEnoughBoosters));
}

TEST_F(SharedFlowsTest, AProfileOpensUnlessAMatchBeginsMeanwhile) {
    ShowManagerProfile(server::BotId(1, 80), true);
    EXPECT_TRUE(Game::Preloader->IsShowed());
    game.Settle();
    ASSERT_THAT(windows.asked, ElementsAre(PrefabNames::ManagerInfo));
    EXPECT_EQ(windows.arguments[0].Get<std::shared_ptr<vamra::ManagerProfileInfo>>(0)->best11(), 80);

    ShowManagerProfile(false);
    Game::ServerEventSystem().Raise(ServerCmd::StartPvpTime, nullptr);
    game.Settle();
    EXPECT_FALSE(Game::Preloader->IsShowed());
    EXPECT_EQ(windows.asked.size(), 1u);

    ShowManagerProfile(-5, false);
    const auto negative = std::make_shared<vamra::ManagerProfileInfo>();
    negative->set_profile_id(-5);
    Game::ServerEventSystem().Raise(ServerCmd::GetManagerProfile, negative);
    EXPECT_FALSE(Game::Preloader->IsShowed());
    EXPECT_EQ(windows.asked.size(), 2u);
}

TEST_F(SharedFlowsTest, NewsWaitsForAnIdleMainScreenAndComesAgainUntilItIsRead) {
    Game::SceneLoader().LoadScene("Main", false);
    game.Run(1);
    ShowCanBeOnFieldProblem(CanBeOnFieldProblem::Injury, nullptr);
    EXPECT_EQ(windows.PopupKey(), "footballer_injured");
    const int64_t money = Game::ClubInfo().money();
    game.Change([](server::Request& request) {
        vamra::FeedNotification& news = *request.club.mutable_profile()->mutable_login_notifications()->add_feed();
        news.set_id(1);
        news.set_type(vamra::RESOURCE_ACCURAL);
        news.set_header_alias("gift");
        server::Change(request, vamra::MONEY, 7, *news.mutable_resource_update());
        request.Push("feed_notification", news);
    });
    EXPECT_EQ(Game::ClubInfo().money(), money + 7);
    EXPECT_NE(windows.asked.back(), PrefabNames::ResourceAccural);
    game.Run(1);
    windows.Confirm();
    game.Run(1);
    ASSERT_EQ(windows.asked.back(), PrefabNames::ResourceAccural);
    const int id = windows.arguments.back().Get<FeedNotificationManager::Notification>(0)->id();

    game.Restart();
    EXPECT_EQ(Game::LoginNotifications().feed_size(), 1);
    game.Ask(ServerCmd::ReadNotification, protocol::Int64(id));
    game.Restart();
    EXPECT_EQ(Game::LoginNotifications().feed_size(), 0);
    EXPECT_EQ(Game::ClubInfo().money(), money + 7);
}

TEST(GameState, AKitThatComesTwiceIsListedOnce) {
    LocalGame game;
    const auto pack = std::make_shared<vamra::ShopPack>();
    for (const int id : {103, 101, 103, 999}) pack->add_tshirts(id);
    pack->mutable_actual_tshirt()->set_type(103);
    EventManager::CallEvent(InGameEvent::ShopPackOpened, pack);
    EXPECT_THAT(Game::DetailedProfile()->extra_tshirts(), ElementsAre(103, 101));
    EXPECT_EQ(std::ranges::count(Game::State().KitManager().VisibleKits(), 103, &tables::Kit::Id), 1);
    EXPECT_EQ(Game::State().Team().GetTshirt().type(), 103);

    const auto gift = std::make_shared<vamra::AncientGift>();
    gift->add_shop_packs()->add_tshirts(102);
    Game::ServerEventSystem().Raise(ServerCmd::TakeAncientGift, gift);
    EXPECT_THAT(Game::DetailedProfile()->extra_tshirts(), ElementsAre(103, 101, 102));
}

TEST(GameState, IncomeIsCredited) {
    LocalGame game;
    const int64_t money = Game::ClubInfo().money();
    game.Change([](server::Request& request) {
        vamra::Income income;
        *income.mutable_resource_update() = server::Change(request, vamra::MONEY, 7);
        request.Push("income_event", income);
    });
    EXPECT_EQ(Game::ClubInfo().money(), money + 7);
}

TEST(GameState, PermissionsOpenTheDevelopersAids) {
    LocalGame game;
    for (const auto& [bits, admin, cheats, echo] : {std::tuple(32768, true, true, true),
                                                    {16400, false, true, true},
                                                    {16, false, false, true},
                                                    {0, false, false, false}}) {
        const auto profile = std::make_shared<vamra::Profile>(*Game::Profile());
        profile->mutable_detailed_profile()->set_permissions(bits);
        game.LogOut();
        ASSERT_TRUE(Game::InitializeProfile(profile));
        EXPECT_EQ(Game::State().AdminOn(), admin) << bits;
        EXPECT_EQ(Game::State().CheatsOn(), cheats) << bits;
        EXPECT_EQ(TovikLogger::LogToConsoleEnabled, echo) << bits;
    }
}

}  // namespace
}  // namespace client
