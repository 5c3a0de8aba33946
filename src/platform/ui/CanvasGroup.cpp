#include "platform/ui/CanvasGroup.h"

#include "platform/ui/Selectable.h"

namespace platform {

static const Registered<CanvasGroup> registeredCanvasGroup("CanvasGroup");

namespace {
void RefreshSelectables(Object& object) {
    if (Selectable* selectable = object.transform.parts.selectable) selectable->RefreshState(false);
    for (const auto& child : object.Children())
        if (child->IsActive()) RefreshSelectables(*child);
}
}  // namespace

void CanvasGroup::Describe(Description& d) {
    d("alpha", _alpha)("interactable", _interactable)("blocksHits", _blocksHits);
}
void CanvasGroup::OnEnable() {
    Transform().parts.group = this;
    Transform().SetDirty();
}
void CanvasGroup::OnDisable() {
    Transform().parts.group = nullptr;
    Transform().SetDirty();
}
void CanvasGroup::SetAlpha(float alpha) {
    if (_alpha == alpha) return;
    _alpha = alpha;
    Transform().SetDirty();
}
void CanvasGroup::SetInteractable(bool interactable) {
    if (_interactable == interactable) return;
    _interactable = interactable;
    RefreshSelectables(GetObject());
}
void CanvasGroup::SetBlocksHits(bool blocks) {
    _blocksHits = blocks;
    Transform().SetDirty();
}

}  // namespace platform
