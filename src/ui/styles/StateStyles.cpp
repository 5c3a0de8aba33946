#include "ui/styles/StateStyles.h"

#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TovikUIToggle.h"

namespace client {

static const Components<UIButtonStyle, UIToggleStyle> registeredUIToggleStyle;

namespace {
Color ColorOf(const PaletteColorBlock& block, Selectable::State state) {
    const Color colors[] = {block.NormalColor, block.HighlightedColor, block.PressedColor, block.DisabledColor};
    return colors[static_cast<int>(state)];
}

void Paint(Graphic* graphic, const Color& color, const PaletteColorBlock& block, bool instant) {
    if (!graphic) return;
    const float m = block.ColorMultiplier;
    graphic->SetColor({});
    graphic->CrossFade(color * Color{m, m, m, m}, instant ? 0 : block.FadeDuration);
}
}  // namespace

void UISelectableStyle::Describe(Description& d) {
    d.Optional("backgroundGraphic", backgroundGraphic).Optional("innerGraphic", innerGraphic);
}

void UISelectableStyle::UpdateStyle() {
    if (auto* control = Get<Selectable>()) control->DoStateTransition(control->GetState(), true);
}

UISelectableStyle::Colors UISelectableStyle::GetStateColors(State state) const {
    return {ColorOf(GetStyle()->bgBlock, state), ColorOf(GetStyle()->innerBlock, state)};
}

void UISelectableStyle::UpdateColor(State state, bool instant) {
    const ButtonStyle* style = GetStyle();
    if (!style)
        return Log(LogLevel::Warning, "[UISelectableStyle] style is null!!! gameobject name :" + GetObject().name);
    if (!GetObject().GetWorld() || !GetObject().IsActiveInHierarchy()) return;

    const Colors colors = GetStateColors(state);
    Paint(backgroundGraphic ? backgroundGraphic.Get() : Get<Graphic>(), colors.background, style->bgBlock, instant);
    if (auto* label = dynamic_cast<TovikUIText*>(innerGraphic.Get()))
        label->SetImagesColorFromTextSettings(state == State::Disabled || style->applyColorToLblIcon);
    Paint(innerGraphic.Get(), colors.inner, style->innerBlock, instant);
}

void UIButtonStyle::Describe(Description& d) {
    UISelectableStyle::Describe(d);
    d("style", Style)("disabledStyle", DisabledStyle);
}
const ButtonStyle* UIButtonStyle::GetStyle() const {
    const auto* button = Get<TovikUIButton>();
    return DisabledStyle && button && !button->ButtonEnabled() ? DisabledStyle : Style;
}
void UIButtonStyle::UpdateStyle(const ButtonStyle* newStyle) {
    Style = newStyle;
    UpdateStyle();
}

void UIToggleStyle::Describe(Description& d) {
    UISelectableStyle::Describe(d);
    d.FIELDS(style);
}
void UIToggleStyle::UpdateStyle(const ToggleStyle* newStyle) {
    style = newStyle;
    UpdateStyle();
}
UISelectableStyle::Colors UIToggleStyle::GetStateColors(State state) const {
    const auto* toggle = Get<TovikUIToggle>();
    const bool isTouched = state == State::Highlighted || state == State::Pressed;
    if (toggle && toggle->IsOn() && toggle->ToggleEnabled() && !(isTouched && toggle->InteractableFlag()))
        return {style->selectedToggleBgColor, style->selectedToggleInnerColor};
    return UISelectableStyle::GetStateColors(state);
}

}  // namespace client
