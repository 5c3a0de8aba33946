#include "ui/text/TovikUIText.h"

#include "app/assets/Styles.h"
#include "app/text/Localization.h"
#include "ui/text/RichLines.h"

#include <algorithm>

namespace client {

static const Registered<TovikUIText> registeredTovikUIText("TovikUIText");

namespace {
std::string Replaced(std::string text, std::string_view what, std::string_view with) {
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) text.replace(at, what.size(), with);
    return text;
}
std::string WithLineBreaks(std::string text) { return Replaced(Replaced(std::move(text), "\\n", "\n"), "[br]", "\n"); }

bool HasLineMarkup(std::string_view text) { return text.find("[p]") != text.npos || text.find("[line:") != text.npos; }
}  // namespace

bool FromText(std::string_view name, TovikUIText::Look& look) {
    const TextStyleHolder* style = Styles::All().Looks().FindByName(name);
    if (style) look.label.ApplyStyle(*style);
    return style;
}

void TovikUIText::ObjectData::Describe(Description& d) {
    d.FIELDS(SectionID, CustomScale, CustomOffsetY, UseDefaultObjectOffset);
}

void TovikUIText::Describe(Description& d) {
    Text::Describe(d);
    d("look", _look)("key", _alias)("format", _textForFormat)("values", _values)("ObjectsInfo", _objectsInfo);
    d("margin", _margin)("objectOffsetY", _defaultObjectOffsetY);
    d("maxWidthInLayout", _maxWidthInLayout)("maxHeightInLayout", _maxHeightInLayout);
    d("imagesColor", _customImagesColor)("imagesTakeTextColor", _setImagesColorFromTextSettings);
}

void TovikUIText::Awake() {
    if (!_lines && Get<RichLines>()) {  // The clone of a living label: it builds its own lines.
        _lines = Get<RichLines>();
        _lines->DropClonedChildren();
    }
    _hasValues |= !_values.empty();
    if (!_alias.empty() || !_textForFormat.empty()) Refresh();
}

void TovikUIText::SetAlias(const std::string& key) {
    if (key != _alias || key.empty()) SetContent(key, {});
}
void TovikUIText::SetTextForFormat(const std::string& text) {
    if (text != _textForFormat || text.empty()) SetContent({}, text);
}
void TovikUIText::SetText(std::string text) {
    if (!_alias.empty() || !_textForFormat.empty()) SetContent({}, {});
    Text::SetText(std::move(text));
}

void TovikUIText::SetContent(std::string alias, std::string textForFormat) {
    _alias = std::move(alias);
    _textForFormat = std::move(textForFormat);
    _values.clear();
    _objectsInfo.clear();
    _hasValues = false;
    Refresh();
}

void TovikUIText::FormatWith(std::vector<TextValue> values) {
    _values = std::move(values);
    _hasValues = true;
    Refresh();
}

void TovikUIText::OnLanguageSwitch() {
    if (_alias.empty()) return;
    if (std::ranges::none_of(_values, [](const TextValue& value) { return value.object && !*value.object; }))
        return Refresh();
    std::string path = GetObject().name;
    for (const Object* o = GetObject().Parent(); o; o = o->Parent()) path = o->name + "/" + path;
    Log(LogLevel::Warning, "Text " + path + " has null sprite or object. Auto-formatting canceled.");
}

void TovikUIText::Refresh() {
    if (!_textForFormat.empty())
        return Show(LocaleString(PreFormatFunc ? PreFormatFunc(_textForFormat) : _textForFormat));
    if (_alias.empty() && !_hasValues) return ShowPlain({});

    if (!std::exchange(_followsLanguage, true))
        Localization::LanguageSwitched.Do(this, [this] { OnLanguageSwitch(); });  // Add would search all labels.
    const auto string = Localization::Find(_alias);
    if (!string) return ShowPlain((_hasValues ? "ERROR_" : "Error_") + _alias);
    PreFormatFunc ? Show(LocaleString(PreFormatFunc(string->String))) : Show(*string);
}

void TovikUIText::Show(const LocaleString& string) {
    if (!string.Simple && !_hasValues) return ShowPlain({});
    std::vector<std::string> texts;
    for (const TextValue& value : _values) {
        if (value.isMissing) {
            Log(LogLevel::Error, "Image or object is not set");
            return ShowPlain({});
        }
        texts.push_back(Replaced(value.text, INLINE_MARK, ""));
    }
    std::vector<std::string> pieces = string.CompileWith(texts);
    for (std::string& piece : pieces) piece = WithLineBreaks(std::move(piece));
    if (string.ContainsObjectOrImage() || HasLineMarkup(string.String))
        ShowLines(string, pieces);
    else
        ShowPlain(std::move(pieces[0]));
}

void TovikUIText::ShowPlain(std::string text) {
    if (std::exchange(_isLaidOut, false)) {
        _lines->Begin();
        _lines->End({});
    }
    Text::SetText(std::move(text));
}

void TovikUIText::ShowLines(const LocaleString& string, const std::vector<std::string>& pieces) {
    Text::SetText({});
    if (!_lines) _lines = &GetObject().Add<RichLines>();
    _isLaidOut = true;
    _lines->Begin();

    std::string text;
    size_t nextPiece = 0;
    const auto addPiecesBefore = [&](size_t end) {
        for (; nextPiece < end; ++nextPiece) text += pieces[nextPiece];
    };
    bool isWhole = true;
    for (const auto& item : string.SectionItems) {
        addPiecesBefore(static_cast<size_t>(item.PositionIndex + 1));
        isWhole = static_cast<size_t>(item.ID) < _values.size();
        if (!isWhole) break;
        if (_lines->Insert(item, _values[item.ID], DataOf(item.ID))) text += INLINE_MARK;
    }
    if (isWhole)
        addPiecesBefore(pieces.size());
    else
        Log(LogLevel::Error, "Image name or object is not set");
    _lines->End(std::move(text));
}

TovikUIText::ObjectData& TovikUIText::DataOf(int sectionID) {
    auto at = std::ranges::find(_objectsInfo, sectionID, &ObjectData::SectionID);
    if (at == _objectsInfo.end()) {
        at = std::ranges::find_if(_objectsInfo, [&](const ObjectData& data) { return data.SectionID > sectionID; });
        at = _objectsInfo.emplace(at);
        at->SectionID = sectionID;
    }
    return *at;
}

const TovikUIText::ObjectData* TovikUIText::GetObjectDataByID(int sectionID) const {
    const auto found = std::ranges::find(_objectsInfo, sectionID, &ObjectData::SectionID);
    return found == _objectsInfo.end() ? nullptr : &*found;
}
const TovikUIText::ObjectData* TovikUIText::GetObjectDataByIndex(int index) const {
    return static_cast<size_t>(index) < _objectsInfo.size() ? &_objectsInfo[index] : nullptr;
}
vec2 TovikUIText::GetLinePositionByText(int index) const { return _isLaidOut ? _lines->LinePosition(index) : vec2(0); }
std::string TovikUIText::ShownText() const { return _isLaidOut ? _lines->WholeText() : GetText(); }

LayoutSizes TovikUIText::Sizes(Axis axis) const {
    LayoutSizes sizes = _isLaidOut ? LayoutSizes{0, _lines->Preferred(axis)} : Text::Sizes(axis);
    const float most = axis == Axis::HORIZONTAL ? _maxWidthInLayout : _maxHeightInLayout;
    if (most > -1) sizes.preferred = std::min(sizes.preferred, most);
    return sizes;
}

void TovikUIText::ApplyStyle(const TextStyleHolder& style) {
    TextSettings settings = Settings();
    settings.font = style.Font;
    settings.size = static_cast<float>(settings.maxSize = style.FontSize);
    settings.style = style.FontStyle;
    settings.anchor = style.Alignment;
    settings.lineSpacing = style.LineSpacing;
    SetSettings(settings);
}

void TovikUIText::SetColor(const Color& color) {
    Text::SetColor(color);
    if (_isLaidOut) _lines->Paint();
}
void TovikUIText::CrossFade(const Color& tint, float seconds) {
    Text::CrossFade(tint, seconds);
    _tintToCome = tint;
    if (_isLaidOut) _lines->Fade(seconds);
}
void TovikUIText::SetImagesColorFromTextSettings(bool fromText) {
    if (std::exchange(_setImagesColorFromTextSettings, fromText) != fromText && _isLaidOut) _lines->Paint();
}

void TovikUIText::SetShadow(vec2 effectDistance, const Color& effectColor, bool useGraphicAlpha) {
    SetEffect(GetObject(), *Registered<Shadow>::type, effectDistance, effectColor, useGraphicAlpha);
    if (_isLaidOut) _lines->Paint();
}
void TovikUIText::SetOutline(vec2 effectDistance, const Color& effectColor, bool useGraphicAlpha) {
    SetEffect(GetObject(), *Registered<Outline>::type, effectDistance, effectColor, useGraphicAlpha);
    if (_isLaidOut) _lines->Paint();
}

}  // namespace client
