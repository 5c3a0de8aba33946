/*
 * Checks the pool of reusable objects and the lookup of assets in a local game that has not logged
 * in. The pool test packs a template for its own component and follows two rows through Push, Pop
 * and a reinit.
 */
#include "app/assets/AssetsManager.h"
#include "app/assets/GObjectPoolManager.h"
#include "platform/assets/Bundle.h"
#include "rig/LocalGame.h"

#include <gmock/gmock.h>

namespace client {
namespace {

// The count is still 0 on a freshly made row and 1 once the pool has handed it out again.
struct PooledRow : Component, IPoolObject {
    PrefabNames Group() const override { return PrefabNames::TaskRow; }
    void Create() override { ++reuses; }
    int reuses = 0;
};
const Registered<PooledRow> registeredPooledRow("PooledRow");

TEST(Pool, GivesBackTheOldestAndTakesNothingTwice) {
    LocalGame game({.logIn = false});
    const Bundle rows("rows", Bundle::Pack({{"templates/TaskRow.xml", R"(<object name="row"><PooledRow/></object>)"}}));
    GObjectPoolManager& pool = *Game::GOPool;
    Object& list = Game::World().Root().AddChild("list");
    const Weak first = pool.PopOrCreate<PooledRow>(PrefabNames::TaskRow, list);
    const Weak second = pool.PopOrCreate<PooledRow>(PrefabNames::TaskRow, list);
    // Set so that the check for a scale of 1 below proves that a reused row is reset.
    first->Transform().SetLocalScale(vec3(2));
    EXPECT_TRUE(pool.Push(*first) && pool.Push(*second));
    EXPECT_FALSE(pool.Push(*first));
    EXPECT_TRUE(list.Children().empty());

    EXPECT_EQ(pool.PopOrCreate<PooledRow>(PrefabNames::TaskRow, list), first.Get());
    EXPECT_TRUE(first->IsEnabled() && first->reuses == 1 && first->Transform().LocalScale() == vec3(1));

    pool.Push(*first);
    // The second row also lies in the pool, but its count is 0, so the condition has to pass it
    // over.
    EXPECT_EQ(pool.Pop<PooledRow>([](PooledRow& row) { return row.reuses > 0; }), first.Get());
    first->GObject().SetParent(list, Object::Keep::STORED_VALUES);

    // The reinit empties the pool. The first row hangs in the list and lives on; the second was
    // still pooled and goes.
    Game::OnReinit();
    game.Settle();
    EXPECT_TRUE(first && !second && !pool.Contains(PrefabNames::TaskRow));
}

TEST(AssetsManager, NoNameLeadsOutOfItsFolder) {
    LocalGame game({.logIn = false});
    EXPECT_TRUE(Game::AssetsManager().GetText(ResourceNames::Parameters, "packs.json"));
    EXPECT_FALSE(Game::AssetsManager().GetText(ResourceNames::Parameters, "../tables/packs.json"));
}

}  // namespace
}  // namespace client
