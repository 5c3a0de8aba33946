#include "base/Hash.h"

#include "base/Random.h"

#include <gtest/gtest.h>
#include <cmath>

namespace base {

TEST(Hash, KnownValues) {
    EXPECT_EQ(Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Sha256(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(FromHex("00fF"), std::string("\0\xFF", 2));
    EXPECT_FALSE(FromHex("0g") || FromHex("0"));
}

TEST(Hash, Base64BothWays) {
    const struct {
        const char *data, *text;
    } cases[] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF?", "+/8/"}};
    for (const auto& [data, text] : cases) {
        EXPECT_EQ(ToBase64(data), text);
        EXPECT_EQ(FromBase64(text), data);
    }
    for (const char* bad : {"Zg=", "Z===", "Zg==Zg==", "Zm 9", "Zm9v\n"}) EXPECT_FALSE(FromBase64(bad)) << bad;
}

TEST(Random, StaysInBoundsAndCanBeReplaced) {
    double next = 0;
    const auto former = SetRandomSource([&next] { return next; });
    EXPECT_EQ(RandomInteger(5, 9), 5);
    next = std::nextafter(1.0, 0.0);
    EXPECT_EQ(RandomInteger(5, 9), 8);
    EXPECT_EQ(RandomInteger(INT32_MIN, INT32_MAX), INT32_MAX - 1);
    EXPECT_EQ(RandomInteger(3, 3), 3);
    next = 0.5;
    EXPECT_EQ(RandomNumber(-1, 3), 1);
    SetRandomSource(former);
    for (int i = 0; i < 1000; ++i) EXPECT_TRUE(RandomUnit() >= 0 && RandomUnit() < 1);
}

}  // namespace base
