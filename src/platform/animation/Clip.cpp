/*
 * Writes a clip's values into an object and those below it, and calls the handlers that its time
 * passes. Start looks up the targets and, for a fade, notes their present values; Advance then
 * moves the time, poses and calls events, in that order. Setting a value or calling a handler may
 * start or stop the same playback, so Start and Stop raise _starts, and the loops give up when it
 * has changed. Animations advances a world's enabled Animated components in the ANIMATORS step.
 */
#include "platform/animation/Clip.h"

#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"

#include <algorithm>
#include <cmath>

namespace platform {

using glm::vec4;

namespace {
vec4 ValueOf(const Object& object, Clip::Property property) {
    using enum Clip::Property;
    const RectTransform& t = object.transform;
    const Graphic* graphic = object.Get<Graphic>();
    const Color c = graphic ? graphic->GetColor() : Color{};
    switch (property) {
        case active:
            return vec4(object.IsActive());
        case position:
            return vec4(t.AnchoredPosition(), 0, 0);
        case x:
            return vec4(t.AnchoredPosition().x);
        case y:
            return vec4(t.AnchoredPosition().y);
        case size:
            return vec4(t.SizeDelta(), 0, 0);
        case scale:
            return vec4(t.LocalScale(), 0);
        case rotation:
            // Brings angles into -180 to 180, so that a fade takes the short way: 350 becomes 530,
            // then 170, then -10, and fading to 0 turns by 10 degrees, not 350.
            return vec4(glm::mod(t.LocalEulerAngles() + 180.f, 360.f) - 180.f, 0);
        case color:
            return {c.r, c.g, c.b, c.a};
        case alpha:
            return vec4(object.Get<CanvasGroup>() ? object.Get<CanvasGroup>()->Alpha() : c.a);
        case fill:
            return vec4(object.Get<Image>() ? object.Get<Image>()->FillAmount() : 1);
    }
    return {};
}

// The canvas group goes before the graphic, as in ValueOf; otherwise a fade would start from one
// alpha and write another.
void SetAlpha(Object& object, float alpha) {
    if (auto* group = object.Get<CanvasGroup>())
        group->SetAlpha(alpha);
    else if (auto* graphic = object.Get<Graphic>())
        graphic->SetColor(graphic->GetColor().WithAlpha(alpha));
}

void SetValue(Object& object, Clip::Property property, vec4 v) {
    using enum Clip::Property;
    RectTransform& t = object.transform;
    switch (property) {
        case active:
            // A fade mixes this value too, so from 0 to 1 the object is switched on halfway
            // through.
            return object.SetActive(v.x >= .5f);
        case position:
            return t.SetAnchoredPosition(vec2(v));
        case x:
            return t.SetAnchoredPosition({v.x, t.AnchoredPosition().y});
        case y:
            return t.SetAnchoredPosition({t.AnchoredPosition().x, v.x});
        case size:
            return t.SetSizeDelta(vec2(v));
        case scale:
            return t.SetLocalScale(vec3(v));
        case rotation:
            return t.SetLocalEulerAngles(vec3(v));
        case alpha:
            return SetAlpha(object, std::clamp(v.x, 0.f, 1.f));
        case color:
            if (auto* graphic = object.Get<Graphic>()) graphic->SetColor({v.r, v.g, v.b, v.a});
            return;
        case fill:
            if (auto* image = object.Get<Image>()) image->SetFillAmount(v.x);
            return;
    }
}

void CallHandlers(Object& object, const Clip::Call& event) {
    // Chosen beforehand: a handler may add components, or switch on one that the event was not meant for.
    std::vector<Component*> receivers;
    for (const auto& component : object.Components())
        if (component->IsEnabled() || !object.IsActiveInHierarchy()) receivers.push_back(component.get());
    for (Component* component : receivers) {
        const auto& handlers = component->Type()->Described().handlers;
        const auto found = handlers.find(event.handler);
        if (found == handlers.end()) continue;
        const Handler& handler = found->second;
        // A copy for fix to put the clip's argument into; the original belongs to the description
        // of the type.
        EventCore::Call call = handler.call;
        try {
            if (*handler.arguments != typeid(void()) &&
                !(event.argument && handler.fix && handler.fix(handler.call, *event.argument, call)))
                throw std::runtime_error(object.name + "." + event.handler + " takes another argument than its clip's");
            call(*component, nullptr);
        } catch (...) { LogException("event of a clip"); }
    }
}
}  // namespace

// Finds the first key later than the time. The key before it is not later, so the division is
// never by 0, and of keys with equal times the last counts. With keys 0: 0.9 and 0.2: 1, a linear
// ease gives 0.925 at 0.05. The outer values hold beyond the ends, and active keeps its value
// until the next key.
vec4 Clip::Curve::At(float time) const {
    const auto next = std::find_if(keys.begin(), keys.end(), [time](const Key& key) { return key.time > time; });
    if (next == keys.begin()) return next->value;
    const Key& last = next[-1];
    if (next == keys.end() || property == Property::active) return last.value;
    return glm::mix(last.value, next->value, ease.At((time - last.time) / (next->time - last.time)));
}

float Playback::NormalizedTime() const { return _clip && _clip->length > 0 ? _time / _clip->length : 1; }
bool Playback::HasEnded(bool backwards) const {
    return !_clip || (!_clip->loops && _faded >= _fadeSeconds && (backwards ? _time <= 0 : _time >= _clip->length));
}

// Poses nothing yet. The clip is kept as a plain pointer, so the caller must keep it alive while
// it plays.
void Playback::Start(const Clip& clip, Object& root, float time, float fadeSeconds) {
    ++_starts;
    _clip = &clip;
    _root = &root;
    _time = time;
    _isFresh = time == 0;
    _showsEnd = false;
    _fadeSeconds = fadeSeconds;
    _faded = 0;
    _targets.clear();
    _found.clear();
    for (const Clip::Curve& curve : clip.curves) {
        Object* target = curve.path.empty() ? &root : root.Find(curve.path);
        // A missing target keeps its place as null, because targets, found values and curves share
        // one index.
        _targets.emplace_back(target);
        _found.push_back(target && fadeSeconds > 0 ? ValueOf(*target, curve.property) : vec4(0));
    }
}
void Playback::Stop() {
    ++_starts;
    _clip = nullptr;
}

void Playback::Pose() {
    if (!_clip) return;
    const float length = _clip->length;
    // _time runs on without bounds. glm::mod also wraps times below 0: -0.3 in a loop of 1 second
    // shows 0.7.
    const float time = _clip->loops && length > 0 ? glm::mod(_time, length) : std::clamp(_time, 0.f, length);
    const unsigned starts = _starts;
    for (size_t i = 0; starts == _starts && i < _targets.size(); ++i) {  // What is switched on may play another clip.
        const Clip::Curve& curve = _clip->curves[i];
        vec4 value = curve.At(time);
        if (_faded < _fadeSeconds) value = glm::mix(_found[i], value, _faded / _fadeSeconds);
        if (_targets[i]) SetValue(*_targets[i], curve.property, value);
    }
}

void Playback::Advance(float seconds) {
    if (!_clip) return;
    const float from = _time;
    const bool rests = _showsEnd && HasEnded(seconds < 0);  // Then it leaves the values to whoever sets them.
    const unsigned starts = _starts;
    _time += seconds;
    _faded += std::abs(seconds);
    _showsEnd = HasEnded(seconds < 0);
    // The step that reaches the end still poses it; the pose is skipped when the end was already
    // shown and is not left again.
    if (!rests || !_showsEnd) Pose();
    // A step of 0 leaves _isFresh set, so an event at time 0 is kept for the first real step.
    if (starts == _starts && seconds != 0) CallEvents(from, _time);
}

void Playback::CallEvents(float from, float to) {
    const Clip& clip = *_clip;
    const bool includesStart = std::exchange(_isFresh, false), forwards = to >= from;
    const unsigned starts = _starts;
    const bool repeats = clip.loops && clip.length > 0;
    const int step = forwards ? 1 : -1;
    const int lastRound = repeats ? static_cast<int>(std::floor(to / clip.length)) : 0;
    int round = repeats ? static_cast<int>(std::floor(from / clip.length)) : 0;
    // From 0.5 to 5.2 with a length of 1, rounds 0 to 5 shrink to 4 and 5.
    if (std::abs(lastRound - round) > 1) round = lastRound - step;  // After a long pause not every round is made up.
    for (; round != lastRound + step; round += step)
        for (size_t i = 0; i < clip.events.size(); ++i) {
            const Clip::Call& event = clip.events[forwards ? i : clip.events.size() - 1 - i];
            const float at = event.time + static_cast<float>(round) * clip.length;
            // The interval leaves out its beginning and includes its end, so that an event on the
            // border of two steps is called once. In a loop of 1 second, a step from 0.9 to 1.1
            // calls an event of 0.05 in round 1, at 1.05.
            const bool passed = forwards ? at > from && at <= to : at < from && at >= to;
            if (passed || (includesStart && at == from)) CallHandlers(*_root, event);
            if (starts != _starts) return;
        }
}

// All that are animated in one world.
class Animations {
public:
    explicit Animations(World& world) : _clock(world.clock) {
        world.At(World::Step::ANIMATORS, [this] { Advance(); });
    }
    void Add(Animated& animated) {
        // One that is switched off and on within a frame is still listed; added twice, it would
        // advance twice a frame.
        if (!std::exchange(animated._isListed, true)) _all.emplace_back(&animated);
    }

private:
    void Advance() {
        for (size_t i = 0; i < _all.size(); ++i)  // Events may switch more on.
            if (Animated* animated = _all[i].Get(); animated && animated->IsEnabled())
                animated->Advance(animated->_realTime ? _clock.RealDelta() : _clock.Delta());
        // The assignment clears the flag of those that are dropped, so that OnEnable can list them
        // again.
        std::erase_if(_all, [](const Weak<Animated>& a) { return !a || !(a->_isListed = a->IsEnabled()); });
    }
    const Clock& _clock;
    std::vector<Weak<Animated>> _all;
};

void Animated::Describe(Description& d) { d("realTime", _realTime); }
void Animated::OnEnable() { GetWorld().Shared<Animations>().Add(*this); }

}  // namespace platform
