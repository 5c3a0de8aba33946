#pragma once

#include "base/Namespaces.h"

#include <glm/vec3.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The catalogue: what must be known of each clip to fit it to a moment of the match.
namespace client {

// Of the names of clips and of their parameters.
constexpr int32_t AnimatorHash(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
    return static_cast<int32_t>(hash);
}

enum class BlendTreeType { _0D, _1D, _2D };
enum class BoneTarget { Root, Body, LeftFoot, RightFoot, LeftHand, RightHand, LeftKnee, RightKnee, Chest, Ball };
enum class LoopAnimation { IDLE, Run, Walk, BallIdle, GkIdle, Self };

struct AnimatorParametr {
    std::string Name;
    float min = 0, max = 1;
};

// The value that a placement asks for.
struct BlendParam {
    std::string Name;
    float Value = 0;
};
using BlendParams = std::vector<BlendParam>;

// One clip, measured over a grid of its parameters: element i + j * TableSize is for point i of the first and point j
// of the second. Places are where the ball's middle is, from the footballer's place at that moment: x along his facing
// at the clip's start, y to his left, z the height above the grass.
struct AnimationListData {
    std::string AnimationName;
    client::BoneTarget BoneTarget = client::BoneTarget::Root;
    client::BlendTreeType BlendTreeType = client::BlendTreeType::_0D;
    float TimeToEventNormalized = 0;
    float StartBallAnimationNormalizedTime = 0, StopBallAnimationNormalizedTime = 0;  // He holds the ball in between.
    AnimatorParametr Parametr1, Parametr2;
    int TableSize = 1;
    std::vector<float> Duration;       // Seconds.
    std::vector<float> FixAngleTable;  // A placement's angle less this is his facing at the start.
    std::vector<float> EndAngleTable;  // How far he has turned at the end, to the left.
    std::vector<glm::vec3> EventCoordsTable, StartBallCoordsTable, EndBallCoordsTable;  // An empty table reads as 0.
    LoopAnimation EndAnimation = LoopAnimation::IDLE;
};

class AnimationsListCreator {
public:
    const std::vector<AnimationListData>& GetList() const { return _animationsList; }
    const AnimationListData* GetData(std::string_view name) const;  // nullptr: there is none.
    void AddData(AnimationListData entry) { _animationsList.push_back(std::move(entry)); }

private:
    std::vector<AnimationListData> _animationsList;
};

// An entry as its placements share it. It keeps nothing of them.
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
    int32_t HashName() const { return _hashName; }
    LoopAnimation EndAnimation() const { return _data.EndAnimation; }
    int32_t EndAnimationHash() const;

private:
    AnimationListData _data;
    int32_t _hashName;
};

}  // namespace client
