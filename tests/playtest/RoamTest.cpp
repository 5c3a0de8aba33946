#include "playtest/Roam.h"

#include "model/GameState.h"
#include "platform/scene/Template.h"
#include "platform/ui/Selectable.h"
#include "ui/windows/WindowsManager.h"

#include <gmock/gmock.h>
#include <vamra.pb.h>

using testing::Contains;
using testing::HasSubstr;

namespace client::playtest {
namespace {

// Over the whole game, so that it is all that the roamer can reach.
Object& Plant(const std::string& content) {
    Templates templates([&content](const std::string&) {
        return R"(<object name="planted" at="stretch"><Image color="black"/>)" + content + "</object>";
    });
    return templates.Make("planted", Game::WindowsManager().PersistentCanvas());
}

TEST(Roam, FindsFaultsThatArePutInOnPurpose) {
    Stage stage({});
    Object& planted = Plant(R"(
        <object name="dead" position="-600 0"><Image color="red"/><Button/></object>
        <object name="throwing" position="-400 0"><Image color="red"/><Button/></object>
        <object name="cheating" position="-200 0"><Image color="red"/><Button/></object>
        <object name="keyless" size="400 50" position="0 300"><TovikUIText key="no_such_key"/></object>
        <object name="valueless" size="400 50" position="0 200"><TovikUIText text="Level {0}"/></object>
        <object name="under" size="400 50" position="0 -200"><TovikUIText text="Below the other"/></object>
        <object name="over" size="400 50" position="20 -205"><TovikUIText text="Above the other"/></object>
        <object name="window" size="60 50" position="0 -300"><Mask/>
          <object name="long" at="left" size="400 50"><TovikUIText text="Far too long for this"/></object>
        </object>
        <object name="blank" position="400 0"><Image/></object>)");
    planted.Find("throwing")->Get<Button>()->OnClick.Do(&planted, [] { throw std::runtime_error("on purpose"); });
    planted.Find("cheating")->Get<Button>()->OnClick.Do(&planted, [] { Game::ClubInfo().set_money(1); });

    const RoamReport report = Roam(stage, 1, 30);
    for (const char* problem : {"dead leads nowhere", "on purpose", "differ in MONEY", "has no text for its key",
                                "unfilled placeholder", "lies over", "is cut off", "blank has no picture"})
        EXPECT_THAT(report.problems, Contains(HasSubstr(problem)));
}

TEST(Roam, GivesUpWhereNothingLeadsOn) {
    Stage stage({});
    Plant("");
    const RoamReport report = Roam(stage, 1, 100);
    EXPECT_THAT(report.problems, Contains(HasSubstr("nothing leads on")));
    EXPECT_LT(report.presses, 100);
}

TEST(Roam, PlaysTheSameAgainWithTheSameSeed) {
    const auto log = [] {
        Stage stage({.seed = 5});
        Roam(stage, 5, 120);
        return std::pair(stage.Seconds(), stage.game.Club().dice());
    };
    EXPECT_EQ(log(), log());
}

}  // namespace
}  // namespace client::playtest
