#include "app/services/TovikLogger.h"

#include "tests/app/TestGame.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::SizeIs;

namespace client {

TEST(TovikLogger, TellsWhatLedToAnException) {
    KeptLog told;
    TovikLogger logger;
    for (int i = 1; i <= 60; ++i) Log(LogLevel::Info, std::to_string(i));
    EXPECT_THAT(told, SizeIs(0));
    Log(LogLevel::Exception, "bad {0}");
    EXPECT_THAT(told, SizeIs(50));
    EXPECT_EQ(told.front(), "[Info] 12");
    EXPECT_EQ(told.back(), "[Exception] bad {0}");

    told.clear();
    Log(LogLevel::Exception, "again");
    TovikLogger::LogToConsoleEnabled = true;
    Log(LogLevel::Info, "for testers");
    TovikLogger::LogToConsoleEnabled = false;
    EXPECT_THAT(told, ElementsAre("[Exception] again", "[Info] for testers"));
}

TEST(TovikLogger, HandsLinesAndExceptionToTheReports) {
    struct KeptReports : ReportsSdk {
        void Log(const std::string& line) override { lines.push_back(line); }
        void Report(const std::string& exception) override { lines.push_back("reported: " + exception); }
        std::vector<std::string> lines;
    };
    const KeptLog told;
    const auto reports = std::make_shared<KeptReports>();
    TovikLogger logger;
    Log(LogLevel::Warning, "before the reports are ready");
    TovikLogger::Reports = reports;
    TovikLogger::IsVerbose = true;
    Log(LogLevel::Info, "told at once");
    Log(LogLevel::Exception, "bad {0}");
    TovikLogger::IsVerbose = false;
    EXPECT_THAT(reports->lines, ElementsAre("[Warning] before the reports are ready", "[Info] told at once",
                                            "[EXCEPTION] bad {0}", "reported: bad {0}"));
    EXPECT_THAT(told, SizeIs(3));
}

}  // namespace client
