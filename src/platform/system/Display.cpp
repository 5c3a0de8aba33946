/*
 * Opens a window with an OpenGL context through SDL and ties it to a world. Native owns what
 * belongs to SDL. On each poll of Input, ReadEvents turns SDL's events into input and application
 * state; in the world's DRAW step, Draw lets the renderer paint, sets the pace and swaps the
 * buffers. SDL counts from the upper left in points, the world from the lower left in pixels, so
 * positions are converted on their way in and out. When the context is lost, Renew builds a new
 * one and has everything drawn again.
 */
#include "platform/system/Display.h"

#include "platform/audio/Speakers.h"
#include "platform/input/Input.h"
#include "platform/render/Atlas.h"
#include "platform/render/Gpu.h"
#include "platform/render/Sprite.h"
#include "platform/scene/Application.h"
#include "platform/system/Desktop.h"
#include "platform/time/FramePace.h"
#include "platform/ui/Canvas.h"

#include <SDL.h>
#include <dlfcn.h>
#include <link.h>

#include <cstdlib>
#include <ctime>
#include <fstream>

namespace platform {

namespace {
constexpr ivec2 SMALLEST_WINDOW{640, 360};
constexpr int FRAMES_AT_REST = 4;  // One of so many is drawn.

[[noreturn]] void Fail(const std::string& what) { throw std::runtime_error(what + ": " + SDL_GetError()); }

std::optional<PointerButton> ButtonOf(Uint8 button) {
    switch (button) {
        case SDL_BUTTON_LEFT:
            return PointerButton::LEFT;
        case SDL_BUTTON_RIGHT:
            return PointerButton::RIGHT;
        case SDL_BUTTON_MIDDLE:
            return PointerButton::MIDDLE;
        default:
            return std::nullopt;
    }
}

// Some Wayland desktops leave a window's title bar to its program. SDL has it drawn by a plugin of this library.
bool CanDrawTitleBar() {
    // The library is loaded only to learn where it lies; the deleter closes it again on every way
    // out.
    const std::unique_ptr<void, int (*)(void*)> library(dlopen("libdecor-0.so.0", RTLD_LAZY), dlclose);
    link_map* loaded = nullptr;
    if (!library || dlinfo(library.get(), RTLD_DI_LINKMAP, &loaded) != 0) return false;
    std::error_code isMissing;
    // The plugins are looked for beside the library: /usr/lib/libdecor-0.so.0 leads to
    // /usr/lib/libdecor/plugins-1.
    const auto plugins = std::filesystem::path(loaded->l_name).parent_path() / "libdecor/plugins-1";
    // is_empty gives false for a folder that does not exist, so the error code has to be asked as
    // well, and after it.
    return !std::filesystem::is_empty(plugins, isMissing) && !isMissing;
}

// Left to itself SDL falls back to drivers that show nothing. Through X11 a Wayland desktop enlarges the window's
// pixels.
const char* DesktopDrivers() {
    if (const char* chosen = std::getenv("SDL_VIDEODRIVER")) return chosen;
    // SDL tries the drivers from left to right, so the second is used only if the first does not
    // start.
    if (std::getenv("WAYLAND_DISPLAY")) return CanDrawTitleBar() ? "wayland,x11" : "x11,wayland";
    if (std::getenv("DISPLAY")) return "x11";
    throw std::runtime_error("no display: neither DISPLAY nor WAYLAND_DISPLAY is set");
}

// Desktops want a square, and colours that are not multiplied by their alpha.
void SetIcon(SDL_Window* window, const Sprite& sprite) {
    constexpr int SIDE = 128;
    // The longer side is scaled to SIDE and the picture is centred: 64 by 32 is asked for at 128
    // by 64 and starts at (0, 32).
    const Picture picture = sprite.Pixels(sprite.Size() * (SIDE / std::max(sprite.Size().x, sprite.Size().y)));
    const ivec2 corner = (SIDE - picture.size) / 2;
    Picture square({SIDE, SIDE});
    for (int y = 0; y < picture.size.y; ++y)
        for (int x = 0; x < picture.size.x; ++x) square.At(corner.x + x, corner.y + y) = picture.At(x, y);
    for (uint32_t& pixel : square.pixels) {
        const uint32_t alpha = pixel >> 24;
        // Undoes the multiplication: a channel of 64 at alpha 128 becomes 64 * 255 / 128 = 127.
        // The limit keeps a channel that is larger than its alpha from running into its neighbour.
        // It divides by alpha, so it may be called only where that is not 0.
        const auto plain = [&](int shift) { return std::min(255u, (pixel >> shift & 255) * 255 / alpha) << shift; };
        if (alpha != 0) pixel = alpha << 24 | plain(16) | plain(8) | plain(0);
    }
    // The surface borrows the pixels of `square` and does not copy them. SDL_SetWindowIcon makes
    // its own copy, so both may go afterwards.
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(square.pixels.data(), SIDE, SIDE, 32, SIDE * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

// Xlib ends the program when the X server refuses anything, as it does where a driver is broken.
void OutliveRefusalsOfX() {
    using Handler = int (*)(void* display, void* refusal);
    // Finds the function only if Xlib is already loaded, which SDL does when it starts its X11
    // driver. So this must come after SDL_InitSubSystem, and the program itself need not link to
    // Xlib.
    const auto set = reinterpret_cast<Handler (*)(Handler)>(dlsym(RTLD_DEFAULT, "XSetErrorHandler"));
    if (!set) return;
    set([](void*, void*) {
        Log(LogLevel::Warning, "the X server has refused something");
        // Xlib ignores the value; what counts is that the handler returns, as the default one
        // exits.
        return 0;
    });
}

// SDL's video for as long as it lives.
struct Video {
    explicit Video(Display::Mode mode) {
        const bool offscreen = mode == Display::Mode::OFFSCREEN;
        // Otherwise SDL asks the window manager to turn its compositor off for the window.
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
        // The click that brings the window to the front also arrives as a click.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        if (offscreen) SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // Nobody would read the wish to quit.
        const char* driver = offscreen ? "offscreen" : DesktopDrivers();
        // At a lower priority the hint would lose to the environment variable SDL_VIDEODRIVER, and
        // OFFSCREEN could open a window. DesktopDrivers has already honoured that variable. The
        // hint is needed only while SDL starts and is reset right after.
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, driver, SDL_HINT_OVERRIDE);
        const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
        SDL_ResetHint(SDL_HINT_VIDEODRIVER);
        if (!started) Fail("no display");
        if (!offscreen) OutliveRefusalsOfX();
    }
    ~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
};

// Seconds that the machine has slept since it was switched on.
double SleptSeconds() {
    // Both clocks start with the machine, but only CLOCK_BOOTTIME goes on during sleep, so their
    // difference is the time slept.
    timespec all{}, awake{};
    clock_gettime(CLOCK_BOOTTIME, &all);
    clock_gettime(CLOCK_MONOTONIC, &awake);
    return static_cast<double>(all.tv_sec - awake.tv_sec) + static_cast<double>(all.tv_nsec - awake.tv_nsec) * 1e-9;
}
}  // namespace

struct Display::Native {
    explicit Native(const Options& options) : video(options.mode) {
        if (!Open(options, SDL_GL_CONTEXT_PROFILE_ES, 0) && !Open(options, SDL_GL_CONTEXT_PROFILE_CORE, 3)) {
            // Read first, since closing the window and showing the box may replace SDL's last
            // error.
            const std::string reason = SDL_GetError();
            window.reset();
            // Who starts it from a menu sees no terminal.
            if (!options.withoutGraphics.empty()) ShowModalBox(options.title, options.withoutGraphics, {"OK"});
            throw std::runtime_error("no display with OpenGL ES 3 or OpenGL 3.3: " + reason);
        }
        // SDL may start with text input switched on; from here on FollowTextInput switches it as
        // Input wants.
        SDL_StopTextInput();
    }

    // Makes a window and a context for one kind of OpenGL; false leaves the next kind to be tried.
    // SDL reads the attributes when it creates the window, so they come first and each attempt
    // needs a new window.
    bool Open(const Options& options, SDL_GLprofile profile, int minorVersion) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minorVersion);
        for (const SDL_GLattr color : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
            SDL_GL_SetAttribute(color, 8);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // Cameras draw into textures with their own.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, SDL_GL_CONTEXT_RESET_LOSE_CONTEXT);
        window.reset();
        window.reset(SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                      options.size.x, options.size.y,
                                      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
        return window && MakeContext();
    }
    // Also called by Renew, for the same window. If it fails, the old context stays in place.
    bool MakeContext() {
        void* made = SDL_GL_CreateContext(window.get());
        if (!made) return false;
        // Deletes the old context only now that the new one exists and is current.
        context.reset(made);
        // The swap interval belongs to the context, so PaceFrames has to set it anew.
        refreshes = 0;
        // Our colours are made for the screen. Some drivers hand out a window that would convert them once more.
        if (epoxy_is_desktop_gl() || epoxy_has_gl_extension("GL_EXT_sRGB_write_control"))
            glDisable(GL_FRAMEBUFFER_SRGB);
        return true;
    }

    // Lets the screen pace the frames. Gives the seconds for which it shows each; 0: it does not hold them back.
    double PaceFrames(int frameRate, bool isWeak) {
        SDL_DisplayMode mode{};
        // The index is negative if SDL cannot tell the display; the first one is taken then.
        SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window.get()), 0), &mode);
        const int refreshRate = mode.refresh_rate > 0 ? mode.refresh_rate : 60;
        const int wanted = FramePace::RefreshesPerFrame(refreshRate, frameRate);
        // The driver is asked only when the wish changes. What it grants is read back, as it may
        // differ: with 2 granted at 120 Hz the result is 2 / 120, a sixtieth of a second; a
        // refusal gives 0.
        if (std::exchange(refreshes, wanted) != wanted)
            held = SDL_GL_SetSwapInterval(wanted) == 0 ? SDL_GL_GetSwapInterval() : 0;
        // Wayland shows each picture at the next refresh. That is as smooth, but not for a machine that must be spared.
        if (held < wanted && isWeak) return 0;
        return static_cast<double>(held) / refreshRate;
    }

    vec2 Pixels() const {
        ivec2 size;
        SDL_GL_GetDrawableSize(window.get(), &size.x, &size.y);
        return size;
    }
    // The desktop counts in points from the upper left, which on a fine screen are larger than pixels.
    vec2 PixelsPerPoint() const {
        ivec2 size;
        SDL_GetWindowSize(window.get(), &size.x, &size.y);
        // The lower limit of 1 avoids a division by zero for a window without a size.
        return Pixels() / vec2(glm::max(size, 1));
    }
    vec2 ToPixels(int x, int y) const {
        // Aims at the middle of the point, then turns y around. With 2 pixels per point and 1440
        // pixels of height, (10, 20) becomes (21, 41) from the top and so (21, 1399).
        const vec2 fromTop = (vec2(x, y) + .5f) * PixelsPerPoint();
        return {fromTop.x, Pixels().y - fromTop.y};
    }

    std::vector<vec2> Touches(int most) const {
        std::vector<vec2> touches;
        for (int device = 0; device < SDL_GetNumTouchDevices(); ++device) {
            const SDL_TouchID id = SDL_GetTouchDevice(device);
            // Leaves out touchpads, whose fingers do not point at a place on the screen.
            if (SDL_GetTouchDeviceType(id) != SDL_TOUCH_DEVICE_DIRECT) continue;
            for (int i = 0; i < SDL_GetNumTouchFingers(id) && std::ssize(touches) < most; ++i)
                if (const SDL_Finger* finger = SDL_GetTouchFinger(id, i))
                    touches.push_back(vec2(finger->x, 1 - finger->y) * Pixels());
        }
        return touches;
    }

    // The order of these members matters: they end from the last to the first, so the context goes
    // before its window, and SDL's video goes after everything that was made with it.
    Video video;
    std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> window{nullptr, SDL_DestroyWindow};
    std::unique_ptr<void, void (*)(void*)> context{nullptr, SDL_GL_DeleteContext};
    std::unique_ptr<SDL_Cursor, void (*)(SDL_Cursor*)> textCursor{SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_IBEAM),
                                                                  SDL_FreeCursor};
    int refreshes = 0, held = 0;  // For which each frame is to be shown, and for which the driver holds the next back.
    double slept = SleptSeconds();
    bool showsTextCursor = false;
    Rect textPlace;
};

// Native comes before the renderer, which needs a current context; on the way out the renderer
// ends first, while that context still exists.
Display::Display(World& world, const Options& options)
    : _world(world), _native(std::make_unique<Native>(options)), _renderer(std::make_unique<Renderer>(world)) {
    world.Shared<Canvases>().SetScreenSize(_native->Pixels());
    if (options.mode == Mode::OFFSCREEN) {
        Gpu::LogDriverFaults();
        return;
    }
    SDL_SetWindowMinimumSize(_native->window.get(), SMALLEST_WINDOW.x, SMALLEST_WINDOW.y);
    if (const SpriteRef icon = options.icon.empty() ? nullptr : Sprite::Find(options.icon))
        SetIcon(_native->window.get(), *icon);
    world.Shared<Speakers>().Open();
    // The step checks this weak reference on each call, so it does nothing once the display is
    // gone.
    const Weak<Display> self = this;
    world.Shared<Input>().OnPoll.Add(this, &Display::ReadEvents);
    world.At(World::Step::DRAW, [self] {
        if (self) self->Draw();
    });
}
// Defined here because the unique_ptr needs the full type of Native to delete it.
Display::~Display() = default;

void Display::ReadEvents() {
    for (SDL_Event event; SDL_PollEvent(&event);) {
        // Each event, of whatever kind, keeps the application from resting.
        _world.Shared<Application>().KeepAwake();
        if (event.type == SDL_QUIT) _world.Shared<Application>().Quit();
        if (event.type == SDL_DISPLAYEVENT) _renderer->LosePictures();
        event.type == SDL_WINDOWEVENT ? HandleWindowEvent(event) : HandleInput(event);
    }
    Input& input = _world.Shared<Input>();
    // The touches are replaced as a whole on each poll, not built from events. Without multiTouch
    // only the first finger counts.
    input.touches = _native->Touches(input.multiTouch ? 10 : 1);
    _world.Shared<Canvases>().SetScreenSize(_native->Pixels());
    FollowTextInput();
}

void Display::HandleWindowEvent(const SDL_Event& event) {
    Application& application = _world.Shared<Application>();
    switch (event.window.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            _renderer->LosePictures();
            return application.SetFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return application.SetFocus(false);
        case SDL_WINDOWEVENT_LEAVE:
            // Moves the pointer outside of the window, so that it rests on nothing. While a button
            // is held it keeps its place, as a drag may go on beyond the edge.
            if (SDL_GetMouseState(nullptr, nullptr) == 0) _world.Shared<Input>().Add(Input::MoveTo{vec2(-1)});
            return;
        default:
            break;
    }
    // Window events without a case above, such as a change of size, end here. The window's flags
    // are asked, not the event, so the order of minimizing and hiding does not matter.
    const bool hidden = SDL_GetWindowFlags(_native->window.get()) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
    // Compares with the old state, so it must come before SetInBackground; the speakers hear only
    // of changes.
    if (hidden != application.IsInBackground()) _world.Shared<Speakers>().SetPaused(hidden);
    application.SetInBackground(hidden);
    _renderer->Invalidate();
}

void Display::HandleInput(const SDL_Event& event) {
    Input& input = _world.Shared<Input>();
    switch (event.type) {
        case SDL_MOUSEMOTION:
            return input.Add(Input::MoveTo{_native->ToPixels(event.motion.x, event.motion.y)});
        case SDL_MOUSEWHEEL:
            return input.Add(Input::Wheel{{event.wheel.preciseX, event.wheel.preciseY}});
        case SDL_TEXTINPUT:
            return input.Add(Input::Typed{event.text.text});
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            // The event's own position goes first, so that the press or release counts where it
            // happened even if no motion came before.
            input.Add(Input::MoveTo{_native->ToPixels(event.button.x, event.button.y)});
            if (const auto button = ButtonOf(event.button.button))
                input.Add(Input::Button{*button, event.type == SDL_MOUSEBUTTONDOWN});
            return;
        case SDL_KEYDOWN: {
            const SDL_Keysym& key = event.key.keysym;
            const Input::Press press{Key(key.sym), event.key.repeat != 0, (key.mod & KMOD_SHIFT) != 0,
                                     (key.mod & KMOD_CTRL) != 0};
            // Toggles: the inverted flags leave the full-screen bits set for a plain window and 0
            // for one that fills the screen. Repeats are left out, or a held key would switch back
            // and forth. The key still goes on to Input.
            if (SDL_Window* window = _native->window.get(); press.key == Key::F11 && !press.repeated)
                SDL_SetWindowFullscreen(window, ~SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP);
            return input.Add(press);
        }
        default:
            return;
    }
}

// Brings SDL's cursor, text input and input rectangle in line with what Input asks for. Each is
// compared with its last state, so SDL is called only for changes.
void Display::FollowTextInput() {
    const Input& input = _world.Shared<Input>();
    if (_native->textCursor && std::exchange(_native->showsTextCursor, input.pointsAtText) != input.pointsAtText)
        SDL_SetCursor(input.pointsAtText ? _native->textCursor.get() : SDL_GetDefaultCursor());
    if (input.wantsText != (SDL_IsTextInputActive() == SDL_TRUE))
        input.wantsText ? SDL_StartTextInput() : SDL_StopTextInput();
    if (std::exchange(_native->textPlace, input.textPlace) == input.textPlace) return;
    // From pixels above the lower edge to points below the upper one, so the top is max.y. At 2
    // pixels per point and a height of 1440, (200, 100) to (400, 140) gives the corner (100, 650)
    // and the size 100 by 20.
    const ivec2 corner(vec2(input.textPlace.min.x, _native->Pixels().y - input.textPlace.max.y) /
                       _native->PixelsPerPoint());
    const ivec2 size(input.textPlace.Size() / _native->PixelsPerPoint());
    const SDL_Rect place{corner.x, corner.y, size.x, size.y};
    SDL_SetTextInputRect(&place);
}

void Display::Draw() {
    Application& application = _world.Shared<Application>();
    // Renew is tried only for a visible window; as long as it fails, frames are skipped.
    if (application.IsInBackground() || (_renderer->IsLost() && !Renew())) return;
    if (application.IsResting() && _world.clock.Frame() % FRAMES_AT_REST != 0) return;
    const double slept = SleptSeconds();
    // More than a second of sleep since the last check means that the machine was suspended. The
    // margin absorbs the small error of reading two clocks one after the other.
    if (slept > std::exchange(_native->slept, slept) + 1) _renderer->LosePictures();
    // If DrawFrame reports false, neither the pace nor the window is touched.
    if (!_renderer->DrawFrame()) return;
    const int frameRate = application.FrameRate();
    // Set before the swap, which is what the interval holds back. A frame rate below 60 or a
    // renderer in software counts as weak.
    application.SetShownFor(_native->PaceFrames(frameRate, frameRate < 60 || _renderer->IsSoftware()));
    SDL_GL_SwapWindow(_native->window.get());
}

// After a fault of the card or its driver nothing that is drawn comes out any more, until there is a new context.
bool Display::Renew() {
    if (!_native->MakeContext()) return false;  // The driver is not ready yet. The next frame asks again.
    Log(LogLevel::Warning, "the graphics driver had to start anew");
    // The old renderer ends before the new one is built; the assignment alone would have both
    // alive for a moment.
    _renderer.reset();
    _renderer = std::make_unique<Renderer>(_world);
    // What was kept for the old context must be made again: the atlas forgets its contents, each
    // graphic is marked dirty, and OnPicturesLost tells whoever else keeps pictures.
    _world.Shared<Atlas>().Forget();
    for (Canvas* canvas : _world.Shared<Canvases>().All())
        for (const CanvasItem& item : canvas->Items()) item.graphic->SetDirty();
    _world.Shared<Application>().OnPicturesLost.Raise();
    return true;
}

Picture Display::Screenshot() {
    // The call may come between frames, when the canvases have changed but are not laid out yet.
    _world.Shared<Canvases>().UpdateLayout();
    _renderer->Settle();  // What is scaled becomes sharp the second time that it is looked at.
    // Drawn at the screen's size through the renderer instead of read from the window, so it works
    // OFFSCREEN too.
    return _renderer->Read(*_renderer->Capture(ivec2(_world.Shared<Canvases>().ScreenSize())));
}

void Display::SaveScreenshot(const std::filesystem::path& file) {
    const std::string png = Screenshot().EncodePng();
    // The flush makes a full disk show here; the stream's destructor would swallow the error.
    if (!(std::ofstream(file, std::ios::binary) << png << std::flush))
        throw std::runtime_error(file.string() + ": can't be written");
}

}  // namespace platform
