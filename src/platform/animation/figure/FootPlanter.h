#pragma once

#include "platform/animation/figure/Stance.h"

#include <optional>

namespace platform {

// Keeps a foot that is on the ground where it is while the figure moves, turns or changes its motion. When that would
// strain the leg, the foot takes a quick step.
class FootPlanter {
public:
    // `place`: the figure on level ground. The feet of one who slides or lies have no grip.
    void Plant(Stance& stance, const BonePlace& place, float seconds, bool slides = false);

private:
    struct Print {
        glm::vec3 place{0};
        float heading = 0;  // Degrees.
    };
    struct Foot {
        std::optional<Print> anchor;
        Print lag;       // From where the stance wants it to where it is.
        float step = 0;  // What is left of a step, from 1 to 0.
    };
    static void Hold(Foot& foot, const Print& wanted, bool otherIsDown);

    std::array<Foot, 2> _feet;
};

}  // namespace platform
