#pragma once

#include "base/Event.h"
#include "base/Namespaces.h"
#include "platform/scene/Component.h"
#include "protocol/Fwd.h"

#include <vector>

namespace engine {
struct GameEvent;
class TimeRecord;
}  // namespace engine
namespace platform {
class Slider;
}

namespace client {

class BaseShirtItem;
class TimelineEventItem;
class UIColorStyle;

// The match so far as a line, a step for each frame: the user's events above it, the opponent's below. A marker
// appears when playback reaches it, and stays.
class TimelineController : public Component {
public:
    void Describe(Description& d) override;

    void SetupShirt(const vamra::Tshirt& player, const vamra::Tshirt& opponent);
    // A time that it knows is not added again.
    void SetupTimeline(int totalFrameCount, const engine::TimeRecord& time);
    void UpdateTimeline(int currentFrame);
    void HighlightEvent(const engine::GameEvent& event);

protected:
    virtual void OnMarkerClick(int /*frame*/) {}

    Weak<Slider> _timeSlider;
    std::vector<int> _timeStarts;  // The first frame of each time.

private:
    struct Mark {
        Weak<RectTransform> place;
        int frame;
    };
    Object& AddMark(const Object& pattern, int frame);
    void AddSeparators(int start, int framesCount);
    void SetupEvents(const engine::TimeRecord& time);

    Weak<BaseShirtItem> _playerTshirt, _enemyTshirt;
    Weak<Object> _timelineEventItem, _separatorObject, _separatorBigObject;  // Switched off, to be cloned.
    std::vector<Mark> _marks;
    std::vector<Weak<TimelineEventItem>> _timelineEventList;
    std::vector<std::pair<Weak<UIColorStyle>, int>> _bigSeparatorsStyles;
    int _lastUpdatedFrame = -1;
};

}  // namespace client
