#pragma once

#include "platform/ui/Image.h"

#include <span>

namespace platform {
class Toggle;
}

namespace client {

// A flat kit of two pictures, or three with a VIP decor. Fewer than two colours throw std::runtime_error.
class FootballerForm : public Component {
public:
    void Describe(Description& d) override;

    bool isVIPForm() const { return VIPDecor.Get() != nullptr; }
    void SetColors(std::span<const Color> colors);
    void SetColors(std::span<Toggle* const> toggles);  // Of the first image inside each.

private:
    Weak<Image> Shirt, Decor, VIPDecor;
};

}  // namespace client
