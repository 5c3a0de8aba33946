// Draws a template alone into a picture, without a display.
#include "app/Game.h"
#include "app/assets/GObjectPoolManager.h"
#include "app/text/Localization.h"
#include "base/Content.h"
#include "base/Utf8.h"
#include "platform/assets/Assets.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Application.h"
#include "platform/scene/Search.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Display.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Text.h"
#include "rig/LocalGame.h"
#include "tables/Parameters.h"
#include "ui/windows/CanvasHolder.h"
#include "ui/windows/WindowsManager.h"

#include <unistd.h>
#include <cstdio>

using namespace client;

namespace {
constexpr const char* USAGE = R"(template-shot NAME FILE.png [options]
template-shot NAME --window [options]     to try it out
  --size WxH         pixels, 1280x720 unless given
  --seconds S        how long it runs before the picture and after each step, 1 unless given
  --language NAME    English unless given
  --club             with a new club logged in, for what shows the game's state
  --tree             prints each active object with its place in the picture
steps, in their order; OBJECT is a name or a path such as "panel/title":
  --text OBJECT=TEXT sample data for a label
  --show OBJECT, --hide OBJECT
  --hover OBJECT, --press OBJECT, --click OBJECT
  --type TEXT        into the field that has the focus
)";
constexpr double FRAME_SECONDS = 1. / 30;

struct Order {
    std::string name, file;
    ivec2 size{1280, 720};
    double seconds = 1;
    Language language = Language::English;
    bool printsTree = false, hasClub = false;
    std::vector<std::pair<std::string, std::string>> steps;
};

// Needs at least a name and a file, which main makes sure of. Without a picture, "--window" stands
// in the file's place.
Order ReadOrder(std::span<char*> arguments) {
    Order order;
    order.name = arguments[0];
    order.file = arguments[1];
    for (size_t i = 2; i < arguments.size(); ++i) {
        const std::string option = arguments[i];
        if (option == "--tree" || option == "--club") {
            (option == "--tree" ? order.printsTree : order.hasClub) = true;
            continue;
        }
        // The options from here on take a value, so the index moves on to it, and an option at the
        // very end is an error.
        if (++i == arguments.size()) throw std::runtime_error(option + ": its value is missing");
        const std::string value = arguments[i];
        bool fits = true;
        // Whatever isn't a setting is kept as a step in the order given. A misspelled option lands
        // there too and is refused by TakeStep when its turn comes. Both sides of a size must lie
        // between 16 and 8192, so 8x720 doesn't fit.
        if (ivec2& size = order.size; option == "--size")
            fits = std::sscanf(value.c_str(), "%5dx%5d", &size.x, &size.y) == 2 && size == glm::clamp(size, 16, 8192);
        else if (option == "--seconds")
            fits = base::FromText(value, order.seconds);
        else if (option == "--language")
            fits = base::FromText(value, order.language);
        else
            order.steps.emplace_back(option, value);
        if (!fits) throw std::runtime_error(option + ": \"" + value + "\" does not fit");
    }
    return order;
}

// Returns quietly if the template exists. Otherwise the error lists those whose names contain the
// first three letters anywhere, in either case: "Panle" would bring up "SidePanel".
void RequireTemplate(const std::string& name) {
    std::string similar;
    for (const auto& file : ContentFiles("templates", ".xml")) {
        if (file.stem() == name) return;
        if (LowerCase(file.stem().string()).find(LowerCase(name.substr(0, 3))) != std::string::npos)
            similar += " " + file.stem().string();
    }
    throw std::runtime_error("no template \"" + name + "\"" + (similar.empty() ? "" : "; there are:" + similar));
}

// A scene brings its own canvas; a window or widget gets one like the game's.
Object& Show(const std::string& name, World& world) {
    const Object& original = ContentTemplates().Get(name);
    Game::WindowsManager().PersistentCanvas();  // It takes the input.
    // Either a canvas on the template itself or a holder anywhere below it makes it a scene, which
    // is then placed right under the root.
    const bool isScene = original.Get<Canvas>() || !GetAllInChildren<CanvasHolder>(original).empty();
    Object& made = original.CloneInto(
        isScene ? world.Root() : ContentTemplates().Make("SceneCanvas", world.Root()).Get<CanvasHolder>()->RootPanel());
    if (auto* window = made.Get<Window>()) window->ActivateWindow();
    // Comes last, so that a template whose top object is kept inactive is seen as well.
    made.SetActive(true);
    return made;
}

Object& Find(Object& top, const std::string& path) {
    Object* found = nullptr;
    // Tries the path from each object in turn until one has it, so "panel/title" is found at any
    // depth. If several match, the first on the walk wins.
    if (!WalkTree(top, [&](Object& object) { return (found = object.Find(path)) != nullptr; }))
        throw std::runtime_error("no object \"" + path + "\"; --tree shows them all");
    return *found;
}

void TakeStep(World& world, const std::string& step, const std::string& value) {
    Input& input = world.Shared<Input>();
    if (step == "--type") return input.Add(Input::Typed{value});
    if (step == "--show" || step == "--hide") return Find(world.Root(), value).SetActive(step == "--show");
    // Only the first "=" divides, so "title=a=b" gives the object "title" the text "a=b". Without
    // one, the whole value is taken as the object's name, and a missing object is reported before
    // the missing sign.
    if (const size_t sign = value.find('='); step == "--text") {
        Text* label = Find(world.Root(), value.substr(0, sign)).Get<Text>();
        if (!label || sign == value.npos) throw std::runtime_error("--text " + value + ": LABEL=TEXT expected");
        return label->SetText(value.substr(sign + 1));
    }
    // Checked before the object is looked up, so a mistyped option is reported as such and not as
    // a missing object.
    if (step != "--hover" && step != "--press" && step != "--click") throw std::runtime_error("unknown option " + step);
    const RectTransform& place = Find(world.Root(), value).transform;
    // The pointer goes to the middle of the object's rectangle, wherever its pivot is. It has to
    // move before the button goes down, or the press would land at its old place.
    input.Add(Input::MoveTo{vec2(place.ToWorld(vec3(place.LocalRect().Center(), 0)))});
    // A press leaves the button down for the steps that follow; a click adds the release. The
    // input is only queued here and takes effect in the frames that Shoot runs after the step.
    if (step != "--hover") input.Add(Input::Button{PointerButton::LEFT, true});
    if (step == "--click") input.Add(Input::Button{PointerButton::LEFT, false});
}

void PrintTree(const Object& object, float screenHeight, int depth) {
    const auto corners = object.transform.WorldCorners();
    const vec2 size = object.transform.Size();
    // Heights in the scene count from the bottom, those in a picture from the top: with 720
    // pixels, a corner at 700 is printed as 20. The star takes the indent from depth * 2, so depth
    // 2 gives four spaces.
    std::printf("%*s%s: %g x %g, from pixel %.0f, %.0f", depth * 2, "", object.name.c_str(), size.x, size.y,
                corners[1].x, screenHeight - corners[1].y);
    for (const auto& component : object.Components()) std::printf(" %s", std::string(component->Type()->name).c_str());
    std::puts("");
    // An inactive child is left out together with all that is below it.
    for (const auto& child : object.Children())
        if (child->IsActive()) PrintTree(*child, screenHeight, depth + 1);
}

// The game around the template: only its tables and texts, or with `--club` all that a player has after the login.
class Stage {
public:
    explicit Stage(const Order& order) {
        // LocalGame then provides world and game, and the three members after it stay empty.
        if (order.hasClub) {
            _club.emplace();
            return;
        }
        // The world and the preferences must exist first, because the game is built from both.
        _world.emplace();
        // The process number in the name keeps runs at the same time from sharing one file.
        _preferences.emplace(std::filesystem::temp_directory_path() / Format("template-shot-{0}.json", getpid()));
        _game.emplace(*_world, *_preferences);
        Game::SetParameters(std::make_unique<tables::Parameters>(
            [](const std::string& table) { return ReadAsset("tables/" + table + ".json").value_or(""); }));
        _world->Root().AddChild("pool").Add<GObjectPoolManager>();
    }
    ~Stage() {
        if (_club)
            for (const std::string& problem : _club->problems) std::fprintf(stderr, "%s\n", problem.c_str());
    }

private:
    // The order of these members counts: they are destroyed from the last to the first, so the
    // game goes before the preferences and the world that it was given.
    std::optional<LocalGame> _club;
    std::optional<World> _world;
    std::optional<Preferences> _preferences;
    std::optional<Game> _game;
};

void Shoot(const Order& order) {
    // Comes first, so that a wrong name fails before a game and a display are set up.
    RequireTemplate(order.name);
    // Has to stay alive to the end of the function. Only once it is made does Game::World() have a
    // world to return.
    const Stage stage(order);
    World& world = Game::World();
    const bool inWindow = order.file == "--window";
    Display display(world, {order.name, order.size, inWindow ? Display::Mode::WINDOW : Display::Mode::OFFSCREEN});
    Localization::InitWith(order.language);
    // Held weakly, because a step such as a click on a close button may destroy the object. The
    // tree is then left out.
    const Weak<Object> shown = &Show(order.name, world);
    const auto run = [&] {
        // Starts with a frame that takes no time, then runs the seconds in steps of at most 1/30.
        // For 0.05 seconds that is one of 0.033 and one of 0.017; for 0 only the first frame is
        // run.
        world.Frame(0);
        for (double left = order.seconds; left > 0; left -= FRAME_SECONDS) world.Frame(std::min(left, FRAME_SECONDS));
    };
    run();
    for (const auto& [step, value] : order.steps) {
        TakeStep(world, step, value);
        run();
    }
    // With a window, this returns when the application ends, so the tree shows the state after
    // trying it out.
    inWindow ? world.Shared<Application>().Run() : display.SaveScreenshot(order.file);
    if (order.printsTree && shown) PrintTree(*shown, static_cast<float>(order.size.y), 0);
}
}  // namespace

int main(int count, char** arguments) try {
    if (count < 3) return std::fputs(USAGE, stderr), 2;
    // Only messages above Info are shown, and they go to the error stream, which leaves standard
    // output to the tree.
    SetLogSink([](LogLevel level, std::string_view text) {
        if (level > LogLevel::Info) std::fprintf(stderr, "%s\n", std::string(text).c_str());
    });
    Shoot(ReadOrder({arguments + 1, arguments + count}));
} catch (const std::exception& e) {
    std::fprintf(stderr, "template-shot: %s\n", e.what());
    return 1;
}
