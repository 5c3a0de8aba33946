/*
 * Keeps the list of kits to choose from, sorted by their Order. InitFromProfile fills it from the
 * table and the profile; later each opened pack reaches AddKits through an event, which extends
 * both the list and the profile. The list points to kits of the tables and is valid only as long
 * as they live.
 */
#include "model/KitManager.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"

namespace client {

namespace {
const tables::PlayerKitsParams& Kits() { return Game::Parameters().PlayerKitsParams; }
}  // namespace

void KitManager::InitFromProfile(const vamra::DetailedProfile& details) {
    _visibleKits.clear();
    for (const tables::Kit& kit : Kits().PlayersKits.BaseKits)
        if (kit.Visible) Add(&kit);
    for (const int id : details.extra_tshirts()) Add(Kits().GetKit(id));
    // Without this a second login would register the listener twice.
    EventManager::RemoveEventListeners(this);
    EventManager::AddEventListener(InGameEvent::ShopPackOpened, this, &KitManager::OnShopPackOpened);
}

bool KitManager::HasTernaryColor(int type) {
    const tables::Kit* kit = Kits().GetKit(type);
    return kit && kit->Colors > 2;
}

void KitManager::AddKits(const vamra::ShopPack& pack) {
    bool added = false;
    for (const int id : pack.tshirts()) {
        const tables::Kit* kit = Kits().GetKit(id);
        // Add comes last because it changes the list; its false for a kit already there also keeps
        // the id from entering the profile twice.
        if (!kit || !kit->Visible || !Add(kit)) continue;
        Game::DetailedProfile()->add_extra_tshirts(id);
        added = true;
    }
    if (added) EventManager::CallEvent(InGameEvent::VisibleKitsChanged);
    if (pack.has_actual_tshirt()) Game::State().Team().SetTshirt(pack.actual_tshirt());
}

bool KitManager::Add(const tables::Kit* kit) {
    if (!kit || std::ranges::count(_visibleKits, kit)) return false;
    // Equal orders keep their sequence of arrival: a new 2 among 1, 2, 5 goes right before the 5.
    _visibleKits.insert(std::ranges::upper_bound(_visibleKits, kit->Order, {}, &tables::Kit::Order), kit);
    return true;
}

void KitManager::OnShopPackOpened(const CallEventArgs& args) { AddKits(*args.Get<std::shared_ptr<vamra::ShopPack>>()); }

}  // namespace client
