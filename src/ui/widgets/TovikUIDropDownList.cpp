#include "ui/widgets/TovikUIDropDownList.h"

#include <algorithm>

namespace client {

static const Registered<TovikUIDropDownList> registeredTovikUIDropDownList("TovikUIDropDownList");

namespace {
// The row before the item's comes to the top, as far as the list reaches.
void ScrollToRow(ScrollRect& scroll, size_t row, size_t rows) {
    RectTransform& content = *scroll.Content();
    const float height = content.Size().y, most = std::max(0.f, height - scroll.Viewport()->Size().y);
    const float y = height / static_cast<float>(rows) * (static_cast<float>(row) - 1);
    content.SetAnchoredPosition({content.AnchoredPosition().x, std::clamp(y, 0.f, most)});
}
}  // namespace

void TovikUIDropDownList::Describe(Description& d) {
    d.FIELDS(_closedStateObject, _openStateObject, _listObject, _listTransform, _defaultTransform, _scrollRect,
             AutoFocusOnClick, _preFilled, Interactable, &TovikUIDropDownList::OnDefaultClick);
}

void TovikUIDropDownList::Awake() {
    SetIsOpen(false);
    if (!_preFilled) return;
    for (const auto& child : _listTransform->GetObject().Children())
        if (auto* item = child->Get<TovikUIButton>()) Register(*item, &child->transform);
}

void TovikUIDropDownList::SetIsOpen(bool open) {
    _isOpen = open;
    _closedStateObject->SetActive(!open);
    _openStateObject->SetActive(open);
    _listObject->SetActive(open);
    if (!open) return;
    RebuildLayout(*_listObject);
    _scrollRect->StopMovement();
    _scrollRect->SetNormalizedPosition(Axis::VERTICAL, 1);
    if (_focused)
        ScrollToRow(*_scrollRect, _focused->GetObject().SiblingIndex(), _listTransform->GetObject().Children().size());
}

void TovikUIDropDownList::SetDefault(TovikUIButton& item) {
    item.GetObject().SetParent(_defaultTransform->GetObject(), Object::Keep::STORED_VALUES);
    item.OnClick.Add(this, &TovikUIDropDownList::OnDefaultClick);
}

void TovikUIDropDownList::OnDefaultClick() {
    if (Interactable) SetIsOpen(!_isOpen);
}

void TovikUIDropDownList::Add(TovikUIButton& item, std::any arg) {
    item.GetObject().SetParent(_listTransform->GetObject(), Object::Keep::STORED_VALUES);
    Register(item, std::move(arg));
}

void TovikUIDropDownList::Register(TovikUIButton& item, std::any arg) {
    _items.emplace_back(&item);
    item.OnClick.Do(this, [this, &item, arg = std::move(arg)] {
        if (AutoFocusOnClick) _focused = &item;
        SetIsOpen(false);
        OnItemClick.Raise(item, arg);
    });
}

void TovikUIDropDownList::Remove(TovikUIButton& item) {
    if (Object& object = item.GetObject(); object.Parent() == &_listTransform->GetObject()) {
        object.SetActive(false);
        object.SetParent(GetObject(), Object::Keep::WORLD_PLACE);
    }
    if (std::erase(_items, &item)) item.OnClick.Clear();
    if (_focused == &item) _focused = nullptr;
}

void TovikUIDropDownList::FocusOnItem(TovikUIButton* item) {
    _focused = std::ranges::find(_items, Weak(item)) == _items.end() ? nullptr : item;
}

}  // namespace client
