#include "platform/storage/Preferences.h"

#include "base/Files.h"
#include "base/Log.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>

namespace platform {

class PreferencesTest : public testing::Test {
protected:
    PreferencesTest() { std::filesystem::remove_all(folder); }
    ~PreferencesTest() override { std::filesystem::remove_all(folder); }
    const std::filesystem::path folder = testing::TempDir() + "preferences-test-" + std::to_string(getpid());
    const std::filesystem::path file = folder / "preferences.json";
};

TEST_F(PreferencesTest, AKilledProcessLosesNone) {
    const pid_t child = fork();
    if (child == 0) {
        Preferences preferences(file);
        for (int i = 1; i <= 100; ++i) preferences.SetInt("count", i);
        preferences.SetText("name", "Zoë \"1\"\n");
        raise(SIGKILL);
    }
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));

    Preferences preferences(file);
    EXPECT_EQ(preferences.GetInt("count"), 100);
    EXPECT_EQ(preferences.GetText("name"), "Zoë \"1\"\n");
    struct stat mode {};
    stat(file.c_str(), &mode);
    EXPECT_EQ(mode.st_mode & 0777, 0600u);
}

TEST_F(PreferencesTest, ReadsNumbersAndTextsForEachOther) {
    Preferences preferences(file);
    EXPECT_EQ(preferences.GetInt("cups", -1), -1);
    preferences.SetInt("cups", 0);
    preferences.SetText("rank", "12");
    preferences.SetText("word", "x");
    EXPECT_TRUE(preferences.Has("cups"));
    EXPECT_EQ(preferences.GetText("cups", "none"), "0");
    EXPECT_EQ(preferences.GetInt("rank"), 12);
    EXPECT_EQ(preferences.GetInt("word", 7), 7);
    preferences.Remove("rank");
    EXPECT_FALSE(Preferences(file).Has("rank"));
    preferences.RemoveAll();
    EXPECT_FALSE(Preferences(file).Has("cups"));
}

TEST_F(PreferencesTest, ADamagedFileIsReportedAndKept) {
    std::string log;
    const auto former = SetLogSink([&log](LogLevel, std::string_view text) { log += text; });
    ReplaceFile(file, "{\"a\": \"1\",");
    Preferences preferences(file);
    SetLogSink(former);
    EXPECT_NE(log.find("preferences.json:1: no valid JSON here"), log.npos) << log;
    EXPECT_FALSE(preferences.Has("a"));
    EXPECT_EQ(ReadFile(file.string() + ".damaged"), "{\"a\": \"1\",");
}

TEST_F(PreferencesTest, WhatCannotBeReadJustNowStaysForTheNextTime) {
    std::filesystem::create_directories(file);
    Preferences(file).SetInt("cups", 3);
    EXPECT_TRUE(is_directory(file));
    EXPECT_FALSE(std::filesystem::exists(file.string() + ".copy"));
}

TEST_F(PreferencesTest, ADamagedFileIsMendedFromItsCopy) {
    Preferences(file).SetInt("cups", 3);
    ReplaceFile(file, "");
    EXPECT_EQ(Preferences(file).GetInt("cups"), 3);
    EXPECT_EQ(Preferences(file).GetInt("cups"), 3);
}

}  // namespace platform
