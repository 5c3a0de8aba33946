/*
 * Shifts the feet of a stance so that they stay where they touched the ground. Plant compares the
 * wanted print with the anchor and adds the lag between them to the stance; Hold lets go of the
 * anchor under too much strain, and the lag then fades during a step.
 */
#include "platform/animation/figure/FootPlanter.h"

#include <algorithm>

namespace platform {

namespace {
constexpr float ON_THE_GROUND = .004f, SCRAPING = .02f, STEP_FROM = .16f, TORN_LOOSE_FROM = .34f;  // Metres.
constexpr float MOST_TWIST = 55;                                                                   // Degrees.
constexpr float STEP_SECONDS = .16f, STEP_HEIGHT = .06f, CATCH_UP_SECONDS = .05f;
}  // namespace

void FootPlanter::Plant(Stance& stance, const BonePlace& place, float seconds, bool slides) {
    const glm::vec3 ahead = place.rotation * glm::vec3(0, 0, 1);
    const float facing = glm::degrees(std::atan2(ahead.x, ahead.z));
    for (const BodySide side : {RIGHT_SIDE, LEFT_SIDE}) {
        Foot& foot = _feet[side];
        glm::vec4& target = stance[Stance::FOOT_R + int{side}];
        const Print wanted{place.position + place.rotation * glm::vec3(target.x, 0, target.z), facing};
        foot.step = std::max(foot.step - seconds / STEP_SECONDS, 0.f);
        const bool isDown = target.y < ON_THE_GROUND && foot.step == 0 && !slides;
        if (isDown && foot.anchor) {
            Hold(foot, wanted, _feet[1 - side].anchor.has_value());
        } else {
            // Decays alike at different frame rates: after 0.05 seconds about 37% of the lag is
            // left.
            const float kept = std::exp(-seconds / CATCH_UP_SECONDS);
            foot.lag = {foot.lag.place * kept, foot.lag.heading * kept};
            foot.anchor.reset();
            // What is left of the lag goes into the anchor, so the foot stays where it is shown
            // instead of jumping.
            if (isDown) foot.anchor = {wanted.place + foot.lag.place, wanted.heading + foot.lag.heading};
        }
        target += glm::vec4(glm::conjugate(place.rotation) * foot.lag.place, 0);
        stance[Stance::KNEES][side] += side == RIGHT_SIDE ? foot.lag.heading : -foot.lag.heading;
        if (!slides) target.y = foot.anchor ? 0 : std::max(target.y, SCRAPING);
        if (foot.step > 0) target.y += STEP_HEIGHT * std::sin(foot.step * glm::pi<float>());
    }
}

void FootPlanter::Hold(Foot& foot, const Print& wanted, bool otherIsDown) {
    foot.lag = {foot.anchor->place - wanted.place, std::remainder(foot.anchor->heading - wanted.heading, 360.f)};
    const float strain =
        std::max(glm::length(foot.lag.place) / TORN_LOOSE_FROM, std::abs(foot.lag.heading) / MOST_TWIST);
    if (strain > 1) foot.lag = {foot.lag.place / strain, foot.lag.heading / strain};
    // With the other foot down the limit is about 0.47, so a lag of 0.2 metres (0.59) starts a
    // step; with the other one raised, the foot holds up to 1.
    if (strain <= (otherIsDown ? STEP_FROM / TORN_LOOSE_FROM : 1)) return;
    foot.step = 1;
    foot.anchor.reset();
}

}  // namespace platform
