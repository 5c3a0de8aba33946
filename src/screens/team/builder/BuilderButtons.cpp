#include "screens/team/builder/BuilderButtons.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "match/Match.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/TopParametersController.h"
#include "model/competitions/DivisionManagers.h"
#include "model/squad/AutoSchemesCombination.h"
#include "screens/team/builder/BuilderSounds.h"
#include "screens/team/builder/TeamBuilder.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/sound/SoundPlayers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/Controls.h"
#include "ui/windows/WindowsManager.h"

#include <tournament.pb.h>

namespace client {

// What one button says and does.
class IBtnBehaviour : public Target {
public:
    using Sound = ResourceNames BuilderButtonsSoundData::*;
    IBtnBehaviour(TeamBuilder& builder, WindowButton& button, WindowButtonType type, Sound sound)
        : _teamBuilder(builder), _btn(button) {
        button.SetButtonType(type);
        if (auto* player = button.Get<ButtonSoundPlayer>())
            player->SetSound((*Weak(builder.Get<BuilderButtonsSoundData>())).*sound);
        button.OnClick.Add(this, &IBtnBehaviour::OnClick);
    }

    virtual void Invoke() = 0;
    virtual void UpdateState() = 0;
    void Destroy() {
        _btn.OnClick.RemoveAll(this);
        Game::Routiner().RemoveOnTimerTick(this);
        Game::ServerEventSystem().Remove(this);
        EventManager::RemoveEventListeners(this);
    }

protected:
    Formation& Lineup() const { return _teamBuilder.CurrentFormation(); }
    void TickEverySecond() { Game::Routiner().AddOnTimerTick(this, &IBtnBehaviour::OnTick); }
    virtual void OnTimerTick() { UpdateState(); }

    void Show(const char* key, bool enabled = true) {
        _btn.SetButtonEnabled(enabled);
        _btn.Label()->SetAlias(key);
    }
    void ShowSaved(bool saved) { Show(saved ? "saved" : "save", !saved); }
    void ShowCountdown(const char* key, int64_t seconds) {
        Show(key);
        _btn.Label()->Format(DurationText(seconds));
    }
    // False when the lineup is complete.
    bool ShowIncomplete() {
        if (Lineup().IsValidPlayersOnField()) return false;
        _btn.SetDisabledInteractable();
        _btn.Label()->SetText(Format("{0} / {1}", Lineup().PlayersOnField().size(), Lineup().MaxPlayersCount));
        return true;
    }
    bool RefuseIncomplete() const {
        if (Lineup().IsValidPlayersOnField()) return false;
        WindowsManager::OpenPopup(Lineup().GKOnFieldCheck() ? "not_full_txt" : "gk_empty_txt", {},
                                  {.openSound = ResourceNames::Click2Sound});
        return true;
    }

    TeamBuilder& _teamBuilder;
    WindowButton& _btn;

private:
    void OnClick() { Invoke(); }
    void OnTick() { OnTimerTick(); }
};

namespace {

bool IsTabEqual(BuilderTabType tab, const Formation& one, const Formation& other) {
    if (tab == BuilderTabType::Tactics) return protocol::Equal(one.Strategy(), other.Strategy());
    if (tab == BuilderTabType::Roles) return protocol::Equal(one.Roles(), other.Roles());
    return one.PlayersOnField().size() == other.PlayersOnField().size() &&
           std::ranges::all_of(one.PlayersOnField(), [&](const auto& entry) {
               const auto* same = protocol::Find(other.PlayersOnField(), entry.key());
               return same && same->value() == entry.value();
           });
}

bool IsLineupEqual(const Formation& one, const Formation& other) {
    using enum BuilderTabType;
    return IsTabEqual(Formation, one, other) && IsTabEqual(Tactics, one, other) && IsTabEqual(Roles, one, other);
}

class Best11ActionBehaviour : public IBtnBehaviour {
public:
    Best11ActionBehaviour(TeamBuilder& builder, WindowButton& button)
        : IBtnBehaviour(builder, button, WindowButtonType::Blue, &BuilderButtonsSoundData::AutoButtonSound) {}
    void Invoke() override {
        const BuilderTabType tab = _teamBuilder.CurrentTabType();
        if (tab == BuilderTabType::Formation) _teamBuilder.RandomizePlayerOnField();
        if (tab == BuilderTabType::Tactics) _teamBuilder.RandomizeTactic();
        if (tab == BuilderTabType::Roles) _teamBuilder.RandomizeRoles();
    }
    void UpdateState() override {
        constexpr std::array keys{"best_formation", "best_tactic", "best_roles"};
        Show(keys[static_cast<size_t>(_teamBuilder.CurrentTabType())]);
    }
};

class CancelChangesBehaviour : public IBtnBehaviour {
public:
    CancelChangesBehaviour(TeamBuilder& builder, WindowButton& button)
        : IBtnBehaviour(builder, button, WindowButtonType::Blue, &BuilderButtonsSoundData::CancelButtonSound) {}
    void Invoke() override {
        const BuilderTabType tab = _teamBuilder.CurrentTabType();
        if (tab == BuilderTabType::Formation) _teamBuilder.ResetFormation();
        if (tab == BuilderTabType::Tactics) _teamBuilder.ResetTactics();
        if (tab == BuilderTabType::Roles) _teamBuilder.ResetRoles();
    }
    void UpdateState() override {
        Show("clear_halftime_builder",
             !IsTabEqual(_teamBuilder.CurrentTabType(), Lineup(), _teamBuilder.OriginFormation()));
    }
};

class SaveFormationAction : public IBtnBehaviour {
public:
    SaveFormationAction(TeamBuilder& builder, WindowButton& button)
        : IBtnBehaviour(builder, button, WindowButtonType::Green, &BuilderButtonsSoundData::SaveButtonSound) {}
    void Invoke() override {
        if (RefuseIncomplete()) return;
        Game::State().Team().SaveFormations(&Lineup(), &Lineup());
        UpdateState();
    }
    void UpdateState() override {
        if (!ShowIncomplete()) ShowSaved(IsLineupEqual(Lineup(), *Game::State().Team().BeforeMatchFormation()));
    }
};

class StartMatchBehaviour : public IBtnBehaviour {
public:
    StartMatchBehaviour(TeamBuilder& builder, WindowButton& button,
                        Sound sound = &BuilderButtonsSoundData::StartMatchButtonSound)
        : IBtnBehaviour(builder, button, WindowButtonType::Green, sound) {}

    void Invoke() override {
        if (RefuseIncomplete() || _matchStarted) return;
        IsNonOptimal() ? OfferBestLineup() : StartMatch();
    }
    void UpdateState() override {
        if (!_matchStarted && !ShowIncomplete()) Show(_teamBuilder.IsHalfTime() ? "match_continue" : "start_match");
    }

protected:
    virtual void StartMatch() {
        if (std::exchange(_matchStarted, true)) return;
        Show("starting_match", false);
        if (_teamBuilder.StartTime() || !_teamBuilder.IsActive()) return;
        _matchStarted = false;
        UpdateState();
        RefuseIncomplete();
    }
    void StartAtDeadline() {
        Game::Routiner().RemoveOnTimerTick(this);
        StartMatch();
    }
    void ShowTimeLeft(int64_t seconds) {
        constexpr int64_t HURRY_SECONDS = 10;
        _btn.SetButtonType(seconds > HURRY_SECONDS ? WindowButtonType::Green : WindowButtonType::Red);
        if (!ShowIncomplete()) ShowCountdown("start_timer", seconds);
    }

    bool _matchStarted = false;

private:
    bool IsNonOptimal() const {
        GameState& state = Game::State();
        if (!_teamBuilder.IsBeforeMatch() || state.TopParametersController().GetPopupLeftCount() <= 0) return false;
        // Within this margin lie the lineups that the builder itself suggests.
        return state.SchemesCombination().GetBestSchemePower() - state.Team().GetTop(Lineup()) >
               Game::Parameters().GlobalParams.CurrentBest11DeltaOnField(CurrentLeague());
    }
    void OfferBestLineup() {
        Game::State().TopParametersController().OnPopupShow();
        const Weak<StartMatchBehaviour> self = this;
        const auto dialog = WindowsManager::OpenPopup<PopupDialogWindow>("non_optimal_composition", [self] {
            if (self && self->_teamBuilder.IsActive()) self->StartMatch();
        });
        if (!dialog) return;
        dialog->UseLeftBtnActionOnBack = false;  // It would undo what he has made.
        dialog->LeftButtonText().SetAlias("best_formation");
        dialog->RightButtonText().SetAlias("continue");
        dialog->OnLeftClick.Do(this, [this](PopupDialogWindow&) {
            if (_teamBuilder.IsActive()) _teamBuilder.RandomizePlayerOnField();
        });
    }
};

class StartMatchTimerBehaviour : public StartMatchBehaviour {
public:
    StartMatchTimerBehaviour(TeamBuilder& builder, WindowButton& button) : StartMatchBehaviour(builder, button) {
        TickEverySecond();
    }
    void UpdateState() override {
        if (!_matchStarted) ShowTimeLeft(SecondsLeft());
    }

private:
    static int64_t SecondsLeft() { return GetTimeToServerEndTime(Game::Match().MatchStartTime()); }
    void OnTimerTick() override { SecondsLeft() <= 0 ? StartAtDeadline() : UpdateState(); }
};

// Before a match of the championship or the champions league: saves, until the server has set the match up.
class SendDivisionFormationBehaviour : public StartMatchBehaviour {
public:
    SendDivisionFormationBehaviour(TeamBuilder& builder, WindowButton& button)
        : StartMatchBehaviour(builder, button, &BuilderButtonsSoundData::SaveButtonSound),
          _manager(*builder.Competition()), _opponentId(_manager.Division().OpponentProfileId()) {
        TickEverySecond();
    }

    void Invoke() override {
        if (IsMissed()) return LeaveMissedMatch();
        if (RefuseIncomplete()) return;
        if (IsPrepared()) return StartMatch();
        _manager.SavePreSeasonFormation(Lineup());
        UpdateState();
    }
    void UpdateState() override {
        if (_matchStarted) return;
        if (IsPrepared()) return ShowTimeLeft(_manager.Division().GetEndTime());
        if (!ShowIncomplete()) ShowSaved(IsLineupEqual(Lineup(), _teamBuilder.OriginFormation()));
    }

private:
    bool IsPrepared() const { return _manager.Division().IsPrepareForMatchTime(); }
    // The machine has slept through the kick-off, or through the whole matchday.
    bool IsMissed() const {
        constexpr int64_t OVERDUE_SECONDS = 60;
        const IDivision& division = _manager.Division();
        return !_matchStarted &&
               (division.State() != vamra::DIVISION_PLAY || division.OpponentProfileId() != _opponentId ||
                division.GetEndTime() < -OVERDUE_SECONDS);
    }
    void LeaveMissedMatch() {
        if (const auto popup = Game::WindowsManager().GetCurrentPopup()) popup->Close(true);
        Destroy();
        if (const auto popup = WindowsManager::OpenPopup("builder_kick_off_missed"))
            popup->OnClose.Do(this, [this](Window&, bool) { _teamBuilder.OnCloseButtonClick(); });
    }
    void OnTimerTick() override {
        if (IsMissed()) return LeaveMissedMatch();
        IsPrepared() && _manager.Division().GetEndTime() <= 0 ? StartAtDeadline() : UpdateState();
    }
    void StartMatch() override {
        Game::Match().SetCurrentMatchId(_manager.Division().MatchId());
        StartMatchBehaviour::StartMatch();
    }

    DivisionManager& _manager;
    std::optional<int64_t> _opponentId;
};

// Before the season of either: the first saving registers the club.
class SaveDivisionFormationBehaviour : public IBtnBehaviour {
public:
    SaveDivisionFormationBehaviour(TeamBuilder& builder, WindowButton& button)
        : IBtnBehaviour(builder, button, WindowButtonType::Green, &BuilderButtonsSoundData::SaveButtonSound),
          _manager(*builder.Competition()),
          _isChampionship(builder.BuilderType() == BuilderType::ChampionshipPreSeason) {
        TickEverySecond();
        if (_isChampionship)
            EventManager::AddEventListener(InGameEvent::ChampionshipTimeEnd, this,
                                           &SaveDivisionFormationBehaviour::OnTimeEnd);
        else
            Game::ServerEventSystem().Add(ServerCmd::ChampionsLeagueUpdatedEvent, this,
                                          &SaveDivisionFormationBehaviour::UpdateEvent);
    }

    void Invoke() override {
        if (RefuseIncomplete()) return;
        if (IsRegistered()) return SaveAndClose();
        const Weak<SaveDivisionFormationBehaviour> self = this;
        const auto dialog = WindowsManager::OpenPopup<PopupDialogWindow>("champ_formation_warning", [self] {
            if (self && self->_teamBuilder.IsActive()) self->SaveAndClose();
        });
        if (dialog) dialog->RightButtonText().SetAlias("continue");
    }
    void UpdateState() override {
        if (ShowIncomplete()) return;
        if (IsRegistered()) return ShowSaved(IsLineupEqual(Lineup(), _teamBuilder.OriginFormation()));
        const tables::Parameters& all = Game::Parameters();
        const int64_t left = _manager.Division().GetEndTime();
        if (left <= (_isChampionship ? all.ChampionshipParameters.Options.TimeoutBeforeMatchStart
                                     : all.ChampionsLeagueParameters.Options.TimeoutBeforeMatchStart))
            ShowCountdown("save_timer", left);
        else
            ShowSaved(false);
    }

private:
    bool IsRegistered() const { return _manager.Division().State() != vamra::DIVISION_NONE; }
    void SaveAndClose() {
        _manager.SavePreSeasonFormation(Lineup());
        _teamBuilder.OnCloseButtonClick();
    }
    void OnTimeEnd() {
        Destroy();
        if (const auto popup =
                WindowsManager::OpenPopup("chp_new_season_start_txt", {}, {.openSound = ResourceNames::Click2Sound}))
            popup->OnClose.Do(this, [this](Window&, bool) { _teamBuilder.Close(true); });
    }
    void UpdateEvent() {
        if (Game::State().ChampionsLeagueManager().Division().ChampionsLeagueUnlocked()) return;
        Destroy();
        ShowCLUnavailableWindow([] { Game::WindowsManager().OpenWindow(PrefabNames::MatchCentre); });
    }

    DivisionManager& _manager;
    bool _isChampionship;
};

std::unique_ptr<IBtnBehaviour> SecondBehaviour(TeamBuilder& builder, WindowButton& button) {
    if (builder.BuilderType() == BuilderType::Team) return std::make_unique<SaveFormationAction>(builder, button);
    if (builder.IsPreSeason()) return std::make_unique<SaveDivisionFormationBehaviour>(builder, button);
    if (builder.Competition()) return std::make_unique<SendDivisionFormationBehaviour>(builder, button);
    if (Game::Match().IsPvPMatchType()) return std::make_unique<StartMatchTimerBehaviour>(builder, button);
    return std::make_unique<StartMatchBehaviour>(builder, button);
}

}  // namespace

BaseBtnController::BaseBtnController() = default;
BaseBtnController::~BaseBtnController() = default;

std::unique_ptr<BaseBtnController> BaseBtnController::Create(TeamBuilder& builder, WindowButton& first,
                                                             WindowButton& second) {
    std::unique_ptr<BaseBtnController> controller(new BaseBtnController);
    if (builder.IsHalfTime())
        controller->_firstBtnBhvr = std::make_unique<CancelChangesBehaviour>(builder, first);
    else
        controller->_firstBtnBhvr = std::make_unique<Best11ActionBehaviour>(builder, first);
    controller->_secondBtnBhvr = SecondBehaviour(builder, second);
    return controller;
}

void BaseBtnController::UpdateBtnState() {
    _firstBtnBhvr->UpdateState();
    _secondBtnBhvr->UpdateState();
}

void BaseBtnController::Clear() {
    _firstBtnBhvr->Destroy();
    _secondBtnBhvr->Destroy();
}

}  // namespace client
