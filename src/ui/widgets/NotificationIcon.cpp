#include "ui/widgets/NotificationIcon.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "platform/time/Changes.h"
#include "ui/text/TovikUIText.h"

#include <set>

namespace client {

static const Components<NotificationAnimator, NotificationIcon> registeredNotificationIcon;

void NotificationAnimator::Describe(Description& d) {
    d.FIELDS(_canvasGroup, _glare, _counter, _glareMask, _openTime, _startGlareX, _finishGlareX, _glarePauseTime,
             _countFinishY, _countStartY, _textTime);
}

void NotificationAnimator::Show() {
    _canvasGroup->SetAlpha(1);
    StartIdleGlareLoop();
}

void NotificationAnimator::Hide() {
    _canvasGroup->SetAlpha(0);
    StopTweens(*this);
    _glareMask->SetActive(false);
}

void NotificationAnimator::StartIdleGlareLoop() {
    if (_idleSequence) _idleSequence->Stop();
    _glareMask->SetActive(true);
    _glare->SetAnchoredPosition({_startGlareX, 0});
    _idleSequence = StartTween(*this, Tween().Loop());
    _idleSequence->Append(MoveXTo(*_glare, _finishGlareX, _openTime)).Pause(_glarePauseTime);
}

// The badge is round, and longer where its text needs it. No layout does this: it would hold the counter in place.
void NotificationAnimator::ShowText(const std::string& value) {
    _counter->SetText(value);
    const float height = Transform().Size().y;
    Transform().SetSize(Axis::HORIZONTAL, std::max(height, _counter->Sizes(Axis::HORIZONTAL).preferred + height / 2));
}

void NotificationAnimator::ChangeText(const std::string& value) {
    if (_sequence) _sequence->Stop();
    const auto show = [this, value] { ShowText(value); };
    RectTransform& place = _counter->Transform();
    _sequence = StartTween(*this, Tween().OnEnd(show));
    _sequence->Append(MoveYTo(place, _countFinishY, _textTime)).Join(FadeTo(*_counter, 0, _textTime)).Call(show);
    _sequence->Append(MoveYTo(place, _countStartY, _textTime)).Join(FadeTo(*_counter, 1, _textTime));
}

void NotificationIcon::Describe(Description& d) {
    d("_animation", _animation)("_valueLabel", _valueLabel)("_bg", _bg).Optional("_rim", _rim);
    d.FIELDS(_redColor, _greenColor, _redTextColor, _greenTextColor);
    d("_events", _events)("_serverEvents", _serverEvents)("ManualUpdate", ManualUpdate).Optional("Parent", Parent);
}

void NotificationIcon::Awake() {
    _isAwake = true;
    Listen();
    if (_value.empty()) ResetValues();  // Its owner may have set it while both were switched off.
}

void NotificationIcon::Listen() {
    if (!_isAwake) return;
    std::set<InGameEvent> events(_events.begin(), _events.end());
    if (_hearsAllBadgesEvent) events.insert(InGameEvent::UpdateNotificationIcon);
    for (const InGameEvent event : events) EventManager::AddEventListener(event, this, &NotificationIcon::UpdateValues);
    for (const ServerCmd command : _serverEvents)
        Game::ServerEventSystem().Add(command, this, &NotificationIcon::UpdateValues);
}
void NotificationIcon::StopListening() {
    EventManager::RemoveEventListeners(this);
    Game::ServerEventSystem().Remove(this);
}

void NotificationIcon::SetEvents(std::vector<InGameEvent> events) {
    StopListening();
    _events = std::move(events);
    Listen();
}
void NotificationIcon::SetServerEvents(std::vector<ServerCmd> events) {
    StopListening();
    _serverEvents = std::move(events);
    Listen();
}
void NotificationIcon::ClearListeners() {
    StopListening();
    _events.clear();
    _serverEvents.clear();
    _hearsAllBadgesEvent = !_isAwake;
}

void NotificationIcon::UpdateValues() {
    if (ManualUpdate || !_updateAction) return;
    int red = 0, green = 0;
    std::string text;
    _updateAction(red, green, text);
    SetValue(red, green, text);
}

void NotificationIcon::SetValue(int red, int green, const std::string& text) {
    if (red >= 1)
        SetRedText(text.empty() ? std::to_string(red) : text);
    else if (green >= 1 || !text.empty())
        SetGreenText(text.empty() ? std::to_string(green) : text);
    else
        ResetValues();
}

void NotificationIcon::SetValue(const std::string& value, const Color& backgroundColor, const Color& textColor) {
    if (_animation->Active() && value == _value && backgroundColor == _bg->GetColor() && textColor == _textColor)
        return;
    _value = value;
    _bg->SetColor(backgroundColor);
    if (_rim) _rim->SetColor(backgroundColor);
    _valueLabel->SetColor(_textColor = textColor);
    _animation->Show();
    _animation->ChangeText(value);
}

void NotificationIcon::ResetValues() {
    _animation->Hide();
    _value.clear();
    _valueLabel->SetText("");
}

}  // namespace client
