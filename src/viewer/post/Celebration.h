#pragma once

#include "viewer/post/UnitMoment.h"

namespace client {

// In the engine a scorer runs off on his own. Here friends catch him up, and opponents make room, from the frame in
// which the ball is in until the cut. Does nothing in any other frame.
void GatherRoundScorer(Frames3d& frames, int frame, FramesSegment stretch);

}  // namespace client
