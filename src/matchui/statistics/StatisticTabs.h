#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Component.h"

namespace client {

struct Frame2d;

// The header or a tab of the statistics window; all of them show the current match, the user's side on the left.
class StatisticPart : public Component {
public:
    virtual void Setup() = 0;  // At every opening.
    virtual void UpdateUI(int /*frameIndex*/, const Frame2d&) {}
};

int Percent(int part, int whole);  // Halves go to the even neighbour; 0 of nothing is 0.

}  // namespace client
