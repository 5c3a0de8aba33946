#pragma once

#include "platform/text/TextLayout.h"
#include "platform/ui/Graphic.h"

namespace platform {

// A text in its rectangle, shaped once and drawn for exactly the pixels that it covers.
//   <Text text="Hello" font="Inter Medium" size="28" style="Bold" anchor="MiddleCenter" lineSpacing="1"
//         horizontal="Wrap" vertical="Overflow" bestFit="true" minSize="10" maxSize="40"/>
class Text : public Graphic {
public:
    void Describe(Description& d) override;

    const std::string& GetText() const { return _text; }
    virtual void SetText(std::string text);

    // Their box is not used: the rectangle is the box.
    const TextSettings& Settings() const { return _settings; }
    void SetSettings(const TextSettings& settings);
    void SetFontSize(float size) { Change(&TextSettings::size, size); }
    void SetAnchor(TextAnchor anchor) { Change(&TextSettings::anchor, anchor); }

    float PreferredWidth() const;      // Of the widest line, if nothing wraps.
    float PreferredHeight() const;     // Of all lines at the present width.
    const TextLayout& Layout() const;  // In the rectangle as it is now.

    void Draw(UiMesh& mesh) override;
    LayoutSizes Sizes(Axis axis) const override;

private:
    template <class V>
    void Change(V TextSettings::*field, V value) {
        TextSettings settings = _settings;
        settings.*field = value;
        SetSettings(settings);
    }
    const ShapedText& Shaped() const;
    TextSettings InBox(vec2 box) const;
    void Changed();

    std::string _text;
    TextSettings _settings;
    mutable std::optional<ShapedText> _shaped;
    mutable std::optional<TextLayout> _layout;
    mutable vec2 _layoutBox{0};
    mutable float _width = -1, _height = -1, _heightAtWidth = 0;  // Preferred; below 0: not known.
};

}  // namespace platform
