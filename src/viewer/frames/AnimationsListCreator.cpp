#include "viewer/frames/AnimationsListCreator.h"

namespace client {

std::array<std::pair<std::string_view, BlendTreeType>, 3> Names(BlendTreeType) {
    using enum BlendTreeType;
    return {{{"_0D", _0D}, {"_1D", _1D}, {"_2D", _2D}}};
}

std::array<std::pair<std::string_view, BoneTarget>, 10> Names(BoneTarget) {
    using enum BoneTarget;
    return {{{"Root", Root},
             {"Body", Body},
             {"LeftFoot", LeftFoot},
             {"RightFoot", RightFoot},
             {"LeftHand", LeftHand},
             {"RightHand", RightHand},
             {"LeftKnee", LeftKnee},
             {"RightKnee", RightKnee},
             {"Chest", Chest},
             {"Ball", Ball}}};
}

std::array<std::pair<std::string_view, LoopAnimation>, 6> Names(LoopAnimation) {
    using enum LoopAnimation;
    return {{{"IDLE", IDLE}, {"Run", Run}, {"Walk", Walk}, {"BallIdle", BallIdle}, {"GkIdle", GkIdle}, {"Self", Self}}};
}

void AnimationListData::Describe(Description& d) {
    d("AnimationName", AnimationName)("BoneTarget", BoneTarget)("BlendTreeType", BlendTreeType);
    d("TimeToEventNormalized", TimeToEventNormalized)("EndAnimation", EndAnimation);
    d("StartBallAnimationNormalizedTime", StartBallAnimationNormalizedTime);
    d("StopBallAnimationNormalizedTime", StopBallAnimationNormalizedTime);
    d("Parametr1", Parametr1)("Parametr2", Parametr2)("TableSize", TableSize)("Duration", Duration);
    d("FixAngleTable", FixAngleTable)("EndAngleTable", EndAngleTable)("EventCoordsTable", EventCoordsTable);
    d("StartBallCoordsTable", StartBallCoordsTable)("EndBallCoordsTable", EndBallCoordsTable);
}

}  // namespace client
