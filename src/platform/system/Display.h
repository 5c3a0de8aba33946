#pragma once

#include "platform/render/Renderer.h"

#include <filesystem>
#include <string>

union SDL_Event;

namespace platform {

// Shows a world in a window: draws it at the end of each frame, hands in keys, pointer and typed text, follows the
// window's size, opens the speakers, and lets the Application quit when the window is closed. F11 fills the screen.
//
//   World world;
//   Display display(world, {.title = "Tovik"});
//   world.Shared<Application>().Run();
//
// One at a time, and gone before its world.
class Display : public Target {
public:
    enum class Mode {
        WINDOW,
        OFFSCREEN,  // Needs no desktop, makes no sound, and draws only for screenshots.
    };
    struct Options {
        std::string title = {};
        ivec2 size{1280, 720};
        Mode mode = Mode::WINDOW;
        std::string withoutGraphics = {};  // Shown in the system's box if the driver is not good enough.
        std::string icon = {};             // A sprite's name.
    };

    // Throws std::runtime_error with one line for the user, such as "no display: ...".
    Display(World& world, const Options& options);
    ~Display();

    Renderer& GetRenderer() { return *_renderer; }

    Picture Screenshot();                                    // Of what the world shows now.
    void SaveScreenshot(const std::filesystem::path& file);  // As PNG. Throws std::runtime_error.

private:
    struct Native;
    void ReadEvents();
    void HandleWindowEvent(const SDL_Event& event);
    void HandleInput(const SDL_Event& event);
    void FollowTextInput();
    void Draw();
    bool Renew();

    World& _world;
    std::unique_ptr<Native> _native;
    std::unique_ptr<Renderer> _renderer;
};

}  // namespace platform
