#pragma once

#include "matchui/timeline/TimelineController.h"

namespace client {

class Match;
class TovikUIText;
class TweenPosition;

// The controls of a replay: its timeline to scrub on, pause, and the jump to its end. They slide away when they are
// left alone. A live match has them only with cheats.
class ViewerPlayerController : public TimelineController {
public:
    void Describe(Description& d) override;
    void Update() override;

    void Initialize(const Match& match);
    void SetPaused(bool paused);
    void Show();
    void Hide();
    void FlipFlopShow() { _isShowed ? Hide() : Show(); }
    void ResetTimer() { _timeToHideCounter = 0; }
    void ShowTimeHint();  // Of where the slider stands.

    Event<int> OnRewind;
    Event<> OnJump;  // By any of the controls.

private:
    void OnMarkerClick(int frame) override;
    void OnValueChange(float frame);
    void OnPlayButtonClick();
    void OnSkipButtonClick();

    Weak<TweenPosition> _timeLineTween;
    Weak<Object> _replayButtons, _playIcon, _pauseIcon;
    Weak<TovikUIText> _timeHintLbl;
    float _timeToHideCounter = 0;
    bool _isShowed = false, _paused = false;
};

}  // namespace client
