#pragma once

#include "base/Describe.h"
#include "platform/text/TextLayout.h"
#include "platform/ui/MeshEffects.h"

#include <optional>

// The game's look, as content/styles has it. It is read once and never changes: keep pointers as long as you like.
namespace client {

// Templates, styles and markup (<color=accent>) know these colours by their names.
struct GameColorPalette {
    static std::optional<Color> GetColor(std::string_view name);
};

// Named styles in their order, which gives each its index.
template <class Holder>
struct StyleList {
    std::string name;
    std::vector<Holder> stylesList;

    void Describe(Description& d) { d("name", name)("styles", stylesList); }
    const Holder* FindByName(std::string_view wanted) const {
        for (const Holder& holder : stylesList)
            if (holder.name == wanted) return &holder;
        return nullptr;
    }
    bool Has(int index) const { return static_cast<size_t>(index) < stylesList.size(); }
};

struct ImageStyleHolder {
    std::string name;
    Color color;
    void Describe(Description& d) { d.FIELDS(name, color); }
};
struct ColorStyle : StyleList<ImageStyleHolder> {
    Color GetColorByIndex(int index) const;                                 // Beyond the list: logged, and the first.
    const ImageStyleHolder* GetStyleHolder(std::string_view wanted) const;  // Logs when there is none.
};

struct TextStyleHolder {
    std::string name;
    FontRef Font = nullptr;
    int FontSize = 28;
    platform::FontStyle FontStyle = FontStyle::Normal;
    TextAnchor Alignment = TextAnchor::MiddleLeft;
    float LineSpacing = 1;
    void Describe(Description& d);
};
struct TextStyles : StyleList<TextStyleHolder> {};

struct GradientStyleHolder {
    std::string name;
    Gradient::Shape GradientType = Gradient::Shape::Horizontal;
    Gradient::Blend BlendMode = Gradient::Blend::Multiply;
    float Offset = 0;
    ColorGradient EffectGradient;
    void Describe(Description& d);
};
struct GradientStyle : StyleList<GradientStyleHolder> {};

// The colours of something to press, in its four states.
struct PaletteColorBlock {
    Color NormalColor, HighlightedColor{245 / 255.f, 245 / 255.f, 245 / 255.f, 1};
    Color PressedColor{200 / 255.f, 200 / 255.f, 200 / 255.f, 1}, DisabledColor = PressedColor.WithAlpha(128 / 255.f);
    float ColorMultiplier = 1, FadeDuration = .1f;
    void Describe(Description& d);
    bool operator==(const PaletteColorBlock&) const = default;
};
struct ButtonStyle {
    std::string name;
    PaletteColorBlock bgBlock, innerBlock;
    bool applyColorToLblIcon = false;
    void Describe(Description& d);
};
struct ToggleStyle : ButtonStyle {
    Color selectedToggleBgColor{0, 0, 0, 1}, selectedToggleInnerColor;
    void Describe(Description& d);
};

class Styles {
public:
    static const Styles& All();

    // nullptr: there is none of that name.
    const ColorStyle* Colors(std::string_view name) const;
    const TextStyles* Texts(std::string_view name) const;
    const GradientStyle* Gradients(std::string_view name) const;
    const ButtonStyle* Button(std::string_view name) const;
    const ToggleStyle* Toggle(std::string_view name) const;
    const TextStyles& Looks() const { return _texts.at(0); }  // What labels name with `look`.

private:
    Styles();
    std::vector<ColorStyle> _colors;
    std::vector<TextStyles> _texts;
    std::vector<GradientStyle> _gradients;
    std::vector<ButtonStyle> _buttons;
    std::vector<ToggleStyle> _toggles;
};

// In templates by their names.
using base::FromText;  // The overloads here would hide all others.
using platform::FromText;
bool FromText(std::string_view name, const ColorStyle*& style);
bool FromText(std::string_view name, const TextStyles*& style);
bool FromText(std::string_view name, const GradientStyle*& style);
bool FromText(std::string_view name, const ButtonStyle*& style);
bool FromText(std::string_view name, const ToggleStyle*& style);

}  // namespace client
