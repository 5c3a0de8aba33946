#include "platform/ui/Mask.h"

namespace platform {

static const Registered<Mask> registeredMask("Mask");

void Mask::Describe(Description& d) { d("shape", _shape)("showGraphic", _showGraphic); }
void Mask::OnEnable() {
    Transform().parts.mask = this;
    Transform().SetDirty();
}
void Mask::OnDisable() {
    Transform().parts.mask = nullptr;
    Transform().SetDirty();
}

}  // namespace platform
