#include "ui/widgets/TutorialElement.h"

#include "model/Tutorial.h"
#include "platform/scene/Layers.h"
#include "platform/ui/Canvas.h"

namespace client {

namespace {
const Components<TutorialUIElement, TutorialButtonElement> registeredTutorialButtonElement;
}  // namespace

void TutorialElement::Awake() {
    if (int layer = 0; FindLayer(_baseLayerName, layer)) GetObject().layer = layer;
}

// Just before the click, which may close the window and leave nobody here to hear it.
void TutorialElement::OnPointerUp(PointerEventData& data) {
    if (!IsInTutorial() || data.button != PointerButton::LEFT || data.dragging || !data.eligibleForClick) return;
    if (FindHandler<PointerClickHandler>(data.Hit()) == &GetObject()) OnClick.Raise();
}

void TutorialUIElement::Describe(Description& d) {
    TutorialElement::Describe(d);
    d.Optional("_curGraphic", _curGraphic);
}

Rect TutorialUIElement::PlaceOnScreen() const {
    return RectOnScreen(_curGraphic ? _curGraphic->GetObject() : GetObject());
}

Rect RectOnScreen(const Object& object) {
    const Canvas* canvas = object.transform.RootCanvas();
    if (!canvas || !canvas->IsSeen()) return {};
    const mat4 toScreen = canvas->ToScreen() * glm::inverse(canvas->Transform().ToWorld()) * object.transform.ToWorld();
    const Rect local = object.transform.LocalRect();
    const vec2 one(toScreen * glm::vec4(local.min, 0, 1)), other(toScreen * glm::vec4(local.max, 0, 1));
    return {glm::min(one, other), glm::max(one, other)};
}

}  // namespace client
