#include "matchui/TimedPanel.h"

#include "platform/animation/Animator.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"
#include "ui/widgets/TovikUIToggle.h"
#include "viewer/playback/ViewerController.h"

namespace client {

void TimedPanel::Describe(Description& d) {
    d.FIELDS(_panelAnimator, _toggle, _closeTimeout);
    d("OnBlankSpaceClick", &TimedPanel::ClosePanel)("OnOtherPanel", &TimedPanel::OnOtherPanel);
}

void TimedPanel::Start() {
    _toggle->OnValueChanged.Add(this, &TimedPanel::OnToggleClick);
    ViewerController::AddListener(engine::GameEventType::END_TIME, this, &TimedPanel::ClosePanel);
}

void TimedPanel::Update() {
    if (GetWorld().Shared<Input>().WentDown(Key::ESCAPE)) ClosePanel();
}

void TimedPanel::ClosePanel() {
    if (_toggle) _toggle->SetIsOn(false);
}

void TimedPanel::OnOtherPanel(bool isOpen) {
    if (isOpen) ClosePanel();
}

void TimedPanel::OnToggleClick(bool isOn) {
    _panelAnimator->SetBool("On", isOn);
    StopTask(_closing);
    if (isOn) _closing = StartTask(CloseByTimeout());
}

Task TimedPanel::CloseByTimeout() {
    co_await Seconds(_closeTimeout);
    ClosePanel();
}

}  // namespace client
