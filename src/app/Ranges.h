#pragma once

#include <algorithm>
#include <cmath>

namespace client {

// Where a value of one range lies in another; beyond its ends too.
inline float ConvertRange(float value, float min, float max, float newMin, float newMax) {
    return (value - min) / (max - min) * (newMax - newMin) + newMin;
}

// What a wide screen (16:9) and a narrow one (4:3) need, for all screens: `aspect` is the camera's width by its height.
inline float LerpByAspectRatio(float wide, float narrow, float aspect, float wideAspect = 16 / 9.f,
                               float narrowAspect = 4 / 3.f) {
    return std::lerp(wide, narrow, std::clamp((wideAspect - aspect) / (wideAspect - narrowAspect), 0.f, 1.f));
}

}  // namespace client
