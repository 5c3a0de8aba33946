#pragma once

#include "viewer/frames/AnimationsListCreator.h"

#include <glm/vec3.hpp>

#include <cstdint>

namespace client {

// The value that a placement asks for.
struct BlendParam {
    std::string Name;
    float Value = 0;
};
using BlendParams = std::vector<BlendParam>;

// An entry of the catalogue as its placements share it. It keeps nothing of them.
class CoreAnimationVamra {
public:
    struct Measures {
        float Duration = 0, TimeToEvent = 0;  // Seconds.
        float FixAngle = 0, EndAngle = 0;
        glm::vec3 BoneTargetEventCoords{0}, StartBallCoords{0}, EndBallCoords{0};
    };

    explicit CoreAnimationVamra(AnimationListData entry);

    // Between the grid's points. Values are limited to their range; a parameter that isn't named is 0.
    Measures At(const BlendParams& values = {}) const;

    const AnimationListData& Data() const { return _data; }
    const std::string& Name() const { return _data.AnimationName; }
    int32_t HashName() const { return _hashName; }  // As the figure knows its state.
    LoopAnimation EndAnimation() const { return _data.EndAnimation; }
    int32_t EndAnimationHash() const;

private:
    AnimationListData _data;
    int32_t _hashName;
};

}  // namespace client
