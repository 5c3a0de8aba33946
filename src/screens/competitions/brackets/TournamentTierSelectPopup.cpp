#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/competitions/CompetitionRows.h"
#include "model/competitions/PvPTournamentManager.h"
#include "platform/ui/CanvasGroup.h"
#include "tables/Parameters.h"
#include "ui/cards/RewardBox.h"
#include "ui/cups/Cup3D.h"
#include "ui/hints/RewardHints.h"
#include "ui/hints/Tooltips.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// Pays the entry and leads to the bracket. It outlives the popup, which the exchange of tickets displaces.
class TournamentEntry : public Target {
public:
    static void Join(int eventId, int tournamentId, int tier, int64_t price) {
        PvPTournamentManager& manager = Game::State().PvPTournamentManager();
        if (manager.IsInTheRunning()) return ShowTooltip("playing_pvp_tournament_right_now");
        if (const int64_t missing = price - Game::State().GetResourceCount(vamra::TICKET); missing > 0) {
            const std::function<void()> retry = [=] { Join(eventId, tournamentId, tier, price); };
            Game::WindowsManager().OpenWindow(PrefabNames::ExchangeCurrency, vamra::TICKET, missing, retry);
            return;
        }
        manager.PrepareTournament(eventId, tournamentId, tier);
        if (!manager.JoinPreparedTournament()) return;
        static TournamentEntry entry;
        Game::ServerEventSystem().Add(ServerCmd::PvpTournamentsJoin, &entry, &TournamentEntry::OnJoinTournament,
                                      ServerEventPriority::Low, &TournamentEntry::StopListening);
    }

private:
    void StopListening() { Game::ServerEventSystem().Remove(this); }
    void OnJoinTournament() {
        StopListening();
        Game::WindowsManager().OpenWindow(PrefabNames::TournamentScheduleWindow);
        Game::WindowsManager().RemoveFromStack(PrefabNames::TournamentTierSelectPopup);
    }
};

class TournamentTierCardItem : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_tierNumber, _tierLabel, _tierLabelStyle, _proDifficulty, _cup, _cupGlowStyle, _rewardBox, _joinButton,
                 _joinButtonLabel, _lockTierLabel, _lockIcon, _wonMark, _canvasGroup, _hintCreator,
                 &TournamentTierCardItem::OnButtonClick);
    }

    void Init(const tables::TournamentEventParam& event, const tables::PvPTournamentParameter& tournament) {
        _eventParam = &event;
        _tierParams = tournament.GetTierParameter(_tierNumber);
        GetObject().SetActive(_tierParams && _tierParams->Stage);
        if (!GetObject().IsActive()) return;
        const bool cupReceived = TierWon(event.EventId) >= _tierNumber;
        _tierLabel->Format(_tierNumber);
        _cup->RenderPvPTourCup(_tierParams->Cup);
        _cupGlowStyle->UpdateStyle(_tierNumber);
        _wonMark->SetActive(cupReceived);
        _proDifficulty->Format(GetCurrentDifficulty(*_tierParams));
        _rewardBox->Init(GetAllStageRewards(*_tierParams->Stage, cupReceived), RewardBox::Packs::Shown);
        _joinButtonLabel->Format(GetResourceIconBig(vamra::TICKET), _tierParams->EntryPrice());
        SetLockState(Game::State().PvPTournamentManager().GetTierForEvent(event.EventId) >= _tierNumber);
        _hintCreator->Data.EventParam = &event;
        _hintCreator->Data.TierParams = _tierParams;
        _hintCreator->Data.TourParam = &tournament;
    }

private:
    // The first win of a tier brings its one-time reward in place of the final's.
    static std::vector<tables::ResourcesParameter> GetAllStageRewards(const tables::PvPTournamentStageParameter& stages,
                                                                      bool cupReceived) {
        std::vector<tables::ResourcesParameter> all;
        for (const auto& prize : stages.Rounds) {
            if (prize.Round == 0 && !cupReceived) continue;
            for (const auto& reward : RewardsWithMultiplier(prize, PvPTournamentManager::HappyTimeMultiplier()))
                AddUp(all, reward);
        }
        if (const auto* once = CurrentOneTimeReward(stages); once && !cupReceived) all.push_back(*once);
        return all;
    }

    void SetLockState(bool unlocked) {
        constexpr float LOCKED_ALPHA = .5f;
        _lockTierLabel->Format(_tierNumber - 1);
        _lockIcon->SetActive(!unlocked);
        _proDifficulty->GetObject().SetActive(unlocked);
        _joinButton->SetActive(unlocked);
        _tierLabelStyle->UpdateStyle(unlocked ? _tierNumber : 0);
        _canvasGroup->SetAlpha(unlocked ? 1 : LOCKED_ALPHA);
    }

    void OnButtonClick() {
        TournamentEntry::Join(_eventParam->EventId, _eventParam->TournamentId, _tierNumber, _tierParams->EntryPrice());
    }

    int _tierNumber = 1;
    Weak<TovikUIText> _tierLabel, _proDifficulty, _joinButtonLabel, _lockTierLabel;
    Weak<UIColorStyle> _tierLabelStyle, _cupGlowStyle;
    Weak<Cup3DRender> _cup;
    Weak<RewardBox> _rewardBox;
    Weak<Object> _joinButton, _lockIcon, _wonMark;
    Weak<CanvasGroup> _canvasGroup;
    Weak<PvPTournamentRewardsHintCreator> _hintCreator;
    const tables::TournamentEventParam* _eventParam = nullptr;
    const tables::PvPTournamentTiersParameter* _tierParams = nullptr;
};

// The tiers of a running tournament. Its argument is the const tables::TournamentEventParam*.
class TournamentTierSelectPopup : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_header, _ticketCountlbl, _timerlbl, _tierList, _happyHoursText, _happyHoursGlow);
    }
    void ReOpen(const WindowArgs& args) override { Open(args); }
    void Open(const WindowArgs& args) override {
        BasePopupWindow::Open(args);
        _eventParam = args.Get<const tables::TournamentEventParam*>(0);
        _tourParam = Game::Parameters().PvPTournamentParameters.GetTournamentParameters(_eventParam->TournamentId);
        if (!_tourParam) return Close(true);
        _header->SetAlias(_tourParam->Name);
        EventManager::AddEventListener(InGameEvent::TicketCountChange, this,
                                       &TournamentTierSelectPopup::OnTicketCountChange);
        Game::Routiner().AddOnTimerTick(this, &TournamentTierSelectPopup::OnTimerTick);
        _wasHappyTime.reset();
        OnTicketCountChange();
        OnTimerTick();
    }
    void Close(bool removeFromStack) override {
        Game::Routiner().RemoveOnTimerTick(this);
        EventManager::RemoveEventListeners(this);
        BasePopupWindow::Close(removeFromStack);
    }

private:
    void OnTicketCountChange() {
        _ticketCountlbl->Format(GetResourceIconBig(vamra::TICKET), Game::State().GetResourceCount(vamra::TICKET));
    }

    void OnTimerTick() {
        UpdateHappyTime(PvPTournamentManager::IsHappyTime());
        const int64_t left = _eventParam->TimeToEnd(GetTovikTimeMs());
        _timerlbl->Format(DurationText(left));
        if (left < 0) Close(true);
    }

    void UpdateHappyTime(bool happyTime) {
        if (std::exchange(_wasHappyTime, happyTime) != happyTime)  // The prizes change with it.
            for (const auto& card : _tierList) card->Init(*_eventParam, *_tourParam);
        const std::optional<int64_t> seconds =
            happyTime ? PvPTournamentManager::GetCurrentHappyTimeEnd() : PvPTournamentManager::GetNextHappyTimeStart();
        _happyHoursGlow->SetActive(happyTime);
        _happyHoursText->GetObject().SetActive(seconds.has_value());
        _happyHoursText->SetAlias(happyTime ? "happy_time_timer" : "happy_time_start_timer");
        _happyHoursText->Format(
            DurationText(seconds.value_or(0)),
            std::lround(100 * (Game::Parameters().PvPTournamentParameters.Options.HappyTimeCoef - 1)));
    }

    Weak<TovikUIText> _header, _ticketCountlbl, _timerlbl, _happyHoursText;
    Weak<Object> _happyHoursGlow;
    std::vector<Weak<TournamentTierCardItem>> _tierList;
    const tables::TournamentEventParam* _eventParam = nullptr;
    const tables::PvPTournamentParameter* _tourParam = nullptr;
    std::optional<bool> _wasHappyTime;
};

const Components<TournamentTierCardItem, TournamentTierSelectPopup> registeredTierPopup;

}  // namespace
}  // namespace client
