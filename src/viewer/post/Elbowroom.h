#pragma once

#include "viewer/frames/Frame3d.h"

namespace client {

// In the engine men run through each other. Here they swerve in good time, stand side by side, and are out of the way
// of a ball that is not theirs. Whoever plays it keeps his place, so it is done after the clips are placed.
void KeepApart(Frames3d& frames, FramesSegment stretch);

}  // namespace client
