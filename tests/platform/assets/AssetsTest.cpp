#include "platform/assets/Assets.h"
#include "platform/assets/Bundle.h"

#include "base/Log.h"

#include <gtest/gtest.h>

namespace platform {

TEST(Assets, ABundlesFilesGoFirstWhileItLives) {
    EXPECT_FALSE(ReadAsset("test/a.txt"));
    const unsigned before = AssetsVersion();
    {
        const Bundle first("first", Bundle::Pack({{"test/a.txt", "one"}, {"test/empty", ""}}));
        const Bundle second("second", Bundle::Pack({{"test/a.txt", "two"}, {"test/b.txt", std::string(100000, 'b')}}));
        EXPECT_NE(AssetsVersion(), before);
        EXPECT_EQ(ReadAsset("test/a.txt"), "one");
        EXPECT_EQ(ReadAsset("test/empty"), "");
        EXPECT_EQ(ReadAsset("test/b.txt")->size(), 100000u);
        EXPECT_FALSE(ReadAsset("test"));
    }
    EXPECT_FALSE(ReadAsset("test/a.txt"));
}

TEST(Assets, TemplatesAreFoundByTheirFilesName) {
    EXPECT_THROW(ContentTemplates().Get("AssetsTestBox"), std::runtime_error);
    const Bundle bundle("b", Bundle::Pack({{"templates/deep/AssetsTestBox.xml", "<object name='box'/>"}}));
    EXPECT_EQ(ContentTemplates().Get("AssetsTestBox").name, "box");
}

TEST(Assets, TwoTemplatesOfOneNameAreAnError) {
    const Bundle bundle("b",
                        Bundle::Pack({{"templates/a/Twin.xml", "<object/>"}, {"templates/b/Twin.xml", "<object/>"}}));
    std::string errors;
    const LogSink former = SetLogSink([&errors](LogLevel level, std::string_view text) {
        if (level == LogLevel::Error) errors += text;
    });
    ContentTemplates();
    SetLogSink(former);
    EXPECT_EQ(errors, "two templates of one name: templates/a/Twin.xml and templates/b/Twin.xml");
}

TEST(Bundle, PackedAgainItIsTheSameAndDamageIsTold) {
    const std::map<std::string, std::string> files{{"a", "some text, some text, some text"}, {"b/c", "2"}};
    std::string bytes = Bundle::Pack(files);
    EXPECT_EQ(bytes, Bundle::Pack(files));
    EXPECT_THROW(Bundle("cut", bytes.substr(0, bytes.size() / 2)), std::runtime_error);
    EXPECT_THROW(Bundle("none", "text"), std::runtime_error);
    EXPECT_THROW(Bundle("none", ""), std::runtime_error);
    bytes[35] ^= 1;  // Within the first file's content.
    const Bundle damaged("damaged", bytes);
    EXPECT_THROW(damaged.Read("a"), std::runtime_error);
}

}  // namespace platform
