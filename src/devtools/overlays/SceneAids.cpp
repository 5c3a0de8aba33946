#include "app/Game.h"
#include "base/Date.h"
#include "base/Files.h"
#include "platform/input/PointerEvents.h"
#include "platform/render/Renderer.h"
#include "platform/storage/Preferences.h"
#include "platform/ui/Canvas.h"

// Small components for those who build scenes. Their keys are letters, and rest while a text is typed.
namespace client {
namespace {

bool WentDown(World& world, const std::string& letter) {
    const Input& input = world.Shared<Input>();
    return !letter.empty() && !input.wantsText && input.WentDown(Key(letter[0]));
}

// Saves screenshots into the player's folder.
class ScreenCapturerator : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(render, renderAtStart, path, multiplier); }
    void Start() override {
        if (renderAtStart) Capture();
    }
    void Update() override {
        if (WentDown(GetWorld(), render)) Capture();
    }

    std::string render = "r", path = "Screenshots";
    bool renderAtStart = false;
    int multiplier = 1;

private:
    void Capture() {
        Renderer* renderer = Renderer::Of(GetWorld());
        if (!renderer) return;
        const ivec2 size = ivec2(GetWorld().Shared<Canvases>().ScreenSize()) * multiplier;
        const std::string name = "Render_" + FormatDate(LocalDate(Now()), "yyyy-MM-dd_HH-mm-ss") + "_.png";
        ReplaceFile(Game::Preferences().Folder() / path / name, renderer->Read(*renderer->Capture(size)).EncodePng());
    }
};

// Lets its object be dragged, and a label that lies elsewhere with it.
class MouseMove : public Component, public DragHandler {
public:
    void Describe(Description& d) override { d.FIELDS(_label, _unitsForPixel); }
    void OnDrag(PointerEventData& data) override {
        for (RectTransform* place : {&Transform(), _label.Get()})
            if (place) place->SetPosition(place->Position() + vec3(data.delta * _unitsForPixel, 0));
    }

private:
    Weak<RectTransform> _label;
    float _unitsForPixel = 1.5f;
};

// Shows and hides a panel by a key.
class DebugVisible : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(ChangeDebug, DebugPanel); }
    void Update() override {
        if (DebugPanel && WentDown(GetWorld(), ChangeDebug)) DebugPanel->SetActive(!DebugPanel->IsActive());
    }

    std::string ChangeDebug = "v";
    Weak<Object> DebugPanel;
};

const Components<ScreenCapturerator, MouseMove, DebugVisible> registeredDebugVisible;

}  // namespace
}  // namespace client
