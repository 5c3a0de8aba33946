#pragma once

#include "platform/scene/Object.h"

namespace platform {

// Cuts off what lies below its object: outside its rectangle, or, with `shape`, outside what its graphic covers.
// What is cut off takes no hits either. Switch it off to show everything.
class Mask : public Component {
public:
    void Describe(Description& d) override;  // "shape", "showGraphic"
    void OnEnable() override;
    void OnDisable() override;

    bool HasShape() const { return _shape; }
    bool ShowsGraphic() const { return _showGraphic; }  // Of a shape.

private:
    bool _shape = false, _showGraphic = true;
};

}  // namespace platform
