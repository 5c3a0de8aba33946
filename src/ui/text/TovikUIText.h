#pragma once

#include "app/text/LocaleString.h"
#include "platform/ui/Text.h"
#include "ui/text/TextValue.h"

#include <functional>

namespace platform {
class Image;
}

namespace client {

class RichLines;
struct TextStyleHolder;

// Every label of the game. It shows a key's text in the player's language, also after that changes.
//
//   label.SetAlias("price");              "{image0:row} {1}": nothing is shown until
//   label.Format("resources/Money", 500);
//   label.SetText(Literal(userName));     no key, no placeholders
//
//   <TovikUIText look="Title" key="price" values="resources/Money; 500"/>     `look` first; `format` instead of `key`
//
// Texts with images, objects, "[p]" or "[line:N]" are made of child objects; all others cost what a Text costs.
class TovikUIText : public Text {
public:
    // What belongs to one image or object placeholder. The settings come from the template: <ObjectsInfo>.
    struct ObjectData {
        int SectionID = 0;
        int CustomScale = 0;  // Per cent; 0: what the placeholder says.
        int CustomOffsetY = 0;
        bool UseDefaultObjectOffset = true;
        std::vector<Weak<Image>> Images;
        std::vector<Weak<Object>> Objects;
        void Describe(Description& d);
    };

    void Describe(Description& d) override;
    void Awake() override;

    // Another key or literal text drops the values; the same one changes nothing.
    const std::string& Alias() const { return _alias; }
    void SetAlias(const std::string& key);
    const std::string& TextForFormat() const { return _textForFormat; }
    void SetTextForFormat(const std::string& text);
    void SetText(std::string text) override;

    // Value N fills {N}, {imageN} or {objectN}. A living object is taken in, and destroyed when others take its place.
    template <class... Values>
    void Format(const Values&... values) {
        FormatWith({TextValue(values)...});
    }
    void FormatWith(std::vector<TextValue> values);
    bool NeedFormat() const { return _isLaidOut; }
    std::string ShownText() const;  // With values and tags; U+FFFC for each image and object.

    void ApplyStyle(const TextStyleHolder& style);
    void SetColor(const Color& color) override;
    void CrossFade(const Color& tint, float seconds) override;
    bool ImagesTakeTextColor() const { return _setImagesColorFromTextSettings; }
    void SetImagesColorFromTextSettings(bool fromText);
    void SetShadow(vec2 effectDistance, const Color& effectColor, bool useGraphicAlpha);
    void SetOutline(vec2 effectDistance, const Color& effectColor, bool useGraphicAlpha);
    vec2 Margin() const { return _margin; }  // Between neighbours in a line, and between lines.

    LayoutSizes Sizes(Axis axis) const override;
    const ObjectData* GetObjectDataByID(int sectionID) const;
    const ObjectData* GetObjectDataByIndex(int index) const;
    vec2 GetLinePositionByText(int index) const;  // Of a text made of children; else 0.

    std::function<void(const ObjectData&, int index)> InitObject;  // For each object that is put into a line.
    std::function<std::string(const std::string&)> PreFormatFunc;

private:
    friend class RichLines;
    // A style's name in a template takes effect where it stands, so that later attributes can differ from it.
    struct Look {
        TovikUIText& label;
        Look& operator=(const Look&) { return *this; }
    };
    friend bool FromText(std::string_view name, Look& look);

    void SetContent(std::string alias, std::string textForFormat);
    void OnLanguageSwitch();
    void Refresh();
    void Show(const LocaleString& string);
    void ShowPlain(std::string text);
    void ShowLines(const LocaleString& string, const std::vector<std::string>& pieces);
    ObjectData& DataOf(int sectionID);

    Look _look{*this};
    std::string _alias, _textForFormat;
    std::vector<TextValue> _values;
    std::vector<ObjectData> _objectsInfo;
    vec2 _margin{0};
    int _defaultObjectOffsetY = 0;
    float _maxWidthInLayout = -1, _maxHeightInLayout = -1;
    Color _customImagesColor, _tintToCome;
    bool _setImagesColorFromTextSettings = false;
    bool _hasValues = false, _isLaidOut = false, _followsLanguage = false;
    Weak<RichLines> _lines;  // Made when first needed.
};

}  // namespace client
