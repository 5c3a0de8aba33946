#pragma once

#include "platform/scene/Object.h"

namespace platform {

// Fades, disables or lets through hits for everything below its object. Alpha 0 hides but keeps the layout.
class CanvasGroup : public Component {
public:
    void Describe(Description& d) override;  // "alpha", "interactable", "blocksHits"
    void OnEnable() override;
    void OnDisable() override;

    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha);
    bool IsInteractable() const { return _interactable; }
    void SetInteractable(bool interactable);
    bool BlocksHits() const { return _blocksHits; }
    void SetBlocksHits(bool blocks);

private:
    float _alpha = 1;
    bool _interactable = true, _blocksHits = true;
};

}  // namespace platform
