#include "ui/styles/StyleAppliers.h"

#include "ui/text/TovikUIText.h"

#include <algorithm>

namespace client {

static const Components<UIColorStyle, UITextStyle, UIGradientStyle> registeredUIGradientStyle;

namespace {
// The style of that name, which becomes the first one's where it names none.
template <class Holder>
const Holder* Chosen(const StyleList<Holder>* list, std::string& name) {
    if (!list || list->stylesList.empty()) return nullptr;
    if (const Holder* holder = list->FindByName(name)) return holder;
    if (!name.empty())
        Log(LogLevel::Error, Format("[{0}] CurStyleName : [{1}] not found, set to first style", list->name, name));
    name = list->stylesList[0].name;
    return &list->stylesList[0];
}

enum class Fallback { FIRST, LAST };

template <class Holder>
std::string NameAt(const StyleList<Holder>* list, int index, Fallback fallback, LogLevel level, const char* complaint) {
    if (!list || list->stylesList.empty()) return {};
    if (list->Has(index)) return list->stylesList[index].name;
    Log(level, Format(complaint, list->name, index, list->stylesList.size()));
    return (fallback == Fallback::FIRST ? list->stylesList.front() : list->stylesList.back()).name;
}
}  // namespace

const std::string& UIColorStyle::CurStyleName() {
    if (!_curStyleName.empty() || !HasStyles() || !TargetGraphic()) return _curStyleName;
    const auto& all = colorStyle->stylesList;
    const auto same = std::ranges::find(all, TargetGraphic()->GetColor(), &ImageStyleHolder::color);
    if (same == all.end())
        Log(LogLevel::Error, "[" + colorStyle->name + "] CurStyleName is not found. Set to first element");
    return _curStyleName = (same == all.end() ? all[0] : *same).name;
}
void UIColorStyle::SetCurStyleName(std::string name) {
    _curStyleName = std::move(name);
    UpdateStyle();
}
int UIColorStyle::CurStyleIdx() const {
    if (!HasStyles()) return 0;
    if (const auto* holder = colorStyle->FindByName(_curStyleName))
        return static_cast<int>(holder - colorStyle->stylesList.data());
    Log(LogLevel::Error, "[" + colorStyle->name + "] CurStyleIdx is not found. Set to first element");
    return 0;
}
void UIColorStyle::UpdateStyle() {
    if (Graphic* target = TargetGraphic())
        if (const auto* holder = Chosen(colorStyle, _curStyleName)) target->SetColor(holder->color);
}
void UIColorStyle::UpdateStyle(int newStyleIndex) {
    SetCurStyleName(NameAt(colorStyle, newStyleIndex, Fallback::FIRST, LogLevel::Error,
                           "[{0}] UpdateStyle newStyleIndex : [{1}] style list count {2} ! "
                           "First style from the list will be set!"));
}

void UITextStyle::SetCurStyleName(std::string name) {
    _curStyleName = std::move(name);
    UpdateStyle();
}
void UITextStyle::UpdateStyle() {
    if (auto* target = Get<TovikUIText>())
        if (const auto* holder = Chosen(style, _curStyleName)) target->ApplyStyle(*holder);
}
void UITextStyle::UpdateStyle(int newStyleIndex) {
    SetCurStyleName(NameAt(style, newStyleIndex, Fallback::LAST, LogLevel::Error,
                           "[UITextStyle] UpdateStyle newStyleIndex {1} style list count {2} ! "
                           "The last style from the list will be set!"));
}

void UIGradientStyle::SetCurStyleName(std::string name) {
    _curStyleName = std::move(name);
    UpdateStyle();
}
void UIGradientStyle::UpdateStyle() {
    if (auto* target = Get<Gradient>())
        if (const auto* holder = Chosen(GradientStyle, _curStyleName))
            target->Set(holder->GradientType, holder->BlendMode, holder->Offset, holder->EffectGradient);
}
void UIGradientStyle::UpdateStyle(int newStyleIndex) {
    SetCurStyleName(NameAt(GradientStyle, newStyleIndex, Fallback::FIRST, LogLevel::Warning,
                           "[UIGradientStyle] UpdateStyle newStyleIndex {1} style list count {2} ! "
                           "The first style from the list will be set!"));
}

}  // namespace client
