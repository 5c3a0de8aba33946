#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/time/Tween.h"
#include "platform/ui/Layout.h"
#include "platform/ui/ScrollRect.h"
#include "protocol/Fwd.h"
#include "ui/windows/Popups.h"

namespace vamra {
class ResourceUpdate;
class ResourceUpdateList;
}  // namespace vamra

namespace client {

class AnimationRewardItem;

// A row of rewards that appear one after the other, and then the right button. A click anywhere hurries them.
// Its frame is the template RewardListFrame; a window of another shape takes RewardList and a "rightButton".
//
//   void Open(const WindowArgs& args) override {
//       BaseRewardsWindow::Open(args);
//       _sequence->Append(...);        what comes before the rewards
//       InitializeTween(updates);
//   }
class BaseRewardsWindow : public PopupInfoWindow, public PointerClickHandler {
public:
    void Describe(Description& d) override;
    void Open() override;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override { Open(args); }  // Closing has taken the entries away.
    void Close(bool removeFromStack) override;

    void OnPointerClick(PointerEventData&) override { OnWindowClick(); }
    void OnWindowClick();

protected:
    // Within the call that opens the window: the sequence runs from the next frame on.
    void InitializeTween(const vamra::ResourceUpdateList& updates);
    void InitializeTween(const std::vector<vamra::ResourceUpdate>& updates);
    virtual bool CheckResource(const vamra::ResourceUpdate& upd);  // Whether it gets an entry.

    // For an entry that is no resource: make it below Content(), fill it, and add it before or after InitializeTween.
    Object& Content() const { return _group->GetObject(); }
    void AddReward(AnimationRewardItem& item);

    TweenId _sequence;
    std::vector<Weak<AnimationRewardItem>> _rewards;

private:
    void BeginReveal();
    void EndReveal();
    void ClearRewards();
    void BringIntoView(const RectTransform& entry);
    bool IsLong() const { return std::ssize(_rewards) >= _itemsCountForEnableScroll; }

    Weak<ScrollRect> _scroll;
    Weak<LayoutGroup> _group;
    Weak<Object> _softMask;
    Padding _whenScrollEnabled{100, 100, 0, 0}, _whenScrollDisabled;
    int _itemsCountForEnableScroll = 6;
    float _animationSpeedMultiplier = 3;
    TweenId _scrolling;
};

}  // namespace client
