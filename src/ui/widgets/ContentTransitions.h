#pragma once

#include "platform/time/Tween.h"

#include <functional>

namespace client {

// Moves the panel that holds the pages of a TabsMenu.
class ContentTransitionBase : public Component {
public:
    using Pages = std::vector<Weak<RectTransform>>;

    void Describe(Description& d) override { d.FIELDS(_panel, PositionOffset); }

    virtual void SetContentObjects(Pages contentObjects, std::function<void()> onMoveComplete, float tweenDuration);
    virtual void OnResizeItems() {}
    virtual void MoveToObject(RectTransform* to, bool instantly) = 0;
    Object& Panel() const { return _panel->GetObject(); }

    float PositionOffset = 0;  // Only a fixed row has it.

protected:
    void MovePanel(float x, bool instantly);
    void Complete() const;

    Weak<RectTransform> _panel;
    Pages _contentObjects;
    TweenId _move;

private:
    float _tweenDuration = 1;
    std::function<void()> _onMoveComplete;
};

// Scrolls a fixed row to the page, but not past the row's end.
class ContentTransitionController : public ContentTransitionBase {
public:
    void Describe(Description& d) override;
    void MoveToObject(RectTransform* to, bool instantly) override;

private:
    Weak<RectTransform> _viewPort;
};

// Puts the wanted page beside the shown one first, so that every change slides by exactly one page.
class ScrollMenuTransitionController : public ContentTransitionBase {
public:
    void SetContentObjects(Pages contentObjects, std::function<void()> onMoveComplete, float tweenDuration) override;
    void OnResizeItems() override;
    void MoveToObject(RectTransform* to, bool instantly) override;

private:
    float _deltaDistance = 0;
    int _currentScrollOffset = 0;  // Pages that the panel has moved, net.
    size_t _currentObjArrayIndex = 0;
};

}  // namespace client
