#include "model/shop/ShopTabType.h"
#include "rig/LocalGame.h"
#include "tables/Parameters.h"
#include "tests/app/TestWindows.h"
#include "ui/hints/Tooltips.h"
#include "ui/windows/WindowsUtils.h"

#include <gmock/gmock.h>

namespace client {
namespace {

TEST(WindowsUtils, ClosesWhatIsOpenAndLeadsThereOrSaysWhyNot) {
    LocalGame game;
    TestWindows windows;
    const auto open = Game::WindowsManager().OpenWindow(PrefabNames::LanguageWindow);

    WindowsUtils::GoToTarget("shop_boosters");
    EXPECT_TRUE(open->IsActive());
    WindowsUtils::GoToTarget("SHOP_BOOSTERS");
    EXPECT_FALSE(open->IsActive());
    EXPECT_EQ(windows.asked.back(), PrefabNames::Shop);
    EXPECT_EQ(windows.arguments.back().Get<ShopTabType>(0), ShopTabType::Boosters);

    WindowsUtils::GoToTarget("WORLD_TOUR");
    EXPECT_EQ(windows.asked.back(), PrefabNames::MatchCentre);
    WindowsUtils::GoToTarget("BUILDING");
    EXPECT_EQ(Game::TooltipsController->Tooltips().at(0)->Label().Alias(), "building_upgrade_need");

    for (const tables::QuestParam& quest : game.Tables().QuestsParams.Quests)
        EXPECT_TRUE(quest.Target.empty() || WindowsUtils::IsValid(quest.Target)) << quest.Target;
}

}  // namespace
}  // namespace client
