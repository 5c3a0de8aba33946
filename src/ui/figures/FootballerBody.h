#pragma once

#include "platform/animation/figure/MotionSet.h"

namespace client {

// The skeleton and the motions that all footballers share, from content/figures. Read once, and never changed.
struct FootballerBody {
    static const FootballerBody& Get();

    platform::Skeleton skeleton;
    platform::MotionSet motions;
};

}  // namespace client
