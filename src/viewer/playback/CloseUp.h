#pragma once

#include "viewer/playback/MasterPuppeteer.h"

namespace client {

// Where a close-up of him looks, as an angle on the pitch, until the next cut: at his face or a little from aside, and
// past those around him.
float DirectionOfCloseUp(const Playhead& at, const engine::Footballer* footballer);

bool IsCovered(const Frame3d& frame, const engine::Footballer* footballer, float direction);  // By another man.

}  // namespace client
