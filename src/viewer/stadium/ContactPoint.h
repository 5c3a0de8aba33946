#pragma once

#include "base/Namespaces.h"
#include "platform/animation/figure/MotionSet.h"

namespace client {

// Where the ball's middle is when the state's bone touches it, in the figure's space; without such a bone, his hips.
glm::vec3 ContactPoint(const FigureState& state, const Stance& stance, const Pose& pose);

}  // namespace client
