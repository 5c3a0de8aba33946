#include "screens/team/kit/ChangeFormItems.h"

#include "app/EventManager.h"
#include "tables/Kits.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"

#include <team.pb.h>

namespace client {

static const Components<ColorItem, ShirtItemToggle> registeredShirtToggle;

void ColorItem::Describe(Description& d) { d.FIELDS(_colorStyle, _outline, &ColorItem::OnClick); }

int ColorItem::ColorIndex() const { return _colorStyle->CurStyleIdx(); }
void ColorItem::SetColorIndex(int index) { _colorStyle->UpdateStyle(index); }
void ColorItem::OnClick() { EventManager::CallEvent(InGameEvent::ColorSelected, ColorIndex()); }

void ShirtItemToggle::Describe(Description& d) {
    ShirtItem::Describe(d);
    d.FIELDS(_kitName, _outline, &ShirtItemToggle::OnClick);
}

void ShirtItemToggle::Show(const tables::Kit& kit, const vamra::Tshirt& choice) {
    UpdateShirt(kit.Id, choice.primary_color(), choice.secondary_color(), choice.ternary_color());
    _kitName->SetAlias(kit.Name);
    _outline->SetActive(kit.Id == choice.type());
}

void ShirtItemToggle::OnClick() { EventManager::CallEvent(InGameEvent::FormStyleSelected, Type()); }

}  // namespace client
