#include "ui/rewards/BaseRewardsWindow.h"

#include "platform/time/Changes.h"
#include "ui/rewards/AnimationRewardItem.h"
#include "ui/widgets/TovikUIButton.h"

#include <resource.pb.h>

namespace client {

void BaseRewardsWindow::Describe(Description& d) {
    PopupInfoWindow::Describe(d);
    d("_scroll", _scroll)("_group", _group).Optional("_softMask", _softMask);
    d.FIELDS(_whenScrollEnabled, _whenScrollDisabled, _itemsCountForEnableScroll, _animationSpeedMultiplier,
             &BaseRewardsWindow::OnWindowClick);
}

void BaseRewardsWindow::Open() {
    PopupInfoWindow::Open();
    BeginReveal();
}

void BaseRewardsWindow::Open(const WindowArgs& args) {
    PopupInfoWindow::Open(args);
    BeginReveal();
}

void BaseRewardsWindow::BeginReveal() {
    ClearRewards();
    _sequence = StartTween(*this, Tween());
}

void BaseRewardsWindow::Close(bool removeFromStack) {
    ClearRewards();
    PopupInfoWindow::Close(removeFromStack);
}

void BaseRewardsWindow::ClearRewards() {
    if (_sequence) _sequence->Stop();
    if (_scrolling) _scrolling->Stop();
    for (const auto& reward : std::exchange(_rewards, {}))
        if (reward) reward->GetObject().Destroy();
}

void BaseRewardsWindow::OnWindowClick() {
    if (_sequence) _sequence->SetSpeed(_animationSpeedMultiplier);
}

bool BaseRewardsWindow::CheckResource(const vamra::ResourceUpdate& upd) {
    return upd.delta() > 0 || upd.type() == vamra::ELO;
}

void BaseRewardsWindow::InitializeTween(const vamra::ResourceUpdateList& updates) {
    InitializeTween(std::vector(updates.resource_updates().begin(), updates.resource_updates().end()));
}

void BaseRewardsWindow::InitializeTween(const std::vector<vamra::ResourceUpdate>& updates) {
    _scroll->SetScrolls(Axis::HORIZONTAL, false);
    _scroll->StopMovement();
    if (_softMask) _softMask->SetActive(false);
    _group->Transform().SetAnchoredPosition(vec2(0));
    RightButton().GetObject().SetActive(false);
    for (const vamra::ResourceUpdate& update : updates)
        if (CheckResource(update)) AddReward(AnimationRewardItem::Make(update, Content()));
    const auto end = [this] { EndReveal(); };
    _sequence->AddComplete(end).AddStop(end);
}

void BaseRewardsWindow::AddReward(AnimationRewardItem& item) {
    _rewards.emplace_back(&item);
    _group->SetPadding(IsLong() ? _whenScrollEnabled : _whenScrollDisabled);
    _sequence->Call([this, entry = _rewards.back()] { BringIntoView(entry->Transform()); });
    item.InitializeTween(*_sequence);
}

// A row that is longer than the view moves along with its newest entry.
void BaseRewardsWindow::BringIntoView(const RectTransform& entry) {
    RectTransform& row = _group->Transform();
    const float view = _scroll->Viewport()->Size().x, spare = row.Size().x - view;
    if (spare <= 0) return;
    const float start = spare * row.Pivot().x;
    if (&entry == &_rewards.front()->Transform()) row.SetAnchoredPosition({start, 0});
    const float reach = entry.LocalPosition().x - row.LocalRect().min.x + entry.Size().x;
    if (_scrolling) _scrolling->Stop();
    _scrolling = StartTween(*this, MoveXTo(row, start - std::clamp(reach - view, 0.f, spare), .3));
}

void BaseRewardsWindow::EndReveal() {
    _scroll->SetScrolls(Axis::HORIZONTAL, IsLong());
    if (_softMask) _softMask->SetActive(IsLong() && _group->Transform().Size().x > _scroll->Viewport()->Size().x);
    RightButton().GetObject().SetActive(true);
}

}  // namespace client
