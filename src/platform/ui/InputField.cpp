#include "platform/ui/InputField.h"

#include "base/Utf8.h"
#include "platform/system/Desktop.h"
#include "platform/ui/Image.h"

#include <algorithm>
#include <cmath>

namespace platform {

static const Registered<InputField> registeredInputField("InputField");

namespace {
constexpr double BLINK_SECONDS = 1;
constexpr float CARET_WIDTH = 2;
constexpr Color SELECTION_COLOR{.2f, .6f, 1, .4f};
constexpr size_t MOST_CHARACTERS = 1000;  // Without a limit of its own: the clipboard may hold a book.

std::string OneLine(std::string_view text, size_t characters) {
    std::string line = ValidUtf8(text);
    std::erase_if(line, [](unsigned char c) { return c < ' ' || c == 127; });
    return FirstCharacters(line, characters);
}
size_t NextIndex(std::string_view text, size_t index) {
    if (index < text.size()) NextCharacter(text, index);
    return index;
}
}  // namespace

void InputField::Describe(Description& d) {
    Selectable::Describe(d);
    d("text", _text)("characterLimit", _characterLimit)("label", _label).Optional("placeholder", _placeholder);
    d("caretColor", _caretColor);
    d.FIELDS(OnValueChanged, OnEndEdit);
}
void InputField::OnEnable() {
    Selectable::OnEnable();
    Refresh();
}
void InputField::OnDisable() {
    if (std::exchange(_hovered, false)) GetWorld().Shared<Input>().pointsAtText = false;
    Unfocus();
    if (SelectEventData data; _focused) OnDeselect(data);  // The event system tells only those that are enabled.
    Selectable::OnDisable();
}

void InputField::SetText(std::string_view text) {
    if (text != _text) Replace(0, _text.size(), text);
}
void InputField::SetCharacterLimit(int characters) {
    _characterLimit = characters;
    if (characters > 0) SetText(FirstCharacters(_text, static_cast<size_t>(characters)));
}
void InputField::Replace(size_t from, size_t to, std::string_view text) {
    const std::string before = _text;
    const size_t limit = _characterLimit > 0 ? static_cast<size_t>(_characterLimit) : MOST_CHARACTERS;
    const size_t kept = CountCharacters(before) - CountCharacters(before.substr(from, to - from));
    const std::string added = OneLine(text, limit - std::min(limit, kept));
    _text.replace(from, to - from, added);
    _firstShown = std::min(_firstShown, from);
    MoveCaret(from + added.size(), Selection::DROP);
    if (_text != before) OnValueChanged.Raise(std::string(_text));
}
void InputField::ReplaceSelection(std::string_view text) {
    Replace(std::min(_caret, _anchor), std::max(_caret, _anchor), text);
}
void InputField::MoveCaret(size_t to, Selection selection) {
    _caret = to;
    if (selection == Selection::DROP) _anchor = to;
    if (IsEnabled()) _caretMovedAt = GetWorld().clock.RealNow();
    Refresh();
}
void InputField::SelectAll() {
    _anchor = 0;
    MoveCaret(_text.size(), Selection::EXTEND);
}

void InputField::Focus() {
    if (!IsEnabled() || !IsInteractable()) return;
    GetWorld().Shared<EventSystem>().Select(&GetObject());
    SelectAll();
}
void InputField::Unfocus() {
    if (auto& events = GetWorld().Shared<EventSystem>(); events.Selected() == &GetObject()) events.Select(nullptr);
}
void InputField::DoStateTransition(State state, bool instant) {
    Selectable::DoStateTransition(_focused && state != State::Disabled ? State::Pressed : state, instant);
}
void InputField::OnSelect(SelectEventData&) {
    _focused = GetWorld().Shared<Input>().wantsText = true;
    _beforeEdit = _text;
    DoStateTransition(GetState(), false);
    MoveCaret(_text.size(), Selection::DROP);
}
void InputField::OnDeselect(SelectEventData&) {
    if (!_focused) return;
    _focused = GetWorld().Shared<Input>().wantsText = false;
    DoStateTransition(GetState(), false);
    MoveCaret(0, Selection::DROP);
    OnEndEdit.Raise(std::string(_text));
}

void InputField::OnUpdateSelected(SelectEventData&) {
    if (!IsInteractable()) return Unfocus();
    for (const Input::Signal& signal : GetWorld().Shared<Input>().Typing()) {
        if (!_focused) return;
        if (const auto* typed = std::get_if<Input::Typed>(&signal))
            ReplaceSelection(typed->text);
        else if (const auto& press = std::get<Input::Press>(signal); press.control)
            PressShortcut(press.key);
        else
            PressKey(press.key, press.shift ? Selection::EXTEND : Selection::DROP);
    }
}

void InputField::PressKey(Key key, Selection selection) {
    const bool collapses = _caret != _anchor && selection == Selection::DROP;
    switch (key) {
        case Key::LEFT:
            return MoveCaret(collapses ? std::min(_caret, _anchor) : PreviousIndex(_text, _caret), selection);
        case Key::RIGHT:
            return MoveCaret(collapses ? std::max(_caret, _anchor) : NextIndex(_text, _caret), selection);
        case Key::HOME:
            return MoveCaret(0, selection);
        case Key::END:
            return MoveCaret(_text.size(), selection);
        case Key::BACKSPACE:
        case Key::DELETE_FORWARD:
            if (_caret == _anchor)
                _anchor = key == Key::BACKSPACE ? PreviousIndex(_text, _caret) : NextIndex(_text, _caret);
            return ReplaceSelection({});
        case Key::ESCAPE:
            SetText(std::string(_beforeEdit));
            return Unfocus();
        case Key::RETURN:
        case Key::KEYPAD_ENTER:
            return Unfocus();
        default:
            return;
    }
}

void InputField::PressShortcut(Key key) {
    if (key == Key('a')) {
        SelectAll();
    } else if (key == Key('v')) {
        ReplaceSelection(ClipboardText());
    } else if ((key == Key('c') || key == Key('x')) && _caret != _anchor) {
        const auto [from, to] = std::minmax(_caret, _anchor);
        SetClipboardText(_text.substr(from, to - from));
        if (key == Key('x')) ReplaceSelection({});
    }
}

void InputField::OnPointerEnter(PointerEventData& data) {
    Selectable::OnPointerEnter(data);
    _hovered = true;
    GetWorld().Shared<Input>().pointsAtText = IsInteractable();
}
void InputField::OnPointerExit(PointerEventData& data) {
    Selectable::OnPointerExit(data);
    _hovered = GetWorld().Shared<Input>().pointsAtText = false;
}
void InputField::OnPointerDown(PointerEventData& data) {
    Selectable::OnPointerDown(data);
    if (data.button != PointerButton::LEFT || !_label) return;
    const size_t byte = ByteUnder(data);  // Before the focus shows another part of the text.
    Focus();
    if (_focused) MoveCaret(std::min(byte, _text.size()), Selection::DROP);
}
void InputField::OnPointerUp(PointerEventData& data) {
    Selectable::OnPointerUp(data);
    if (_focused && data.button == PointerButton::LEFT && data.clickCount > 1 && !data.dragging) SelectAll();
}
void InputField::OnDrag(PointerEventData& data) {
    if (!_focused || !_label) return;
    size_t byte = ByteUnder(data);
    if (byte == _firstShown) byte = PreviousIndex(_text, byte);  // At either end the text moves on.
    if (byte == _firstShown + _label->GetText().size()) byte = NextIndex(_text, byte);
    MoveCaret(byte, Selection::EXTEND);
}
size_t InputField::ByteUnder(const PointerEventData& data) const {
    const RectTransform& label = _label->Transform();
    const float x = label.ToLocal(vec3(data.position, 0)).x - label.LocalRect().min.x;
    return std::min(_text.size(), _firstShown + _label->Layout().ByteAt({x, 0}));
}

void InputField::Refresh() {
    if (_placeholder) _placeholder->SetEnabled(_text.empty());
    if (!_label) return;
    TextSettings settings = _label->Settings();
    settings.richText = settings.bestFit = false;
    settings.horizontal = HorizontalFit::Overflow;
    settings.vertical = VerticalFit::Overflow;
    _label->SetSettings(settings);

    _shownWidth = _label->Transform().Size().x;
    const TextLayout whole = LayOutText(_text, settings);
    const auto fits = [&](size_t from, size_t to) {
        float width = 0;
        for (const TextLayout::Glyph& glyph : whole.glyphs)
            if (glyph.byte >= from && glyph.byte < to) width += glyph.advance;
        return width <= _shownWidth;
    };
    _firstShown = _focused ? std::min(_firstShown, _caret) : 0;
    while (_focused && _firstShown < _caret && !fits(_firstShown, _caret)) _firstShown = NextIndex(_text, _firstShown);
    while (_firstShown > 0 && fits(PreviousIndex(_text, _firstShown), _text.size()))
        _firstShown = PreviousIndex(_text, _firstShown);
    size_t end = _firstShown;
    while (end < _text.size() && fits(_firstShown, NextIndex(_text, end))) end = NextIndex(_text, end);
    _label->SetText(_text.substr(_firstShown, end - _firstShown));
}

void InputField::LateUpdate() {
    if (!_label) return;
    if (_label->Transform().Size().x != _shownWidth) Refresh();
    const bool lit = std::fmod(GetWorld().clock.RealNow() - _caretMovedAt, BLINK_SECONDS) < BLINK_SECONDS / 2;
    ShowMark("selection", SELECTION_COLOR, _caret, _anchor, _focused && _caret != _anchor);
    ShowMark("caret", _caretColor, _caret, _caret, _focused && _caret == _anchor && lit);
    if (!_focused) return;
    const auto corners = Transform().WorldCorners();
    GetWorld().Shared<Input>().textPlace = {vec2(corners[0]), vec2(corners[2])};
}

void InputField::ShowMark(const char* name, const Color& color, size_t from, size_t to, bool shown) {
    Object* mark = _label->GetObject().Find(name);
    if (mark) mark->SetActive(shown);
    if (!shown) return;
    if (!mark) {
        mark = &_label->GetObject().AddChild(name);
        mark->transform.SetAnchors({0, 1}, {0, 1});
        mark->transform.SetPivot({0, 0});
        mark->Add<Image>().SetTakesHits(false);
    }
    const TextLayout& layout = _label->Layout();
    const auto placeOf = [&](size_t byte) { return layout.CaretAt(byte - std::min(byte, _firstShown)); };
    const vec2 a = placeOf(from), b = placeOf(to);
    mark->Get<Image>()->SetColor(color);
    mark->transform.SetAnchoredPosition(glm::min(a, b) - vec2(CARET_WIDTH / 2, 0));
    mark->transform.SetSizeDelta({CARET_WIDTH + std::abs(a.x - b.x), layout.size.y});
}

}  // namespace platform
