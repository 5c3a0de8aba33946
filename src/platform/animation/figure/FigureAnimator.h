#pragma once

#include "platform/animation/figure/MotionSet.h"

#include <functional>

namespace platform {

// Plays the states of a motion set and fades between them. One that doesn't loop leads back to the resting state.
// States are named by their FigureHash.
class FigureAnimator {
public:
    struct Playing {
        const FigureState* state;
        Motion::Dials dials;
        float seconds = 0;
        float weight = 1, fadeSeconds = 0;  // Over those that began earlier.
    };

    FigureAnimator(const MotionSet& set, int32_t resting);

    const Playing& Latest() const { return _playing.back(); }

    // An unknown state is ignored.
    void Play(int32_t state, float normalizedTime = 0) { CrossFade(state, 0, normalizedTime); }
    void CrossFade(int32_t state, float seconds, float normalizedTime = 0);
    void SetRestingState(int32_t state) { _resting = state; }
    void SetNormalizedTime(float time);  // Of the latest state: for one who keeps the clock himself.

    // Parameters turn the dials of the latest state; one that fades away stays as it was.
    void SetFloat(int32_t parameter, float value);

    void Update(float seconds);

    // `adjust` may change what each playing state contributes, before they are mixed.
    Stance GetStance(const std::function<void(const Playing&, Stance&)>& adjust = {}) const;

private:
    const MotionSet* _set;
    std::vector<Playing> _playing;  // Never empty; the oldest first.
    std::vector<std::pair<int32_t, float>> _floats;
    int32_t _resting;
};

}  // namespace platform
