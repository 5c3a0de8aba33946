#include "matchui/timeline/ViewerPlayerController.h"

#include "app/Game.h"
#include "matchui/MatchSides.h"
#include "model/GameState.h"
#include "platform/scene/World.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Slider.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/SmallWidgets.h"
#include "viewer/playback/ViewerController.h"

namespace client {

namespace {
constexpr float TIME_TO_HIDE = 3;
constexpr int FRAME_DELTA = 25;  // A marker leads to the run-up of its event.

// The band around the line. Playback stands still while it is pressed, and follows the pointer.
class TapZoneListener : public Component,
                        public PointerDownHandler,
                        public PotentialDragHandler,
                        public DragHandler,
                        public PointerUpHandler {
public:
    void Describe(Description& d) override { d.FIELDS(_slider, _viewerPlayer, _timeHint, _timeHintFadeDuration); }

    void OnPointerDown(PointerEventData& data) override {
        if (data.button != PointerButton::LEFT) return;
        CurrentMatch().SetPause(true);
        StopTweens(*this);
        _timeHint->SetAlpha(1);
        OnDrag(data);
    }

    void OnInitializePotentialDrag(PointerEventData& data) override { data.usesThreshold = false; }

    void OnDrag(PointerEventData& data) override {
        if (data.button != PointerButton::LEFT) return;
        _slider->OnDrag(data);
        _viewerPlayer->ShowTimeHint();
        _viewerPlayer->ResetTimer();
    }

    void OnPointerUp(PointerEventData& data) override {
        if (data.button != PointerButton::LEFT) return;
        CurrentMatch().SetPause(false);
        StartTween(*this, FadeTo(*_timeHint, 0, _timeHintFadeDuration));
        _viewerPlayer->ResetTimer();
    }

private:
    Weak<Slider> _slider;
    Weak<ViewerPlayerController> _viewerPlayer;
    Weak<CanvasGroup> _timeHint;
    float _timeHintFadeDuration = 1;
};

const Components<TapZoneListener, ViewerPlayerController> registeredViewerPlayerController;
}  // namespace

void ViewerPlayerController::Describe(Description& d) {
    TimelineController::Describe(d);
    d.FIELDS(_timeLineTween, _replayButtons, _playIcon, _pauseIcon, _timeHintLbl,
             &ViewerPlayerController::OnPlayButtonClick, &ViewerPlayerController::OnSkipButtonClick);
}

void ViewerPlayerController::Initialize(const Match& match) {
    GetObject().SetActive(match.IsReplayMatch() || Game::State().CheatsOn());
    _replayButtons->SetActive(match.IsReplayMatch());
    _timeSlider->OnValueChanged.Add(this, &ViewerPlayerController::OnValueChange);
}

void ViewerPlayerController::Update() {
    if (_isShowed && !_paused && (_timeToHideCounter += GetWorld().clock.Delta()) >= TIME_TO_HIDE) Hide();
}

void ViewerPlayerController::SetPaused(bool paused) {
    _paused = paused;
    _playIcon->SetActive(paused);
    _pauseIcon->SetActive(!paused);
}

void ViewerPlayerController::Show() {
    ResetTimer();
    if (!std::exchange(_isShowed, true)) _timeLineTween->PlayBackward();
}

void ViewerPlayerController::Hide() {
    if (std::exchange(_isShowed, false)) _timeLineTween->PlayForward();
}

void ViewerPlayerController::ShowTimeHint() {
    if (const Frame3d* frame = CurrentMatch().GetFrame(static_cast<int>(_timeSlider->Value())))
        _timeHintLbl->SetText(ClockText(frame->CurrentTime, frame->AdditionalTime));
}

void ViewerPlayerController::OnValueChange(float frame) {
    OnJump.Raise();
    OnRewind.Raise(static_cast<int>(frame));
}

void ViewerPlayerController::OnMarkerClick(int frame) {
    OnJump.Raise();
    CurrentMatch().RewindOn(std::max(frame - FRAME_DELTA, 0), true);
    ResetTimer();
}

void ViewerPlayerController::OnPlayButtonClick() {
    CurrentMatch().SetPause(!CurrentMatch().Pause());
    ResetTimer();
}

void ViewerPlayerController::OnSkipButtonClick() {
    ViewerController::Current()->Skip();
    CurrentMatch().SetPause(false);
    Hide();
}

}  // namespace client
