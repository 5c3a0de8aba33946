#include "app/Routiner.h"

#include "platform/scene/World.h"

namespace client {

const Registered<Routiner> registeredRoutiner("Routiner");

void Routiner::Update() {
    const double now = GetWorld().clock.RealNow();
    if (now <= _lastTimeTick + 1) return;
    // A second later than the last, not than the frame that it came in: a countdown would skip a number now and then.
    _lastTimeTick = now < _lastTimeTick + 2 ? _lastTimeTick + 1 : now;
    _onTick.Raise();
}

void Routiner::WarnOfTwice(const std::type_info& listener) {
    Log(LogLevel::Warning, "Action already exist: " + TypeName(listener));
}

}  // namespace client
