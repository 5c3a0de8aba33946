#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/SceneLoader.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/TutorialController.h"
#include "model/competitions/CompetitionRows.h"
#include "model/competitions/WorldTournamentManager.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Slider.h"
#include "screens/competitions/LiveScreen.h"
#include "screens/competitions/centre/Cards.h"
#include "tables/Parameters.h"
#include "ui/hints/RewardHints.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/windows/WindowsManager.h"

#include <vamra.pb.h>

namespace client {
namespace {

// Where the manager earns his levels.
void OpenAchievements() {
    constexpr int ACHIEVEMENTS_TAB = 1;
    Game::WindowsManager().OpenWindow(PrefabNames::QuestsWindow, ACHIEVEMENTS_TAB);
}

// The hub of the competitions: a row of cards under the world tour's progress and the trophies won.
class MatchCentreWindow : public LiveScreen {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_wtZoneName, _worldTourCounter, _worldTourProgress, _worldTourCompletedIcon, _pack, _worldTourPackHint,
                 _tierCounters, _notificationIcon, _scrollRect, _fixedCards, _noTournament, _lock, _lockLbl, _unlocked,
                 &MatchCentreWindow::OnTrophiesClick, &MatchCentreWindow::OnLockClick,
                 &MatchCentreWindow::OnEmptyTournamentClick);
    }

private:
    void OnOpen() override {
        _isOpening = true;
        _scrollRect->SetNormalizedPosition(Axis::HORIZONTAL, 0);
        Follow({ServerCmd::BuildingLevelChangeEvent, ServerCmd::ComplexLevelChangeEvent,
                ServerCmd::ChampionshipUpdatedEvent, ServerCmd::ChampionsLeagueUpdatedEvent,
                ServerCmd::WorldTourChangeEvent});
    }

    void OnNews() override {
        ShowWorldTourProgress();
        ShowTrophies();
        UpdateNotificator();
        CheckHelps();
    }

    static void CheckHelps() {
        if (IsTutorialComplete() && IsWTUnlock()) Tutor().ShowHelpIfNeed(TutorialController::WORLD_TOUR_HELP_NAME);
    }

    void OnTimerTick() override {
        const bool unlocked = IsMatchCentreUnlock();
        _lock->SetActive(!unlocked);
        for (const auto& part : _unlocked) part->SetActive(unlocked);
        if (!unlocked) return _lockLbl->Format(Game::Parameters().ManagerProgress.WTLevelUnlock);
        for (const auto& card : _fixedCards) card->UpdateUI();
        UpdateTourCards(std::exchange(_isOpening, false));
    }

    void ShowWorldTourProgress() {
        const WorldTournamentManager& manager = Game::State().WorldTournamentManager();
        const tables::WorldTourParameters& tour = Game::Parameters().WorldTourParameters;
        const auto* visit = manager.CurrentTournamentParam();
        const bool completed = manager.WorldTourCompleted();
        const int packId = visit && !completed ? tour.PackIdInZone(visit->ZoneID) : 0;
        const tables::ShopPack* pack = packId ? Game::Parameters().PacksParameters.GetShopPack(packId) : nullptr;
        _worldTourCompletedIcon->SetActive(completed);
        _pack->GetObject().SetActive(pack);
        _worldTourCounter->GetObject().SetActive(visit && !completed);
        _wtZoneName->SetAlias(completed ? "world_tour_completed" : visit ? visit->ZoneAlias : "world_tour");
        _worldTourProgress->SetSilently(completed);
        if (!visit || completed) return;
        const int index = tour.CountryIdxInZone(visit->CountryID), count = tour.CountriesCountInZone(visit->ZoneID);
        _worldTourCounter->Format(index, count);
        _worldTourProgress->SetSilently(static_cast<float>(index) / static_cast<float>(count));
        if (pack) _pack->SetSprite(Game::AssetsManager().GetSprite(ResourceNames::ShopPackDir, pack->PackIconSprite()));
        _worldTourPackHint->Data.PackID = packId;
        _worldTourPackHint->Data.LeagueID = CurrentLeague();
    }

    void ShowTrophies() {
        const auto counts = CountWonTournament(Game::DetailedProfile()->pvp_tournaments().won_tournaments());
        for (size_t tier = 0; tier < counts.size(); ++tier)
            _tierCounters.at(tier)->SetText(std::to_string(counts[tier]));
    }

    // Counts the cups that the hall of fame has not shown yet.
    void UpdateNotificator() {
        const auto& won = Game::DetailedProfile()->pvp_tournaments().won_tournaments();
        const std::map<int, int>& shown = Game::Settings().ShownCups();
        const auto unseen = std::ranges::count_if(
            won, [&](const auto& cup) { return !shown.contains(cup.key()) || shown.at(cup.key()) != cup.value(); });
        _notificationIcon->ManualUpdate = true;
        _notificationIcon->SetValue(static_cast<int>(unseen), 0);
    }

    void UpdateTourCards(bool onOpen) {
        const auto events = VisibleEvents();
        std::erase_if(_pvpTourCards, [&](const auto& entry) {
            if (std::ranges::count(events, entry.first, &tables::TournamentEventParam::EventId)) return false;
            onOpen ? entry.second->GetObject().Destroy() : entry.second->Close();
            return true;
        });
        bool hasNewCards = false;
        for (const tables::TournamentEventParam* event : events) {
            if (!_pvpTourCards.contains(event->EventId)) {
                Object& row = _scrollRect->Content()->GetObject();
                Weak<PvPTourCard> card =
                    Weak(Game::AssetsManager().AddObject(PrefabNames::CardPvPTour, row))->Get<PvPTourCard>();
                card->Init(*event);
                if (!onOpen) card->Open();
                _pvpTourCards[event->EventId] = card;
                hasNewCards = true;
            }
            _pvpTourCards[event->EventId]->UpdateUI();
        }
        _noTournament->SetActive(events.empty());
        size_t place = 0;
        for (const auto& [id, card] : _pvpTourCards) {
            card->GetObject().Find("bg")->tag = place++ == 0 ? TutorialController::PVP_TOUR_CELL_TAG : "";
            if (hasNewCards) card->GetObject().SetSiblingIndex(_fixedCards.front()->GetObject().SiblingIndex() + place);
        }
    }

    void OnTrophiesClick() { Game::SceneLoader().LoadScene("HallOfFame", true); }
    void OnEmptyTournamentClick() { WindowsManager::OpenPopup("coming_soon_tournament"); }
    void OnLockClick() { OpenAchievements(); }

    Weak<TovikUIText> _wtZoneName, _worldTourCounter, _lockLbl;
    Weak<Slider> _worldTourProgress;
    Weak<Object> _worldTourCompletedIcon, _noTournament, _lock;
    Weak<Image> _pack;
    Weak<RewardsHintCreator> _worldTourPackHint;
    std::vector<Weak<TovikUIText>> _tierCounters;
    Weak<NotificationIcon> _notificationIcon;
    Weak<ScrollRect> _scrollRect;
    std::vector<Weak<CompetitionCard>> _fixedCards;  // The tournaments follow the first.
    std::vector<Weak<Object>> _unlocked;
    std::map<int, Weak<PvPTourCard>> _pvpTourCards;  // By event.
    bool _isOpening = false;
};

// Says at which level a competition opens. Its argument is the vamra::MatchType.
class ManagerLockPopup : public PopupDialogWindow {
public:
    void Describe(Description& d) override {
        PopupDialogWindow::Describe(d);
        d.FIELDS(_currentLevelText, _unlockLevelText);
    }
    void Open(const WindowArgs& args) override {
        PopupDialogWindow::Open(args);
        _goToQuests = false;
        _currentLevelText->SetText(std::to_string(Game::ClubInfo().manager_level()));
        const tables::ManagerProgress& levels = Game::Parameters().ManagerProgress;
        const vamra::MatchType type = args.Get<vamra::MatchType>(0);
        if (type == vamra::CHAMPIONSHIP) Show("championship_close_descr", levels.ChampLevelUnlock);
        if (type == vamra::CHAMPIONS_LEAGUE) Show("champions_league_close_descr", levels.ChampionsLeagueUnlock);
        if (type == vamra::PVP_TOURNAMENT) Show("tournaments_close_descr", levels.PvPTourLevelUnlock);
    }
    void RightButtonClick() override {
        _goToQuests = true;
        PopupDialogWindow::RightButtonClick();
    }
    void OnCloseAnimationEnd() override {
        const bool goToQuests = std::exchange(_goToQuests, false);
        PopupDialogWindow::OnCloseAnimationEnd();
        if (goToQuests) OpenAchievements();
    }

private:
    void Show(const char* alias, int level) {
        UiText().SetAlias(alias);
        _unlockLevelText->SetText(std::to_string(level));
    }

    Weak<TovikUIText> _currentLevelText, _unlockLevelText;
    bool _goToQuests = false;
};

const Components<MatchCentreWindow, ManagerLockPopup> registeredManagerLockPopup;

}  // namespace
}  // namespace client
