#include "app/assets/Styles.h"

#include "base/Json.h"
#include "platform/assets/Assets.h"

#include <algorithm>

namespace client {

namespace {
template <class T>
T ReadStyles(const std::string& name) {
    const std::string path = "styles/" + name + ".json";
    return FromJson<T>(ReadAsset(path).value_or(""), path);
}

template <class Style>
const Style* Named(const std::vector<Style>& styles, std::string_view name) {
    const auto found = std::ranges::find(styles, name, &Style::name);
    return found == styles.end() ? nullptr : &*found;
}

using Palette = std::map<std::string, Color, std::less<>>;

// A value is "#RRGGBB[AA]" or the name of an earlier entry.
Palette ReadPalette() {
    Palette palette;
    for (const auto& [name, value] : ReadStyles<std::vector<std::pair<std::string, std::string>>>("palette")) {
        Color color;
        if (const auto earlier = palette.find(value); earlier != palette.end())
            color = earlier->second;
        else if (!value.starts_with('#') || !FromText(value, color))
            throw std::runtime_error(Format("styles/palette.json: {0}: no colour \"{1}\"", name, value));
        palette.emplace(name, color);
    }
    return palette;
}

[[maybe_unused]] const bool paletteIsNamed = (SetColorNames(&GameColorPalette::GetColor), true);
}  // namespace

std::optional<Color> GameColorPalette::GetColor(std::string_view name) {
    static const Palette palette = ReadPalette();
    const auto found = palette.find(name);
    return found == palette.end() ? std::nullopt : std::optional(found->second);
}

Color ColorStyle::GetColorByIndex(int index) const {
    if (Has(index)) return stylesList[index].color;
    Log(LogLevel::Warning, Format("[ColorStyle] GetColorByIndex index {0} style list count {1} ! The first style color "
                                  "from the list will be get!",
                                  index, stylesList.size()));
    return stylesList.at(0).color;
}

const ImageStyleHolder* ColorStyle::GetStyleHolder(std::string_view wanted) const {
    const ImageStyleHolder* holder = FindByName(wanted);
    if (!holder) Log(LogLevel::Error, Format("No style holder found by name: [{0}]", wanted));
    return holder;
}

void TextStyleHolder::Describe(Description& d) {
    d("name", name)("font", Font)("size", FontSize)("style", FontStyle)("anchor", Alignment)("lineSpacing",
                                                                                             LineSpacing);
}
void GradientStyleHolder::Describe(Description& d) {
    d("name", name)("type", GradientType)("blend", BlendMode)("offset", Offset)("colors", EffectGradient);
}
void PaletteColorBlock::Describe(Description& d) {
    d("normal", NormalColor)("highlighted", HighlightedColor)("pressed", PressedColor)("disabled", DisabledColor);
    d("multiplier", ColorMultiplier)("fade", FadeDuration);
}
void ButtonStyle::Describe(Description& d) {
    d("name", name)("background", bgBlock)("inner", innerBlock)("colorsIcons", applyColorToLblIcon);
}
void ToggleStyle::Describe(Description& d) {
    ButtonStyle::Describe(d);
    d("selectedBackground", selectedToggleBgColor)("selectedInner", selectedToggleInnerColor);
}

Styles::Styles()
    : _colors(ReadStyles<std::vector<ColorStyle>>("colors")), _texts(ReadStyles<std::vector<TextStyles>>("texts")),
      _gradients(ReadStyles<std::vector<GradientStyle>>("gradients")),
      _buttons(ReadStyles<std::vector<ButtonStyle>>("buttons")),
      _toggles(ReadStyles<std::vector<ToggleStyle>>("toggles")) {}

const Styles& Styles::All() {
    static const Styles all;
    return all;
}

const ColorStyle* Styles::Colors(std::string_view name) const { return Named(_colors, name); }
const TextStyles* Styles::Texts(std::string_view name) const { return Named(_texts, name); }
const GradientStyle* Styles::Gradients(std::string_view name) const { return Named(_gradients, name); }
const ButtonStyle* Styles::Button(std::string_view name) const { return Named(_buttons, name); }
const ToggleStyle* Styles::Toggle(std::string_view name) const { return Named(_toggles, name); }

bool FromText(std::string_view name, const ColorStyle*& style) { return (style = Styles::All().Colors(name)); }
bool FromText(std::string_view name, const TextStyles*& style) { return (style = Styles::All().Texts(name)); }
bool FromText(std::string_view name, const GradientStyle*& style) { return (style = Styles::All().Gradients(name)); }
bool FromText(std::string_view name, const ButtonStyle*& style) { return (style = Styles::All().Button(name)); }
bool FromText(std::string_view name, const ToggleStyle*& style) { return (style = Styles::All().Toggle(name)); }

}  // namespace client
