/*
 * Plays the clips of a set as states and moves between them by transitions. Each Advance first
 * takes at most one open transition, then runs the resulting clip on by the scaled time.
 * Conditions read named parameters, where an unset one counts as 0.
 */
#include "platform/animation/Animator.h"

#include <algorithm>

namespace platform {

static const Registered<Animator> registeredAnimator("Animator");

void Animator::Describe(Description& d) {
    Animated::Describe(d);
    d("clips", _clips)("speed", _speed);
}
void Animator::OnEnable() {
    Animated::OnEnable();
    if (!_playback.Current() && _clips) _playback.Start(_clips->clips.front(), GetObject(), 0);
    _playback.Pose();  // It may come too late for this frame's animations.
}
void Animator::OnDisable() {
    // If only the component was switched off, clip and parameters stay, and OnEnable goes on from
    // there.
    if (GetObject().IsActiveInHierarchy()) return;
    _playback.Stop();
    _parameters.clear();
}
void Animator::SetClips(ClipSetRef clips) {
    // Stopped before the old set is let go, since the playback may still point to a clip in it.
    _playback.Stop();
    _clips = std::move(clips);
    Rebind();
}
void Animator::Rebind() {
    _parameters.clear();
    if (_clips) _playback.Start(_clips->clips.front(), GetObject(), 0);
}

void Animator::Play(std::string_view state, float normalizedTime) {
    const Clip* clip = _clips ? _clips->FindClip(state) : nullptr;
    if (!clip) return Log(LogLevel::Warning, GetObject().name + " has no animation \"" + std::string(state) + "\"");
    // The time is a fraction of the clip: 0.5 of a 2-second clip starts it at 1 second.
    _playback.Start(*clip, GetObject(), normalizedTime * clip->length);
}

void Animator::Advance(float seconds) {
    const ClipSetRef playing = _clips;  // An event may give it others.
    TakeTransition();
    if (const Clip* clip = _playback.Current()) _playback.Advance(seconds * _speed * clip->speed);
}

bool Animator::IsOpen(const ClipSet::Transition& transition) const {
    const Clip* state = _playback.Current();
    // Without a source state the transition is open from any state but its own target, which it
    // would otherwise restart.
    if (transition.from ? transition.from != state : transition.to == state) return false;
    if (transition.atEnd && NormalizedTime() < 1) return false;
    return std::all_of(transition.conditions.begin(), transition.conditions.end(), [this](const auto& condition) {
        const float value = GetFloat(condition.parameter);
        // The order must match the numbers of condition.test, which picks the entry.
        const bool holds[] = {value != 0, value == 0, value > condition.limit, value < condition.limit};
        return holds[condition.test];
    });
}

void Animator::TakeTransition() {
    if (!_playback.Current()) return;
    for (const ClipSet::Transition& transition : _clips->transitions) {
        if (!IsOpen(transition)) continue;
        // Only triggers that this transition asked for are used up; other parameters keep their
        // values.
        for (const ClipSet::Condition& condition : transition.conditions)
            std::erase_if(_parameters, [&](auto& p) { return p.second.isTrigger && p.first == condition.parameter; });
        // A state that was entered at its end has not been seen yet, and the next may leave its values alone.
        if (transition.atEnd) _playback.Pose();
        return _playback.Start(*transition.to, GetObject(), 0, transition.fadeSeconds);
    }
}

std::string_view Animator::StateName() const {
    return _playback.Current() ? _playback.Current()->name : std::string_view();
}
float Animator::GetFloat(const std::string& name) const {
    const auto found = _parameters.find(name);
    return found == _parameters.end() ? 0 : found->second.value;
}

}  // namespace platform
