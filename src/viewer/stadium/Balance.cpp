#include "viewer/stadium/Balance.h"

namespace client {

namespace {
constexpr float MOMENTUM_SECONDS = .16f, GREATEST_EFFORT = 5.5f;
// For each metre a second that he must gain or lose.
constexpr float LEAN_DEGREES = 4.6f, SINK_METRES = .026f, SHIFT_METRES = .022f, SPREAD_METRES = .045f,
                STRADDLE_METRES = .045f;
}  // namespace

void Balance::Update(glm::vec3 velocity, glm::vec3 intended, float seconds) {
    _momentum = glm::mix(velocity, _momentum, std::exp(-seconds / MOMENTUM_SECONDS));
    glm::vec3 push = intended - _momentum;
    if (const float strength = glm::length(push); strength > GREATEST_EFFORT) push *= GREATEST_EFFORT / strength;
    _effort.Pull(push - _effort.value, 22, .6f, seconds);
    _effort.Move(seconds);
}

void Balance::Apply(Stance& stance, glm::quat facing, float share, bool hasArmsFree) const {
    const glm::vec3 effort = glm::conjugate(facing) * _effort.value * share;
    const float braking = std::max(-effort.z, 0.f);
    stance[Stance::HIPS] += glm::vec4(effort * SHIFT_METRES - glm::vec3(0, glm::length(effort) * SINK_METRES, 0), 0);
    stance[Stance::LEAN] += glm::vec4(effort.z, 0, -effort.x, 0) * LEAN_DEGREES;
    stance[Stance::TWIST] +=
        glm::vec4(braking * .8f, 0, effort.x * .4f, 0) * LEAN_DEGREES;  // His chest stays over his feet.
    // His feet stand against the push, and to stop he plants one well ahead.
    stance[Stance::FOOT_R] += glm::vec4(glm::vec3(0, 0, braking * STRADDLE_METRES) - effort * SHIFT_METRES, 0);
    stance[Stance::FOOT_L] -= glm::vec4(effort * SHIFT_METRES, 0);
    if (!hasArmsFree) return;
    const float spread = std::min(braking + std::abs(effort.x), GREATEST_EFFORT) * SPREAD_METRES;
    for (const int hand : {Stance::HAND_R, Stance::HAND_L}) stance[hand] += glm::vec4(spread, spread * .4f, 0, 0);
}

}  // namespace client
