#include "platform/animation/figure/FootPlanter.h"

#include <algorithm>

namespace platform {

namespace {
constexpr float ON_THE_GROUND = .004f, SCRAPING = .02f, STEP_FROM = .16f, TORN_LOOSE_FROM = .34f;  // Metres.
constexpr float STEP_SECONDS = .16f, STEP_HEIGHT = .06f, CATCH_UP_SECONDS = .05f;
}  // namespace

void FootPlanter::Plant(Stance& stance, const BonePlace& place, float seconds, float grip) {
    for (const BodySide side : {RIGHT_SIDE, LEFT_SIDE}) {
        Foot& foot = _feet[side];
        glm::vec4& target = stance[Stance::FOOT_R + int{side}];
        const glm::vec3 wanted = place.position + place.rotation * glm::vec3(target.x, 0, target.z);
        foot.step = std::max(foot.step - seconds / STEP_SECONDS, 0.f);
        const bool isDown = target.y < ON_THE_GROUND && foot.step == 0 && grip >= 1;
        if (isDown && foot.anchor) {
            const glm::vec3 lag = *foot.anchor - wanted;
            const float strain = glm::length(lag);
            foot.lag = strain > TORN_LOOSE_FROM ? lag * (TORN_LOOSE_FROM / strain) : lag;
            if (strain > (_feet[1 - side].anchor ? STEP_FROM : TORN_LOOSE_FROM)) foot.step = 1, foot.anchor.reset();
        } else {
            foot.lag *= std::exp(-seconds / CATCH_UP_SECONDS);
            foot.anchor = isDown ? std::optional(wanted + foot.lag) : std::nullopt;
        }
        target += glm::vec4(glm::conjugate(place.rotation) * foot.lag, 0);
        target.y = foot.anchor ? 0 : grip < 1 ? target.y : std::max(target.y, SCRAPING);
        if (foot.step > 0) target.y += STEP_HEIGHT * (.3f + .7f * std::sin(foot.step * glm::pi<float>()));
    }
}

}  // namespace platform
