#pragma once

#include "app/assets/GObjectPoolManager.h"
#include "ui/cards/ShirtItem.h"

// What the kit editor is made of.
namespace client {

class TovikUIText;

enum class ChangeFormMenuType { FormStyle, PrimaryColor, SecondaryColor, TernaryColor };

// A swatch of the list "Shirt". A click on it raises InGameEvent::ColorSelected.
class ColorItem : public Component {
public:
    void Describe(Description& d) override;
    int ColorIndex() const;
    void SetColorIndex(int index);
    void SetSelected(bool selected) { _outline->SetActive(selected); }

private:
    void OnClick();

    Weak<UIColorStyle> _colorStyle;
    Weak<Object> _outline;
};

// A style in the list. A click on it raises InGameEvent::FormStyleSelected.
class ShirtItemToggle : public ShirtItem, public IPoolObject {
public:
    void Describe(Description& d) override;
    PrefabNames Group() const override { return PrefabNames::TshirtBox; }
    void Show(const tables::Kit& kit, const vamra::Tshirt& choice);

private:
    void OnClick();

    Weak<TovikUIText> _kitName;
    Weak<Object> _outline;
};

}  // namespace client
