#include "platform/scene/Application.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/Search.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Toggle.h"
#include "playtest/Sight.h"
#include "playtest/Walk.h"

#include <iostream>

// The steps of a walk that a player could take: what his hands do, and what he sees.
namespace client::playtest {

namespace {
constexpr double PATIENCE = 8, PAUSE = .5;  // Seconds.

// "50%,20%", from the upper left corner.
std::optional<vec2> ReadShares(const std::string& text) {
    vec2 shares;
    if (std::sscanf(text.c_str(), "%f%%,%f%%", &shares.x, &shares.y) != 2) return std::nullopt;
    return vec2(shares.x / 100, 1 - shares.y / 100);
}

Rect PlaceOf(const Object& object) { return OnScreen(object.transform.LocalRect(), object.transform.ToWorld()); }

void ScrollTowards(Stage& stage, const Object& object) {
    for (ScrollRect* scroll = GetInParents<ScrollRect>(object); scroll;
         scroll = GetInParents<ScrollRect>(*scroll->GetObject().Parent())) {
        const Rect view = PlaceOf(scroll->Viewport()->GetObject());
        const vec2 place = PlaceOf(object).Center(), off = place - glm::clamp(place, view.min, view.max);
        const float way = scroll->Scrolls(Axis::VERTICAL) ? off.y : -off.x;
        const auto handle = ReachablePoint(scroll->GetObject());
        if (way == 0 || !handle) continue;
        stage.MoveTo(*handle);
        stage.Wheel(way > 0 ? 2 : -2);
        return;
    }
}

// Where something is let go: it need not take presses. "name:10%,50%" is a point within it.
vec2 PlaceNamed(Stage& stage, const std::string& name) {
    if (const auto shares = ReadShares(name)) return *shares * stage.Size();
    const size_t colon = name.rfind(':');
    const auto shares = colon == name.npos ? std::nullopt : ReadShares(name.substr(colon + 1));
    std::vector<Object*> found;
    if (!stage.RunUntil([&] { return !(found = FindNamed(shares ? name.substr(0, colon) : name)).empty(); }, PATIENCE))
        throw std::runtime_error(name + " is not shown");
    const Rect place = PlaceOf(*found[0]);
    return place.min + place.Size() * shares.value_or(vec2(.5f));
}

void Pause(Stage& stage) {
    stage.Run(PAUSE);
    stage.Inspect();
}

PointerButton ButtonIn(const Line& line) {
    return line.Word(line.Count()) == "right" && line.Count() > 1 ? PointerButton::RIGHT : PointerButton::LEFT;
}

Key KeyNamed(const std::string& name) {
    static const std::map<std::string, Key> keys = {
        {"escape", Key::ESCAPE}, {"return", Key::RETURN}, {"backspace", Key::BACKSPACE},
        {"tab", Key::TAB},       {"space", Key::SPACE},   {"left", Key::LEFT},
        {"right", Key::RIGHT},   {"up", Key::UP},         {"down", Key::DOWN}};
    if (name.size() == 1) return Key(name[0]);
    if (!keys.contains(name)) throw std::runtime_error("no key " + name);
    return keys.at(name);
}

// "NAME", "no NAME", "3 NAME", "disabled NAME" and so on, from this word of the line on.
bool Holds(const Line& line, size_t first) {
    if (first == line.Count()) return !FindNamed(line.Word(first)).empty();
    const std::string& how = line.Word(first);
    if (how == "scene") return Game::World().Shared<Scenes>().ActiveName() == line.Text(first + 1);
    const std::vector<Object*> found = FindNamed(line.Word(first + 1));
    if (how == "no") return found.empty();
    if (const auto count = ReadInteger(how)) return std::ssize(found) == *count;
    if (found.empty()) return false;
    if (how == "disabled" || how == "enabled") return IsDisabled(*found[0]) == (how == "disabled");
    if (how == "covered") return !ReachablePoint(*found[0]);
    if (how != "on" && how != "off") throw std::runtime_error("what is " + how + "?");
    const Toggle* above = GetInParents<Toggle>(*found[0]);
    const std::vector<Toggle*> below = GetAllInChildren<Toggle>(*found[0]);
    return (above || !below.empty()) && (above ? above : below[0])->IsOn() == (how == "on");
}

void Expect(Stage& stage, const Line& line, size_t first, double seconds, double frame) {
    if (stage.RunUntil([&] { return Holds(line, first); }, seconds, frame)) return stage.Inspect();
    std::string expected = "expected";
    for (size_t place = first; place <= line.Count(); ++place) expected += " " + line.Word(place);
    throw std::runtime_error(expected);
}

void ClickStep(Stage& stage, const Line& line) {
    stage.Click(Reach(stage, line.Word(1)), ButtonIn(line));
    Pause(stage);
}

const Verb clickVerb("click", ClickStep);
const Verb tapVerb("tap", [](Stage& stage, const Line& line) { stage.Click(Reach(stage, line.Word(1))); });
const Verb tryVerb("try", [](Stage& stage, const Line& line) {
    if (!FindNamed(line.Word(1)).empty()) ClickStep(stage, line);
});
const Verb doubleClickVerb("double-click", [](Stage& stage, const Line& line) {
    const vec2 point = Reach(stage, line.Word(1));
    stage.Click(point);
    stage.Click(point);
    Pause(stage);
});
const Verb pressVerb("press", [](Stage& stage, const Line& line) {
    stage.MoveTo(Reach(stage, line.Word(1)));
    stage.SetButton(true, ButtonIn(line));
});
const Verb moveVerb("move", [](Stage& stage, const Line& line) { stage.SlideTo(PlaceNamed(stage, line.Word(1))); });
const Verb releaseVerb("release", [](Stage& stage, const Line&) {
    stage.SetButton(false);
    stage.SetButton(false, PointerButton::RIGHT);
    Pause(stage);
});
const Verb dragVerb("drag", [](Stage& stage, const Line& line) {
    stage.MoveTo(Reach(stage, line.Word(1)));
    stage.SetButton(true, ButtonIn(line));
    stage.SlideTo(PlaceNamed(stage, line.Word(2)));
    stage.SetButton(false, ButtonIn(line));
    Pause(stage);
});
const Verb wheelVerb("wheel", [](Stage& stage, const Line& line) {
    stage.MoveTo(Reach(stage, line.Word(1)));
    stage.Wheel(static_cast<float>(line.Number(2)));
    Pause(stage);
});
const Verb typeVerb("type", [](Stage& stage, const Line& line) {
    stage.PressKey(Key('a'), true);
    stage.PressKey(Key::BACKSPACE);
    stage.Type(line.Text(1));
});
const Verb keyVerb("key", [](Stage& stage, const Line& line) {
    stage.PressKey(KeyNamed(line.Word(1)));
    Pause(stage);
});
const Verb resizeVerb("resize", [](Stage& stage, const Line& line) {
    stage.Resize(ReadSize(line.Word(1)));
    Pause(stage);
});
const Verb focusVerb("focus", [](Stage& stage, const Line& line) {
    Game::World().Shared<Application>().SetFocus(line.Word(1) == "on");
    Pause(stage);
});
const Verb waitVerb("wait", [](Stage& stage, const Line& line) {
    stage.Run(line.Number(1), line.Number(1) > PATIENCE ? .2 : Stage::FRAME);
});
double SecondsOf(const Line& line) {
    static const std::map<char, double> units = {
        {'s', 1}, {'m', LocalGame::MINUTE}, {'h', LocalGame::HOUR}, {'d', LocalGame::DAY}};
    return line.Number(1) * units.at(line.Word(2)[0]);
}

const Verb passVerb("pass", [](Stage& stage, const Line& line) {
    stage.game.Advance(SecondsOf(line));
    stage.Run(1);
    Pause(stage);
});
const Verb quitVerb("quit", [](Stage& stage, const Line&) {
    Game::World().Shared<Application>().Quit();
    stage.Run(.05);
});
const Verb restartVerb("restart", [](Stage& stage, const Line& line) {
    if (line.Count() > 0) stage.game.ShiftClock(SecondsOf(line));
    stage.Restart();
    Pause(stage);
});
const Verb expectVerb("expect",
                      [](Stage& stage, const Line& line) { Expect(stage, line, 1, PATIENCE, 2 * Stage::FRAME); });
const Verb withinVerb("within", [](Stage& stage, const Line& line) { Expect(stage, line, 2, line.Number(1), .2); });
const Verb pictureVerb("picture", [](Stage& stage, const Line& line) {
    stage.SavePicture(line.Word(1));
    for (int frame = 1; frame < line.Number(2, 1); ++frame) {
        stage.Run(line.Number(3, Stage::FRAME));
        stage.SavePicture(Format("{0}-{1:00}", line.Word(1), frame));
    }
});
const Verb lookVerb("look", [](Stage&, const Line&) { std::cout << DescribeScreen(); });
}  // namespace

vec2 Reach(Stage& stage, const std::string& name) {
    if (name.ends_with('%')) return PlaceNamed(stage, name);
    const char* why = " is not shown";
    std::optional<vec2> point;
    const auto standsStill = [&] {
        const std::optional<vec2> before = std::exchange(point, std::nullopt);
        const std::vector<Object*> found = FindNamed(name, Where::ALSO_SCROLLED_AWAY);
        for (const Object* object : found) {
            const bool isDisabled = IsDisabled(*object);
            why = isDisabled ? " is disabled" : " is covered or off the screen";
            if (!isDisabled && (point = ReachablePoint(*object)))
                return before && glm::distance(*before, *point) < 1.5f;
        }
        if (!found.empty()) ScrollTowards(stage, *found[0]);
        return false;
    };
    if (!stage.RunUntil(standsStill, PATIENCE) && !point) throw std::runtime_error(name + why);
    return *point;
}

}  // namespace client::playtest
