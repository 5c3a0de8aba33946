#include "ui/widgets/ContentTransitions.h"

#include "platform/time/Changes.h"

#include <algorithm>

namespace client {

static const Components<ContentTransitionController, ScrollMenuTransitionController>
    registeredScrollMenuTransitionController;

void ContentTransitionBase::SetContentObjects(Pages contentObjects, std::function<void()> onMoveComplete,
                                              float tweenDuration) {
    _contentObjects = std::move(contentObjects);
    _onMoveComplete = std::move(onMoveComplete);
    _tweenDuration = tweenDuration;
    OnResizeItems();
}

void ContentTransitionBase::MovePanel(float x, bool instantly) {
    if (_move) _move->Stop();
    if (instantly) {
        _panel->SetAnchoredPosition({x, _panel->AnchoredPosition().y});
        return Complete();
    }
    _move = StartTween(*this, MoveXTo(*_panel, x, _tweenDuration).By(Ease::OUT_QUART).InRealTime());
    _move->AddComplete([this] { Complete(); });
}

void ContentTransitionBase::Complete() const {
    if (_onMoveComplete) _onMoveComplete();
}

void ContentTransitionController::Describe(Description& d) {
    ContentTransitionBase::Describe(d);
    d.FIELDS(_viewPort);
}

void ContentTransitionController::MoveToObject(RectTransform* to, bool instantly) {
    const float target = to ? -to->AnchoredPosition().x - PositionOffset : 0;
    MovePanel(std::max(target, std::min(0.f, _viewPort->Size().x - _panel->Size().x)), instantly);
}

void ScrollMenuTransitionController::SetContentObjects(Pages contentObjects, std::function<void()> onMoveComplete,
                                                       float tweenDuration) {
    _currentObjArrayIndex = 0;
    ContentTransitionBase::SetContentObjects(std::move(contentObjects), std::move(onMoveComplete), tweenDuration);
}

void ScrollMenuTransitionController::OnResizeItems() {
    if (_contentObjects.size() > 1)
        _deltaDistance = std::abs(_contentObjects[1]->AnchoredPosition().x - _contentObjects[0]->AnchoredPosition().x);
    if (_move) _move->Complete();
    _panel->SetAnchoredPosition({0, 0});
    _currentScrollOffset = 0;
    if (const size_t shown = std::exchange(_currentObjArrayIndex, 0)) MoveToObject(_contentObjects[shown].Get(), true);
}

void ScrollMenuTransitionController::MoveToObject(RectTransform* to, bool instantly) {
    const size_t index = std::ranges::find(_contentObjects, Weak(to)) - _contentObjects.begin();
    if (index == _contentObjects.size()) return;
    if (index == _currentObjArrayIndex) {
        if (!instantly) Log(LogLevel::Error, "MoveToObject error - objects are same");
        return Complete();
    }
    const int step = index > _currentObjArrayIndex ? 1 : -1;
    RectTransform& current = *_contentObjects[_currentObjArrayIndex];

    // The children of the panel stand in the order of their places.
    const size_t beside = current.GetObject().SiblingIndex() + (step > 0 ? 1 : 0);
    to->GetObject().SetSiblingIndex(beside - (to->GetObject().SiblingIndex() < beside ? 1 : 0));
    const auto place = [](const RectTransform& page) { return static_cast<float>(page.GetObject().SiblingIndex()); };
    const float firstX = current.AnchoredPosition().x - place(current) * _deltaDistance;
    for (const auto& page : _contentObjects)
        page->SetAnchoredPosition({firstX + place(*page) * _deltaDistance, page->AnchoredPosition().y});

    _currentObjArrayIndex = index;
    _currentScrollOffset += step;
    MovePanel(-_deltaDistance * static_cast<float>(_currentScrollOffset), instantly);
}

}  // namespace client
