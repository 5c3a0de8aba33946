#include "base/Content.h"
#include "base/Files.h"
#include "tools/match-lab/Check.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace lab {
namespace {

using testing::HasSubstr;

TEST(MatchLab, ReportsEveryMistakeWithItsLine) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("lab" + std::to_string(getpid()));
    const auto write = [&](const char* file, const std::string& text) {
        base::ReplaceFile(folder / file, text, base::Outlives::PROCESS);
    };
    write("config.xml", "<Config/>");
    write("triggers.xml", R"(<Triggers>
        <Trigger Name="Start" Mult="Faulty" NextTrigger="Nowhere"/>
        <Trigger Name="Shot" Mult="Missing" Wieght="1"/>
        <Trigger Name="Out" Weight="$Luck"/>
    </Triggers>)");
    write("scripts/Faulty.txt", "Slep(1)\nSleep(1\nCreateCircle(Ball, 0, 0, 1)\nPutUnitsTo(Spot, Referee)\n");
    write("scripts/Unused.txt", "Sleep(1)\n");

    EXPECT_THAT(FindMistakes(folder),
                testing::ElementsAre(HasSubstr("triggers.xml:2: no trigger at the top is called Nowhere"),
                                     HasSubstr("triggers.xml:3: no script is called Missing"),
                                     HasSubstr("triggers.xml:3: unknown attribute Wieght"),
                                     HasSubstr("triggers.xml:4: Unknown variable Luck"),
                                     HasSubstr("Faulty.txt:1: unknown command"), HasSubstr("Faulty.txt:2: \")\""),
                                     HasSubstr("Faulty.txt:3: BALL is a fixed word"), HasSubstr("Faulty.txt:4: Spot"),
                                     HasSubstr("Unused.txt:1: no trigger starts it"), HasSubstr("config.xml:1")));
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace lab
