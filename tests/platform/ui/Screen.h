#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"

#include <ostream>

namespace platform {

// A world with one canvas of 800 x 600 pixels, one unit for each.
struct Screen {
    explicit Screen(const std::string& canvasAttributes = "reference='800 600'")
        : canvas((
              world.Shared<Canvases>().SetScreenSize({800, 600}),
              *Make("<object name='canvas'><Canvas " + canvasAttributes + "/></object>", world.Root()).Get<Canvas>())) {
    }

    Object& Make(const std::string& text) { return Make(text, canvas.GetObject()); }
    Object& Make(const std::string& text, Object& parent) {
        return Templates([&](const std::string&) { return text; }).Make("test", parent);
    }

    World world;
    Canvas& canvas;
};

// The same with a pointer that tests move by hand; each step is one frame.
struct PointerScreen : Screen {
    PointerScreen() {
        canvas.GetObject().Add<GraphicRaycaster>();
        canvas.GetObject().Add<InputModule>();
    }
    void Move(vec2 to) {
        Signal(Input::MoveTo{to});
        Frame();
    }
    void Press(vec2 at) {
        Signal(Input::MoveTo{at});
        Signal(Input::Button{PointerButton::LEFT, true});
        Frame();
    }
    void Release() {
        Signal(Input::Button{PointerButton::LEFT, false});
        Frame();
    }
    void Click(vec2 at) {
        Press(at);
        Release();
    }
    void Signal(Input::Signal signal) { world.Shared<Input>().Add(std::move(signal)); }
    void Frame(double seconds = .01) { world.Frame(seconds); }
};

inline void PrintTo(const Rect& r, std::ostream* out) {
    *out << "(" << r.min.x << " " << r.min.y << ", " << r.max.x << " " << r.max.y << ")";
}

}  // namespace platform
