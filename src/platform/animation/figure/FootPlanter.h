#pragma once

#include "platform/animation/figure/Stance.h"

#include <optional>

namespace platform {

// Keeps a foot that is on the ground where it is while the figure moves, turns or changes its motion. When that would
// strain the leg, the foot takes a quick step.
class FootPlanter {
public:
    void Reset() { _feet = {}; }
    // `place`: the figure on level ground. With a `grip` below 1 the feet give way, as in a slide.
    void Plant(Stance& stance, const BonePlace& place, float seconds, float grip = 1);
    bool IsPlanted(BodySide side) const { return _feet[side].anchor.has_value(); }

private:
    struct Foot {
        std::optional<glm::vec3> anchor;
        glm::vec3 lag{0};  // From where the stance wants it to where it is.
        float step = 0;    // What is left of a step, from 1 to 0.
    };
    std::array<Foot, 2> _feet;
};

}  // namespace platform
