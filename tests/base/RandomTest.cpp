#include "base/Random.h"

#include <gtest/gtest.h>
#include <vector>

namespace base {

TEST(Random, PicksByWeight) {
    struct Item {
        char name;
        float weight;
    };
    const std::vector<Item> items = {{'a', 1}, {'b', 0}, {'c', 3}};
    double unit = 0;
    const RandomSource old = SetRandomSource([&] { return unit; });
    std::string picked;
    for (; unit < 1; unit += 0.125) picked += RandomByWeight(items, &Item::weight).name;
    SetRandomSource(old);
    EXPECT_EQ(picked, "aacccccc");
}

}  // namespace base
