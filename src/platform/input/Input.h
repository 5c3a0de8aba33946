#pragma once

#include "platform/scene/Object.h"

#include <deque>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace platform {

// A printable key is its lower-case character: Key('r').
enum class Key : int {
    BACKSPACE = 8,
    TAB = 9,
    RETURN = 13,
    ESCAPE = 27,
    SPACE = ' ',
    DELETE_FORWARD = 127,
    F1 = 1 << 30 | 58,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    HOME = 1 << 30 | 74,
    PAGE_UP,
    END = 1 << 30 | 77,
    PAGE_DOWN,
    RIGHT,
    LEFT,
    DOWN,
    UP,
    KEYPAD_ENTER = 1 << 30 | 88,
    LEFT_CONTROL = 1 << 30 | 224,
    LEFT_SHIFT,
    LEFT_ALT,
    RIGHT_CONTROL = 1 << 30 | 228,
    RIGHT_SHIFT,
};
enum class PointerButton { LEFT, RIGHT, MIDDLE };
constexpr int POINTER_BUTTONS = 3;

// Keys, pointer and typed text as they are in this frame: `world.Shared<Input>()`. The window hands in what happens, a
// test whatever it likes. Positions are pixels from the lower left corner.
//
// A button changes at most once in a frame and the pointer stands still from then on; what comes later waits for the
// next frame. So a quick click is never lost, and a press is where the pointer was.
class Input {
public:
    explicit Input(World& world);

    struct MoveTo {
        vec2 position;
    };
    struct Button {
        PointerButton button;
        bool down;
    };
    struct Wheel {
        vec2 lines;
    };
    struct Press {
        Key key;
        bool repeated = false, shift = false, control = false;
    };
    struct Typed {
        std::string text;
    };
    using Signal = std::variant<MoveTo, Button, Wheel, Press, Typed>;
    void Add(Signal signal) { _waiting.push_back(std::move(signal)); }

    vec2 Position() const { return _position; }
    vec2 Delta() const { return _position - _before; }
    vec2 WheelDelta() const { return _wheel; }
    bool IsDown(PointerButton b) const { return _buttons[static_cast<int>(b)].down; }
    bool WentDown(PointerButton b) const { return IsDown(b) && _buttons[static_cast<int>(b)].changed; }
    bool WentUp(PointerButton b) const { return !IsDown(b) && _buttons[static_cast<int>(b)].changed; }

    bool WentDown(Key key) const;  // Not when it only repeats.

    // Presses with repetitions, and texts, in their order; only Press and Typed.
    const std::vector<Signal>& Typing() const { return _typing; }

    // Fingers on a touch screen; the first also moves the pointer. Without `multiTouch` the others are not reported.
    std::vector<vec2> touches;
    bool multiTouch = true;

    // Set while a text is edited: the window shows its keyboard and composes characters.
    bool wantsText = false;
    Rect textPlace;             // Where that is.
    bool pointsAtText = false;  // The pointer shows it.

    // Buttons that went down in this frame do so in the next one, and all that follows waits for them. For who handles
    // presses first: the others hear nothing of it.
    void PostponePresses();

    Event<> OnPoll;  // The last moment to add something for this frame.

    void NextFrame();  // The world does it.

private:
    bool Apply(Signal& signal);  // false: it waits for the next frame.
    struct ButtonState {
        bool down = false, changed = false;
    };

    std::deque<Signal> _waiting;
    vec2 _position{-1}, _before{-1}, _wheel{0};
    ButtonState _buttons[POINTER_BUTTONS];
    std::vector<Signal> _typing;
};

}  // namespace platform
