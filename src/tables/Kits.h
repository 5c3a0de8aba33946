/*
 * Holds the table of kits, split into those a club has from the start and those it has to win. The
 * split is the only mark of an extra kit: a `Kit` itself doesn't tell which list it came from.
 */
#pragma once

#include "base/Describe.h"

#include <vector>

namespace tables {

struct Kit {
    int Id = 0;
    bool Visible = false;
    int Colors = 0;
    int Order = 0;
    std::vector<int> DefaultColor;
    std::string Name;

    void Describe(auto& d) {
        d("Id", Id)("Visible", Visible)("Colors", Colors)("Order", Order)("DefaultColor", DefaultColor)("Name", Name);
    }
};

struct PlayersKits {
    std::vector<Kit> BaseKits;   // Every club has them.
    std::vector<Kit> ExtraKits;  // These must be won.

    void Describe(auto& d) { d("BaseKits", BaseKits)("ExtraKits", ExtraKits); }
};

struct PlayerKitsParams {
    // The member bears its type's name, so the type is written with its namespace to keep the two
    // apart.
    tables::PlayersKits PlayersKits;

    const Kit* GetKit(int id) const;
    bool IsExtraKit(int id) const;

    void Describe(auto& d) { d("PlayersKits", PlayersKits); }
};

}  // namespace tables
