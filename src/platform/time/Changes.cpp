#include "platform/time/Changes.h"

#include "platform/ui/CanvasGroup.h"

namespace platform {

namespace {
template <class O, class T, class Get, class Set>
Tween Change(O& object, T to, double seconds, Get get, Set set) {
    const Weak<O> weak(&object);
    return ChangeTo(
        to, seconds, [weak, get, to] { return weak ? get(*weak) : to; },
        [weak, set](T value) {
            if (weak) set(*weak, value);
        });
}
}  // namespace

Tween MoveTo(RectTransform& rectangle, vec2 position, double seconds) {
    return Change(
        rectangle, position, seconds, [](auto& r) { return r.AnchoredPosition(); },
        [](auto& r, vec2 value) { r.SetAnchoredPosition(value); });
}
Tween MoveXTo(RectTransform& rectangle, float x, double seconds) {
    return Change(
        rectangle, x, seconds, [](auto& r) { return r.AnchoredPosition().x; },
        [](auto& r, float value) {
            r.SetAnchoredPosition({value, r.AnchoredPosition().y});
        });
}
Tween MoveYTo(RectTransform& rectangle, float y, double seconds) {
    return Change(
        rectangle, y, seconds, [](auto& r) { return r.AnchoredPosition().y; },
        [](auto& r, float value) {
            r.SetAnchoredPosition({r.AnchoredPosition().x, value});
        });
}
Tween MoveLocalTo(RectTransform& rectangle, vec3 position, double seconds) {
    return Change(
        rectangle, position, seconds, [](auto& r) { return r.LocalPosition(); },
        [](auto& r, vec3 value) { r.SetLocalPosition(value); });
}
Tween MoveWorldTo(RectTransform& rectangle, vec3 position, double seconds) {
    return Change(
        rectangle, position, seconds, [](auto& r) { return r.Position(); },
        [](auto& r, vec3 value) { r.SetPosition(value); });
}
Tween SizeTo(RectTransform& rectangle, vec2 size, double seconds) {
    return Change(
        rectangle, size, seconds, [](auto& r) { return r.SizeDelta(); },
        [](auto& r, vec2 value) { r.SetSizeDelta(value); });
}
Tween ScaleTo(RectTransform& rectangle, vec3 scale, double seconds) {
    return Change(
        rectangle, scale, seconds, [](auto& r) { return r.LocalScale(); },
        [](auto& r, vec3 value) { r.SetLocalScale(value); });
}
Tween ColorTo(Graphic& graphic, const Color& color, double seconds) {
    const Weak<Graphic> weak(&graphic);
    return Tween(seconds, [weak, color]() -> Tween::Step {
        const Color from = weak ? weak->GetColor() : color;
        return [weak, from, color](float progress) {
            if (weak) weak->SetColor(Mix(from, color, progress));
        };
    });
}
Tween FadeTo(Graphic& graphic, float alpha, double seconds) {
    return Change(
        graphic, alpha, seconds, [](auto& g) { return g.GetColor().a; },
        [](auto& g, float value) { g.SetColor(g.GetColor().WithAlpha(value)); });
}
Tween FadeTo(CanvasGroup& group, float alpha, double seconds) {
    return Change(
        group, alpha, seconds, [](auto& g) { return g.Alpha(); }, [](auto& g, float value) { g.SetAlpha(value); });
}

}  // namespace platform
