#pragma once

#include "app/text/Language.h"
#include "platform/input/Input.h"
#include "platform/system/Display.h"
#include "rig/LocalGame.h"

#include <random>
#include <set>

namespace client::playtest {

class Arguments;

// The whole client with its real start-up against the local server, on a clock that runs as fast as it can, and the
// hands that play it. The same setting and the same calls give the same game.
class Stage {
public:
    enum class Club {
        UNNAMED,  // Nothing has happened yet: the very first start.
        NEW,
        GROWN,  // Levels, base, contracts, injuries, perks; every competition is open.
    };
    struct Setting {
        Club club = Club::NEW;
        bool inTutorial = false, tester = false;
        int seed = 0;
        Moment start = LocalGame::Options().start;
        ivec2 size{1280, 720};
        Language language = Language::English;
        std::filesystem::path pictures = {};  // Without a folder nothing is drawn.
        bool hasDisplay = false;              // Even then.

        static Setting From(const Arguments& arguments);  // --seed, --size, --language, --pictures
    };
    static constexpr double FRAME = 1. / 30;

    explicit Stage(Setting setting);
    ~Stage();

    void Restart();  // Kills the client, starts it, and waits until it shows a scene or asks something.
    void Backstage(const std::function<void()>& work);  // With a client that has no scenes; then a restart.

    void Run(double seconds, double frame = FRAME);
    bool RunUntil(const std::function<bool()>& done, double seconds, double frame = FRAME);
    double Seconds() const { return _seconds; }  // Of all frames so far.

    // Positions are pixels from the lower left corner.
    void MoveTo(vec2 position);
    void SlideTo(vec2 position);  // In the frames that a hand takes; it comes to rest there.
    void SetButton(bool down, PointerButton button = PointerButton::LEFT);
    void Click(vec2 position, PointerButton button = PointerButton::LEFT);
    void Wheel(float lines);
    void PressKey(Key key, bool control = false);
    void Type(const std::string& text);
    void Resize(ivec2 size);
    vec2 Size() const { return _setting.size; }

    void SavePicture(const std::string& name);  // Into the setting's folder, if it has one.

    // Looks at the screen, and gives what is wrong with it time to go away by itself.
    void Inspect();
    void Complain(const std::string& problem);
    const std::vector<std::string>& Problems();  // Complaints, and the log's warnings and errors; each once.
    void Allow(const std::string& part) { _allowed.push_back(part); }  // Problems with this text are none.

    LocalGame game;
    std::function<void()> afterFrame;

private:
    void Frame(double seconds);
    void Send(Input::Signal signal);

    Setting _setting;
    std::mt19937_64 _chance;
    std::optional<Display> _display;
    double _seconds = 0;
    size_t _readLog = 0;
    std::vector<std::string> _problems, _allowed;
    std::set<std::string> _complaints;
};

void GrowClub(server::Request& request);
// Gives him something to do everywhere: each footballer at another stage, tasks done, packs to open. `turn` shifts who.
void StirClub(server::Request& request, int turn);
bool CutPack(Stage& stage);               // Open, along its line; false: none is shown.
ivec2 ReadSize(const std::string& text);  // "1280x720"

}  // namespace client::playtest
