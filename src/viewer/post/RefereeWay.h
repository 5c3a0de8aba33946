#pragma once

#include "viewer/frames/Frame3d.h"

namespace client {

// The engine's referee follows play, and runs through whoever has the ball. Here he keeps clear of it, of a shot's way
// and of a scorer who celebrates; afterwards he is back on his track. Done before the clips are placed, as some lead
// him elsewhere.
void KeepRefereeClear(Frames3d& frames, FramesSegment stretch);

}  // namespace client
