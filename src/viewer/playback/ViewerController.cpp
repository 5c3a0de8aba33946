#include "viewer/playback/ViewerController.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/assets/SceneLoader.h"
#include "engine/core/TimeRecord.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "match/TimeGeneration.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/TutorialController.h"
#include "platform/input/Input.h"
#include "platform/scene/Application.h"
#include "platform/ui/Image.h"
#include "ui/sound/SoundManager.h"
#include "ui/windows/WindowsManager.h"
#include "viewer/playback/CameraManager.h"
#include "viewer/playback/MasterPuppeteer.h"
#include "viewer/playback/MatchOverlay.h"
#include "viewer/post/PostProcessor2d.h"
#include "viewer/post/PostProcessor3d.h"
#include "viewer/stadium/Catalogue.h"

namespace client {

namespace {
const Registered<ViewerController> registeredViewerController("ViewerController");
constexpr int MOST_FRAMES_HEARD_LATE = 10;  // After a longer stall their sounds would all come at once.
constexpr int FRAMES_OF_A_FADE = 4;

Match& TheMatch() { return Game::Match(); }
}  // namespace

ViewerController::ViewerController()
    : _timeController(
          static_cast<int>(FRAMES_PER_SECOND), [] { TheMatch().ShowMatchStatistics(); }, [this] { OnTimeEnd(); }) {}
ViewerController::~ViewerController() = default;

void ViewerController::Describe(Description& d) {
    d.FIELDS(_puppeteer2d, _puppeteer3d, _uiController);
    d("_fade", _fade).Optional("_cameraManManager", _cameraManManager)("_rewindFrameCnt", _rewindFrameCnt);
}

void ViewerController::Awake() {
    _current = this;
    _eventTimings = ViewerTimings::Load();
    _uiController->GetObject().SetActive(false);  // The scene's first picture is drawn before anything is filled in.
}

void ViewerController::Start() {
    if (!Game::Inited()) return SetEnabled(false);
    if (Game::SoundManager) Game::SoundManager->PlayBgSound(false);
    _uiController->GetObject().SetActive(true);
    _uiController->Initialize(TheMatch());
    _uiController->OnShowMatchUI.Do(this, [] { Tutor().OnShowMatchUI(); });
    _uiController->OnRewind.Do(this, [this](int frame) { RewindOn(frame, false); });
    SetPause(true);
    ToggleMatchView();
    EventManager::AddEventListener(InGameEvent::MainScreenShown, this, &ViewerController::OnMainScreenShow);
    EventManager::AddEventListener(InGameEvent::MainScreenHide, this, &ViewerController::OnMainScreenHide);
    TheMatch().OnViewerReadyToGenerate(*this);
}

void ViewerController::ProcessFrames(const std::shared_ptr<const engine::TimeRecord>& time) {
    Match& match = TheMatch();
    _times.push_back(time);
    Puppeteer().InitPlayers(*time);
    Puppeteer().ParseEvents(time->Stats.GameEvents);

    const auto userTeam = match.OpponentTeam()->IsGuest() ? engine::TeamType::HOME : engine::TeamType::GUEST;
    PostProcessor2d postProcessor2d(_eventTimings, static_cast<int>(FRAMES_PER_SECOND));
    if (!_postProcessor3d) _postProcessor3d = std::make_unique<PostProcessor3d>(FootballerCatalogue(), MatchEngine());
    AppendFrames(_postProcessor3d->PostProcess(postProcessor2d.PostProcess(*time, {userTeam, match.IsItLastTime()}),
                                               CurrentCountFrames()));
    StartTask(GiveMemoryBack());

    match.OnViewerReadyToShowMatch();
    _uiController->SetupTimeline(CurrentCountFrames(), *time);
    ForceUpdateUI();
}

// Whoever has watched up to the break sees the next kick-off behind its panel. A replay fades from one to the other.
void ViewerController::AppendFrames(Frames3d frames) {
    const int first = CurrentCountFrames();
    const bool isAtBreak = _timeController.IsAtEnd();
    std::ranges::move(frames, std::back_inserter(_gameFrames));
    _timeController.Initialize(CurrentCountFrames(), _eventTimings.StatisticsShowOffset);
    if (isAtBreak) _timeController.RewindOn(first);
    if (first == 0 || !TheMatch().IsReplayMatch()) return;
    for (int step = 0; step < FRAMES_OF_A_FADE; ++step)
        for (const int frame : {first - 1 - step, first + step})
            if (GetFrame(frame)) _gameFrames[frame].FadeAlpha = 1 - static_cast<float>(step) / FRAMES_OF_A_FADE;
}

const Frame3d* ViewerController::GetFrame(int frameNumber) const {
    return frameNumber >= 0 && frameNumber < CurrentCountFrames() ? &_gameFrames[frameNumber] : nullptr;
}

void ViewerController::Update() {
    if (_gameFrames.empty() || !Game::Inited()) return;
    OnDebugKeys();
    if (!_pause && Puppeteer().IsReady()) {
        Play();
    } else if (_timeController.Time() != _shownTime) {
        ShowScene(true);
    }
    UpdateStatisticsWindow();
}

void ViewerController::OnDebugKeys() {
    const Input& input = GetWorld().Shared<Input>();
    if (!Game::State().CheatsOn() || TheMatch().Type() == MatchType::PvPTournament || input.wantsText) return;
    if (input.WentDown(Key::LEFT))
        _timeController.Rewind(-_rewindFrameCnt);
    else if (input.WentDown(Key::RIGHT))
        _timeController.Rewind(_rewindFrameCnt);
    else if (input.WentDown(Key::SPACE))
        FlipPause();
}

// A minimised game goes on running frames, so an absence needs no making up for.
void ViewerController::Play() {
    const bool hasJumped = _timeController.Time() != _shownTime;
    const int before = CurrentFrame();
    _timeController.Update(GetWorld().clock.Delta());
    if (!_timeController.IsAtEnd()) GetWorld().Shared<Application>().KeepAwake();
    ShowScene(hasJumped);
    // A slow picture may span several frames; no goal among them must be lost.
    for (int frame = std::max(before, CurrentFrame() - MOST_FRAMES_HEARD_LATE); frame <= CurrentFrame(); ++frame)
        _eventObserver.Update(*_gameFrames[frame].FrameSource, frame);
}

void ViewerController::ShowScene(bool hasJumped) {
    const Playhead at{_gameFrames, CurrentFrame(), _timeController.FrameBias(), hasJumped};
    const Frame3d &from = at.From(), &to = at.To();
    MasterPuppeteer& puppeteer = Puppeteer();
    CameraManager& camera = puppeteer.GetCamera();
    puppeteer.Show(at);

    // The 2D view has no fades, and its camera glides.
    bool wasCut = false;
    for (int frame = _shownFrame + 1; Is3d() && !hasJumped && frame <= at.frameIndex; ++frame)
        wasCut |= _gameFrames[frame].IsFadeOut;
    if (hasJumped || wasCut) camera.Snap();
    _shownTime = _timeController.Time();
    _shownFrame = at.frameIndex;

    const float dark = Is3d() ? std::lerp(from.FadeAlpha, to.FadeAlpha, at.bias) : 0;
    _fade->GetObject().SetActive(dark > 0);
    _fade->SetTint(Color().WithAlpha(dark));
    if (Game::SoundManager)
        Game::SoundManager->SetAmbientVolume(std::lerp(from.AmbientVolume, to.AmbientVolume, at.bias));
    OnWatchersSpeed.Raise(std::lerp(from.WatchersSpeed, to.WatchersSpeed, at.bias));
    if (_cameraManManager && Is3d()) _cameraManManager->LookAt(*puppeteer.Ball());
    _uiController->UpdateUI(from, to, at.bias, false);
    _uiController->UpdateTimeline(at.frameIndex);
}

void ViewerController::UpdateStatisticsWindow() {
    const int frame = CurrentFrame();
    if (frame == _lastFrameUpdateStats) return;
    const auto window = Game::WindowsManager().GetActiveWindow<IMatchStatistics>(PrefabNames::MatchStatisticWindow);
    if (!window) return;
    if (!window->IsPostTimeStats() && !_gameFrames[_timeController.NextFrame()].IsPlayableFrame)
        return window->CloseByCross();
    window->UpdateUi(frame, _gameFrames[frame]);
    _lastFrameUpdateStats = frame;
}

void ViewerController::ForceUpdateUI() {
    if (_gameFrames.empty()) return;
    const Frame3d &from = _gameFrames[CurrentFrame()], &to = _gameFrames[_timeController.NextFrame()];
    _uiController->UpdateUI(from, to, _timeController.FrameBias(), true);
    _uiController->UpdateTimeline(CurrentFrame());
    _uiController->UpdateChances();
}

void ViewerController::SetPause(bool pause) {
    _pause = pause;
    _uiController->SetPaused(pause);
}

void ViewerController::RewindOn(int frame, bool resetPauseIfNeed) {
    _timeController.RewindOn(frame);
    if (resetPauseIfNeed) SetPause(false);
}

void ViewerController::OnTimeEnd() {
    SetPause(true);
    _uiController->HideTimeline();
    if (TheMatch().IsItLastTime()) OnMatchEnd();
    TheMatch().OnViewerTimeEnded();
}

void ViewerController::OnTimeStart() { _uiController->ShowPreTimeInfo(true, false); }

void ViewerController::OnMatchEnd() { _uiController->GetObject().SetActive(false); }

void ViewerController::HideMatchUI() { _uiController->HideMatchUI(); }

bool ViewerController::Is3d() const { return _puppeteer3d->GetObject().IsActive(); }
MasterPuppeteer& ViewerController::Puppeteer() const { return Is3d() ? *_puppeteer3d : *_puppeteer2d; }

// A view makes its figures only when it is first looked at.
void ViewerController::ToggleMatchView() {
    const bool is3d = Game::Settings().MatchView3D();
    Log(LogLevel::Info, is3d ? "The match is shown in 3D" : "The match is shown in 2D");
    _puppeteer3d->GetObject().SetActive(is3d);
    _puppeteer2d->GetObject().SetActive(!is3d);
    SetCameraActive(_camerasOn);
    Puppeteer().GetCamera().Snap();
    if (_times.empty()) return;
    for (const auto& time : _times) Puppeteer().InitPlayers(*time);
    Puppeteer().ParseEvents(_times.back()->Stats.GameEvents);
    ShowScene(true);
}

void ViewerController::SetCameraActive(bool enable) {
    _camerasOn = enable;
    Puppeteer().GetCamera().GetObject().SetActive(enable);
}

}  // namespace client
