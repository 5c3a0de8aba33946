#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Component.h"

namespace client {

class BaseShirtItem;
class BaseTeam;
class FlagItem;
class TovikUIText;

// Who a side is: name, flag and kit.
class TeamBadge : public Component {
public:
    void Describe(Description& d) override;
    void Show(const BaseTeam& team);

private:
    Weak<TovikUIText> _teamName;
    Weak<FlagItem> _flag;
    Weak<BaseShirtItem> _shirt;
};

}  // namespace client
