#pragma once

#include "app/assets/ResourceNames.h"
#include "platform/ui/Image.h"
#include "protocol/Fwd.h"

namespace platform {
class Outline;
}
namespace tables {
struct Kit;
}

namespace client {

class UIColorStyle;

// A kit as up to three pictures over each other, each in a colour of the list "Shirt".
class BaseShirtItem : public Component {
public:
    void Describe(Description& d) override;

    void UpdateShirt(int type, int primary, int secondary, int ternary);
    void UpdateShirt(const vamra::Tshirt& tshirt);
    void UpdateShirt(const tables::Kit& kit);  // In its usual colours.

    int Type() const { return _type; }
    void SetType(int type);
    int PrimaryColorIndex() const;
    virtual void SetPrimaryColorIndex(int index);
    int SecondaryColorIndex() const;
    void SetSecondaryColorIndex(int index);
    int TernaryColorIndex() const;
    void SetTernaryColorIndex(int index);  // Ignored by a kit of two colours.

protected:
    virtual void UpdateSprites() = 0;
    void LoadLayer(Image& image, ResourceNames folder, int layer) const;
    void LoadPattern(ResourceNames folder) const;  // The second and third layer.

    Weak<Image> _primaryImg;

private:
    int _type = -1;
    Weak<Image> _secondaryImg, _ternaryImg;
    Weak<UIColorStyle> _primaryStyle, _secondaryStyle, _ternaryStyle;
};

class ShirtItem : public BaseShirtItem {
protected:
    void UpdateSprites() override;
};

// Only the shoulders, for a portrait.
class CropShirtItem : public BaseShirtItem {
    void UpdateSprites() override;
};

// A small kit on the template's own outline; the one colour that would vanish in the ground gets a rim.
class PictogramShirtItem : public ShirtItem {
public:
    void Describe(Description& d) override;
    void SetPrimaryColorIndex(int index) override;

private:
    void UpdateSprites() override { LoadPattern(ResourceNames::PictogramShirt); }

    Weak<Outline> _outline;
    int _enableOutlineForColorIndex = -1;
};

}  // namespace client
