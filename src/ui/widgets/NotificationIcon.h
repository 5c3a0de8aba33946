#pragma once

#include "app/InGameEvent.h"
#include "app/connection/ServerCmd.h"
#include "platform/time/Tween.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"

#include <functional>

namespace client {

class TovikUIText;

// Moves a badge: a glare runs over it now and then, and its count slides out and in when it changes.
class NotificationAnimator : public Component {
public:
    void Describe(Description& d) override;

    bool Active() const { return _canvasGroup->Alpha() > 0; }
    void Show();
    void Hide();
    void ChangeText(const std::string& value);

private:
    void StartIdleGlareLoop();
    void ShowText(const std::string& value);

    Weak<CanvasGroup> _canvasGroup;
    Weak<RectTransform> _glare;
    Weak<TovikUIText> _counter;
    Weak<Object> _glareMask;
    float _openTime = 1, _startGlareX = -40, _finishGlareX = 110, _glarePauseTime = 1.5f;
    float _countFinishY = 4, _countStartY = -4, _textTime = 1;
    TweenId _sequence, _idleSequence;
};

// The count or "!" on a button or tab: red for what needs attention, else green for what is available.
//
//   badge.SetUpdateNotificationAction([](int& red, int& green, std::string& text) { red = RewardsToCollect(); });
//   badge.SetEvents({InGameEvent::QuestsUpdate});
//
// It asks that function at its start, at its events and answers, and at InGameEvent::UpdateNotificationIcon.
class NotificationIcon : public Component {
public:
    static constexpr const char* EXCLAMATION_MARK = "!";
    using UpdateNotificationDelegate = std::function<void(int& red, int& green, std::string& text)>;

    void Describe(Description& d) override;
    void Awake() override;
    void Start() override { UpdateValues(); }

    void SetUpdateNotificationAction(UpdateNotificationDelegate action) { _updateAction = std::move(action); }
    void SetEvents(std::vector<InGameEvent> events);
    void SetServerEvents(std::vector<ServerCmd> events);
    void ClearListeners();  // Also the one for UpdateNotificationIcon, which does not come back.
    void UpdateValues();

    void SetValue(int red, int green, const std::string& text = {});  // A text stands in place of the count.
    void SetValue(const std::string& value, const Color& backgroundColor, const Color& textColor);
    void SetRedText(const std::string& text) { SetValue(text, _redColor, _redTextColor); }
    void SetGreenText(const std::string& text) { SetValue(text, _greenColor, _greenTextColor); }
    void ResetValues();
    const std::string& Value() const { return _value; }  // Empty while it is hidden.

    bool ManualUpdate = false;  // Only the setters change it.
    Weak<Object> Parent;        // For its owner.

private:
    void Listen();
    void StopListening();

    Weak<NotificationAnimator> _animation;
    Weak<TovikUIText> _valueLabel;
    Weak<Image> _bg, _rim;
    Color _redColor, _greenColor, _redTextColor, _greenTextColor;
    std::vector<InGameEvent> _events;
    std::vector<ServerCmd> _serverEvents;
    UpdateNotificationDelegate _updateAction;
    bool _isAwake = false, _hearsAllBadgesEvent = true;
    std::string _value;  // The label lags behind these two while it fades.
    Color _textColor;
};

}  // namespace client
