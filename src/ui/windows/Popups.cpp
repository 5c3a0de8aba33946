#include "ui/windows/Popups.h"

#include "app/Game.h"
#include "platform/input/Input.h"
#include "ui/sound/SoundPlayers.h"
#include "ui/styles/StateStyles.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
// A title and a text. Arguments: their two keys.
class TextInfoPopup : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_title, _info);
    }
    using BasePopupWindow::Open;
    void Open(const WindowArgs& args) override {
        BasePopupWindow::Open(args);
        _title->SetAlias(args.Get<std::string>(0));
        _info->SetAlias(args.Get<std::string>(1));
    }

private:
    Weak<TovikUIText> _title, _info;
};

// Can be accepted once its box is ticked. Whoever opens it listens to the right button.
class TermsOfUsePopup : public PopupInfoWindow {
public:
    void Describe(Description& d) override {
        PopupInfoWindow::Describe(d);
        d.FIELDS(_toggle, _enableStyle, _disableStyle, &TermsOfUsePopup::ToggleCheckStateChange);
    }
    void Awake() override {
        PopupInfoWindow::Awake();
        ToggleCheckStateChange(_toggle->IsOn());
    }
    void ToggleCheckStateChange(bool state) {
        RightButton().SetButtonEnabled(state);
        RightButtonStyle->UpdateStyle(state ? _enableStyle : _disableStyle);
    }

private:
    Weak<TovikUIToggle> _toggle;
    const ButtonStyle *_enableStyle = nullptr, *_disableStyle = nullptr;
};

const Components<PopupInfoWindow, PopupDialogWindow, TextInfoPopup, TermsOfUsePopup> registeredTermsOfUsePopup;
}  // namespace

void PopupInfoWindow::Describe(Description& d) {
    BasePopupWindow::Describe(d);
    d.Optional("_text", _text).Optional("PopupHeader", PopupHeader);
    d.Optional("_rightButton", _rightButton).Optional("_rightButtonText", _rightButtonText);
    d.Optional("RightButtonStyle", RightButtonStyle).Optional("_image", _image).Optional("_headerImage", _headerImage);
    d.Optional("_layoutRectTransform", _layoutRectTransform)("_minSize", _minSize)("_indent", _indent);
    d("CloseOnButtonClick", CloseOnButtonClick)("confirmsOnReturn", _confirmsOnReturn);
    d.FIELDS(&PopupInfoWindow::RightButtonClick);
}

void PopupInfoWindow::SetOpenSound(ResourceNames sound) {
    if (auto* player = Get<SoundOnEnablePlayer>()) player->SetSound(sound);
}

void PopupInfoWindow::SetSize() {
    if (!_text || !_image || !_layoutRectTransform) return;
    const float height = _text->Sizes(Axis::VERTICAL).preferred;
    _layoutRectTransform->SetSizeDelta(
        {_layoutRectTransform->SizeDelta().x, height < _minSize ? _minSize : height + _indent});
}

void PopupInfoWindow::SetHeader(const std::string& alias) {
    PopupHeader->SetAlias(alias);
    Object& header = *PopupHeader->GetObject().Parent();
    header.SetActive(true);
    if (Object* close = header.Find("close")) close->SetActive(false);  // It would pass by the button's action.
}

void PopupInfoWindow::SetHeaderImg(SpriteRef sprite) {
    _headerImage->SetSprite(std::move(sprite));
    _headerImage->GetObject().SetActive(true);
    _headerImage->SetNativeSize();
}

void PopupInfoWindow::Update() {
    const Input& input = GetWorld().Shared<Input>();
    if (!input.WentDown(Key::RETURN) && !input.WentDown(Key::KEYPAD_ENTER)) return;
    // Not while it fades in: the key may be the one that opened it.
    if (!_confirmsOnReturn || !_rightButton || !IsActive() || IsStillOpening()) return;
    if (Game::WindowsManager().WindowWithKeys() == this) _rightButton->Press();
}

void PopupInfoWindow::RightButtonClick() {
    OnRightClick.Raise(*this);
    if (CloseOnButtonClick) Close(true);
}

void PopupInfoWindow::OnBackReaction() {
    if (!BackIsActive) return;
    OnBack.Raise();
    _rightButton && _rightButton->IsEnabled() ? _rightButton->Press() : RightButtonClick();
}

void PopupInfoWindow::Close(bool removeFromStack) {
    OnRightClick.Clear();
    if (_rightButton) _rightButton->OnClick.Clear();
    BasePopupWindow::Close(removeFromStack);
}

void PopupDialogWindow::Describe(Description& d) {
    PopupInfoWindow::Describe(d);
    d.Optional("_leftButton", _leftButton).Optional("_leftButtonText", _leftButtonText);
    d.Optional("_closeButton", _closeButton).Optional("_descText1", _descText1).Optional("_descText2", _descText2);
    d.FIELDS(UseLeftBtnActionOnBack, &PopupDialogWindow::LeftButtonClick);
}

void PopupDialogWindow::LeftButtonClick() {
    OnLeftClick.Raise(*this);
    if (CloseOnButtonClick) Close(true);
}

void PopupDialogWindow::OnBackReaction() {
    if (!BackIsActive) return;
    OnBack.Raise();
    if (UseLeftBtnActionOnBack)
        _leftButton && _leftButton->IsEnabled() && _leftButton->IsInteractable() ? _leftButton->Press()
                                                                                 : LeftButtonClick();
    else if (CloseOnButtonClick)
        Close(true);
}

void PopupDialogWindow::Close(bool removeFromStack) {
    OnLeftClick.Clear();
    if (_leftButton) _leftButton->OnClick.Clear();
    PopupInfoWindow::Close(removeFromStack);
}

}  // namespace client
