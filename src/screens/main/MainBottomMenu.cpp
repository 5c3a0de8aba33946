#include "screens/main/MainBottomMenu.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/SeenDivisions.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/ShopManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TransferManager.h"
#include "platform/storage/Preferences.h"
#include "platform/time/Changes.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// What the player saw when he last pressed a button.
constexpr const char* NEXT_TRANSFER_UPDATE_KEY = "NEXT_TRANSFER_UPDATE_KEY";

const BadgeCounts SOMETHING_TO_COLLECT{1, 0, "!"}, SOMETHING_NEW{0, 1, "!"};

void ShowCounts(NotificationIcon& badge, const BadgeCounts& counts) {
    badge.SetValue(counts.completedCount, counts.newCount, counts.str);
}

void FollowRule(NotificationIcon& badge, BadgeCounts (*rule)(), std::vector<InGameEvent> events,
                std::vector<ServerCmd> answers) {
    badge.SetUpdateNotificationAction([rule](int& red, int& green, std::string& text) {
        const BadgeCounts counts = rule();
        std::tie(red, green, text) = std::tie(counts.completedCount, counts.newCount, counts.str);
    });
    badge.SetEvents(std::move(events));
    badge.SetServerEvents(std::move(answers));
}

BadgeCounts HomeButtonNotificationIcon() {
    return Game::State().BuildingsManager().BuildFinishMark() ? SOMETHING_NEW : BadgeCounts();
}

BadgeCounts TransferButtonNotificationIcon() {
    const int64_t seen = ReadInteger(Game::Preferences().GetText(NEXT_TRANSFER_UPDATE_KEY)).value_or(0);
    if (seen < GetTovikTimeMs() || seen != Game::State().Transfer().UpdateTime()) return SOMETHING_NEW;
    return Game::State().ShopManager().UpdateAvailableContractedPlayersCount();
}

BadgeCounts PlayMatchButtonNotificationIcon() {
    const SponsorPacksManager& packs = Game::State().SponsorPacksManager();
    if (packs.IsAnyPackState(PackState::OpeningComplete)) return SOMETHING_TO_COLLECT;
    const bool canStart =
        packs.IsAnyPackState(PackState::OpeningNotStarted) && !packs.IsAnyPackState(PackState::OpeningInProgress);
    return canStart ? SOMETHING_NEW : BadgeCounts();
}

BadgeCounts TournamentsButtonNotificationIcon() {
    const IDivision& championship = Game::State().ChampionshipManager().Division();
    const IDivision& champions = Game::State().ChampionsLeagueManager().Division();
    if (championship.IsRewardPending() || champions.State() == vamra::DIVISION_REWARD) return SOMETHING_TO_COLLECT;
    const bool isSeen = HasBeenSeen(championship, MENU_CHAMPIONSHIP) && HasBeenSeen(champions, MENU_CHAMPIONS_LEAGUE);
    return isSeen ? BadgeCounts() : SOMETHING_NEW;
}

// The achievements, once the day's quests are done.
int FirstQuestsTab() {
    constexpr int DAILY_TAB = 0, ACHIEVEMENTS_TAB = 1;
    const auto& quests = Game::State().Quests().ActiveQuests();
    if (std::ranges::count(quests, tables::QuestPanelType::Daily, &Quest::PanelType) > 0) return DAILY_TAB;
    return std::ranges::all_of(quests, &Quest::Completed) ? DAILY_TAB : ACHIEVEMENTS_TAB;
}

class MainBottomMenuWindowButton : public MainBottomMenuButton {
public:
    void Describe(Description& d) override {
        MainBottomMenuButton::Describe(d);
        d.FIELDS(_windowName);
    }

protected:
    virtual PrefabNames WindowName() const { return _windowName; }

    bool Go() override {
        WindowsManager& windows = Game::WindowsManager();
        const PrefabNames name = WindowName();
        if (windows.GetActiveWindow(name)) return false;
        name == PrefabNames::QuestsWindow ? windows.OpenWindow(name, FirstQuestsTab()) : windows.OpenWindow(name);
        if (!windows.HasOpenedWindow(false)) windows.BottomMenuSelectHome();
        return true;
    }

private:
    PrefabNames _windowName{};
};

class MainBottomMenuTournamentButton : public MainBottomMenuWindowButton {
    PrefabNames WindowName() const override {
        return Game::State().PvPTournamentManager().IsInTournament() ? PrefabNames::TournamentScheduleWindow
                                                                     : PrefabNames::MatchCentre;
    }
};

const Components<MainBottomMenuButton, MainBottomMenuWindowButton, MainBottomMenuTournamentButton, MainBottomMenu>
    registeredBottomMenu;

}  // namespace

void MainBottomMenuButton::Describe(Description& d) {
    ToggleGroupItem::Describe(d);
    d.FIELDS(_notificationIcon, _picture);
}

void MainBottomMenuButton::OnPointerClick(PointerEventData& data) {
    if (data.button == PointerButton::LEFT && Go()) OnClick.Raise();
}

void MainBottomMenuButton::OnToggleChange(bool selected) {
    if (_hop) _hop->Stop();
    _hop = StartTween(*this, ScaleTo(*_picture, vec3(selected ? 1.2f : 1), .25).By(Ease::OUT_BACK));
}

bool MainBottomMenuButton::Go() {
    WindowsManager& windows = Game::WindowsManager();
    if (windows.BaseCamera) windows.BaseCamera->ResetCameraPosition();
    windows.CloseWindows(true);
    return true;
}

void MainBottomMenu::Describe(Description& d) {
    d.FIELDS(_homeButton, _teamButton, _transferButton, _bar, _tasksButton, _tournamentsButton, _playMatchButton);
}

void MainBottomMenu::Awake() {
    if (!Game::Inited()) return;
    SetUpBadges();
    Game::ServerEventSystem().Add({ServerCmd::BuildingLevelChangeEvent, ServerCmd::ComplexLevelChangeEvent}, this,
                                  &MainBottomMenu::UpdateHomeNotification);
    _transferButton->OnClick.Add(this, &MainBottomMenu::OnTransferButtonClick);
    _tournamentsButton->OnClick.Add(this, &MainBottomMenu::OnTournamentsButtonClick);
    OnTimerTick();
    Game::Routiner().AddOnTimerTick(this, &MainBottomMenu::OnTimerTick);
}

void MainBottomMenu::SetUpBadges() {
    using Cmd = ServerCmd;
    using enum InGameEvent;
    FollowRule(_tasksButton->NotificationIcon(), [] { return Game::State().Quests().UpdateQuestsCount(); },
               {QuestsUpdate, NewOrCompletedQuestsCountUpdate, DailyRewardAvailable},
               {Cmd::RewardQuest, Cmd::CollectManagerPack, Cmd::GetFreeShopPack, Cmd::RewardDailyLogin,
                Cmd::UpdateSubscriptions});
    FollowRule(_teamButton->NotificationIcon(),
               [] { return Game::State().Team().UpdateAvailableTrainingPlayersCount(); }, {},
               {Cmd::SellKicker, Cmd::Training, Cmd::KickerLvlChangeEvent, Cmd::McFinishedEvent, Cmd::McComplete,
                Cmd::UpdateKicker});
    FollowRule(_transferButton->NotificationIcon(), TransferButtonNotificationIcon, {ContractsCountChange},
               {Cmd::TransferChangeEvent});
}

void MainBottomMenu::OnTimerTick() {
    UpdateHomeNotification();
    ShowCounts(_playMatchButton->NotificationIcon(), PlayMatchButtonNotificationIcon());
    if (IsMatchCentreUnlock()) ShowCounts(_tournamentsButton->NotificationIcon(), TournamentsButtonNotificationIcon());
}

void MainBottomMenu::UpdateHomeNotification() {
    ShowCounts(_homeButton->NotificationIcon(), HomeButtonNotificationIcon());
}

void MainBottomMenu::OnTransferButtonClick() {
    Game::Preferences().SetText(NEXT_TRANSFER_UPDATE_KEY, ToText(Game::State().Transfer().UpdateTime()));
    _transferButton->NotificationIcon().UpdateValues();
}

void MainBottomMenu::OnTournamentsButtonClick() {
    MarkSeen(Game::State().ChampionshipManager().Division(), MENU_CHAMPIONSHIP);
    MarkSeen(Game::State().ChampionsLeagueManager().Division(), MENU_CHAMPIONS_LEAGUE);
    OnTimerTick();
}

void MainBottomMenu::ClearNotificationsCache() { Game::Preferences().Remove(NEXT_TRANSFER_UPDATE_KEY); }

void MainBottomMenu::SetToggle(PrefabNames window, bool checkForHome) {
    using enum PrefabNames;
    const Weak<MainBottomMenuButton> button = window == QuestsWindow      ? _tasksButton
                                              : window == TransferWindow  ? _transferButton
                                              : window == MatchCentre     ? _tournamentsButton
                                              : window == TeamWindow      ? _teamButton
                                              : window == PvpLeagueWindow ? _playMatchButton
                                              : checkForHome              ? _homeButton
                                                                          : nullptr;
    if (_opened && button) button->Toggle().SetIsOn(true);
}

void MainBottomMenu::SelectHome() {
    if (_opened) _homeButton->Toggle().SetIsOn(true);
}

void MainBottomMenu::SetFullState(bool full) {
    if (_opened == full) return;
    Slide(full);
    _slide->Complete();
}

void MainBottomMenu::Slide(bool opened) {
    _opened = opened;
    if (_slide) _slide->Stop();
    _slide = StartTween(*this, Change(_shown, opened ? 1.f : 0.f, .22, [this](float part) { ShowAt(part); }));
}

void MainBottomMenu::ShowAt(float opened) {
    _shown = opened;
    _bar->SetAlpha(std::min(1.f, 4 * opened));
    _bar->SetBlocksHits(_opened);
    _bar->Transform().SetAnchoredPosition({0, (opened - 1) * 170});
}

}  // namespace client
