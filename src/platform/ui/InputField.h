#pragma once

#include "platform/ui/Selectable.h"
#include "platform/ui/Text.h"

namespace platform {

// One line of text to edit, with caret, selection and clipboard. It shows as much as its label has room for, and never
// as markup. It takes the objects "label" (a Text) and, if there is one, "placeholder" (shown while it is empty).
//   <InputField text="" characterLimit="20" caretColor="white" OnEndEdit="window.Rename"/>
class InputField : public Selectable,
                   public SelectHandler,
                   public DeselectHandler,
                   public UpdateSelectedHandler,
                   public DragHandler {
public:
    void Describe(Description& d) override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

    const std::string& GetText() const { return _text; }
    void SetText(std::string_view text);     // Without line breaks, and cut to the limit.
    void SetCharacterLimit(int characters);  // 0: none.
    Graphic* Placeholder() const { return _placeholder.Get(); }
    void SetPlaceholder(Graphic* placeholder) { _placeholder = placeholder; }

    void Focus();
    bool IsFocused() const { return _focused; }

    Event<const std::string&> OnValueChanged;
    Event<const std::string&>
        OnEndEdit;  // By the return key, or when it loses the focus. Escape undoes the edit first.

    void DoStateTransition(State state, bool instant) override;  // With the focus it looks pressed.
    void OnSelect(SelectEventData& data) override;
    void OnDeselect(SelectEventData& data) override;
    void OnUpdateSelected(SelectEventData& data) override;
    void OnPointerEnter(PointerEventData& data) override;
    void OnPointerExit(PointerEventData& data) override;
    void OnPointerDown(PointerEventData& data) override;
    void OnPointerUp(PointerEventData& data) override;
    void OnDrag(PointerEventData& data) override;

private:
    enum class Selection { DROP, EXTEND };
    void PressKey(Key key, Selection selection);
    void PressShortcut(Key key);
    void SelectAll();
    void Replace(size_t from, size_t to, std::string_view text);
    void ReplaceSelection(std::string_view text);
    void MoveCaret(size_t to, Selection selection);
    size_t ByteUnder(const PointerEventData& data) const;
    void Unfocus();

    void Refresh();
    void ShowMark(const char* name, const Color& color, size_t from, size_t to, bool shown);

    std::string _text, _beforeEdit;
    int _characterLimit = 0;
    Weak<Text> _label;
    Weak<Graphic> _placeholder;
    Color _caretColor;
    size_t _caret = 0, _anchor = 0;  // The selection lies between them.
    size_t _firstShown = 0;
    double _caretMovedAt = 0;
    float _shownWidth = 0;
    bool _focused = false, _hovered = false;
};

}  // namespace platform
