#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "engine/core/TimeRecord.h"
#include "matchui/MatchSides.h"
#include "matchui/TeamBadge.h"
#include "matchui/overlay/FakeButtonController.h"
#include "matchui/overlay/MatchEventContainer.h"
#include "matchui/overlay/PreTimeInfo.h"
#include "matchui/timeline/ViewerPlayerController.h"
#include "model/Tutorial.h"
#include "platform/animation/Animator.h"
#include "ui/SharedFlows.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/WindowsManager.h"
#include "viewer/frames/Frame2d.h"
#include "viewer/playback/MasterPuppeteer.h"
#include "viewer/playback/MatchOverlay.h"
#include "viewer/playback/ViewerController.h"

namespace client {
namespace {

// What lies over the pitch. It shows the frames that the viewer hands it, and never moves playback on by itself.
class MatchUiController : public MatchOverlay {
public:
    void Describe(Description& d) override;

    void Initialize(Match& match) override;
    void UpdateUI(const Frame2d& from, const Frame2d& to, float bias, bool force) override;
    void UpdateChances() override { _preTimeInfo->UpdateChances(); }
    void SetPaused(bool paused) override;
    void ShowPreTimeInfo(bool disableCloseTimer, bool playOpenAnimation) override;
    void HideMatchUI() override;

    void SetupTimeline(int total, const engine::TimeRecord& time) override { ViewerPlayer->SetupTimeline(total, time); }
    void UpdateTimeline(int currentFrame) override { ViewerPlayer->UpdateTimeline(currentFrame); }
    void HideTimeline() override { ViewerPlayer->Hide(); }

private:
    void UpdateAppearance(const BaseTeam& player, const BaseTeam& opponent);
    static Task WaitForView();
    void ShowMatchUI();
    void SetShowed(bool showed);
    void PvPOpponentReady();
    void UpdateEvents(const Frame2d& from, const Frame2d& to, float bias);
    void UpdateBoards(const engine::Frame& frame);
    static void AnimateEvent(Animator& animator, std::optional<float> normalizedTime);
    static void SetPenaltyAttempts(const std::vector<bool>& attempts, const std::vector<Weak<UIColorStyle>>& circles);
    static void SetCards(int cardsCount, const std::vector<Weak<Object>>& cards);

    void OnPlayerTeamClick() { ShowManagerProfile(CurrentMatch().PlayerTeam().ProfileID, true); }
    void OnOpponentTeamClick();
    void OnBlankSpaceClick();
    void OnSkipClick();

    Weak<TovikUIText> _scoresLabel, _penaltyScoresLabel, _timerLabel, _timeInfoEventText;
    Weak<Object> _penaltyBoard, _scoreBoard, _loudspeaker, _settings, _skipButton, _pauseLayout, _replayMark;
    Weak<TovikUIToggle> _statisticToggle;
    Weak<Animator> _goalAnimator, _opponentGoalAnimator, _timeInfoAnimator;
    std::vector<Weak<Object>> _playerRedCards, _opponentRedCards;
    std::vector<Weak<UIColorStyle>> _playerAttempts, _opponentAttempts;
    Weak<TeamBadge> _playerTeam, _opponentTeam;
    Weak<PreTimeInfo> _preTimeInfo;
    Weak<FakeButtonController> _fakeButtonController;
    std::vector<Weak<MatchEventContainer>> _plates;
    Weak<ViewerPlayerController> ViewerPlayer;

    SidePair _score{-1, -1};
    bool _isPenalty = false, _showLoudspeaker = false, _isShowed = true, _isPause = false;
};
const Registered<MatchUiController> registeredMatchUiController("MatchUiController");

void MatchUiController::Describe(Description& d) {
    d.FIELDS(_scoresLabel, _penaltyScoresLabel, _timerLabel, _penaltyBoard, _scoreBoard, _loudspeaker, _settings,
             _skipButton, _pauseLayout, _replayMark, _statisticToggle, _timeInfoEventText, _goalAnimator,
             _opponentGoalAnimator, _timeInfoAnimator, _playerRedCards, _opponentRedCards, _playerAttempts,
             _opponentAttempts, _playerTeam, _opponentTeam, _preTimeInfo, _plates, _fakeButtonController, ViewerPlayer,
             &MatchUiController::OnPlayerTeamClick, &MatchUiController::OnOpponentTeamClick,
             &MatchUiController::OnBlankSpaceClick, &MatchUiController::OnSkipClick);
}

void MatchUiController::Initialize(Match& match) {
    if (!match.OpponentTeam()) return GetObject().SetActive(false);
    const bool isLive = !match.IsReplayMatch();
    if (isLive) Game::ServerEventSystem().Add(ServerCmd::PvpStartViewEvent, this, &MatchUiController::PvPOpponentReady);
    _showLoudspeaker = match.IsPvPMatchType() && isLive;
    _fakeButtonController->GetObject().SetActive(IsTutorialComplete() && isLive);
    UpdateAppearance(match.PlayerTeam(), *match.OpponentTeam());
    ViewerPlayer->Initialize(match);
    ViewerPlayer->OnRewind.Do(this, [this](int frame) { OnRewind.Raise(frame); });
    for (const auto& plates : _plates) {
        ViewerPlayer->OnJump.Add(plates.Get(), &MatchEventContainer::Clear);
        if (ViewerPlayer->GetObject().IsActive())
            plates->Transform().SetLocalPosition(plates->Transform().LocalPosition() +
                                                 vec3(0, ViewerPlayer->Transform().Size().y, 0));
    }

    const bool isRunning = match.Restoring() == RestoreType::InTime && !match.NeedSendStartRequestInRestore();
    // This overlay is switched off with the match's end, which may come at once.
    if (isRunning) GetWorld().tasks.Start(ViewerController::Current(), WaitForView());
    isRunning || match.Restoring() == RestoreType::InHalfTimeBuilder ? HideMatchUI() : ShowPreTimeInfo(isLive, isLive);
}

// Who comes back into a running time has no panel before him while the stadium is put up.
Task MatchUiController::WaitForView() {
    if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Logo);
    co_await Until([] { return ViewerController::Current()->Puppeteer().IsReady(); });
    if (Game::Preloader) Game::Preloader->Hide();
}

void MatchUiController::UpdateAppearance(const BaseTeam& player, const BaseTeam& opponent) {
    _playerTeam->Show(player);
    _opponentTeam->Show(opponent);
    ViewerPlayer->SetupShirt(player.GetTshirt(), opponent.GetTshirt());
}

void MatchUiController::ShowPreTimeInfo(bool disableCloseTimer, bool playOpenAnimation) {
    HideMatchUI();
    _preTimeInfo->Show(disableCloseTimer, playOpenAnimation, [this] { ShowMatchUI(); });
}

// A time may be over before its panel has gone.
void MatchUiController::HideMatchUI() {
    _preTimeInfo->GetObject().SetActive(false);
    SetShowed(false);
}

void MatchUiController::ShowMatchUI() {
    SetShowed(true);
    ViewerPlayer->Show();
    OnShowMatchUI.Raise();
}

void MatchUiController::SetShowed(bool showed) {
    _isShowed = showed;
    _scoreBoard->SetActive(showed);
    _settings->SetActive(showed);
    _loudspeaker->SetActive(showed && _showLoudspeaker);
    _skipButton->SetActive(showed && !_showLoudspeaker);
    _penaltyBoard->SetActive(showed && _isPenalty);
    _replayMark->SetActive(showed && CurrentMatch().IsReplayMatch());
    for (const auto& plates : _plates) plates->SetShown(showed);
    if (showed) return;
    _pauseLayout->SetActive(false);
    _fakeButtonController->Hide();
}

void MatchUiController::PvPOpponentReady() {
    if (!_preTimeInfo->GetObject().IsActive()) return;
    _preTimeInfo->StartCloseTimer(CurrentMatch().CurrentTimeNumber() == engine::TimeNumber::PENALTY_SHOOTOUT);
}

void MatchUiController::SetPaused(bool paused) {
    if (std::exchange(_isPause, paused) == paused || !GetObject().IsActive()) return;
    ViewerPlayer->SetPaused(paused);
    _pauseLayout->SetActive(paused && _isShowed && CurrentMatch().IsReplayMatch());
    // After a restart the server's word to begin may have come before this scene.
    if (!paused && !_isShowed) _preTimeInfo->GetObject().IsActive() ? PvPOpponentReady() : ShowMatchUI();
}

void MatchUiController::UpdateUI(const Frame2d& from, const Frame2d& to, float bias, bool force) {
    UpdateEvents(from, to, bias);
    if (!_isShowed && !force) return;
    UpdateBoards(*from.FrameSource);
    const bool mayShout = from.IsPlayableFrame && _isShowed && !_isPenalty;
    mayShout ? _fakeButtonController->Show() : _fakeButtonController->Hide();

    const float seconds = std::lerp(static_cast<float>(from.CurrentTime), static_cast<float>(to.CurrentTime), bias);
    _timerLabel->SetText(ClockText(static_cast<int>(seconds), from.AdditionalTime));
    _statisticToggle->SetToggleEnabled(from.IsPlayableFrame && !_isPenalty);
}

void MatchUiController::UpdateBoards(const engine::Frame& frame) {
    const ShownScore score = ScoreOf(frame);
    if (score.shootOut) Game::WindowsManager().CloseWindows(false);  // Nothing lies over the kicks.
    _isPenalty = score.shootOut.has_value();
    _penaltyBoard->SetActive(_isPenalty && _isShowed);
    _timerLabel->GetObject().Parent()->SetActive(!_isPenalty);
    if (_isPenalty) {
        const auto& kicks = static_cast<const engine::PenaltyShootoutFrame&>(frame);
        const bool isHome = UserSide() == engine::TeamType::HOME;
        _penaltyScoresLabel->SetText(Format("{0} - {1}", score.shootOut->user, score.shootOut->opponent));
        SetPenaltyAttempts(isHome ? kicks.homeTeamAttempts : kicks.guestTeamAttempts, _playerAttempts);
        SetPenaltyAttempts(isHome ? kicks.guestTeamAttempts : kicks.homeTeamAttempts, _opponentAttempts);
    }
    const SidePair sentOff = FromUserSide(frame.redCards);
    SetCards(sentOff.user, _playerRedCards);
    SetCards(sentOff.opponent, _opponentRedCards);
    if (std::exchange(_score, score.goals) != score.goals)
        _scoresLabel->SetText(Format("{0} - {1}", _score.user, _score.opponent));
}

// The banners follow the playback position: they freeze with a pause, and run backwards with a rewind.
void MatchUiController::UpdateEvents(const Frame2d& from, const Frame2d& to, float bias) {
    std::optional<float> timeInfo, goal, opponentGoal;
    for (const GameFrameEvent& event : from.Events) {
        const auto next = std::ranges::find(to.Events, event.ID, &GameFrameEvent::ID);
        if (next == to.Events.end() || !_isShowed) continue;
        const float progress = std::lerp(event.Progress, next->Progress, bias);
        if (event.Type == GameFrameEventType::TIME_INFO) {
            _timeInfoEventText->SetAlias(std::get<std::string>(event.Data));
            timeInfo = progress;
        } else if (event.Type == GameFrameEventType::GOAL) {
            (std::get<bool>(event.Data) ? goal : opponentGoal) = progress;
        }
    }
    AnimateEvent(*_timeInfoAnimator, timeInfo);
    AnimateEvent(*_goalAnimator, goal);
    AnimateEvent(*_opponentGoalAnimator, opponentGoal);
}

void MatchUiController::AnimateEvent(Animator& animator, std::optional<float> normalizedTime) {
    animator.GetObject().SetActive(normalizedTime.has_value());
    if (!normalizedTime) return;
    animator.Play("Show", *normalizedTime);
    animator.Advance(0);
}

// A full row stays until the next kick begins a new one.
void MatchUiController::SetPenaltyAttempts(const std::vector<bool>& attempts,
                                           const std::vector<Weak<UIColorStyle>>& circles) {
    enum { EMPTY, MISSED, SCORED };
    size_t kick = attempts.empty() ? 0 : (attempts.size() - 1) / circles.size() * circles.size();
    for (const auto& circle : circles) {
        circle->UpdateStyle(kick >= attempts.size() ? EMPTY : attempts[kick] ? SCORED : MISSED);
        ++kick;
    }
}

void MatchUiController::SetCards(int cardsCount, const std::vector<Weak<Object>>& cards) {
    for (int i = 0; const auto& card : cards) card->SetActive(i++ < cardsCount);
}

void MatchUiController::OnOpponentTeamClick() {
    if (CurrentMatch().Type() != MatchType::PvEWorldTour) ShowManagerProfile(TeamOf(OpponentSide()).ProfileID, true);
}

void MatchUiController::OnBlankSpaceClick() {
    if (_isShowed) ViewerPlayer->FlipFlopShow();
}

void MatchUiController::OnSkipClick() {
    ViewerController::Current()->Skip();
    if (CurrentMatch().IsReplayMatch()) CurrentMatch().SetPause(false);
}

}  // namespace
}  // namespace client
