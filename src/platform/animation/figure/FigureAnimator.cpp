/*
 * Keeps the playing states in a list, oldest first, where a later one covers the earlier by its
 * weight. CrossFade appends, Update raises the weights and drops what is fully covered, and
 * GetStance mixes from the oldest up.
 */
#include "platform/animation/figure/FigureAnimator.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace platform {

constexpr float RETURN_FADE_SECONDS = .22f;

FigureAnimator::FigureAnimator(const MotionSet& set, int32_t resting) : _set(&set), _resting(resting) {
    Play(resting);
    // CrossFade ignores an unknown state, so an empty list here tells that it is missing.
    if (_playing.empty()) throw std::runtime_error("the figure has no such resting state");
}

void FigureAnimator::CrossFade(int32_t hash, float seconds, float normalizedTime) {
    const FigureState* state = _set->Find(hash);
    if (!state) return;
    if (seconds <= 0) _playing.clear();
    // Without a fade the weight starts at 1, which keeps Update from dividing by a fadeSeconds of
    // 0.
    Playing& next = _playing.emplace_back(
        Playing{state, state->dials, normalizedTime * state->motion->Seconds(), seconds > 0 ? 0.f : 1.f, seconds});
    for (const auto& [parameter, value] : _floats) state->TurnDial(next.dials, parameter, value);
}

void FigureAnimator::SetNormalizedTime(float time) {
    _playing.back().seconds = time * _playing.back().state->motion->Seconds();
}

void FigureAnimator::SetFloat(int32_t parameter, float value) {
    const auto found = std::ranges::find(_floats, parameter, &std::pair<int32_t, float>::first);
    (found == _floats.end() ? _floats.emplace_back() : *found) = {parameter, value};
    _playing.back().state->TurnDial(_playing.back().dials, parameter, value);
}

void FigureAnimator::Update(float seconds) {
    for (Playing& playing : _playing) {
        playing.seconds += seconds;
        if (playing.weight < 1) playing.weight = std::min(playing.weight + seconds / playing.fadeSeconds, 1.f);
    }
    const auto covering =
        std::find_if(_playing.rbegin(), _playing.rend(), [](const Playing& p) { return p.weight >= 1; });
    // base() - 1 is the newest state of full weight itself: of the weights 1, 1, 0.4 the first
    // goes. There is always one, as the list begins with a full weight from the constructor on.
    _playing.erase(_playing.begin(), covering.base() - 1);

    const FigureState& latest = *Latest().state;
    if (!latest.motion->Loops() && Latest().seconds >= latest.motion->Seconds() && latest.hash != _resting)
        CrossFade(_resting, RETURN_FADE_SECONDS);
}

Stance FigureAnimator::GetStance(const std::function<void(const Playing&, Stance&)>& adjust) const {
    Stance mixed;
    for (const Playing& playing : _playing) {
        Stance stance = playing.state->At(playing.seconds, playing.dials);
        if (adjust) adjust(playing, stance);
        // Softens both ends of the fade: a weight of 0.25 counts as about 0.16.
        const float share = glm::smoothstep(0.f, 1.f, playing.weight);
        mixed.MixIn(stance, share, share);
    }
    return mixed;
}

}  // namespace platform
