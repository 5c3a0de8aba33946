/*
 * Looks kits up by id, base kits before extra ones, so an id found in both lists counts as a base
 * kit.
 */
#include "tables/Kits.h"

#include "tables/Rows.h"

namespace tables {

const Kit* PlayerKitsParams::GetKit(int id) const {
    const Kit* kit = FindRow(PlayersKits.BaseKits, &Kit::Id, id);
    return kit ? kit : FindRow(PlayersKits.ExtraKits, &Kit::Id, id);
}

bool PlayerKitsParams::IsExtraKit(int id) const {
    return !FindRow(PlayersKits.BaseKits, &Kit::Id, id) && FindRow(PlayersKits.ExtraKits, &Kit::Id, id);
}

}  // namespace tables
