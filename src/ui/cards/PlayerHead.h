#pragma once

#include "base/Namespaces.h"
#include "platform/ui/Image.h"

namespace vamra {
class Kicker;
}

namespace client {

// A footballer's head and neck. The template Portrait has one, "head", in a CropShirtItem, "shirt".
// Its parts are painted into one picture: a list of cards would else draw every pixel of them six times.
class PlayerHead : public Component {
public:
    void Setup(const vamra::Kicker& kicker);  // Not by his head parts alone: they must suit where he comes from.
};

}  // namespace client
