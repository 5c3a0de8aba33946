#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Component.h"

namespace vamra {
class OpponentShortInfo;
}

namespace client {

class BaseShirtItem;
class FlagItem;
class StrategyLabels;
class TovikUIText;

// Who an opponent is and how he plays.
class OpponentInfoItem : public Component {
public:
    void Describe(Description& d) override;
    void Init(const vamra::OpponentShortInfo& info);

private:
    Weak<TovikUIText> _teamName, _allianceName;
    Weak<FlagItem> _teamFlag;
    Weak<BaseShirtItem> _shirtItem;
    Weak<StrategyLabels> _strategy;
};

}  // namespace client
