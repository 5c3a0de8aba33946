#pragma once

#include "platform/ui/ScrollRect.h"
#include "ui/widgets/TovikUIButton.h"

#include <any>

namespace client {

// A button that opens a list of buttons; a click on one of them closes it again.
class TovikUIDropDownList : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    bool IsOpen() const { return _isOpen; }
    void SetIsOpen(bool open);

    void SetDefault(TovikUIButton& item);  // The button that opens and closes it.
    void Add(TovikUIButton& item, std::any arg);
    void Remove(TovikUIButton& item);  // It is left switched off, beside the list.
    void FocusOnItem(TovikUIButton* item);

    bool Interactable = true, AutoFocusOnClick = true;
    Event<TovikUIButton&, const std::any&>
        OnItemClick;  // Those that the template holds come with their RectTransform*.

private:
    void Register(TovikUIButton& item, std::any arg);
    void OnDefaultClick();

    Weak<Object> _closedStateObject, _openStateObject, _listObject;
    Weak<RectTransform> _listTransform, _defaultTransform;
    Weak<ScrollRect> _scrollRect;
    bool _preFilled = false, _isOpen = false;
    std::vector<Weak<TovikUIButton>> _items;
    Weak<TovikUIButton> _focused;  // In view when the list opens.
};

}  // namespace client
