#pragma once

#include "app/assets/ResourceNames.h"
#include "platform/ui/Image.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/Window.h"

namespace client {

class UIButtonStyle;

// A message with one button, and the base of most popups. The back key and Return do what that button does.
// Closing drops all that was added to button and event.
class PopupInfoWindow : public BasePopupWindow {
public:
    void Describe(Description& d) override;
    void Start() override { SetSize(); }
    void Update() override;
    void OnBackReaction() override;
    void Close(bool removeFromStack) override;
    virtual void RightButtonClick();

    // These throw where the template has no such part.
    TovikUIText& UiText() const { return *_text; }
    TovikUIButton& RightButton() const { return *_rightButton; }
    TovikUIText& RightButtonText() const { return *_rightButtonText; }
    platform::Image& Image() const { return *_image; }

    void SetHeader(const std::string& alias);  // Shows the header with this title.
    void SetHeaderImg(SpriteRef sprite);
    void SetSize();
    void SetOpenSound(ResourceNames sound);  // It is heard a frame after the popup is shown.

    Weak<TovikUIText> PopupHeader;
    Weak<UIButtonStyle> RightButtonStyle;
    bool CloseOnButtonClick = true;
    Event<PopupInfoWindow&> OnRightClick;

protected:
    Weak<TovikUIText> _text;

private:
    Weak<TovikUIText> _rightButtonText;
    Weak<TovikUIButton> _rightButton;
    Weak<platform::Image> _image, _headerImage;
    Weak<RectTransform> _layoutRectTransform;
    float _minSize = 432, _indent = 213.8f;
    bool _confirmsOnReturn = true;
};

// A question: the right button confirms, the left one and the back key decline.
class PopupDialogWindow : public PopupInfoWindow {
public:
    void Describe(Description& d) override;
    void OnBackReaction() override;
    void Close(bool removeFromStack) override;
    virtual void LeftButtonClick();

    TovikUIButton& LeftButton() const { return *_leftButton; }
    TovikUIText& LeftButtonText() const { return *_leftButtonText; }
    TovikUIButton& CloseButton() const { return *_closeButton; }
    TovikUIText& DescText1() const { return *_descText1; }
    TovikUIText& DescText2() const { return *_descText2; }

    bool UseLeftBtnActionOnBack = true;
    Event<PopupDialogWindow&> OnLeftClick;

private:
    Weak<TovikUIButton> _leftButton, _closeButton;
    Weak<TovikUIText> _leftButtonText, _descText1, _descText2;
};

}  // namespace client
