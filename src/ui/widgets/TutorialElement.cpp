#include "ui/widgets/TutorialElement.h"

#include "model/TutorialController.h"
#include "platform/scene/Layers.h"

namespace client {

namespace {
const Registered<TutorialUIElement> registeredTutorialUIElement("TutorialUIElement");
const Registered<TutorialButtonElement> registeredTutorialButtonElement("TutorialButtonElement");
}  // namespace

void TutorialElement::MoveToLayer(std::string_view name) {
    if (int layer = 0; FindLayer(name, layer)) GetObject().layer = layer;
}

void TutorialElement::Awake() {
    MoveToLayer(IsInTutorial() ? TutorialController::TUTORIAL_UI_LAYER : _baseLayerName.c_str());
}

void TutorialElement::OnPointerClick(PointerEventData& data) {
    if (!IsInTutorial() || data.button != PointerButton::LEFT || data.dragging) return;
    MoveToLayer(_baseLayerName);
    OnClick.Raise();
}

void TutorialUIElement::Describe(Description& d) {
    TutorialElement::Describe(d);
    d.Optional("_curGraphic", _curGraphic);
}

Graphic* TutorialUIElement::CurGraphic() {
    if (!_curGraphic) _curGraphic = Get<Graphic>();
    return _curGraphic.Get();
}

Object& TutorialUIElement::TargetObject() { return CurGraphic() ? _curGraphic->GetObject() : GetObject(); }

void TutorialUIElement::SetHoleMaterial() {
    if (CurGraphic()) Tutor().SetHole(*_curGraphic, true);
}

void TutorialUIElement::SetDefaultMaterial() {
    if (_curGraphic) Tutor().SetHole(*_curGraphic, false);
}

void TutorialButtonElement::SetHoleMaterial() {
    TutorialUIElement::SetHoleMaterial();
    MoveToLayer(TutorialController::TUTORIAL_UI_LAYER);
}

void TutorialButtonElement::OnPointerClick(PointerEventData& data) {
    TutorialUIElement::OnPointerClick(data);
    MoveToLayer(_baseLayerName);
    SetDefaultMaterial();
}

}  // namespace client
