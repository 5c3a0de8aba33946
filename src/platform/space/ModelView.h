#pragma once

#include "platform/space/Camera.h"
#include "platform/ui/Graphic.h"

namespace platform {

// Shows the 3D objects below it inside a window, through the camera among them, on a clear background. It is a graphic
// like any other: it scrolls, fades and is masked. Its picture has as many pixels as it covers, and is drawn only while
// it is on the screen and when something in it has changed.
//
//   <object name="cup" size="300 300">
//     <ModelView/>
//     <object name="camera" position="0 1 -5"><Camera fieldOfView="25"/></object>
//     <object name="model"><MeshRenderer mesh="cups/urn" material="Metal"/></object>
//   </object>
//
// With live="false" it keeps its first picture until Redraw, even if the model moves.
class ModelView : public Graphic {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void OnDestroy() override;

    Camera& GetCamera() const { return *_camera; }
    void Redraw() { _camera->Redraw(); }

    void Draw(UiMesh& mesh) override;

private:
    Weak<Camera> _camera;
    bool _isLive = true;
};

}  // namespace platform
