#include "platform/scene/Search.h"
#include "platform/space/Camera.h"
#include "screens/base/BuildingWorldView.h"
#include "ui/widgets/TutorialElement.h"

namespace client {
namespace {

// Beside a BuildingWorldView. During a lesson a building opens only while this is switched on.
class Tutorial3DElement : public TutorialElement {
public:
    void Awake() override {}
    void OnEnable() override {
        if (const Object* camera = FindByTag(GetWorld(), CITY_CAMERA_TAG)) _camera = camera->Get<Camera>();
    }

    // The camera passes on nothing but the click.
    void OnPointerClick(PointerEventData& data) override {
        if (data.button == PointerButton::LEFT && !data.dragging) OnClick.Raise();
    }

    Rect PlaceOnScreen() const override {
        constexpr vec2 REACH(27, 20);  // Metres around its middle, which take in its sign.
        if (!_camera) return {};
        const vec3 middle = Get<BuildingWorldView>()->BuildingPanelPosition() * vec3(1, .55f, 1);
        const View view = _camera->GetView();
        const vec2 point(view.ToPicture(middle)), reach = REACH * view.PixelsPerMetre(middle);
        return {point - reach, point + reach};
    }

private:
    static constexpr const char* CITY_CAMERA_TAG = "CityCamera";
    Weak<Camera> _camera;
};
const Registered<Tutorial3DElement> registeredTutorial3DElement("Tutorial3DElement");

}  // namespace
}  // namespace client
