#include "ui/windows/WindowsUtils.h"

#include "app/Game.h"
#include "base/Utf8.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/shop/ShopTabType.h"
#include "ui/hints/Tooltips.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
using Action = std::function<void()>;

template <class... Args>
Action Opens(PrefabNames window, Args... args) {
    return [=] { Game::WindowsManager().OpenWindow(window, args...); };
}
Action Focuses(int building) {
    return [building] {
        if (const auto camera = Game::WindowsManager().BaseCamera) camera->FocusBuilding(building);
    };
}

void GoHome() {
    WindowsManager& windows = Game::WindowsManager();
    if (windows.BaseCamera) windows.BaseCamera->ResetCameraPosition();
    windows.CloseWindows(true);
}
void GoToWorldTour() {
    if (WindowsUtils::IsBlockedByPvPTournaments("WORLD_TOUR"))
        ShowTooltip("playing_pvp_tournament_right_now");
    else
        Opens(PrefabNames::MatchCentre)();
}
void GoToConstruction() {
    const int building = Game::State().BuildingsManager().GetBuildingInProgress();
    building < 1 ? ShowTooltip("building_upgrade_need") : Focuses(building)();
}

const std::map<std::string_view, Action>& Targets() {
    using enum PrefabNames;
    static const std::map<std::string_view, Action> targets = {
        {"TASKS_DAILY", Opens(QuestsWindow)},
        {"TRANSFER", Opens(TransferWindow, 0)},
        {"CONTRACTS", Opens(TransferWindow, 1)},
        {"TRANSFER_SELL", Opens(TransferWindow, 2)},
        {"TEAM", Opens(TeamWindow, 0)},
        {"BUILDING_KICKER_BOOST", Opens(TeamWindow, 0)},
        {"SHOP_BOOSTERS", Opens(Shop, ShopTabType::Boosters)},
        {"SHOP_PACKS", Opens(Shop, ShopTabType::Packs)},
        {"SHOP_RES_MONEY", Opens(Shop, vamra::MONEY)},
        {"SHOP_RES_PRO", Opens(Shop, vamra::PRO_POINTS)},
        {"SHOP_RES_XP", Opens(Shop, vamra::XP)},
        {"SETTINGS", Opens(SettingsWindow)},
        {"PVP", Opens(PvpLeagueWindow)},
        {"SPONSOR_PACKS", Opens(PvpLeagueWindow)},
        {"STADIUM", Focuses(Building::STADIUM_ID)},
        {"TRAINING_COMPLEX", Focuses(Building::TRAINING_ID)},
        {"SHOPPING_COMPLEX", Focuses(Building::SHOPPING_ID)},
        {"PRO_COMPLEX", Focuses(Building::PRO_ID)},
        {"MED_COMPLEX", Focuses(Building::MED_CENTRE_ID)},
        {"BASE", Focuses(Building::BASE_ID)},
        {"OFFICE", Focuses(Building::OFFICE_ID)},
        {"COLLECT_XP", Focuses(Building::TRAINING_ID)},
        {"COLLECT_MONEY", Focuses(Building::SHOPPING_ID)},
        {"MAIN_GUI", GoHome},
        {"WORLD_TOUR", GoToWorldTour},
        {"BUILDING", GoToConstruction},
    };
    return targets;
}
}  // namespace

bool WindowsUtils::IsValid(std::string_view key) { return Targets().contains(key); }

void WindowsUtils::GoToTarget(std::string_view name) {
    if (!IsValid(name)) return;
    if (!IsBlockedByPvPTournaments(name)) Game::WindowsManager().CloseWindows(true);
    OpenWindow(name);
}

void WindowsUtils::OpenWindow(std::string_view name) {
    if (const auto target = Targets().find(UpperCase(name)); target != Targets().end()) target->second();
}

bool WindowsUtils::IsBlockedByPvPTournaments(std::string_view key) {
    return UpperCase(key) == "WORLD_TOUR" && Game::Inited() && Game::State().PvPTournamentManager().IsInTheRunning();
}

}  // namespace client
