/*
 * Checks that a club plays by its group's tables: the source here empties resourcePacks and leaves
 * other keys to the common tables, so the same purchase succeeds without a group and is refused
 * within one.
 */
#include "base/Content.h"
#include "protocol/Values.h"
#include "tests/server/Player.h"

TEST_F(GameTest, AClubPlaysByTheTablesOfItsGroup) {
    game->groupTables = [](const std::string&) -> tables::TableSource {
        return [common = tables::TablesIn(base::ContentPath("tables"))](const std::string& key) {
            return key == "resourcePacks" ? "{}" : common(key);
        };
    };
    Player player(*game);
    player.Profile();
    for (const bool inGroup : {false, true}) {
        game->Change(player, [&](server::Request& request) { request.details.set_ab_group(inGroup ? "b" : ""); });
        player.Ask("buy_resource_pack", protocol::Int32(1));
        EXPECT_EQ(player.code, inGroup ? int{common::INVALID_REQUEST} : 0);
    }
}
