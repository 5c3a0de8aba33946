#pragma once

#include "platform/scene/Object.h"
#include "platform/time/Ease.h"

#include <functional>
#include <memory>
#include <vector>

namespace platform {

// A change over time: one value that moves, or a sequence of tweens, pauses and calls.
//
//   _fade = StartTween(*this, FadeTo(*_group, 0, 0.3f).OnComplete([this] { Hide(); }));
//   if (_fade) _fade->Stop();
//
//   auto show = StartTween(*this, Tween());                      // It runs from the next frame on, so there is time
//   show->Append(ScaleTo(*_icon, vec3(1), 0.5f)).Join(FadeTo(*_icon, 1, 0.5f)).Pause(0.3f).Call([this] { Glow(); });
//
// What is started ends with its owner and reads as none when it is over. A value is taken as it is when its own change
// begins; a loop begins again from there.
class Tween : public Target {
public:
    // Called when the change begins; gives back what shows it at each point between 0 and 1.
    using Step = std::function<void(float progress)>;
    using Begin = std::function<Step()>;

    Tween();  // An empty sequence.
    Tween(double seconds, Begin begin);
    Tween(Tween&&);
    Tween& operator=(Tween&&);
    ~Tween() override;

    Tween&& Delay(double seconds) && { return std::move(SetDelay(seconds)); }
    Tween&& By(Ease ease) && { return std::move(SetEase(std::move(ease))); }
    Tween&& Loop(int times = FOREVER) && { return std::move(SetLoop(times)); }
    Tween&& InRealTime() && { return std::move(SetRealTime()); }  // Whatever the time scale.
    Tween&& OnComplete(std::function<void()> call) && { return std::move(AddComplete(std::move(call))); }
    Tween&& OnStop(std::function<void()> call) && { return std::move(AddStop(std::move(call))); }
    Tween&& OnEnd(std::function<void()> call) && { return std::move(AddComplete(call).AddStop(std::move(call))); }

    static constexpr int FOREVER = -1;
    Tween& SetDelay(double seconds);
    Tween& SetEase(Ease ease);
    Tween& SetLoop(int times);
    Tween& SetRealTime();
    Tween& SetSpeed(double factor);  // 3: three times as fast, from now on.
    Tween& SetPaused(bool paused);
    Tween& AddComplete(std::function<void()> call);  // It came to its end.
    Tween& AddStop(std::function<void()> call);      // It was stopped before. Nobody is called once the owner is gone.

    Tween& Append(Tween tween);  // After everything that is in the sequence.
    Tween& Join(Tween tween);    // Together with what was appended last.
    Tween& Insert(double seconds, Tween tween);
    Tween& Pause(double seconds);
    Tween& Call(std::function<void()> call);

    void Stop();      // As it is now.
    void Complete();  // Jumps to the end, with all that would have been called on the way. An endless one only stops.
    bool IsOver() const { return _over; }

private:
    struct Part;

    double Length() const;  // Of all its loops, with the delay.
    void Advance(double seconds);
    void Apply(double time);
    void Rewind();
    void Finish(const std::vector<std::function<void()>>& calls);

    friend class Tweens;
    double _seconds = 0, _time = 0, _delay = 0, _waited = 0, _speed = 1;
    Begin _begin;
    Step _step;
    Ease _ease;
    std::vector<std::unique_ptr<Part>> _parts;  // By their time, those at the same time as they were added.
    double _lastStart = 0;
    int _loops = 1, _loop = 0;
    bool _realTime = false, _paused = false, _over = false;
    std::vector<std::function<void()>> _onComplete, _onStop;
};

using TweenId = Weak<Tween>;

// All that runs in one world; world.Shared<Tweens>().
class Tweens {
public:
    explicit Tweens(World& world);
    Tween& Start(Target* owner, Tween tween);
    void StopAll(const Target* owner);
    void Run();

private:
    struct Running {
        Weak<Target> owner;
        std::unique_ptr<Tween> tween;
        int64_t frame;  // When it was started: there its time begins.
    };
    const Clock& _clock;
    double _now, _realNow;  // As of the last run: a sum of the clock's short deltas would drift.
    std::vector<Running> _all;
};

TweenId StartTween(Component& owner, Tween tween);
void StopTweens(Component& owner);

// For a task: `const auto show = StartTween(*this, ...); co_await Over(show);`. See Until for why it needs the name.
Wait Over(const TweenId& tween);
Wait Over(TweenId&&) = delete;

// Any value that can be added and scaled. `get` is asked when the change begins.
template <class T, class Get, class Set>
Tween ChangeTo(T to, double seconds, Get get, Set set) {
    return Tween(seconds, [to, get, set]() -> Tween::Step {
        const T from = get();
        return [from, to, set](float progress) { set(T(from + (to - from) * progress)); };
    });
}
template <class T, class Set>
Tween Change(T from, T to, double seconds, Set set) {
    return ChangeTo(
        to, seconds, [from] { return from; }, set);
}

}  // namespace platform
