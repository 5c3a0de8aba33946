#include "platform/input/Input.h"

#include <algorithm>

namespace platform {

Input::Input(World& world) {
    world.At(World::Step::INPUT, [this] { NextFrame(); });
}

void Input::NextFrame() {
    OnPoll.Raise();
    _before = _position;
    _wheel = vec2(0);
    _typing.clear();
    for (ButtonState& b : _buttons) b.changed = false;
    while (!_waiting.empty() && Apply(_waiting.front())) _waiting.pop_front();
}

bool Input::Apply(Signal& signal) {
    const bool anyChanged = std::any_of(std::begin(_buttons), std::end(_buttons), [](auto& b) { return b.changed; });
    if (const auto* move = std::get_if<MoveTo>(&signal)) {
        if (anyChanged && move->position != _position) return false;
        _position = move->position;
    } else if (const auto* b = std::get_if<Button>(&signal)) {
        ButtonState& state = _buttons[static_cast<int>(b->button)];
        if (state.down == b->down) return true;
        if (state.changed) return false;
        state = {b->down, true};
    } else if (const auto* wheel = std::get_if<Wheel>(&signal)) {
        _wheel += wheel->lines;
    } else {
        _typing.push_back(signal);
    }
    return true;
}

void Input::PostponePresses() {
    for (int i = 0; i < POINTER_BUTTONS; ++i)
        if (const auto button = static_cast<PointerButton>(i); WentDown(button)) {
            _buttons[i] = {};
            _waiting.push_front(Button{button, true});
        }
}

bool Input::WentDown(Key key) const {
    return std::any_of(_typing.begin(), _typing.end(), [key](const Signal& signal) {
        const auto* press = std::get_if<Press>(&signal);
        return press && press->key == key && !press->repeated;
    });
}

}  // namespace platform
