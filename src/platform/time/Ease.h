#pragma once

#include "base/Namespaces.h"

#include <string_view>
#include <vector>

namespace platform {

// How a change goes through its time: from 0 to 1 between 0 and 1, with a swing beyond where that is wanted.
// In templates a name such as "OutBack", or a curve of one's own: "0 0; 0.6 1.2; 1 1" (time and value).
class Ease {
public:
    enum Kind {
        LINEAR,
        IN_QUAD,
        OUT_QUAD,
        IN_OUT_QUAD,
        IN_CUBIC,
        OUT_CUBIC,
        IN_OUT_CUBIC,
        IN_QUART,
        OUT_QUART,
        IN_OUT_QUART,
        IN_SINE,
        OUT_SINE,
        IN_OUT_SINE,
        IN_BACK,
        OUT_BACK,
        IN_OUT_BACK,
        IN_ELASTIC,
        OUT_ELASTIC,
        IN_OUT_ELASTIC,
        IN_BOUNCE,
        OUT_BOUNCE,
        IN_OUT_BOUNCE,
    };
    struct Point {
        float time, value;
    };

    Ease(Kind kind = OUT_QUAD) : _kind(kind) {}
    explicit Ease(std::vector<Point> curve) : _curve(std::move(curve)) {}

    float At(float time) const;

private:
    Kind _kind = LINEAR;
    std::vector<Point> _curve;  // Smooth through its points; it counts if there are any.
};

bool FromText(std::string_view text, Ease& ease);

}  // namespace platform
