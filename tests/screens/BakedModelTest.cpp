/*
 * Reads the baked ground light of the land and expects no pixel to be zero.
 */
#include "screens/base/BakedModel.h"

#include <gtest/gtest.h>
#include <algorithm>

namespace client {

TEST(BakedModel, LightFallsOnAllOfTheLand) {
    const auto light = ReadGroundLight("base/land");
    ASSERT_TRUE(light);
    EXPECT_EQ(std::ranges::count(light->pixels, 0u), 0);
}

}  // namespace client
