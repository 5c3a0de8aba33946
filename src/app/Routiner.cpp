#include "app/Routiner.h"

#include "platform/scene/World.h"

namespace client {

const Registered<Routiner> registeredRoutiner("Routiner");

void Routiner::Update() {
    const double now = GetWorld().clock.RealNow();
    if (now <= _lastTimeTick + 1) return;
    _lastTimeTick = now;
    _onTick.Raise();
}

void Routiner::WarnOfTwice(const std::type_info& listener) {
    Log(LogLevel::Warning, "Action already exist: " + TypeName(listener));
}

}  // namespace client
