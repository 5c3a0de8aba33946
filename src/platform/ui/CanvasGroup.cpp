#include "platform/ui/CanvasGroup.h"

namespace platform {

static const Registered<CanvasGroup> registered("CanvasGroup");

void CanvasGroup::Describe(Description& d) {
    d("alpha", _alpha)("interactable", _interactable)("blocksHits", _blocksHits)("ignoreParents", _ignoreParents);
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
void CanvasGroup::SetInteractable(bool interactable) { _interactable = interactable; }
void CanvasGroup::SetBlocksHits(bool blocks) {
    _blocksHits = blocks;
    Transform().SetDirty();
}

}  // namespace platform
