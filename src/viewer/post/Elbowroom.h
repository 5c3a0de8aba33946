#pragma once

#include "viewer/frames/Frame3d.h"

namespace client {

// In the engine men run through each other. Here they swerve in good time, and stand side by side. Whoever plays the
// ball keeps his place, so it is done after the clips are placed.
void KeepApart(Frames3d& frames, FramesSegment stretch);

}  // namespace client
