#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/time/Tween.h"
#include "ui/windows/Popups.h"

namespace client {

// A full-screen presentation, such as a pack that opens or a new level; its frame is the template RewardFrame. It moves
// by an Animator beside it or by a sequence of its own. A click anywhere hurries both, and it closes at once.
class AnimationWindow : public PopupInfoWindow, public PointerClickHandler {
public:
    void Describe(Description& d) override;
    void Open() override;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override;
    void EndOpening(bool) override {}
    void Close(bool removeFromStack) override;
    void ResetAnimator() override;

    void OnPointerClick(PointerEventData&) override { OnClick(); }
    virtual void OnClick();

protected:
    // Before the window is shown.
    virtual void InitWindow() {}
    virtual void InitWindow(const WindowArgs&) { InitWindow(); }

    Tween& NewSequence();  // In place of the last one; it is stopped when the window closes.
    void BeginClosing() override { OnCloseAnimationEnd(); }

    TweenId _sequence;
    float _animationSpeedMultiplier = 3;

private:
    void RebindAnimator();
};

// A record among a window's arguments, whether it was given by value, shared or by pointer; nullptr: it is not there.
template <class Record>
const Record* FindRecord(const WindowArgs& args, size_t index) {
    if (const auto* shared = args.Find<std::shared_ptr<const Record>>(index)) return shared->get();
    if (const auto* shared = args.Find<std::shared_ptr<Record>>(index)) return shared->get();
    if (const auto* pointer = args.Find<const Record*>(index)) return *pointer;
    return args.Find<Record>(index);
}

}  // namespace client
