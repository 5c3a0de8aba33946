#pragma once

#include "platform/scene/Object.h"
#include "platform/time/Tween.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/windows/MainScreenParts.h"

namespace client {

// A banner of the main screen whose "face" slides in from the left, and which ticks every second while it is shown.
class SlidingBanner : public Component, public IMainBanner {
public:
    void Describe(Description& d) override { d.FIELDS(_face); }
    void UpdateBanner() final;
    void Hide(bool instantly, bool removeListeners) final;

protected:
    virtual void Listen() = 0;  // To what changes its subject. Hiding ends that.
    virtual bool Fill() = 0;    // False: there is nothing to show.
    virtual void OnTimerTick() = 0;
    virtual void OnArrived() = 0;

    void SlideOutAndBack();  // It is filled anew in between.

private:
    Tween& Slide(float shown);
    void SlideIn();

    Weak<CanvasGroup> _face;
    TweenId _slide;
    bool _listeningEvents = false, _active = false;
};

}  // namespace client
