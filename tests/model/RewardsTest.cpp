#include "app/EventManager.h"
#include "model/CurrentRows.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/VipRanks.h"
#include "model/quests/DailyLoginManager.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/OldUserGiftManager.h"
#include "model/shop/PromoManager.h"
#include "model/shop/ReferralsManager.h"
#include "model/shop/ShopManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "model/squad/NewPlayerIndicator.h"
#include "model/squad/PlayerTeam.h"
#include "platform/storage/Preferences.h"
#include "rig/LocalGame.h"
#include "server/economy/Buildings.h"
#include "server/economy/Quests.h"
#include "server/economy/Rewards.h"
#include "server/squad/Squad.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

// Shop, quests, gifts and the tutorial's progress, on both sides.
namespace client {
namespace {

using tables::Action;
constexpr double HOUR = LocalGame::HOUR, DAY = LocalGame::DAY;

int64_t Has(vamra::ResourceType type) { return Game::State().GetResourceCount(type); }
QuestsManager& Quests() { return Game::State().Quests(); }
ShopManager& Shop() { return Game::State().ShopManager(); }
DailyLoginManager& Daily() { return Game::State().DailyLoginManager(); }
int SquadSize() { return Game::State().Team().PlayersCount(); }

void Do(LocalGame& game, Action action, int times) {
    game.Change([&](server::Request& request) { server::Count(request, action, times); });
}

struct Heard : Target {
    explicit Heard(InGameEvent event) { EventManager::AddEventListener(event, this, &Heard::Count); }
    void Count() { ++times; }
    int times = 0;
};

constexpr const char* QUESTS = R"({"Quests": [
    {"Id": 3, "QuestType": "Achievement", "HasCounter": 1, "Action": "GoalScored", "Count": 8,
     "Rewards": [{"Type": "Boosters", "Amount": 15}]},
    {"Id": 2, "QuestType": "Achievement", "HasCounter": 1, "Action": "GoalScored", "Count": 20, "After": 3},
    {"Id": 101, "Action": "GoalScored", "Count": 5, "Rewards": [{"Type": "Money", "Wins": 2}]},
    {"Id": 102, "Action": "Training", "ManagerLevel": 9}]})";

TEST(Quests, AnAchievementIsPaidOnceAndItsSuccessorCountsFromTheBeginning) {
    LocalGame game({.tables = {{"quests", QUESTS}}});
    const auto quest = Quests().GetQuest(3);
    Do(game, Action::GoalScored, 3);
    EXPECT_EQ(quest->Priority(), 37);
    EXPECT_EQ(Quests().GetQuest(101)->ToString(), "Name: [quest_101_title], Progress: [0 / 1], Completed: [False]");
    EXPECT_FALSE(game.Ask(ServerCmd::RewardQuest, protocol::Int32(3)));

    Do(game, Action::GoalScored, 6);
    const int64_t boosters = Has(vamra::BOOSTERS);
    EXPECT_TRUE(Quests().CollectQuestReward(*quest));
    EXPECT_FALSE(Quests().CollectQuestReward(*Quests().GetQuest(101))) << "the first answer is missing";
    EXPECT_EQ(Quests().TotalCompletedQuests(), 1);
    game.Settle();
    EXPECT_EQ(Has(vamra::BOOSTERS), boosters + quest->Reward().boosters().delta());
    EXPECT_EQ(Quests().ActiveQuests().front()->ToString(),
              "Name: [quest_2_title], Progress: [9 / 20], Completed: [False]");
    EXPECT_FALSE(game.Ask(ServerCmd::RewardQuest, protocol::Int32(3)));
    EXPECT_EQ(Quests().AchievementsCurrentForPack(), 1);
}

TEST(Quests, TheDaysPackComesOnceForAllDailyQuestsAndMidnightBeginsAnew) {
    LocalGame game({.tables = {{"quests", QUESTS}}});
    Daily().ClaimReward(vamra::DAILY_LOGIN);
    EXPECT_FALSE(game.Ask(ServerCmd::CollectManagerPack));
    Do(game, Action::GoalScored, 5);
    EXPECT_EQ(Quests().UpdateQuestsCount(), (BadgeCounts{1, 2, ""}));
    EXPECT_EQ(game.Ask<vamra::QuestUpdateReward>(ServerCmd::RewardQuest, protocol::Int32(101))
                  ->resource_update()
                  .resource_updates(0)
                  .delta(),
              800);
    EXPECT_EQ(Quests().UpdateQuestsCount(), (BadgeCounts{1, 0, "!"}));
    EXPECT_TRUE(game.Ask(ServerCmd::CollectManagerPack));
    EXPECT_FALSE(game.Ask(ServerCmd::CollectManagerPack));

    Game::ServerEventSystem().Raise(ServerCmd::QuestChangeEvent, std::make_shared<vamra::Quests>());
    EXPECT_FALSE(Quests().DailyPackReady()) << "an event without counters earns no pack";

    EXPECT_EQ(Quests().DailyQuestsTimeLeft(), 12 * 3600 + 1);
    game.Advance(12 * HOUR);
    EXPECT_TRUE(Quests().DailyPackWithdraw()) << "what was asked for in the last second is still there";
    game.Advance(5);
    EXPECT_FALSE(Quests().GetQuest(101)->Completed());
    EXPECT_FALSE(Quests().DailyPackWithdraw());
    EXPECT_EQ(Quests().DailyQuestsRewardedCount(), 0);
}

TEST(Quests, OnlyDailyQuestsThatCanBeDoneAreSet) {
    LocalGame game({.tables = {{"quests", R"({"Quests": [
        {"Id": 1, "Action": "WorldTourMatchWon"}, {"Id": 2, "Action": "Construction"},
        {"Id": 3, "Action": "TournamentPlayed"}, {"Id": 4, "Action": "ProPointsCollected"},
        {"Id": 5, "Action": "MasterClass"}]})"},
                               {"tournamentsEvents", R"({"PvpTournamentsEvents": [{"EventId": 1, "TournamentId": 1,
        "PreviewShowDate": "2026-03-05", "StartDate": "2026-03-06", "StopDate": "2026-03-09"}]})"}}});
    const auto ids = [] {
        std::vector<int> ids;
        for (const auto& quest : Quests().ActiveQuests()) ids.push_back(quest->Id());
        return ids;
    };
    EXPECT_THAT(ids(), ElementsAre(1, 2));
    game.Change([](server::Request& request) {
        server::Reach(request, Action::WorldTourCountries, 32);
        for (const auto& row : request.tables.BuildingsParameters.Buildings)
            server::SetBuildingLevel(request, row.Id, 1);
    });
    game.Advance(4 * DAY);  // Friday, when a tournament begins.
    EXPECT_THAT(ids(), ElementsAre(2, 3, 4, 5));
    EXPECT_EQ(Quests().DailyQuestsTotalCount(), 4);
}

TEST(Quests, NothingIsPaidAgainWhenTheClockIsSetBack) {
    LocalGame game({.tables = {{"quests", QUESTS}}});
    vamra::DailyRewardRequest claim;
    claim.set_type(vamra::DAILY_LOGIN);
    for (const double jump : {0.0, -DAY, -30 * DAY}) {
        game.ShiftClock(jump);
        game.RestartServer();
        game.LogIn();
        Do(game, Action::GoalScored, 5);
        const bool first = jump == 0;
        EXPECT_EQ(game.Ask(ServerCmd::RewardDailyLogin, claim) != nullptr, first) << jump;
        EXPECT_EQ(game.Ask(ServerCmd::RewardQuest, protocol::Int32(101)) != nullptr, first) << jump;
        EXPECT_EQ(game.Ask(ServerCmd::CollectManagerPack) != nullptr, first) << jump;
        EXPECT_FALSE(game.Ask(ServerCmd::TakeAncientGift)) << jump;
        EXPECT_EQ(game.Ask<vamra::ResourceUpdate>(ServerCmd::GetTypeBuildingResources, protocol::Number(vamra::MONEY))
                          ->delta() > 0,
                  first);
    }
}

TEST(Quests, AchievementPacksComeInTheirOrder) {
    LocalGame game;
    Do(game, Action::GoalScored, 1000);
    EXPECT_FALSE(game.Ask(ServerCmd::GetFreeShopPack, protocol::Int32(0)));
    for (const int id : {12, 13, 14, 15, 16}) game.Ask(ServerCmd::RewardQuest, protocol::Int32(id));
    ASSERT_TRUE(Quests().AchievementPackReady());
    EXPECT_FALSE(game.Ask(ServerCmd::GetFreeShopPack, protocol::Int32(1)));
    const int squad = SquadSize();
    Shop().GetFreeShopPack();
    game.Settle();
    EXPECT_EQ(SquadSize(), squad + 1);
    EXPECT_EQ(Quests().ShopPackRewardIndex(), 1);
    EXPECT_EQ(Quests().AchievementsCurrentForPack(), 1);
    EXPECT_EQ(GetCurrentAchievPackMaxCount(), 6);
}

TEST(Shop, APackBringsWhatItsRowPromisesUntilTheSquadIsFull) {
    LocalGame game;
    const tables::ShopPack& row = *Game::Parameters().PacksParameters.GetShopPack(1);
    game.Give(vamra::BOOSTERS, 5000);
    while (Game::State().CheckBuyShopPack(row) == ShopProblems::None) {
        const int least = GetMinTalent(row.Prize), most = GetMaxTalent(row.Prize);
        const int64_t boosters = Has(vamra::BOOSTERS), xp = Has(vamra::XP);
        const auto pack = game.Ask<vamra::ShopPack>(ServerCmd::PurchaseShopPack, protocol::Int32(1));
        ASSERT_TRUE(pack);
        EXPECT_EQ(Has(vamra::BOOSTERS), boosters - row.BoosterPrice);
        EXPECT_EQ(Has(vamra::XP), xp + GetReward(row).guaranteed[0].Amount);
        EXPECT_THAT(pack->kickers(0).talent(), testing::AllOf(testing::Ge(least), testing::Le(most)));
        EXPECT_TRUE(row.Prize.GetRarities(0).contains(pack->kickers(0).rarity()));
        EXPECT_TRUE(NewPlayerIndicatorController::GetNewPlayerIndicatorState(*Game::State().Team().OwnList().back()));
    }
    EXPECT_EQ(SquadSize(), 32);
    EXPECT_FALSE(game.Ask(ServerCmd::PurchaseShopPack, protocol::Int32(1)));
    EXPECT_FALSE(Game::Preferences().Has(ShopManager::PLAYER_ID_FROM_PACK_PREFS_KEY));
}

TEST(Shop, ContractsSignFootballersOfTheirRarity) {
    LocalGame game;
    game.Give(vamra::RARE_CONTRACT, 29);
    game.Give(vamra::UNIQUE_CONTRACT, 12);
    EXPECT_EQ(Shop().UpdateAvailableContractedPlayersCount(), (BadgeCounts{3, 0, "!"}));
    Shop().RequestContractedPlayer(vamra::UNIQUE_CONTRACT);
    game.Settle();
    EXPECT_EQ(Game::State().Team().OwnList().back()->RarityId(), 2);
    EXPECT_EQ(Shop().UpdateAvailableContractedPlayersCount().completedCount, 2);
}

TEST(Shop, BoostersBuyResourcesAtThePriceShown) {
    LocalGame game;
    const int64_t money = Has(vamra::MONEY), boosters = Has(vamra::BOOSTERS);
    const tables::ResourcePackParam& pack = Game::Parameters().ResourcePacksParameters.ResourcePacks[0];
    Shop().PurchaseResourcePack(pack.Id);
    vamra::ExchangeBoosters exchange;
    exchange.set_type(vamra::MONEY);
    exchange.set_currency(1234);
    game.Ask(ServerCmd::ExchangeBoosters, exchange);
    EXPECT_EQ(Has(vamra::MONEY), money + GetCurrentAmount(pack) + 1234);
    EXPECT_EQ(Has(vamra::BOOSTERS), boosters - pack.Price - GetCountBooster(vamra::MONEY, 1234));

    Shop().PurchaseResourcePack(pack.Id);
    game.Settle();
    EXPECT_EQ(Game::State().VipRank().Level(), 1);
    game.Restart();
    EXPECT_EQ(Game::State().VipRank().Level(), 1);
}

TEST(Shop, WhatIsNotForSaleOrNotPaidIsRefusedAndChangesNothing) {
    LocalGame game;
    const std::string before = game.Club().SerializeAsString();
    for (const int pack : {3, 10, 41, 999})
        EXPECT_FALSE(game.Ask(ServerCmd::PurchaseShopPack, protocol::Int32(pack))) << pack;
    for (const int pack : {3, 0}) EXPECT_FALSE(game.Ask(ServerCmd::BuyResourcePack, protocol::Int32(pack))) << pack;
    for (const int type : {0, 1, 10, 15, 77})
        EXPECT_FALSE(game.Ask(ServerCmd::GetContractedKicker, protocol::Number(type))) << type;
    const std::pair<vamra::ResourceType, int64_t> exchanges[] = {
        {vamra::MONEY, -500}, {vamra::MONEY, 0}, {vamra::XP, 100000}, {vamra::XP, INT64_MAX}, {vamra::BOOSTERS, 5}};
    for (const auto& [type, amount] : exchanges) {
        vamra::ExchangeBoosters exchange;
        exchange.set_type(type);
        exchange.set_currency(amount);
        EXPECT_FALSE(game.Ask(ServerCmd::ExchangeBoosters, exchange)) << amount;
    }
    EXPECT_EQ(game.Club().SerializeAsString(), before);
}

TEST(Shop, AKitThatIsWonTwiceIsPaidOut) {
    LocalGame game;
    game.Change([](server::Request& request) {
        const vamra::ShopPack first = server::OpenPack(request, 21);
        EXPECT_THAT(first.tshirts(), ElementsAre(101));
        const vamra::ShopPack again = server::OpenPack(request, 21);
        EXPECT_THAT(again.tshirts(), IsEmpty());
        EXPECT_EQ(again.tshirt_compensations(0).type(), 101);
        const auto boosters = [](const vamra::ShopPack& pack) {  // The client reads the first entry of a kind only.
            const auto& gains = pack.resource_updates().resource_updates();
            return std::ranges::find(gains, vamra::BOOSTERS, &vamra::ResourceUpdate::type)->delta();
        };
        EXPECT_EQ(boosters(again), boosters(first) + 25);
    });
}

TEST(SponsorPacks, OneOpensAtATimeAndBoostersSkipTheWait) {
    LocalGame game;
    game.Change([](server::Request& request) {
        for (int win = 0; win < 5; ++win) EXPECT_EQ(server::GrantSponsorPack(request) != nullptr, win < 4);
    });
    game.Restart();
    SponsorPacksManager& packs = Game::State().SponsorPacksManager();
    const auto first = packs.SponsorPacks()[0], second = packs.SponsorPacks()[1];
    EXPECT_FALSE(game.Ask(ServerCmd::SPackCollect, protocol::Int32(0)));
    packs.RequestPackOpen(*first);
    game.Settle();
    EXPECT_FALSE(packs.IsAnotherPackOpening(*first));
    EXPECT_TRUE(packs.IsAnotherPackOpening(*second));
    EXPECT_FALSE(game.Ask(ServerCmd::SPackOpen, protocol::Int32(1)));
    EXPECT_FALSE(game.Ask(ServerCmd::SPackCollect, protocol::Int32(0)));

    const auto boosted = game.Ask<vamra::SponsorPackCollectResult>(ServerCmd::SPackBoost, protocol::Int32(1));
    const auto timer = static_cast<float>(game.Tables().PacksParameters.GetSponsorPack(second->pack_id())->Timer);
    EXPECT_EQ(boosted->resource_updates().resource_updates(0).delta(), -GameState::GetBoostCost(timer));

    game.Advance(13 * HOUR);
    EXPECT_TRUE(packs.IsAnyPackState(PackState::OpeningComplete));
    const int64_t money = Has(vamra::MONEY);
    packs.RequestPackCollect(*first);
    game.Settle();
    EXPECT_GT(Has(vamra::MONEY), money);
    EXPECT_EQ(packs.SponsorPacks().size(), 2u);
    game.Change([](auto& request) { EXPECT_EQ(server::GrantSponsorPack(request)->index_in_player_packs_list(), 0); });
}

std::vector<int> Banners() {
    std::vector<int> ids;
    for (const auto& banner : Game::State().PromoManager().StarterPackBanners()) ids.push_back(banner->PromoPackID());
    return ids;
}

constexpr const char* PROMOS = R"({"Promo": {"StarterPack": {
    "EventSettings": [{"ID": 5, "Banner": "spring", "Start": "2026-03-03", "Days": 2, "RepeatDays": 7}, {"ID": 7}],
    "Items": [{"PromoPackID": 1, "PackId": 1, "Event": 5}, {"PromoPackID": 2, "PackId": 2, "Event": 5},
              {"PromoPackID": 3, "PackId": 3, "Event": 5, "League": 4},
              {"PromoPackID": 4, "PackId": 3, "Event": 5, "Banner": "own"}]}}})";

TEST(Promotions, TheServerAnnouncesThemByItsCalendar) {
    LocalGame game({.tables = {{"promo", PROMOS}}});
    for (int week = 0; week < 2; ++week) {
        EXPECT_THAT(Banners(), IsEmpty());
        game.Advance(DAY);
        EXPECT_THAT(Banners(), ElementsAre(1, 4));
        game.Restart();
        EXPECT_EQ(Game::State().PromoManager().PromoCount(), 3);
        EXPECT_EQ(Game::State().PromoManager().StarterPackBanners()[0]->Banner(), "spring");
        game.Advance(6 * DAY);
    }
}

TEST(Promotions, AnOffersPackIsSoldWhileTheOfferIsOnAndAsOftenAsItSays) {
    LocalGame game({.tables = {{"promo", R"({"Promo": {"StarterPack": {
        "EventSettings": [{"ID": 5, "Start": "2026-03-03", "Days": 2, "RepeatDays": 7}],
        "Items": [{"PromoPackID": 1, "PackId": 51, "Event": 5, "SaleCount": 2}]}}})"}}});
    game.Give(vamra::BOOSTERS, 5000);
    const auto buy = [&] { return game.Ask(ServerCmd::PurchaseShopPack, protocol::Int32(51)) != nullptr; };
    EXPECT_FALSE(buy());
    for (int week = 0; week < 2; ++week, game.Advance(6 * DAY)) {
        game.Advance(DAY);
        EXPECT_TRUE(buy());
        EXPECT_THAT(Banners(), ElementsAre(1));
        EXPECT_TRUE(buy());
        EXPECT_THAT(Banners(), IsEmpty());
        EXPECT_FALSE(buy());
    }
}

TEST(Promotions, AnEventsBannerPassesToItsNextOffer) {
    LocalGame game({.tables = {{"promo", PROMOS}}});
    const auto news = std::make_shared<vamra::PromoNotification>();
    const std::tuple<int, const char*, int> offers[] = {
        {1, "5", 10}, {2, "5", 30}, {3, "7", 10}, {4, "5", 20}, {1, "x", 9}};
    for (const auto& [id, event, seconds] : offers) {
        vamra::StarterPack& offer = *news->add_starter_packs();
        offer.set_promo_pack_id(id);
        offer.set_event_id(event);
        offer.set_end_time(game.Now() + seconds * 1000);
        offer.set_is_special(id == 4);
    }
    Game::ServerEventSystem().Raise(ServerCmd::PromoChangeEvent, news);
    Heard finished(InGameEvent::PromoFinished);
    for (const std::vector<int>& banners : {std::vector{1, 3, 4}, {2, 4}, {2}, {}}) {
        EXPECT_EQ(Banners(), banners);
        game.Advance(11);
    }
    EXPECT_EQ(finished.times, 3);
}

TEST(DailyRewards, MidnightIsAnnouncedOnceAndTheCalendarStartsOver) {
    LocalGame game;
    const int squad = SquadSize();
    for (int day = 0; day < 28; ++day) {
        ASSERT_EQ(Daily().CurrentIndex(vamra::DAILY_LOGIN), day);
        Daily().ClaimReward(vamra::DAILY_LOGIN);
        game.Advance(2);
        EXPECT_FALSE(Daily().HasAnyReward());
        Heard available(InGameEvent::DailyRewardAvailable);
        game.Advance(day == 5 ? 3 * DAY : DAY);
        game.Advance(2);
        EXPECT_EQ(available.times, 1);
    }
    EXPECT_EQ(Daily().CurrentIndex(vamra::DAILY_LOGIN), 0);
    EXPECT_EQ(SquadSize(), squad + 6);
    EXPECT_THAT(game.problems, IsEmpty());
}

TEST(DailyRewards, ASubscriptionPaysByItsTierWhileItRuns) {
    LocalGame game(
        {.tables = {{"subscriptions",
                     R"({"SubscriptionGroups": [{"Id": "club", "Subscriptions": [{"Tier": 2, "InAppPackId": 9}]}]})"},
                    {"dailyLogin", R"({"Items": [{"Type": "DailySubscription", "Tiers": [{"Tier": 1},
            {"Tier": 2, "DaysRewardsCoefs": [{"Day": 1, "Type": "Ticket", "Amount": 5}]}]}]})"}}});
    game.Change([](server::Request& request) {
        vamra::Subscription& subscription = *request.details.add_subscription();
        subscription.set_group_id("club");
        subscription.set_in_app_pack_id(9);
        subscription.set_end_date(request.now + server::DAY_MS);
    });
    EXPECT_FALSE(Daily().UpdateSubscription(false));
    EXPECT_TRUE(Daily().UpdateSubscription(true) && Daily().SubscriptionUnknownState());
    game.Settle();
    EXPECT_EQ(Daily().SubscriptionTier(), 2);
    vamra::DailyRewardRequest claim;
    claim.set_type(vamra::DAILY_SUBSCRIPTION);
    game.Ask(ServerCmd::RewardDailyLogin, claim);
    EXPECT_EQ(Has(vamra::TICKET), 6);

    game.Advance(2 * DAY);
    EXPECT_TRUE(Daily().SubscriptionUnknownState() && Daily().UpdateSubscription(false));
    game.Ask(ServerCmd::RewardDailyLogin, claim);
    EXPECT_EQ(game.refusal.Code, vamra::NO_SUBSCRIPTION);
    EXPECT_EQ(Daily().SubscriptionTimeLeft(), -1);
}

TEST(ReturningPlayer, TheGiftComesAfterTwoWeeksCanBeTakenOnceAndExpires) {
    LocalGame game;
    const auto comeBackAfter = [&](int days) -> OldUserGiftManager& {
        game.LogOut();
        game.Advance(days * DAY);
        game.LogIn();
        return Game::State().OldUserGiftManager();
    };
    EXPECT_FALSE(comeBackAfter(13).IsOldUser());
    EXPECT_FALSE(game.Ask(ServerCmd::TakeAncientGift));

    OldUserGiftManager& gift = comeBackAfter(14);
    const int squad = SquadSize();
    const int64_t boosters = Has(vamra::BOOSTERS);
    gift.GetOldUserGift();
    game.Settle();
    EXPECT_EQ(SquadSize(), squad + 1);
    EXPECT_EQ(Has(vamra::BOOSTERS), boosters + 100);
    EXPECT_LT(gift.TimeLeft(), 0);
    EXPECT_FALSE(game.Ask(ServerCmd::TakeAncientGift));

    EXPECT_GT(comeBackAfter(20).TimeLeft(), 0);
    Heard ended(InGameEvent::GiftTimeEnd);
    game.Advance(8 * DAY);
    game.Advance(2);
    EXPECT_EQ(ended.times, 1);
    EXPECT_FALSE(game.Ask(ServerCmd::TakeAncientGift));
}

TEST(Referrals, AWrongCodeRestartsNothingAndAllStepsReachedArePaidAtOnce) {
    LocalGame game;
    ReferralsManager& referrals = Game::State().ReferralsManager();
    referrals.SendCode(referrals.ReferralCode());
    game.Settle();
    EXPECT_FALSE(referrals.CodeUsed());
    EXPECT_THAT(game.problems, IsEmpty());

    game.Change([](server::Request& request) {
        request.details.mutable_referral_indo()->set_referral_count(4);
        request.Push("referral_progress_changed", protocol::Int32(4));
    });
    ASSERT_TRUE(referrals.HasReward());
    const int squad = SquadSize();
    referrals.CollectReward();
    game.Settle();
    EXPECT_EQ(SquadSize(), squad + 1);
    EXPECT_EQ(referrals.NextReward()->Step, 5);
    EXPECT_FALSE(game.Ask(ServerCmd::ReferralCollectReward));
}

constexpr const char* LESSONS = R"({"_tutorialChains": [
    {"Name": "Shop", "_states": [{"Id": "a"}, {"Id": "b"}]}, {"Name": "InitPush"}], "_helpsChains": [{"Name": "Help"}]})";

TEST(Tutorial, OnlyWholeChainsOutlastARestart) {
    LocalGame game({.tables = {{"TutorialSteps", LESSONS}}});
    TutorChain* chain = Game::State().TutorData().GetNextTutorChain();
    EXPECT_EQ(chain->GetNext(chain->CurrentStateInfo())->Id, "b");
    EXPECT_EQ(chain->CompleteCurrentAndGiveNextState()->Id, "b");
    EXPECT_EQ(chain->CompleteCurrentAndGiveNextState(), nullptr);
    game.Ask(ServerCmd::UpdateTutorialProgress, protocol::Text("InitPush"));
    EXPECT_FALSE(game.Ask(ServerCmd::UpdateTutorialProgress, protocol::Text("shop")));
    game.Restart();
    EXPECT_EQ(Game::State().TutorData().GetNextTutorChain()->CurrentStateInfo()->Id, "a");
    EXPECT_TRUE(Game::State().TutorData().IsPushNotificationComplete());
    EXPECT_FALSE(IsTutorialComplete());

    game.Ask(ServerCmd::UpdateTutorialProgress, protocol::Text("Shop"));
    game.Restart();
    EXPECT_TRUE(IsTutorialComplete());
    EXPECT_FALSE(Game::State().TutorData().GetHelpChain("Help")->Complete);
    Game::State().TutorData().IsHelpStateNow = true;
    EXPECT_FALSE(IsTutorialComplete());
}

TEST(Tutorial, ALessonIsStoredWithTheRequestThatEndsItAndAnOldClubIsPastAll) {
    LocalGame game({.tutorial = true});  // It is named, and the client has told of no progress.
    game.Restart();
    EXPECT_EQ(Game::State().TutorData().GetNextTutorChain()->Name, "Kit");

    game.Change([](server::Request& request) { request.club.clear_tutorial_offered(); });
    game.Restart();
    EXPECT_TRUE(IsTutorialComplete());
}

TEST(Tutorial, WhatItsButtonsCallFreeCostsNothingButNotWithoutEnd) {
    LocalGame game({.tables = {{"TutorialSteps", LESSONS}}});
    const int64_t kits = Has(vamra::MEDKIT);
    const int id = Game::State().Team().OwnList().front()->PlayerId();
    game.Change([id](server::Request& request) { Injure(request, request.Footballer(id), vamra::HEAVY); });
    EXPECT_TRUE(game.Ask(ServerCmd::HealKickerInjury, protocol::Int32(id)));
    EXPECT_EQ(Has(vamra::MEDKIT), kits);
    int skips = 0;
    for (; skips < 50; ++skips) {
        game.Change(server::GrantSponsorPack);
        const auto opened = game.Ask<vamra::SponsorPackCollectResult>(ServerCmd::SPackBoost, protocol::Int32(0));
        if (opened->resource_updates().resource_updates(0).delta() < 0) break;
    }
    EXPECT_EQ(skips, 11);
}

TEST(Tutorial, ALessonThatIsPlayedTwiceGoesOnButGivesOnce) {
    LocalGame game({.tables = {{"TutorialSteps", LESSONS}}});
    const int squad = SquadSize();
    const int64_t money = Has(vamra::MONEY), boosters = Has(vamra::BOOSTERS);
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(game.Ask(ServerCmd::PurchaseShopPack, protocol::Int32(1)));
        EXPECT_TRUE(game.Ask(ServerCmd::FillTutorialBuildingResources));
        game.Ask(ServerCmd::GetTypeBuildingResources, protocol::Number(vamra::MONEY));
    }
    EXPECT_EQ(SquadSize(), squad + 1);
    EXPECT_EQ(Has(vamra::BOOSTERS), boosters);
    EXPECT_EQ(Has(vamra::MONEY), money + 260);
    EXPECT_EQ(Game::Preferences().GetInt(ShopManager::PLAYER_ID_FROM_PACK_PREFS_KEY),
              Game::State().Team().OwnList().back()->PlayerId());
}

}  // namespace
}  // namespace client
