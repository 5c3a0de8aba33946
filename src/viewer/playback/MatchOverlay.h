#pragma once

#include "platform/scene/Component.h"

namespace engine {
class TimeRecord;
}

namespace client {

class Match;
struct Frame2d;

// What the viewer asks of the overlay and its timeline. It is the object "uiController" of the match scene.
class MatchOverlay : public Component {
public:
    virtual void Initialize(Match& match) = 0;  // When the scene starts: there are no frames yet.
    virtual void UpdateUI(const Frame2d& from, const Frame2d& to, float bias, bool force) = 0;
    virtual void UpdateChances() = 0;
    virtual void SetPaused(bool paused) = 0;
    virtual void ShowPreTimeInfo(bool disableCloseTimer, bool playOpenAnimation) = 0;
    virtual void HideMatchUI() = 0;

    virtual void SetupTimeline(int totalFrameCount, const engine::TimeRecord& time) = 0;
    virtual void UpdateTimeline(int currentFrame) = 0;
    virtual void HideTimeline() = 0;

    Event<> OnShowMatchUI;
    Event<int> OnRewind;  // The user has chosen a frame.
};

// What it asks of the window MatchStatisticWindow while that is open.
class IMatchStatistics {
public:
    virtual bool IsPostTimeStats() const = 0;
    virtual void UpdateUi(int frameIndex, const Frame2d& frame) = 0;
    virtual void CloseByCross() = 0;  // It was opened during play, and play is over.

protected:
    virtual ~IMatchStatistics() = default;
};

}  // namespace client
