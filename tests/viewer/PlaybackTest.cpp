#include "engine/core/TimeRecord.h"
#include "viewer/playback/GameEventObserver.h"
#include "viewer/playback/TimeController.h"
#include "viewer/post/PostProcessor2d.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using engine::GameEventType;
using engine::TimeNumber;
using testing::ElementsAre;

TEST(TimeControllerTest, EachTimeTriggersOnceAndTheNextLosesNothing) {
    std::string heard;
    TimeController clock(
        10, [&] { heard += "statistics "; }, [&] { heard += "end "; });
    clock.Update(1);
    clock.Initialize(901, 5);
    clock.Update(12.34f);
    EXPECT_THAT((std::array{clock.Frame(), clock.NextFrame()}), ElementsAre(123, 124));
    EXPECT_NEAR(clock.FrameBias(), .4, 1e-4);

    clock.Update(200);
    clock.RewindOn(10);
    clock.Skip();
    clock.Update(1);
    EXPECT_EQ(heard, "statistics end ");

    clock.Initialize(1801, 5);
    EXPECT_EQ(clock.Frame(), 900);
    clock.Update(86);
    EXPECT_EQ(heard, "statistics end statistics ");
}

class RecordTest : public testing::Test {
protected:
    void Begin(TimeNumber time, int frames) {
        record.emplace(engine::GenerationParameters{.TimeNumber = time}, nullptr);
        for (int i = 0; i < frames; ++i) record->Frames.push_back(std::make_shared<engine::Frame>());
    }
    void Add(int frame, GameEventType type, std::shared_ptr<const engine::GameEventParams> params = nullptr) {
        record->Frames.at(frame)->GameEvents.push_back(std::make_shared<engine::GameEvent>(frame, type, params));
    }
    std::vector<Frame2d> Process(PostProcessor2d::Occasion occasion = {}) {
        return PostProcessor2d(timings, 10).PostProcess(*record, occasion);
    }

    std::optional<engine::TimeRecord> record;
    ViewerTimings timings = ViewerTimings::Load();
};

TEST_F(RecordTest, AFramesEventsAreHeardEachTimeItIsReached) {
    Begin(TimeNumber::FIRST_TIME, 7);
    Add(5, GameEventType::GOAL);
    GameEventObserver observer;
    Target listener;
    int goals = 0;
    observer.Of(GameEventType::GOAL).Do(&listener, [&](const engine::AbstractGameEvent&) { ++goals; });
    for (const int frame : {5, 5, 6, 5}) observer.Update(*record->Frames[frame], frame);
    EXPECT_EQ(goals, 2);
}

TEST_F(RecordTest, TheClockStopsAtFullTimeAndPlayEndsWithTheWhistle) {
    Begin(TimeNumber::SECOND_TIME, 60);
    record->incSlowmodeCount();
    record->addCompensateMinutes();
    record->Frames[20]->currentGameSeconds = 5400;
    record->Frames[21]->currentGameSeconds = 5401;
    Add(10, GameEventType::START_TIME);
    Add(40, GameEventType::END_TIME);
    const auto frames = Process({.isLastTime = true});
    EXPECT_EQ(frames[20].AdditionalTime, 0);
    EXPECT_EQ(std::pair(frames[21].CurrentTime, frames[21].AdditionalTime), std::pair(5400, 60));
    for (const int frame : {9, 10, 40, 41}) EXPECT_EQ(frames[frame].IsPlayableFrame, frame == 10 || frame == 40);
    EXPECT_EQ(std::get<std::string>(frames[10].Events.at(0).Data), "SECOND_TIME");
    EXPECT_EQ(std::get<std::string>(frames[59].Events.at(0).Data), "end_match");
    EXPECT_EQ(frames[59].Events[0].Progress, 1);
}

TEST_F(RecordTest, AGoalIsTheUsersOnEitherSide) {
    Begin(TimeNumber::FIRST_TIME, 50);
    Add(10, GameEventType::GOAL, std::make_shared<engine::TeamEventParams>(0, engine::TeamType::GUEST, false));
    EXPECT_FALSE(std::get<bool>(Process({engine::TeamType::HOME})[10].Events.at(0).Data));
    EXPECT_TRUE(std::get<bool>(Process({engine::TeamType::GUEST})[10].Events.at(0).Data));
    EXPECT_GT(Process()[20].WatchersSpeed, 1);
}

TEST_F(RecordTest, APictureMeltsIntoTheOneAfterTheCutButTheEndOfAHalfStays) {
    Begin(TimeNumber::FIRST_TIME, 50);
    for (const int frame : {19, 20, 49}) Add(frame, GameEventType::FADE_IN);
    Add(21, GameEventType::FADE_OUT);
    const auto frames = Process();
    EXPECT_FALSE(frames[19].IsFadeIn);
    EXPECT_THAT((std::array{frames[20].FadeAlpha, frames[21].FadeAlpha}), ElementsAre(1, 1));
    EXPECT_THAT((std::array{frames[26].FadeAlpha, frames[49].FadeAlpha}), ElementsAre(0, 0));
}

}  // namespace
}  // namespace client
