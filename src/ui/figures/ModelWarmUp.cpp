#include "platform/assets/Assets.h"
#include "platform/input/Input.h"
#include "platform/render/Renderer.h"
#include "platform/space/ModelView.h"
#include "platform/space/Space.h"
#include "platform/ui/Canvas.h"

namespace client {
namespace {

// Beside a window that leads to one with a model: lets the driver prepare that model's shaders ahead, unseen, so that
// they don't hold up its first opening. It waits until its own window stands, and for frames in which nothing scrolls.
//
//   <ModelWarmUp model="InterfacePlayer"/>      a template with a ModelView on top
class ModelWarmUp : public Component {
public:
    void Describe(Description& d) override { d("model", _template); }

    void OnEnable() override {
        if (!_isDone && Renderer::Of(GetWorld())) StartTask(Prepare());
    }
    void OnDisable() override {
        if (_model) _model->Destroy();
    }

private:
    Task Prepare() {
        constexpr double WINDOW_STANDS_SECONDS = .3;
        co_await RealSeconds(WINDOW_STANDS_SECONDS);
        _model = &ContentTemplates().Make(_template, GetWorld().Root());  // Below no canvas it is never shown.
        Space& space = GetWorld().Shared<Space>();
        const Camera& camera = _model->Get<ModelView>()->GetCamera();
        const View view(space.PlaceOf(camera.GetObject()), camera.lens, GetWorld().Shared<Canvases>().ScreenSize());
        while (!_isDone) {
            co_await NextFrame();
            if (GetWorld().Shared<Input>().WheelDelta() == vec2(0))
                _isDone = space.Rehearse(space.Collect(camera, view), Space::Shown::IN_WINDOW);
        }
        _model->SetActive(false);  // It holds its meshes and textures for the next window.
    }

    std::string _template;
    Weak<Object> _model;
    bool _isDone = false;
};
const Registered<ModelWarmUp> registeredModelWarmUp("ModelWarmUp");

}  // namespace
}  // namespace client
