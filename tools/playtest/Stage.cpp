/*
 * Drives the whole client frame by frame, feeds it input as a player's hands would, and gathers
 * what goes wrong. Time passes through Frame, which advances the game, calls afterFrame and brings
 * the client back once it has quit. An input signal is queued and then given a frame of its own.
 * Flaws on the screen, warnings in the log and the game's own problems meet in Complain, which
 * keeps one of each. Restart builds a new client, so references into the old world must not be
 * held across it, nor across a Frame.
 */
#include "playtest/Stage.h"

#include "app/text/Localization.h"
#include "base/Background.h"
#include "base/Random.h"
#include "platform/scene/Application.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/Canvas.h"
#include "playtest/Command.h"
#include "playtest/English.h"
#include "playtest/Flaws.h"
#include "startup/Program.h"
#include "ui/windows/WindowsManager.h"

namespace client::playtest {

namespace {
LocalGame::Options OptionsFor(const Stage::Setting& setting) {
    LocalGame::Options options{.tester = setting.tester, .named = setting.club != Stage::Club::UNNAMED};
    options.tutorial = setting.inTutorial;
    options.start = setting.start + setting.seed;  // Another moment, other luck.
    return options;
}
}  // namespace

ivec2 ReadSize(const std::string& text) {
    ivec2 size;
    // Four characters at most go into a number, so a side can't overflow. In 12800x720 the first
    // number stops at 1280, a 0 stands where the x should be, and the text is refused.
    if (std::sscanf(text.c_str(), "%4dx%4d", &size.x, &size.y) != 2 || size.x < 64 || size.y < 64)
        throw std::invalid_argument(text + ": a size such as 1280x720 expected");
    return size;
}

Stage::Setting Stage::Setting::From(const Arguments& arguments) {
    Setting setting{.seed = static_cast<int>(arguments.Number("--seed", 0)),
                    .size = ReadSize(arguments.Text("--size", "1280x720")),
                    .pictures = arguments.Text("--pictures")};
    if (!FromText(arguments.Text("--language", "English"), setting.language))
        throw std::invalid_argument("no such language");
    return setting;
}

// The order of the members matters: game is built from the parameter before _setting takes its
// contents, and _chance has to read _setting because the parameter is empty by then.
Stage::Stage(Setting setting)
    : game(OptionsFor(setting)), _setting(std::move(setting)), _chance(static_cast<uint64_t>(_setting.seed)) {
    framesWaitForThreads = true;
    // The upper 53 bits, scaled by 2^-53, give a number from 0 up to but not including 1, as
    // finely as a double can hold it.
    SetRandomSource([this] { return static_cast<double>(_chance() >> 11) * 0x1p-53; });
    // Terms and growth come before the Restart below, so the client already starts up with them
    // done.
    if (_setting.club != Club::UNNAMED) game.Ask(ServerCmd::AcceptTermsOfUse, protocol::Bool(true));
    if (_setting.club == Club::GROWN) game.Change(GrowClub);
    Localization::SetLanguage(Language::German);  // Only a change is stored; without one the machine would choose.
    Localization::SetLanguage(Language::English);
    LearnEnglish();
    Localization::SetLanguage(_setting.language);
    Restart();
}

// The random source holds a pointer to this Stage and must not outlive it.
Stage::~Stage() { SetRandomSource({}); }

void Stage::Restart() {
    // The display was made with the old client's world and has to go before that client does.
    _display.reset();
    Program& program = game.NewWholeClient();
    if (_setting.hasDisplay || !_setting.pictures.empty())
        _display.emplace(program.world, Display::Options{.size = _setting.size, .mode = Display::Mode::OFFSCREEN});
    // The new world's canvases have not heard of the size yet.
    Resize(_setting.size);
    program.Start();
    const auto isThere = [&program] {
        const WindowsManager& windows = Game::WindowsManager();
        const std::string& scene = program.world.Shared<Scenes>().ActiveName();
        return (!scene.empty() && scene != "Login") || windows.GetPersistentPopup() || windows.HasOpenedWindow(true);
    };
    constexpr int MOST_ANSWERS = 10;  // One after the other.
    if (!RunUntil(isThere, 30 + MOST_ANSWERS * game.answersTake))
        throw std::runtime_error("the start-up does not end: " + game.log.back());
    Run(.5);
}

void Stage::Backstage(const std::function<void()>& work) {
    _display.reset();
    game.Restart();
    // Takes in what the log holds so far; otherwise the jump of _readLog below would skip it.
    Problems();
    work();
    _readLog = game.log.size();  // Without its scenes a client has cause for warnings.
    Restart();
}

void Stage::Frame(double seconds) {
    _seconds += seconds;
    game.Frame(seconds);
    if (afterFrame) afterFrame();
    auto& application = Game::World().Shared<Application>();
    // Restart runs frames itself, so Frame is entered again from here. The reference to the
    // application is dead afterwards.
    if (!application.Quits()) return;
    application.OnQuit.Raise();  // He leaves the game, and comes back.
    Restart();
}

void Stage::Run(double seconds, double frame) {
    RunUntil([] { return false; }, seconds, frame);
}

bool Stage::RunUntil(const std::function<bool()>& done, double seconds, double frame) {
    // Half a frame less absorbs rounding: .5 seconds at 1/30 end after 15 frames, even if their
    // sum falls just short of .5. As done is asked before the clock, a wish fulfilled by the last
    // frame still counts.
    for (const double end = _seconds + seconds - frame / 2; !done(); Frame(frame))
        if (_seconds >= end) return false;
    return true;
}

void Stage::Send(Input::Signal signal) {
    Game::World().Shared<Input>().Add(std::move(signal));
    Frame(FRAME);
}

void Stage::MoveTo(vec2 position) { Send(Input::MoveTo{position}); }
void Stage::SetButton(bool down, PointerButton button) { Send(Input::Button{button, down}); }
void Stage::Wheel(float lines) { Send(Input::Wheel{{0, lines}}); }
void Stage::Type(const std::string& text) { Send(Input::Typed{text}); }

void Stage::SlideTo(vec2 position) {
    constexpr int FRAMES = 10;
    const vec2 from = Game::World().Shared<Input>().Position();
    for (int frame = 1; frame <= FRAMES; ++frame) MoveTo(glm::mix(from, position, static_cast<float>(frame) / FRAMES));
    Run(.2);
}

void Stage::Click(vec2 position, PointerButton button) {
    MoveTo(position);
    SetButton(true, button);
    SetButton(false, button);
}

void Stage::PressKey(Key key, bool control) { Send(Input::Press{.key = key, .control = control}); }

void Stage::Resize(ivec2 size) {
    // Kept in the setting too, so that Size and the next Restart go by it.
    _setting.size = size;
    Game::World().Shared<Canvases>().SetScreenSize(size);
}

void Stage::SavePicture(const std::string& name) {
    if (_setting.pictures.empty()) return;
    std::filesystem::create_directories(_setting.pictures);
    // Restart makes a display whenever there is a folder, so one exists here, but not during the
    // work of Backstage.
    _display->SaveScreenshot(_setting.pictures / (name + ".png"));
}

void Stage::Inspect() {
    std::set<std::string> flaws = FindFlaws();
    // A flaw has to be there in five looks, .4 seconds apart, to be reported. One that fades after
    // .5 seconds is still seen at .4, is missing at .8 and is dropped. Known complaints go first,
    // so they cost no waiting.
    for (int look = 0; look < 4; ++look) {
        std::erase_if(flaws, [this](const std::string& flaw) { return _complaints.contains(flaw); });
        if (flaws.empty()) return;
        Run(.4);
        std::erase_if(flaws, [still = FindFlaws()](const std::string& flaw) { return !still.contains(flaw); });
    }
    for (const std::string& flaw : flaws) Complain(flaw);
}

void Stage::Complain(const std::string& problem) {
    const auto covers = [&problem](const std::string& part) { return problem.find(part) != problem.npos; };
    // An allowed problem is remembered as well, so Inspect doesn't wait for it again. Allowing a
    // text later takes back nothing already listed.
    if (_complaints.insert(problem).second && std::ranges::none_of(_allowed, covers)) _problems.push_back(problem);
}

const std::vector<std::string>& Stage::Problems() {
    const std::string warning = "[" + std::string(Name(LogLevel::Warning)) + "]";
    for (; _readLog < game.log.size(); ++_readLog)
        if (game.log[_readLog].starts_with(warning)) Complain(game.log[_readLog]);
    // Emptied as it is read. The list returned below only grows, so a caller may keep a count of
    // what it has seen.
    for (const std::string& problem : std::exchange(game.problems, {})) Complain(problem);
    return _problems;
}

}  // namespace client::playtest
