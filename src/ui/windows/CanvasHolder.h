#pragma once

#include "platform/scene/Object.h"

namespace client {

// Stands on the canvas of every scene that has windows (template SceneCanvas): tells the window manager where they go,
// and hands it the back key.
class CanvasHolder : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void Start() override;
    void Update() override;

    Object& RootPanel() const { return _rootPanelTransform->GetObject(); }
    bool SaveStack() const { return _saveStack; }
    bool IsWideResolution() const;

    Weak<Object> Hud, BottomMenu;  // Each with its part: see MainScreenParts.h.

private:
    void SetPanelScale();

    Weak<RectTransform> _rootPanelTransform;
    bool _saveStack = true, _wasEditing = false;
};

}  // namespace client
