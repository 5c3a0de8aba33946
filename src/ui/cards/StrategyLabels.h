#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Component.h"

namespace vamra {
class Strategy;
}

namespace client {

class TovikUIText;

// How a side plays, in five labels: its scheme and the four choices of its strategy.
class StrategyLabels : public Component {
public:
    void Describe(Description& d) override;
    void Show(const std::string& scheme, const vamra::Strategy& strategy);
    void ShowUnknown();

private:
    Weak<TovikUIText> _formation, _tactics, _passes, _gameStyle, _pressing;
};

}  // namespace client
