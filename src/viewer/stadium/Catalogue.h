#pragma once

#include "platform/animation/figure/MotionSet.h"
#include "viewer/frames/CoreAnimationVamra.h"

namespace client {

// An entry for each of the footballer's states, its tables measured on the posed skeleton when it is first asked for.
const AnimationsListCreator& FootballerCatalogue();

// Where the ball's middle is when the state's bone touches it, in the figure's space; without such a bone, his hips.
glm::vec3 ContactPoint(const FigureState& state, const Stance& stance, const Pose& pose);

}  // namespace client
