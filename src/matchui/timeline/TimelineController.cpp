#include "matchui/timeline/TimelineController.h"

#include "engine/core/TimeRecord.h"
#include "matchui/MatchSides.h"
#include "platform/animation/Animator.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"
#include "ui/cards/ShirtItem.h"
#include "ui/styles/StyleAppliers.h"

namespace client {

class TimelineEventItem : public Component, public PointerClickHandler {
public:
    void Describe(Description& d) override { d.FIELDS(_icon); }
    void OnPointerClick(PointerEventData&) override { OnClick.Raise(); }

    void Init(const engine::GameEvent& event, SpriteRef icon) {
        _gameEvent = &event;
        _frameNumber = event.FrameNumber;
        _icon->SetSprite(std::move(icon));
    }

    bool Shows(const engine::GameEvent& event) const { return _gameEvent == &event; }

    void UpdateItem(int currentFrame) {
        if (GetObject().IsActive() || currentFrame < _frameNumber) return;
        GetObject().SetActive(true);
        if (currentFrame == _frameNumber) Highlight();
    }

    void Highlight() { Weak(Get<Animator>())->Play("ShowAnimation"); }

    Event<> OnClick;

private:
    Weak<Image> _icon;
    const engine::GameEvent* _gameEvent = nullptr;  // Only to know it again.
    int _frameNumber = 0;
};

namespace {
constexpr float PLAYER_EVENT_Y_OFFSET = 52, OPPONENT_EVENT_Y_OFFSET = -52;
constexpr int SEPARATORS_COUNT_PER_TIME = 5;
const Components<TimelineEventItem, TimelineController> registeredTimelineController;
}  // namespace

void TimelineController::Describe(Description& d) {
    d.FIELDS(_timeSlider, _playerTshirt, _enemyTshirt, _timelineEventItem, _separatorObject, _separatorBigObject);
}

void TimelineController::SetupShirt(const vamra::Tshirt& player, const vamra::Tshirt& opponent) {
    _playerTshirt->UpdateShirt(player);
    _enemyTshirt->UpdateShirt(opponent);
}

void TimelineController::SetupTimeline(int totalFrameCount, const engine::TimeRecord& time) {
    const auto total = static_cast<float>(std::max(totalFrameCount, 1));
    _timeSlider->SetRange(0, total);
    const int count = static_cast<int>(time.Frames.size()), start = time.Stats.FramesCount - count;
    if (!std::ranges::count(_timeStarts, start)) {
        _timeStarts.push_back(start);
        AddSeparators(start, count);
        if (time.TimeNumber() != engine::TimeNumber::PENALTY_SHOOTOUT) SetupEvents(time);
    }
    for (const Mark& mark : _marks) {
        const vec2 anchor(static_cast<float>(mark.frame) / total, .5f);
        mark.place->SetAnchors(anchor, anchor);
    }
    _lastUpdatedFrame = -1;
}

Object& TimelineController::AddMark(const Object& pattern, int frame) {
    Object& mark = pattern.CloneInto(*pattern.Parent());
    _marks.push_back({&mark.transform, frame});
    return mark;
}

void TimelineController::AddSeparators(int start, int framesCount) {
    if (start > 0) {
        Object& big = AddMark(*_separatorBigObject, start);
        big.SetActive(true);
        _bigSeparatorsStyles.emplace_back(big.Get<UIColorStyle>(), start);
    }
    for (int k = 1; k <= SEPARATORS_COUNT_PER_TIME; ++k)
        AddMark(*_separatorObject, start + k * (framesCount / (SEPARATORS_COUNT_PER_TIME + 1))).SetActive(true);
}

void TimelineController::SetupEvents(const engine::TimeRecord& time) {
    for (const engine::GameEventPtr& any : time.GameEvents) {
        const auto* event = dynamic_cast<const engine::GameEvent*>(any.get());
        const SpriteRef icon =
            event && event->EventType != engine::GameEventType::SUBSTITUTION ? EventIcon(*event) : nullptr;
        if (!icon) continue;
        const bool isUsers = event->As<engine::TeamEventParams>()->InitiatorTeam == UserSide();
        Object& marker = AddMark(*_timelineEventItem, event->FrameNumber);
        marker.transform.SetAnchoredPosition({0, isUsers ? PLAYER_EVENT_Y_OFFSET : OPPONENT_EVENT_Y_OFFSET});
        const auto& item = _timelineEventList.emplace_back(marker.Get<TimelineEventItem>());
        item->Init(*event, icon);
        item->OnClick.Do(this, [this, frame = event->FrameNumber] { OnMarkerClick(frame); });
    }
}

void TimelineController::UpdateTimeline(int currentFrame) {
    if (std::exchange(_lastUpdatedFrame, currentFrame) == currentFrame) return;
    _timeSlider->SetSilently(static_cast<float>(currentFrame));
    for (const auto& item : _timelineEventList) item->UpdateItem(currentFrame);
    for (const auto& [style, frame] : _bigSeparatorsStyles) style->UpdateStyle(currentFrame >= frame);
}

void TimelineController::HighlightEvent(const engine::GameEvent& event) {
    for (const auto& item : _timelineEventList)
        if (item->Shows(event)) item->Highlight();
}

}  // namespace client
