#pragma once

#include "platform/animation/figure/MotionSet.h"

#include <functional>

namespace platform {

// Plays the states of a motion set and fades between them. Every state can be reached from any other by the trigger of
// its name; one that doesn't loop leads back to the resting state. States are named by their FigureHash.
class FigureAnimator {
public:
    struct Playing {
        const FigureState* state;
        Motion::Dials dials;
        float seconds = 0;
        float weight = 1, fadeSeconds = 0;  // Over those that began earlier.
    };
    static constexpr float TRIGGER_FADE = .12f, RETURN_FADE = .22f;

    FigureAnimator(const MotionSet& set, int32_t resting);

    int32_t CurrentState() const { return _playing.front().state->hash; }
    int32_t NextState() const { return _playing.size() > 1 ? _playing.back().state->hash : 0; }  // 0: no fade runs.
    const Playing& Latest() const { return _playing.back(); }

    // An unknown state is ignored.
    void Play(int32_t state, float normalizedTime = 0) { CrossFade(state, 0, normalizedTime); }
    void CrossFade(int32_t state, float seconds, float normalizedTime = 0);
    void SetTrigger(int32_t state) { _trigger = state; }  // The next update takes it.
    void SetRestingState(int32_t state) { _resting = state; }
    void SetNormalizedTime(float time);  // Of the latest state: for one who keeps the clock himself.

    // Parameters turn the dials of the latest state; one that fades away stays as it was.
    float GetFloat(int32_t parameter) const;
    void SetFloat(int32_t parameter, float value);
    void SetFloat(int32_t parameter, float target, float dampSeconds, float elapsedSeconds);

    bool enabled = true;  // false: updates change nothing.
    void Update(float seconds);

    // `adjust` may change what each playing state contributes, before they are mixed.
    Stance GetStance(const std::function<void(const Playing&, Stance&)>& adjust = {}) const;

private:
    const MotionSet* _set;
    std::vector<Playing> _playing;  // Never empty; the oldest first.
    std::vector<std::pair<int32_t, float>> _floats;
    int32_t _resting, _trigger = 0;
};

}  // namespace platform
