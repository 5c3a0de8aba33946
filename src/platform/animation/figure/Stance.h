#pragma once

#include "platform/animation/figure/Skeleton.h"

namespace platform {

// Where a figure wants its hips, feet and hands; knees, elbows, spine and collar bones follow from that. Two stances
// can be mixed, which poses cannot. content/figures/README.md tells what each channel's four numbers mean.
struct Stance {
    enum Channel {
        HIPS,
        LEAN,
        FOOT_R,
        FOOT_L,
        KNEES,
        TWIST,
        LOOK,
        HAND_R,
        HAND_L,
        ELBOWS,
        PROP,
        PALM,
        MOUTH,
        TURN,
        COUNT
    };
    static constexpr Channel FIRST_OF_UPPER_BODY = TWIST;

    Stance();  // Upright, at ease.
    glm::vec4& operator[](int channel) { return values[static_cast<size_t>(channel)]; }
    const glm::vec4& operator[](int channel) const { return values[static_cast<size_t>(channel)]; }

    Stance Mirrored() const;
    static glm::vec4 Mirrored(int channel, glm::vec4 value);  // Right and left limbs are not swapped here.
    void MixIn(const Stance& other, float lowerBody, float upperBody);

    Pose Solve(const Skeleton& skeleton) const;
    glm::vec3 PropPosition(const Pose& pose) const;  // Of what it carries.

    std::array<glm::vec4, COUNT> values{};
};

}  // namespace platform
