#include "base/Files.h"

#include "base/Xml.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

namespace base {

TEST(Files, ReplacesAFileWholeAndForItsOwnerOnly) {
    const std::filesystem::path folder = testing::TempDir() + "files-test/new";
    std::filesystem::remove_all(folder.parent_path());
    EXPECT_FALSE(ReadFileIfThere(folder / "a"));
    ReplaceFile(folder / "a", "first");
    ReplaceFile(folder / "a", std::string("\0second", 7));
    EXPECT_EQ(ReadFile(folder / "a"), std::string("\0second", 7));
    struct stat status {};
    stat((folder / "a").c_str(), &status);
    EXPECT_EQ(status.st_mode & 0777, 0600u);

    // What can't be written is reported and leaves nothing behind.
    std::filesystem::create_directories(folder / "b/full");
    EXPECT_THROW(ReplaceFile(folder / "b", "x"), std::runtime_error);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 2);
    EXPECT_THROW(ReadFile(folder / "none"), std::runtime_error);
    std::filesystem::remove_all(folder.parent_path());
}

TEST(Files, NamesFromOutsideStayInTheirFolder) {
    for (const char* good : {"a", "group_B-2.json", ".hidden"}) EXPECT_TRUE(IsPlainFileName(good)) << good;
    for (const char* bad : {"", ".", "..", "a/b", "../a", "a..b", "ä", "a b"})
        EXPECT_FALSE(IsPlainFileName(bad)) << bad;
}

TEST(Xml, TellsLinesAndDrawsInNoOtherFile) {
    const XmlFile file("a.xml", "<!DOCTYPE a [<!ENTITY x SYSTEM 'file:///etc/passwd'>]>\n<a>\n&x;<b/></a>");
    EXPECT_STREQ(file.Root().text().get(), "\n&x;");
    EXPECT_EQ(file.Line(file.Root().child("b")), 3);
    try {
        XmlFile("a.xml", "<a>\n<b></a>");
        FAIL();
    } catch (const std::runtime_error& e) { EXPECT_TRUE(std::string(e.what()).starts_with("a.xml:2: ")) << e.what(); }
}

}  // namespace base
