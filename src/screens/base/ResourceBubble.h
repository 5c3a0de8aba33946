#pragma once

#include "app/assets/Preloader.h"
#include "app/assets/ResourceNames.h"
#include "platform/animation/Animator.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "ui/text/TovikUIText.h"

namespace client {

class Complex;
class UIBuildingStatusPanel;

// Floats over a complex whose store is worth emptying, and fills with it. A tap collects; it bursts when the server has
// answered.
class ResourceBubble : public Component, public QueuingButton {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void LateUpdate() override;

    std::optional<ServerCmd> QueuedCommand() const override { return ServerCmd::GetTypeBuildingResources; }

    void SetComplex(const Complex& complex, UIBuildingStatusPanel& sign);  // It stays just above that sign.
    void SetShowState(bool show);

private:
    Complex* GetComplex() const;
    void FillUpdate();
    void OnPointerClick();
    void ScatterIcons();
    void OnHideAnimationEnd();

    Weak<Image> _icon, _fillingBg, _particle;
    Weak<Object> _bg;
    Weak<CanvasGroup> _raycaster;
    Weak<TovikUIText> _countLabel;

    Weak<UIBuildingStatusPanel> _sign;
    int _complexId = -1;
    ResourceNames _sound = ResourceNames::NoSound;
    bool _isShown = false;
};

}  // namespace client
