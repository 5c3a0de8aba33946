#include "platform/scene/Object.h"

namespace client {
namespace {

// Gives a model one place on a screen of 4:3 and another on one of 16:9; any other shape leaves it where it is.
class FootballerReposition : public Component {
public:
    void Describe(Description& d) override { d("Footballer", Footballer)("pos4x3", pos4x3)("pos16x9", pos16x9); }

    void Update() override {
        const RectTransform* screen = &Transform();
        while (screen && !(screen->parts.canvas && screen->parts.canvas == screen->RootCanvas()))
            screen = screen->Parent();
        if (!screen) return;
        const float aspect = screen->Size().x / screen->Size().y;
        if (std::exchange(oldAspect, aspect) == aspect) return;
        if (std::abs(aspect - 4.f / 3) < .01f) Footballer->SetLocalPosition(pos4x3);
        if (std::abs(aspect - 16.f / 9) < .01f) Footballer->SetLocalPosition(pos16x9);
    }

private:
    Weak<RectTransform> Footballer;
    vec3 pos4x3{0}, pos16x9{0};
    float oldAspect = 0;
};
const Registered<FootballerReposition> registeredFootballerReposition("FootballerReposition");

}  // namespace
}  // namespace client
