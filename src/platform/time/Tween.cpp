#include "platform/time/Tween.h"

#include "base/Log.h"

#include <algorithm>
#include <utility>

namespace platform {

struct Tween::Part {
    double start;
    Tween tween;
    double played = 0;
};

Tween::Tween() = default;
Tween::Tween(double seconds, Begin begin) : _seconds(seconds), _begin(std::move(begin)) {}
Tween::Tween(Tween&&) = default;
Tween& Tween::operator=(Tween&&) = default;
Tween::~Tween() = default;

Tween& Tween::SetDelay(double seconds) {
    _delay = seconds;
    return *this;
}
Tween& Tween::SetEase(Ease ease) {
    _ease = std::move(ease);
    return *this;
}
Tween& Tween::SetLoop(int times) {
    _loops = times;
    return *this;
}
Tween& Tween::SetRealTime() {
    _realTime = true;
    return *this;
}
Tween& Tween::SetSpeed(double factor) {
    _speed = std::max(factor, 0.0);
    return *this;
}
Tween& Tween::SetPaused(bool paused) {
    _paused = paused;
    return *this;
}
Tween& Tween::AddComplete(std::function<void()> call) {
    _onComplete.push_back(std::move(call));
    return *this;
}
Tween& Tween::AddStop(std::function<void()> call) {
    _onStop.push_back(std::move(call));
    return *this;
}

Tween& Tween::Append(Tween tween) { return Insert(_seconds, std::move(tween)); }
Tween& Tween::Join(Tween tween) { return Insert(_lastStart, std::move(tween)); }
Tween& Tween::Insert(double seconds, Tween tween) {
    _lastStart = seconds;
    _seconds = std::max(_seconds, seconds + tween.Length());
    const auto later = std::find_if(_parts.begin(), _parts.end(), [&](const auto& p) { return p->start > seconds; });
    _parts.insert(later, std::make_unique<Part>(Part{seconds, std::move(tween)}));
    return *this;
}
Tween& Tween::Pause(double seconds) {
    _lastStart = _seconds;
    _seconds += seconds;
    return *this;
}
Tween& Tween::Call(std::function<void()> call) { return Append(Tween().OnComplete(std::move(call))); }

void Tween::Stop() {
    if (!_over) Finish(_onStop);
}
void Tween::Complete() {
    if (_over) return;
    if (_loops == FOREVER) return Stop();
    Apply(_seconds);
    if (!_over) Finish(_onComplete);
}
void Tween::Finish(const std::vector<std::function<void()>>& calls) {
    _over = true;
    const auto heard = calls;  // One of them may start the next with this one's name.
    for (const auto& call : heard) try {
            call();
        } catch (...) { LogException("tween"); }
}

double Tween::Length() const { return _delay + _seconds * (_loops == FOREVER ? 1 : _loops) / std::max(_speed, 1e-6); }

void Tween::Advance(double seconds) {
    if (_over || _paused) return;
    const double waits = std::min(seconds, _delay - _waited);
    _waited += waits;
    if (_waited < _delay) return;

    for (double left = (seconds - waits) * _speed; !_over;) {
        const double step = std::min(left, _seconds - _time);
        _time += step;
        left -= step;
        const bool atEnd = _seconds - _time < 1e-9;  // Sums of seconds miss their end by a hair.
        Apply(atEnd ? _seconds : _time);
        if (!atEnd || _over) return;
        if (_loops != FOREVER && ++_loop >= _loops) return Finish(_onComplete);
        if (_seconds <= 0) return;  // Endless and empty.
        _time = 0;
        Rewind();
    }
}

void Tween::Apply(double time) {
    if (_begin) {
        if (!_step) _step = _begin();
        return _step(_ease.At(_seconds > 0 ? static_cast<float>(time / _seconds) : 1));
    }
    for (size_t i = 0; i < _parts.size() && !_over; ++i) {
        Part& part = *_parts[i];
        if (part.tween._over || part.start > time) continue;
        const double passed = time - part.start - std::exchange(part.played, time - part.start);
        part.tween.Advance(passed);
        if (time >= _seconds || part.start + part.tween.Length() <= time) part.tween.Complete();
    }
}

// Back to the beginning, last changes first, so that each value is again what it was when its first change began.
void Tween::Rewind() {
    if (_step) _step(_ease.At(0));
    for (auto part = _parts.rbegin(); part != _parts.rend(); ++part) {
        Tween& tween = (*part)->tween;
        (*part)->played = tween._time = tween._waited = 0;
        tween._loop = 0;
        tween._over = false;
        tween.Rewind();
    }
}

Tweens::Tweens(World& world) : _clock(world.clock), _now(_clock.Now()), _realNow(_clock.RealNow()) {
    world.At(World::Step::TWEENS, [this] { Run(); });
}
Tween& Tweens::Start(Target* owner, Tween tween) {
    _all.push_back({owner, std::make_unique<Tween>(std::move(tween)), _clock.Frame()});
    return *_all.back().tween;
}
void Tweens::StopAll(const Target* owner) {
    for (size_t i = 0; i < _all.size(); ++i)
        if (_all[i].owner.Get() == owner) _all[i].tween->Stop();
}
void Tweens::Run() {
    const double passed = _clock.Now() - std::exchange(_now, _clock.Now());
    const double realPassed = _clock.RealNow() - std::exchange(_realNow, _clock.RealNow());
    for (size_t i = 0, count = _all.size(); i < count; ++i) {
        if (!_all[i].owner) continue;
        Tween& tween = *_all[i].tween;  // It stays where it is, though it may start others.
        const bool isNew = _all[i].frame == _clock.Frame();
        try {
            tween.Advance(isNew ? 0 : tween._realTime ? realPassed : passed);
        } catch (...) {
            LogException("tween");
            tween.Stop();
        }
    }
    std::erase_if(_all, [](const Running& r) { return !r.owner || r.tween->IsOver(); });
}

TweenId StartTween(Component& owner, Tween tween) {
    return &owner.GetWorld().Shared<Tweens>().Start(&owner, std::move(tween));
}
void StopTweens(Component& owner) { owner.GetWorld().Shared<Tweens>().StopAll(&owner); }

Wait Over(const TweenId& tween) {
    const auto over = [tween] { return !tween || tween->IsOver(); };
    return Until(over);
}

}  // namespace platform
