#pragma once

#include "base/Weak.h"
#include "protocol/Fwd.h"

#include <vector>

namespace tables {
struct Kit;
}

namespace client {

struct CallEventArgs;

// The designs from which the player may choose his club's kit: the common ones, and those that packs have brought.
class KitManager : public Target {
public:
    void InitFromProfile(const vamra::DetailedProfile& details);

    const std::vector<const tables::Kit*>& VisibleKits() const { return _visibleKits; }  // In the order of showing.
    static bool HasTernaryColor(int type);

    void AddKits(const vamra::ShopPack& pack);  // And puts on the one that the server has put on.

private:
    bool Add(const tables::Kit* kit);
    void OnShopPackOpened(const CallEventArgs& args);

    std::vector<const tables::Kit*> _visibleKits;
};

}  // namespace client
