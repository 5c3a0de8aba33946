#pragma once

#include "platform/scene/Object.h"

#include <optional>

namespace client {

// What shows the way. All lie in the middle of the overlay, and are told their place in every frame that they show.

class TutorArrow : public Component {
public:
    // `angle` turns it against the clock from pointing down; at 0 it comes from wherever there is room.
    void PointAt(const Rect& target, float angle, float offset);
};

class TutorialHandController : public Component {
public:
    void Describe(Description& d) override;
    void OnEnable() override { _bias = 0; }
    void ShowHandOnElement(vec2 position);     // It taps.
    void Animate(vec2 startPos, vec2 endPos);  // It drags, again and again.

private:
    void Advance();
    void Show(vec2 position, float pressed, float alpha);

    Weak<RectTransform> _handImg, _ripple;
    float _animSpeed = .5f, _bias = 0;
};

class TutorialUILine : public Component {
public:
    void SetPoints(vec2 start, vec2 end);
};

}  // namespace client
