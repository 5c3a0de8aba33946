#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Component.h"

#include <functional>

namespace platform {
class Animator;
}

namespace client {

class TeamInfoUI;
class TovikUIText;

// The panel before each time: both sides, how they play, and their chances once the time is generated. It stands before
// the view until that can be seen.
class PreTimeInfo : public Component {
public:
    void Describe(Description& d) override;
    void OnDisable() override;

    // With `disableCloseTimer` it stays until StartCloseTimer.
    void Show(bool disableCloseTimer, bool playOpenAnimation, std::function<void()> onHide);
    void StartCloseTimer(bool fast);  // Only the first call after Show counts.
    void UpdateChances();

private:
    void UpdateTeamInfo();
    void OnOpponentReadyTimerTick();
    void EndWaiting();
    Task CloseAfter(float seconds);
    void Close();
    void BackgroundClick();
    void OnCloseAnimationEnd();

    Weak<Animator> _animator;
    Weak<TeamInfoUI> _playerTeamInfoUI, _opponentTeamInfoUI;
    Weak<TovikUIText> _opponentWaitTimerLabel, _chanceLbl, _timeName, _competition;
    Weak<Object> _chances;
    Weak<RectTransform> _playerShare, _opponentShare;
    float _closeSpeed = 2, _showTimeBeforeClose = 4;
    bool _closeTimerStart = false;  // From then on a tap closes it.
    std::function<void()> _onHide;
};

}  // namespace client
