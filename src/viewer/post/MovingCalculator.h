#pragma once

#include "viewer/frames/Frame3d.h"

#include <algorithm>

namespace client {

// The speeds at which walking and running are animated, in metres a second.
struct MovingCalculator {
    static constexpr float V_WALKING = 1.6f, V_RUNNING_THRESHOLD = 3.3f, V_RUNNING_MAX = 8.8f;
    static constexpr float EPSILON = .0001f;  // Fewer frames or metres than this are none.

    // 0, or between the slowest and the fastest.
    static float GetRunningVelocity(float frames, float distance) {
        if (frames <= EPSILON || distance <= EPSILON) return 0;
        return std::clamp(distance / frames * FRAMES_PER_SECOND, V_WALKING, V_RUNNING_MAX);
    }
    static const char* GetStartMotionName(float velocity) { return velocity < V_RUNNING_THRESHOLD ? "Walk" : "Run"; }
};

}  // namespace client
