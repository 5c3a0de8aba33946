#include "ui/windows/CanvasHolder.h"

#include "app/Game.h"
#include "platform/input/Input.h"
#include "platform/scene/Search.h"
#include "platform/ui/Canvas.h"
#include "ui/hints/HintsController.h"
#include "ui/widgets/TovikUIDropDownList.h"
#include "ui/windows/WindowsManager.h"

#include <algorithm>
#include <cmath>

namespace client {

static const Registered<CanvasHolder> registeredCanvasHolder("CanvasHolder");

namespace {
constexpr float USUAL_RATIO = 16.f / 9, PHONE_RATIO = 13.f / 6;
constexpr float PHONE_SCALE = .965f;  // Keeps clear of round corners.

float AspectRatio(World& world) {
    const vec2 screen = world.Shared<Canvases>().ScreenSize();
    return screen.x / screen.y;
}
}  // namespace

void CanvasHolder::Describe(Description& d) {
    d.Optional("_hud", Hud).Optional("_bottomMenu", BottomMenu);
    d.FIELDS(_rootPanelTransform, _saveStack);
}

void CanvasHolder::Awake() {
    GetWorld().Shared<Canvases>().OnResize.Add(this, &CanvasHolder::SetPanelScale);
    SetPanelScale();
}

void CanvasHolder::Start() { Game::WindowsManager().SetCanvasHolder(*this); }

void CanvasHolder::Update() {
    const Input& input = GetWorld().Shared<Input>();
    // The key that leaves a text field does not close its window as well.
    if (std::exchange(_wasEditing, input.wantsText) || !input.WentDown(Key::ESCAPE)) return;
    for (TovikUIDropDownList* list : GetAllInChildren<TovikUIDropDownList>(GetWorld().Root()))
        if (list->IsOpen()) return list->SetIsOpen(false);
    if (Game::HintsController) Game::HintsController->CloseHint();
    Game::WindowsManager().Back();
}

bool CanvasHolder::IsWideResolution() const { return AspectRatio(GetWorld()) >= USUAL_RATIO; }

void CanvasHolder::SetPanelScale() {
    const float usual = std::clamp((PHONE_RATIO - AspectRatio(GetWorld())) / (PHONE_RATIO - USUAL_RATIO), 0.f, 1.f);
    _rootPanelTransform->SetLocalScale(vec3(std::lerp(PHONE_SCALE, 1.f, usual)));
}

}  // namespace client
