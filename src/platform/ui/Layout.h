#pragma once

#include "platform/ui/Geometry.h"

namespace platform {

// What a component would like for its object's size; below 0: no opinion.
struct LayoutSizes {
    float minimum = -1, preferred = -1, flexible = -1;
};

// Whoever has a say in an object's size. Of several on one object the highest priority that gives a value wins,
// among equals the largest value.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    // Widths are asked first; heights when the object has its final width.
    virtual LayoutSizes Sizes(Axis axis) const = 0;
    virtual int LayoutPriority() const { return 0; }
};

}  // namespace platform
