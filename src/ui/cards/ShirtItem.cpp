#include "ui/cards/ShirtItem.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "model/KitManager.h"
#include "platform/ui/MeshEffects.h"
#include "tables/Kits.h"
#include "ui/styles/StyleAppliers.h"

#include <team.pb.h>

namespace client {

static const Components<ShirtItem, CropShirtItem, PictogramShirtItem> registeredPictogramShirtItem;

void BaseShirtItem::Describe(Description& d) {
    d.FIELDS(_primaryImg, _secondaryImg, _ternaryImg, _primaryStyle, _secondaryStyle, _ternaryStyle);
}

void BaseShirtItem::UpdateShirt(int type, int primary, int secondary, int ternary) {
    SetType(type);
    SetPrimaryColorIndex(primary);
    SetSecondaryColorIndex(secondary);
    SetTernaryColorIndex(ternary);
}
void BaseShirtItem::UpdateShirt(const vamra::Tshirt& tshirt) {
    UpdateShirt(tshirt.type(), tshirt.primary_color(), tshirt.secondary_color(), tshirt.ternary_color());
}
void BaseShirtItem::UpdateShirt(const tables::Kit& kit) {
    const auto color = [&kit](size_t layer, int present) {
        return layer < kit.DefaultColor.size() ? kit.DefaultColor[layer] : present;
    };
    UpdateShirt(kit.Id, color(0, PrimaryColorIndex()), color(1, SecondaryColorIndex()), color(2, TernaryColorIndex()));
}

void BaseShirtItem::SetType(int type) {
    if (std::exchange(_type, type) != type) UpdateSprites();
}
int BaseShirtItem::PrimaryColorIndex() const { return _primaryStyle->CurStyleIdx(); }
void BaseShirtItem::SetPrimaryColorIndex(int index) { _primaryStyle->UpdateStyle(index); }
int BaseShirtItem::SecondaryColorIndex() const { return _secondaryStyle->CurStyleIdx(); }
void BaseShirtItem::SetSecondaryColorIndex(int index) { _secondaryStyle->UpdateStyle(index); }
int BaseShirtItem::TernaryColorIndex() const { return _ternaryStyle->CurStyleIdx(); }
void BaseShirtItem::SetTernaryColorIndex(int index) {
    if (KitManager::HasTernaryColor(_type)) _ternaryStyle->UpdateStyle(index);
}

void BaseShirtItem::LoadLayer(Image& image, ResourceNames folder, int layer) const {
    image.SetSprite(Game::AssetsManager().GetSprite(folder, Format("{0}_{1}.png", _type, layer)));
    image.SetEnabled(image.GetSprite() != nullptr);  // Without one it would be a plain rectangle.
}
void BaseShirtItem::LoadPattern(ResourceNames folder) const {
    LoadLayer(*_secondaryImg, folder, 2);
    _ternaryImg->GetObject().SetActive(KitManager::HasTernaryColor(_type));
    if (_ternaryImg->GetObject().IsActive()) LoadLayer(*_ternaryImg, folder, 3);
}

void ShirtItem::UpdateSprites() {
    LoadLayer(*_primaryImg, ResourceNames::Shirts, 1);
    LoadPattern(ResourceNames::Shirts);
}

void CropShirtItem::UpdateSprites() {
    LoadLayer(*_primaryImg, ResourceNames::CropShirts, 1);
    LoadPattern(ResourceNames::CropShirts);
}

void PictogramShirtItem::Describe(Description& d) {
    ShirtItem::Describe(d);
    d.Optional("_outline", _outline)("_enableOutlineForColorIndex", _enableOutlineForColorIndex);
}
void PictogramShirtItem::SetPrimaryColorIndex(int index) {
    ShirtItem::SetPrimaryColorIndex(index);
    if (_enableOutlineForColorIndex >= 0) _outline->SetEnabled(index == _enableOutlineForColorIndex);
}

}  // namespace client
