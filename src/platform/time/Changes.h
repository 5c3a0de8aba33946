#pragma once

#include "platform/time/Tween.h"
#include "platform/ui/Graphic.h"

namespace platform {

class CanvasGroup;

// Tweens of what objects have. One whose object is gone meanwhile changes nothing any more.
Tween MoveTo(RectTransform& rectangle, vec2 anchoredPosition, double seconds);
Tween MoveXTo(RectTransform& rectangle, float anchoredX, double seconds);
Tween MoveYTo(RectTransform& rectangle, float anchoredY, double seconds);
Tween MoveLocalTo(RectTransform& rectangle, vec3 localPosition, double seconds);
Tween MoveWorldTo(RectTransform& rectangle, vec3 position, double seconds);
Tween SizeTo(RectTransform& rectangle, vec2 sizeDelta, double seconds);
Tween ScaleTo(RectTransform& rectangle, vec3 scale, double seconds);
Tween ColorTo(Graphic& graphic, const Color& color, double seconds);
Tween FadeTo(Graphic& graphic, float alpha, double seconds);
Tween FadeTo(CanvasGroup& group, float alpha, double seconds);

}  // namespace platform
