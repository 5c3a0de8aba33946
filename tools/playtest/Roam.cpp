/*
 * Plays the game by seeded chance, to turn up crashes, dead ends and differences between client
 * and server, and sets up the command that starts it. A turn acts first, then watches, then tells
 * new problems, so a complaint is printed with the steps that led to it. What was pressed before
 * weighs on what is pressed next. The turns end at the asked number or when nothing has led on for
 * too long. The text of the last steps is shared by the whole file, so that the crash handler can
 * reach it.
 */
#include "playtest/Roam.h"

#include "app/assets/Preloader.h"
#include "base/Content.h"
#include "base/Json.h"
#include "match/Match.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/squad/PlayerTeam.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/Search.h"
#include "platform/ui/InputField.h"
#include "playtest/Command.h"
#include "playtest/Sight.h"
#include "protocol/ClubResources.h"
#include "ui/windows/WindowsManager.h"

#include <unistd.h>
#include <csignal>
#include <iostream>

namespace client::playtest {

namespace {
constexpr double LONGEST_STANDSTILL = 30, LONGEST_HALF = 600;  // Seconds.
constexpr size_t REMEMBERED_STEPS = 25;

std::string lastWords;  // Kept ready, since nothing can be put together in a crash.
// It gets by with calls that a signal handler may make, so it writes a text already built.
// Restoring the default action and raising the signal again lets the process end as if unhandled,
// so whoever started it still sees the crash.
void TellCrash(int signal) {
    [[maybe_unused]] const auto written = write(STDERR_FILENO, lastWords.data(), lastWords.size());
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

// A prefab counts as a window when a template file bears its name and that template holds a Window
// component. Names without a file are dropped before their template is asked for.
std::vector<std::string> AllWindows() {
    std::set<std::string> templates;
    for (const auto& file : ContentFiles("templates", ".xml")) templates.insert(file.stem());
    std::vector<std::string> windows;
    for (const auto& [name, value] : Names(PrefabNames{}))
        if (templates.contains(std::string(name)) && ContentTemplates().Get(std::string(name)).Get<Window>())
            windows.emplace_back(name);
    return windows;
}

class Roamer {
public:
    Roamer(Stage& stage, int seed) : _seed(seed), _dice(static_cast<uint64_t>(seed) + 1), _stage(stage) {}

    RoamReport Roam(int presses) {
        while (_report.presses < presses && !_isStuck) {
            Act();
            ++_report.presses;
            Watch();
            TellNewProblems();
        }
        for (const std::string& window : AllWindows())
            (_windows.contains(window) ? _report.windowsSeen : _report.windowsNeverSeen).push_back(window);
        return _report;
    }

private:
    struct Handle {
        std::string path;
        Weak<Object> object;
    };

    // Takes one draw and needs a count above zero, as it divides by it. Adding, dropping or moving
    // a call shifts the later draws, so a seed then leads down another path.
    int Below(size_t count) { return static_cast<int>(_dice() % count); }
    bool OneIn(size_t count) { return Below(count) == 0; }
    vec2 AnyPoint() {
        // Drawn in a statement of its own, since two draws among the arguments of one call could
        // come in either order. On a stage of 1280 by 720, draws of 500 and 250 give the point
        // 640, 180.
        const float x = static_cast<float>(Below(1000));
        return vec2(x, Below(1000)) / 1000.f * _stage.Size();
    }

    static MatchPhase Phase() { return Game::Inited() ? Game::Match().Phase() : MatchPhase::Idle; }

    // Callers note a step before they take it where they can, or a crash in it would be told
    // without it. The text is put together anew from the steps still remembered.
    void Note(const std::string& step) {
        _steps.push_back(Format("  {0} at {1:0.0} s: {2}\n", _report.presses, _stage.Seconds(), step));
        if (_steps.size() > REMEMBERED_STEPS) _steps.pop_front();
        lastWords = Format("seed {0}, last steps:\n", _seed);
        for (const std::string& line : _steps) lastWords += line;
    }

    // With late answers a press may be overtaken by another: the more there is to press, the sooner.
    bool FindsMoreToDo() {
        constexpr int SPELL = 250;  // Presses.
        // The count is raised after a turn, so this comes up at 249, 499 and so on. If another
        // condition fails just then, the chance passes and the next comes 250 presses later.
        if (_stage.game.answersTake == 0 || _report.presses % SPELL != SPELL - 1 || Phase() != MatchPhase::Idle ||
            !Game::Inited() || !IsTutorialComplete() || !Game::WindowsManager().IsMainScene())
            return false;
        Note("more to do");
        _stage.game.Change([this](server::Request& request) { StirClub(request, Below(6)); });
        Restart();
        return true;
    }

    void Restart() {
        _stage.Restart();
        _lastReach = _stage.Seconds();  // With late answers the start alone takes its time.
    }

    void Act() {
        if (FindsMoreToDo()) return;
        // He waits only where answers are late. Half of such turns press again and run the stage
        // briefly; if nothing can be pressed again, the usual choice below follows.
        const bool waits = _stage.game.answersTake > 0 && !_stage.game.IsQuiet();
        if (waits && OneIn(2) && PressAgain()) return _stage.Run(OneIn(2) ? .1 : .6, .1);
        // Shares of a thousand: 40 for escape, 40 for wandering, 15 for disturbing. The other 905
        // go to the pack, the main road or a weighted press, tried in that order.
        const int choice = Below(1000);
        if (choice < 40) {
            Note("key escape");
            _stage.PressKey(Key::ESCAPE);
        } else if (choice < 80) {
            Wander();
        } else if (choice < 95) {
            Disturb();
        } else if (OneIn(4) && CutPack(_stage)) {
            Note("cut the pack");
            _lastReach = _stage.Seconds();
        } else if (!IsBentOnAMatch() || !FollowMainRoad()) {
            PressSomething();
        }
        // Often he does not wait for what moves.
        if (Phase() == MatchPhase::Playing && OneIn(2))
            _stage.RunUntil([] { return Phase() != MatchPhase::Playing; }, 12, .2);
        else
            _stage.Run(OneIn(4) ? Below(4) * Stage::FRAME : .6, .1);
    }

    // By chance alone he would seldom begin a match, and seldom see its end.
    bool IsBentOnAMatch() {
        constexpr int SPELL = 40;  // Presses.
        // Outside the Idle phase the spell ends, and he tries the main road in one turn of four.
        if (Phase() != MatchPhase::Idle) return _bentUntil = 0, OneIn(4);
        // A spell begun at press 200 lasts through press 239, and a lucky draw within it starts
        // the forty anew.
        if (OneIn(120)) _bentUntil = _report.presses + SPELL;
        return _report.presses < _bentUntil;
    }

    // The order of the names is their rank: the first enabled object within reach is clicked and
    // the rest are left. Such clicks enter neither _tried nor _latest, so they do not change what
    // he prefers later.
    bool FollowMainRoad() {
        for (const char* name : {"rightButton", "TeamBuilder/btnSecond", "continue", "skipButton", "startMatchBtn",
                                 "PvpLeagueWindow/play", "playMatchButton"})
            for (Object* found : FindNamed(name))
                if (const auto point = IsDisabled(*found) ? std::nullopt : ReachablePoint(*found)) {
                    Note("click " + PathOf(*found));
                    _lastReach = _stage.Seconds();
                    _stage.Click(*point);
                    return true;
                }
        return false;
    }

    // These blind moves leave _lastReach alone, so they do not pass for getting on.
    void Wander() {
        const vec2 from = AnyPoint(), to = AnyPoint();
        Note(Format("from {0:0},{1:0} to {2:0},{3:0}", from.x, from.y, to.x, to.y));
        if (OneIn(2)) return _stage.Click(from);
        _stage.MoveTo(from);
        if (OneIn(3)) return _stage.Wheel(static_cast<float>(Below(21) - 10));
        Drag(to, OneIn(4) ? PointerButton::RIGHT : PointerButton::LEFT);
    }

    void Drag(vec2 to, PointerButton button = PointerButton::LEFT) {
        _stage.SetButton(true, button);
        _stage.SlideTo(to);
        _stage.SetButton(false, button);
    }

    void Disturb() {
        constexpr ivec2 SIZES[] = {{1280, 720}, {1920, 1080}, {2340, 1080}, {960, 540}, {1024, 768}};
        constexpr double LEAPS[] = {40, 10 * LocalGame::MINUTE, 3 * LocalGame::HOUR, LocalGame::DAY};
        const int choice = Below(10);
        // Of ten draws, two resize and four delay answers. A six restarts one time in three;
        // otherwise it goes on, like seven to nine, to the leap in time, which needs the main
        // scene and the Idle phase.
        if (choice < 2) {
            const ivec2 size = SIZES[Below(std::size(SIZES))];
            Note(Format("resize {0}x{1}", size.x, size.y));
            _stage.Resize(size);
        } else if (choice < 6) {
            Note("answers come late");
            _stage.game.DelayAnswers(1 + Below(4));
        } else if (choice == 6 && OneIn(3)) {
            Note("restart");
            Restart();
        } else if (Phase() == MatchPhase::Idle && Game::WindowsManager().IsMainScene()) {
            const double leap = LEAPS[Below(std::size(LEAPS))];
            Note(Format("pass {0} seconds", leap));
            _stage.game.Advance(leap);
        }
    }

    // Everything that might take a press; whether it is covered shows when he reaches for it.
    std::vector<Handle> Handles() {
        std::vector<Handle> handles;
        std::set<Object*> known;
        const auto add = [&](Object* hit) {
            // Several graphics of one button lead to the same receiver, and the set lets it in
            // once. Disabled receivers are left out, so no press is spent on them.
            Object* receiver = ReceiverOf(hit);
            if (receiver && known.insert(receiver).second && !IsDisabled(*receiver))
                handles.push_back({PathOf(*receiver), receiver});
        };
        for (const Seen& seen : Look())
            if (seen.takesHits && !seen.Visible().IsEmpty()) add(&seen.graphic->GetObject());
        for (int probe = 0; probe < 6; ++probe) add(HitAt(AnyPoint()));  // Buildings and cups are no graphics.
        return handles;
    }

    // The back button of all windows is the menu's button on the main screen.
    int& TimesTried(const Handle& handle) { return _tried[{_isInAWindow, handle.path}]; }

    // Twenty cards count as one thing to try, and what he has tried often he tries less.
    size_t Choose(const std::vector<Handle>& handles) {
        std::map<std::string_view, int> twins;
        for (const Handle& handle : handles) ++twins[handle.path];
        std::vector<double> sums;
        // Running sums of the weights. Twenty untried cards with one path weigh 1/20 each,
        // together as much as one untried button; a button tried three times weighs 1/4.
        for (double sum = 0; const Handle& handle : handles)
            sums.push_back(sum += 1. / twins[handle.path] / (1 + TimesTried(handle)));
        // Stays below the last sum, so the index is in range, but the list must not be empty. With
        // sums of 0.5, 1 and 2, a draw of 0.8 picks the second handle.
        const double drawn = sums.back() * Below(1 << 20) / (1 << 20);
        return static_cast<size_t>(std::ranges::upper_bound(sums, drawn) - sums.begin());
    }

    // Whoever waits presses what he has just pressed, and what is beside it.
    bool PressAgain() {
        std::vector<Handle> handles = Handles();
        // Compares paths, not objects, so the twins of a pressed card stay in the list, as does a
        // button that was built anew.
        std::erase_if(handles, [this](const Handle& handle) { return !std::ranges::count(_latest, handle.path); });
        while (!handles.empty()) {
            const auto chosen = handles.begin() + Below(handles.size());
            if (const auto point = ReachablePoint(*chosen->object)) {
                Note("again " + chosen->path);
                _lastReach = _stage.Seconds();
                _stage.Click(*point);
                return true;
            }
            handles.erase(chosen);
        }
        return false;
    }

    void PressSomething() {
        constexpr size_t LATEST = 4;
        std::vector<Handle> handles = Handles();
        while (!handles.empty()) {
            const auto chosen = handles.begin() + static_cast<ptrdiff_t>(Choose(handles));
            if (const auto point = ReachablePoint(*chosen->object)) {
                ++TimesTried(*chosen);
                _latest.push_back(chosen->path);
                if (_latest.size() > LATEST) _latest.pop_front();
                _lastReach = _stage.Seconds();
                return Press(*chosen, *point, handles[static_cast<size_t>(Below(handles.size()))].object->transform);
            }
            handles.erase(chosen);
        }
        Note("nothing to press");
        _stage.Run(1, .1);
    }

    void Press(const Handle& handle, vec2 point, const RectTransform& other) {
        constexpr const char* TEXTS[] = {"Rovers", "",          "<b>{0}[p]", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW",
                                         "7",      "Ünïon 足球"};
        if (handle.object->Get<InputField>()) {
            const std::string text = TEXTS[Below(std::size(TEXTS))];
            Note("type \"" + text + "\" into " + handle.path);
            _stage.Click(point);
            _stage.PressKey(Key('a'), true);
            _stage.PressKey(Key::BACKSPACE);
            _stage.Type(text);
        } else if (FindHandler<DragHandler>(handle.object.Get()) && OneIn(handle.object->Get<DragHandler>() ? 2 : 8)) {
            // The end is any point or the middle of the other handle, so things also get dropped
            // onto one another. What handles drags itself is dragged one time in two, what has its
            // handler elsewhere one time in eight.
            const vec2 to = OneIn(2) ? AnyPoint() : vec2(other.ToWorld(vec3(other.LocalRect().Center(), 0)));
            Note(Format("drag {0} to {1:0},{2:0}", handle.path, to.x, to.y));
            _stage.MoveTo(point);
            Drag(to);
        } else {
            const bool twice = OneIn(8);
            Note((twice ? "double-click " : "click ") + handle.path);
            _stage.Click(point);
            if (twice) _stage.Click(point);
        }
    }

    void Watch() {
        // The result may stay for many turns; counting the change into it counts the match once.
        const bool showsResult = Phase() == MatchPhase::Result;
        _report.matchesFinished += showsResult && !_showedResult;
        _showedResult = showsResult;

        std::string screen = Game::World().Shared<Scenes>().ActiveName();
        const std::vector<std::string> windows = OpenWindows();
        for (const std::string& window : windows) screen += " " + window;
        _isInAWindow = !windows.empty();
        _windows.insert(windows.begin(), windows.end());
        const bool isOther = std::exchange(_screen, screen) != screen;
        // The clock and the count of presses start anew when the screen changes. On the main scene
        // without windows they do so at each turn, since staying there is no dead end.
        if (isOther || (windows.empty() && Game::WindowsManager().IsMainScene()))
            _screenSince = _stage.Seconds(), _pressesOnScreen = 0;
        if (_screens.insert(screen).second || OneIn(6)) _stage.Inspect();

        if (const auto popup = Game::WindowsManager().GetPersistentPopup(); popup && isOther)
            _stage.Complain("the game asks for a restart: " + popup->UiText().Alias());
        WatchForStandstill();
        if (windows.empty() && Phase() == MatchPhase::Idle && Game::WindowsManager().IsMainScene()) CompareCounters();
    }

    void WatchForStandstill() {
        constexpr int ENOUGH_PRESSES = 400;  // To have tried each way out.
        // True when the phase has changed since the last turn, which counts as getting on.
        const bool hasWatched = std::exchange(_phase, Phase()) != Phase();
        if (hasWatched) _lastReach = _stage.Seconds();
        const double patience = Phase() == MatchPhase::Playing ? LONGEST_HALF : LONGEST_STANDSTILL;
        // Stuck when nothing was reached for longer than his patience, or after more than 400
        // presses on one screen that also took longer than that. Outside play, 401 presses in 20
        // seconds are not enough, in 31 seconds they are.
        _isStuck = _stage.Seconds() - _lastReach > patience ||
                   (++_pressesOnScreen > ENOUGH_PRESSES && _stage.Seconds() - _screenSince > patience);
        if (!_isStuck) return;
        _stage.Complain("nothing leads on from " + DescribeScreen());
        _stage.SavePicture(Format("stuck-{0}", _seed));
    }

    void CompareCounters() {
        using namespace vamra;
        // While answers are on their way the two sides may rightly differ, so the comparison waits
        // for another turn.
        if (!Game::Inited() || !_stage.game.IsQuiet()) return;
        _stage.game.Settle();
        const DetailedProfile& servers = _stage.game.Club().profile().detailed_profile();
        for (const ResourceType type :
             {MONEY, XP, PRO_POINTS, BOOSTERS, MEDKIT, TICKET, RARE_CONTRACT, UNIQUE_CONTRACT})
            if (Game::State().GetResourceCount(type) != protocol::GetResource(servers, type))
                _stage.Complain("client and server differ in " + ResourceType_Name(type));
        if (_stage.game.Club().squad().named() && Game::State().Team().PlayersCount() != servers.kickers_size())
            _stage.Complain("client and server differ in the size of the squad");
    }

    // The report's own list tells how many problems are already printed, so this relies on the
    // stage only adding to its list.
    void TellNewProblems() {
        const std::vector<std::string>& problems = _stage.Problems();
        if (problems.size() == _report.problems.size()) return;
        for (size_t at = _report.problems.size(); at < problems.size(); ++at)
            std::cerr << "PROBLEM: " << problems[at] << '\n';
        std::cerr << lastWords;
        _stage.SavePicture(Format("problem-{0}-{1}", _seed, _report.presses));
        _report.problems = problems;
    }

    int _seed;
    std::mt19937_64 _dice;
    Stage& _stage;
    RoamReport _report;
    std::deque<std::string> _steps;
    std::map<std::pair<bool, std::string>, int> _tried;
    std::set<std::string> _windows, _screens;
    std::string _screen;
    std::deque<std::string> _latest;  // Paths of what he pressed.
    MatchPhase _phase = MatchPhase::Idle;
    // Stage times: when the screen last began, and when he last reached something or the phase
    // changed.
    double _screenSince = 0, _lastReach = 0;
    int _pressesOnScreen = 0, _bentUntil = 0;
    bool _isInAWindow = false, _showedResult = false, _isStuck = false;
};

int RoamAsAsked(const Arguments& arguments) {
    Stage::Setting setting = Stage::Setting::From(arguments);
    const std::string club = arguments.Text("--club", "new");
    if (club != "new" && club != "grown") throw std::invalid_argument("--club: new or grown");
    setting.inTutorial = arguments.Has("--tutorial");
    // The tutorial overrides --club, though a wrong value there has been refused by then.
    setting.club = setting.inTutorial ? Stage::Club::UNNAMED : club == "new" ? Stage::Club::NEW : Stage::Club::GROWN;
    for (const int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS}) std::signal(signal, TellCrash);

    Stage stage(setting);
    // Zero, the default, also turns off pressing again and stirring the club.
    stage.game.answersTake = static_cast<double>(arguments.Number("--late", 0));
    const RoamReport report = Roam(stage, setting.seed, static_cast<int>(arguments.Number("--presses", 1000)));
    if (arguments.Has("--json")) {
        std::cout << ToJson(report, 2) << '\n';
    } else {
        std::cout << Format(
            "seed {0}: {1} presses, {2} matches finished, {3} windows seen, {4} problems\nnever seen:", setting.seed,
            report.presses, report.matchesFinished, report.windowsSeen.size(), report.problems.size());
        for (const std::string& window : report.windowsNeverSeen) std::cout << ' ' << window;
        std::cout << '\n';
    }
    // Nonzero when there were problems, and being stuck is one of them.
    return !report.problems.empty();
}

const Command roamCommand("roam",
                          "--seed S --presses N [--club new|grown] [--tutorial] [--late SECONDS] [--json] [--size WxH] "
                          "[--language NAME] [--pictures FOLDER]",
                          RoamAsAsked);
}  // namespace

void RoamReport::Describe(Description& d) {
    d("presses", presses)("matches_finished", matchesFinished)("windows_seen", windowsSeen);
    d("windows_never_seen", windowsNeverSeen)("problems", problems);
}

// A new Roamer for each run, so what one run has tried does not weigh on the next.
RoamReport Roam(Stage& stage, int seed, int presses) { return Roamer(stage, seed).Roam(presses); }

}  // namespace client::playtest
