#pragma once

#include "base/Describe.h"

#include <string>
#include <string_view>
#include <vector>

// The catalogue: what must be known of each clip to fit it to a moment of the match.
namespace client {

enum class BlendTreeType { _0D, _1D, _2D };
enum class BoneTarget { Root, Body, LeftFoot, RightFoot, LeftHand, RightHand, LeftKnee, RightKnee, Chest, Ball };
enum class LoopAnimation { IDLE, Run, Walk, BallIdle, GkIdle, Self };

struct AnimatorParametr {
    std::string Name;
    float min = 0, max = 1;
    void Describe(Description& d) { d.FIELDS(Name, min, max); }
};

// Of the ball's middle, from the footballer's place at that moment: x along his facing at the clip's start, y to his
// left, z the height above the grass.
struct TablePlace {
    float x = 0, y = 0, z = 0;
    void Describe(Description& d) { d.FIELDS(x, y, z); }
};

// One clip, measured over a grid of its parameters: element i + j * TableSize is for point i of the first and point j
// of the second.
struct AnimationListData {
    void Describe(Description& d);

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
    std::vector<TablePlace> EventCoordsTable, StartBallCoordsTable, EndBallCoordsTable;  // An empty table reads as 0.
    LoopAnimation EndAnimation = LoopAnimation::IDLE;
};

class AnimationsListCreator {
public:
    const std::vector<AnimationListData>& GetList() const { return _animationsList; }
    void AddData(AnimationListData entry) { _animationsList.push_back(std::move(entry)); }
    void Describe(Description& d) { d.FIELDS(_animationsList); }

private:
    std::vector<AnimationListData> _animationsList;
};

}  // namespace client
