#include "viewer/frames/AnimationsListCreator.h"

namespace client {

void AnimationListData::Describe(Description& d) {
    d.FIELDS(AnimationName, BoneTarget, BlendTreeType, TimeToEventNormalized, EndAnimation,
             StartBallAnimationNormalizedTime, StopBallAnimationNormalizedTime, Parametr1, Parametr2, TableSize,
             Duration, FixAngleTable, EndAngleTable, EventCoordsTable, StartBallCoordsTable, EndBallCoordsTable);
}

}  // namespace client
