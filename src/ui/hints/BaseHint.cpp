#include "ui/hints/BaseHint.h"

#include "app/Game.h"
#include "platform/animation/Animator.h"
#include "ui/hints/HintsController.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/widgets/SceneHelpers.h"

namespace client {

namespace {
// By HintLayout: the arrow sits on the side that faces the target. Unturned it points upwards.
constexpr struct {
    float degrees;
    vec2 anchor;
} ARROWS[] = {{180, {.5f, 0}}, {0, {.5f, 1}}, {270, {1, .5f}}, {90, {0, .5f}}};
}  // namespace

void HintData::Describe(Description& d) { d.FIELDS(HintLayout, PositionOffset, ShowGlareAnimation, ColorStyle); }

void BaseHint::Describe(Description& d) {
    d.FIELDS(_hintBgRect, _arrowRect, _content);
    d.Optional("_colorStyle", _colorStyle).Optional("_colorStyleTriangle", _colorStyleTriangle);
    d.FIELDS(_hintOffset, _arrowOffset, _arrowHintPadding, _autoCloseTime, &BaseHint::OnShowAnimationEnd,
             &BaseHint::OnCloseAnimationEnd);
}

void BaseHint::Initialize(const HintData& data) {
    _animator = Get<Animator>();
    for (const auto& style : {_colorStyle, _colorStyleTriangle})
        if (style) style->UpdateStyle(static_cast<int>(data.ColorStyle));
    _content->SetActive(true);
    OnInitialize(data);
    RebuildLayout(_hintBgRect->GetObject());
}

void BaseHint::StayEmpty(const std::string& error) {
    Log(LogLevel::Error, error);
    _content->SetActive(false);
}

void BaseHint::SetLayout(client::HintLayout hintLayout, ArrowLayout arrowLayout, vec2 shift) {
    _hintLayout = hintLayout;
    const auto& arrow = ARROWS[std::min(static_cast<size_t>(hintLayout), std::size(ARROWS) - 1)];
    _arrowRect->SetLocalEulerAngles({0, 0, arrow.degrees});
    _arrowRect->SetAnchors(arrow.anchor, arrow.anchor);

    vec2 position = (1.f - 2.f * arrow.anchor) * _arrowHintPadding;
    const vec2 offCentre = _hintBgRect->Size() / 2.f - _arrowOffset;
    if (arrowLayout == ArrowLayout::Top) position.y = offCentre.y;
    if (arrowLayout == ArrowLayout::Bottom) position.y = -offCentre.y;
    if (arrowLayout == ArrowLayout::Left) position.x = -offCentre.x;
    if (arrowLayout == ArrowLayout::Right) position.x = offCentre.x;
    for (const int axis : {0, 1})
        if (shift[axis] != 0)
            position[axis] = std::max(-offCentre[axis], std::min(position[axis] + shift[axis], offCentre[axis]));
    _arrowRect->SetAnchoredPosition(position);
}

void BaseHint::ShowGlareAnimation() { _animator->SetTrigger("glare"); }

void BaseHint::Close() {
    StopAllTasks();
    _animator->SetTrigger("close");
}

void BaseHint::OnShowAnimationEnd() {
    if (_autoCloseTime > 0) StartTask(DeferredAction(_autoCloseTime, [this] { Close(); }));
}

void BaseHint::OnCloseAnimationEnd() {
    if (Game::HintsController && Game::HintsController->LastHint() == this) Game::HintsController->OnCloseHint();
    if (!Game::GOPool->Push(*this)) Log(LogLevel::Info, "BaseHint FailedPush");
}

}  // namespace client
