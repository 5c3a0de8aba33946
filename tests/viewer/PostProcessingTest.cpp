#include "match/TimeGeneration.h"
#include "viewer/post/PostProcessor3d.h"
#include "viewer/stadium/Catalogue.h"

#include <gmock/gmock.h>

#include <set>

namespace client {
namespace {

using engine::InstantUnitState;
using glm::vec2;
using glm::vec3;

AnimationListData Entry(std::string name, float seconds, float event = 0, TablePlace contact = {.2f, 0, BALL_HEIGHT}) {
    AnimationListData entry;
    entry.AnimationName = std::move(name);
    entry.Duration = {seconds};
    entry.TimeToEventNormalized = event;
    entry.EventCoordsTable = {contact};
    return entry;
}

// One man and the ball, in one stretch of 60 frames.
class PostProcessingTest : public testing::Test {
protected:
    PostProcessingTest() {
        for (int frame = 0; frame < 60; ++frame) {
            source.push_back(std::make_shared<engine::Frame>());
            source.back()->FootballersInfo.Add(&man, {{}, InstantUnitState::STAND, 1, {40, 0}});
        }
        for (const char* name : {"Stand Idle", "Walk", "Run", "Idle Ins", "Turning Stand"})
            catalogue.AddData(Entry(name, .4f));
        for (const char* name : {"Shot", "Head Kick", "Penalty"}) catalogue.AddData(Entry(name, 2, .25f));
        catalogue.AddData(Entry("Handling Ball", .6f, .5f, {.3f, 0, 1.45f}));
    }
    engine::UnitInfo& Man(int frame) {
        return const_cast<engine::UnitInfo&>(*source.at(frame)->FootballersInfo.Find(&man));
    }
    void Ball(const std::function<vec3(float)>& way) {
        for (size_t frame = 0; frame < source.size(); ++frame)
            for (size_t i = 0; i < 3; ++i) {
                const vec3 place = way(static_cast<float>(frame) + (static_cast<float>(i) - 2) / 3);
                source[frame]->ballCoords = source[frame]->additionalBallCoords[i] = {place.x, place.y, place.z};
            }
    }
    void Process() {
        std::vector<Frame2d> flat(source.begin(), source.end());
        flat.front().IsFadeOut = flat.back().IsFadeIn = true;
        PostProcessor3d processor(catalogue, MatchEngine());
        frames = processor.PostProcess(std::move(flat), 0);
        asked = processor.MissingNames();
    }
    const UnitInfo3d& Track(int frame) { return *GetUnitInfo(frames, frame, &man); }

    engine::Footballer man;
    AnimationsListCreator catalogue;
    std::vector<std::shared_ptr<engine::Frame>> source;
    Frames3d frames;
    std::vector<std::string> asked;
};

TEST(CatalogueTest, TablesAreReadBetweenTheirPoints) {
    AnimationListData entry = Entry("Dive", 0);
    entry.BlendTreeType = BlendTreeType::_2D;
    entry.Parametr1 = {"Length", 0, 10};
    entry.Parametr2 = {"Height", 1, 2};
    entry.TableSize = 2;
    entry.Duration = {1, 2, 3, 4};
    entry.EndAngleTable = {170, -170, 170, -170};
    entry.EventCoordsTable.clear();
    const CoreAnimationVamra core(entry);
    EXPECT_FLOAT_EQ(core.At({{"Length", 20}, {"Height", 1}}).Duration, 2);
    EXPECT_FLOAT_EQ(core.At({{"Length", 5}, {"Height", 1.5f}}).Duration, 2.5f);
    EXPECT_FLOAT_EQ(core.At({{"Length", 5}}).EndAngle, 180);
}

TEST(AnimationBuilderTest, EveryVariantInTheCatalogueIsDrawnButNoneTwiceRunning) {
    AnimationsListCreator catalogue;
    for (const char* name : {"Roar 0", "Roar 1", "Roar 2", "Roar Loudly 0"}) catalogue.AddData(Entry(name, 1));
    AnimationBuilder builder(catalogue);
    std::set<std::string> drawn;
    for (std::string latest, next; drawn.size() < 3; latest = next) {
        EXPECT_NE(next = builder.DrawVariant("Roar"), latest);
        drawn.insert(next);
    }
    EXPECT_THAT(drawn, testing::ElementsAre("Roar 0", "Roar 1", "Roar 2"));
    EXPECT_EQ(builder.DrawVariant("Roar Loudly"), "Roar Loudly 0");
}

TEST_F(PostProcessingTest, AKicksContactFallsOnItsFrameEvenJustAfterACut) {
    Ball([](float time) { return vec3(std::max(time - 2, 0.f) * 2, std::max(time - 2, 0.f) * 2, 0); });
    Man(2).State = InstantUnitState::SHOT;
    Process();
    EXPECT_THAT(asked, testing::Contains("Shot 45 Left Stand Low"));
    EXPECT_FLOAT_EQ(Track(2).Animation->GetNormalizedTime(2), .25f);
    EXPECT_EQ(Track(2).Animation->StartTime(), 0);
}

TEST_F(PostProcessingTest, ALaterClipEndsTheOneBefore) {
    Man(12).State = Man(20).State = InstantUnitState::SHOT;
    Process();
    EXPECT_EQ(std::pair(Track(14).Animation->StartTime(), Track(14).Animation->EndTime()), std::pair(7.f, 18.f));
    EXPECT_EQ(Track(18).Animation->EventTime(), 20);
}

TEST_F(PostProcessingTest, AHighBallFliesToTheChestWithoutAJump) {
    Ball([](float time) {
        return time > 20 ? vec3(0, time - 20, 0) / 4.f : vec3(20 - time, 0, time * (21.5f - time) / 20);
    });
    Man(20).State = InstantUnitState::TRY_HANDLE_BALL;
    Process();
    EXPECT_THAT(asked, testing::Contains("Handling Ball Chest"));
    EXPECT_LT(glm::distance(frames[20].BallCoords3d, Track(20).Animation->BoneTargetEventCoords()), 1e-3);
    for (int frame = 0; frame < 30; ++frame)
        EXPECT_LT(glm::distance(BallBetween(frames[frame], frames[frame + 1], .999f), frames[frame + 1].BallCoords3d),
                  .02);
}

TEST_F(PostProcessingTest, TheBallRollsToTheFootThatTakesItRoundTheKeeper) {
    catalogue.AddData(Entry("One On One Attacker Win", .8f, .4f, {.3f, .2f, BALL_HEIGHT}));
    Ball([](float time) { return vec3(std::min(time, 26.f) / 2, std::clamp(time - 20, 0.f, 6.f) / 2, 0); });
    for (int frame = 0; frame < 60; ++frame) Man(frame).Coords = {frame / 2. - .7, 0};
    Man(20).State = InstantUnitState::ONE_ON_ONE_ATTACKER_WIN;
    Process();
    const auto step = [this](int at) { return glm::distance(frames[at].BallCoords3d, frames[at + 1].BallCoords3d); };
    EXPECT_LT(glm::distance(frames[19].BallCoords3d, Track(19).Animation->BoneTargetEventCoords()), 1e-3);
    EXPECT_GT(step(19), step(22));
    EXPECT_LT(glm::distance(frames[26].BallCoords3d, frames[26].BallCoords2d), 1e-3);
}

TEST_F(PostProcessingTest, APassSlowsDownEvenlyAndArrivesInTime) {
    Ball([](float time) { return vec3(20 * (1 - std::pow(.78f, std::clamp(time - 10, 0.f, 10.f))), 0, 0); });
    for (const auto& frame : source) frame->FootballerWithBall = &man;
    Process();
    const auto step = [this](int at) { return glm::distance(frames[at].BallCoords3d, frames[at + 1].BallCoords3d); };
    EXPECT_LT(step(10), 2.5f);
    EXPECT_GT(step(19), step(10) * .45f);
    for (const int touch : {10, 20})
        EXPECT_LT(glm::distance(frames[touch].BallCoords3d, frames[touch].BallCoords2d), 1e-3);
}

TEST_F(PostProcessingTest, AKeeperKicksABallThatHeHasNotHeld) {
    catalogue = FootballerCatalogue();
    Ball([](float time) { return vec3(44 - std::abs(time - 30) * 1.2f, 0, 0); });
    for (int frame = 0; frame < 60; ++frame) Man(frame).Coords = {44, 0};
    Man(30).State = InstantUnitState::PASS_FROM_HAND;
    Process();
    EXPECT_THAT(Track(30).Animation->Name(), testing::StartsWith("Pass"));
}

TEST_F(PostProcessingTest, APenaltysTakerRunsUpAndGoesOnFromThere) {
    Ball([](float time) { return vec3(34 + std::max(time - 30, 0.f), 0, 0); });
    for (int frame = 0; frame < 60; ++frame) Man(frame).Coords = {33.5, .3};
    Man(30).State = InstantUnitState::PANENKA_SHOT;
    Process();
    EXPECT_LT(glm::distance(Track(0).Coords, vec2(34 - 3.56f, 1.49f)), 1e-4);
    EXPECT_LT(glm::distance(Track(30).Coords, vec2(34, .4f)), 1e-4);
    EXPECT_LT(glm::distance(Track(59).Coords, Track(42).Coords), 1e-4);
}

TEST_F(PostProcessingTest, TheRefereeShowsARedCardToTheMansFace) {
    catalogue.AddData(Entry("Referee Show Card", 2, .3f));
    for (int frame = 0; frame < 60; ++frame) Man(frame).Coords = {15, 0};
    source[40]->refereeInfo.State = InstantUnitState::GIVE_YELLOW_CARD;
    const engine::FootballerPtr sentOff(engine::FootballerPtr(), &man);
    source[40]->GameEvents.push_back(std::make_shared<engine::GameEvent>(
        40, engine::GameEventType::RED_CARD,
        std::make_shared<engine::FootballerEventParams>(0, engine::TeamType::HOME, false, sentOff)));
    Process();
    const UnitInfo3d& referee = *GetUnitInfo(frames, 46, RefereePlayer());
    const auto& clip = dynamic_cast<const RefereeAnimationVamra&>(*referee.Animation);
    EXPECT_TRUE(clip.IsRedCardAtFrame(46, 0) && !clip.IsYellowCardAtFrame(46, 0));
    EXPECT_NEAR(glm::distance(referee.Coords, Track(46).Coords), 2, .01);
    EXPECT_EQ(GetUnitInfo(frames, 10, RefereePlayer())->Coords, vec2(0));
}

TEST_F(PostProcessingTest, AKeeperGoesDownWhenAShotPassesHimFromCloseBy) {
    catalogue.AddData(Entry("One On One Gk Miss", 1.4f, .15f));
    const engine::Footballer keeper;
    for (int frame = 0; frame < 60; ++frame)
        source[frame]->FootballersInfo.Add(&keeper, {{frame < 30 ? 10. : 2.5, 2}, InstantUnitState::GK_PREPARE, 1, {}});
    Man(10).State = Man(45).State = InstantUnitState::SHOT;
    Process();
    EXPECT_EQ(GetUnitInfo(frames, 11, &keeper)->Deed(), nullptr);
    ASSERT_NE(GetUnitInfo(frames, 46, &keeper)->Deed(), nullptr);
    EXPECT_EQ(GetUnitInfo(frames, 46, &keeper)->Deed()->Name(), "One On One Gk Miss");
}

TEST_F(PostProcessingTest, TheRefereeMakesWayForADribbler) {
    for (int frame = 0; frame < 60; ++frame) {
        source[frame]->isMatchRunning = true;
        Man(frame).Coords = {.5 * (frame - 20), 0};
    }
    Ball([](float time) { return vec3(.5f * (time - 20) + .4f, 0, 0); });
    Process();
    const auto referee = [this](int frame) { return GetUnitInfo(frames, frame, RefereePlayer())->Coords; };
    for (int frame = 0; frame < 60; ++frame) EXPECT_GT(glm::distance(referee(frame), Track(frame).Coords), 2) << frame;
    EXPECT_LT(glm::length(referee(59)), 1);
}

TEST_F(PostProcessingTest, AGoalGoesInBesideTheKeeperButHeStaysWhereHeCatchesTheBall) {
    catalogue = FootballerCatalogue();
    const engine::Footballer keeper;
    for (int frame = 0; frame < 60; ++frame) {
        const auto state = frame == 30 ? InstantUnitState::GK_JUMP : InstantUnitState::GK_PREPARE;
        source[frame]->FootballersInfo.Add(&keeper, {{43, 1}, state, 1, {}});
    }
    Ball([](float time) { return vec3(std::clamp(43 + (time - 32) * 3, 20.f, 46.f), 1, 1); });
    Process();
    EXPECT_GT(std::abs(GetUnitInfo(frames, 32, &keeper)->Coords.y - 1), .8);
    for (int frame = 32; frame < 60; ++frame) source[frame]->FootballerWithBall = &keeper;
    Process();
    EXPECT_EQ(GetUnitInfo(frames, 32, &keeper)->Coords.y, 1);
}

TEST_F(PostProcessingTest, ARunnerSwervesRoundAManInHisWay) {
    const engine::Footballer other;
    for (int frame = 0; frame < 60; ++frame) {
        source[frame]->FootballersInfo.Add(&other, {{20, 20}, InstantUnitState::STAND, 1, {}});
        Man(frame).Coords = {20 + .6 * (frame - 30), 20};
    }
    Process();
    EXPECT_GT(glm::distance(Track(30).Coords, GetUnitInfo(frames, 30, &other)->Coords), .55);
    EXPECT_EQ(Track(40).Coords, vec2(26, 20));
}

TEST_F(PostProcessingTest, AWayIsCutWhereItStartsBendsSharplyAndStops) {
    vec2 place(5);
    for (int frame = 0; frame < 60; ++frame) {
        Man(frame).Coords = {place.x, place.y};
        if (frame >= 10 && frame < 40) place += Direction(frame < 20 ? 0 : frame < 30 ? 50 : 110) * .5f;
    }
    Process();
    const auto points = FindNodalPoints({frames, &man, 0, {0, 59}}, {0}, {59}, LoopAnimation::IDLE);
    std::vector<std::pair<float, UnitMovingState>> found;
    for (const KeyPoint& point : points) found.emplace_back(point.TimeInFrames, point.MovingState);
    using enum UnitMovingState;
    EXPECT_EQ(found, (decltype(found){{10, START_MOVE}, {30, MOVE}, {40, STOP_MOVE}}));

    EXPECT_EQ(Track(10).Animation->Name(), "Run");
    EXPECT_EQ(Track(39).Animation->Name(), "Stand Idle");
    EXPECT_EQ(Track(41).Animation->Name(), "Turning Stand");
    EXPECT_NEAR(Track(15).Velocity, 5, 1e-3);
    EXPECT_NEAR(Track(21).ViewAngle, 28, 1e-3);  // He leans into the gentle bend by 14 degrees a frame.
    EXPECT_NEAR(Track(59).ViewAngle, GetAngleNorm(place, {40, 0}), 1e-3);
}

TEST_F(PostProcessingTest, OneWhoTracksTheBallFacesItOnHisWay) {
    Ball([](float) { return vec3(0, 1000, 0); });
    for (int frame = 0; frame < 60; ++frame) {
        Man(frame).Coords = {frame * .3 - 9, 10};
        Man(frame).State = frame < 30 ? InstantUnitState::RUN_STRAFE_FOR_BALL : InstantUnitState::RUN_STRAIGHT;
    }
    Process();
    EXPECT_NEAR(DeltaAngle(Track(15).MoveAngle, Track(15).ViewAngle), 90, 1);
    EXPECT_NEAR(Track(50).ViewAngle, 0, 1);
}

TEST_F(PostProcessingTest, APassIsAimedAtItsReceiverFromTheStartAndStoppedWithHisFoot) {
    catalogue = FootballerCatalogue();
    Ball([](float time) { return vec3(10 + std::clamp(time - 15, 0.f, 5.f) * 2, std::clamp(time - 19, 0.f, 1.f), 0); });
    for (int frame = 0; frame < 60; ++frame) {
        source[frame]->isMatchRunning = true;
        Man(frame).Coords = {20, 1};
    }
    Process();
    EXPECT_THAT(Track(20).Animation->Name(), testing::StartsWith("Handling"));
    for (int frame = 15; frame <= 20; ++frame) EXPECT_NEAR(frames[frame].BallCoords3d.y, (frame - 15) / 5., 1e-3);
}

TEST_F(PostProcessingTest, AFootThatGetsToADribblersBallMeetsIt) {
    catalogue = FootballerCatalogue();
    const engine::Footballer other;
    Ball([](float time) { return vec3(time * .7f + .3f, 10, 0); });
    for (int frame = 0; frame < 60; ++frame) {
        const auto state = frame == 32 ? InstantUnitState::TRY_HANDLE_BALL : InstantUnitState::RUN_STRAIGHT;
        source[frame]->FootballersInfo.Add(&other, {{23, 26.6 - frame * .5}, state, 1, {}});
        source[frame]->FootballerWithBall = &man;
        Man(frame).Coords = {frame * .7, 10};
    }
    Process();
    const UnitInfo3d& rival = *GetUnitInfo(frames, 32, &other);
    EXPECT_LT(glm::distance(frames[32].BallCoords3d, rival.Animation->BoneTargetEventCoords()), 1e-3);
}

TEST_F(PostProcessingTest, ABystanderStepsAsideForABallThatWouldHitHim) {
    for (int frame = 0; frame < 60; ++frame) Man(frame).Coords = {10, 0};
    for (const float height : {1.f, 3.f}) {
        Ball([height](float time) { return vec3(10 + (time - 30.5f) * 2, .1f, height); });
        Process();
        EXPECT_NEAR(Track(30).Coords.y, height < 2 ? -.4 : 0, .07);
        EXPECT_EQ(Track(40).Coords, vec2(10, 0));
    }
}

TEST_F(PostProcessingTest, APushIsGivenAtArmsLengthAndTheKickerIsBackInTime) {
    catalogue = FootballerCatalogue();
    engine::Footballer other;
    Ball([](float time) { return time < 30 ? vec3(40 - time, 10, 2) : vec3(10, 10 + std::max(time - 39, 0.f), 0); });
    for (int frame = 0; frame < 60; ++frame) {
        const auto state = frame == 30 ? InstantUnitState::STRUGGLE_FOUL_VIOLATOR : InstantUnitState::STAND;
        source[frame]->FootballersInfo.Add(&other, {{8.3, 10.4}, state, 1, {}});
        source[frame]->isMatchRunning = frame < 30 || frame >= 39;
        source[frame]->FootballerWithBall = &man;
        Man(frame).Coords = {10, 10};
    }
    Man(30).State = InstantUnitState::STRUGGLE_FOUL_SUFFERER;
    Man(39).State = InstantUnitState::PASS;
    Process();
    EXPECT_NEAR(glm::distance(Track(30).Coords, GetUnitInfo(frames, 30, &other)->Coords), .68, .01);
    EXPECT_GT(Track(34).Coords.x, 10.5);
    EXPECT_EQ(Track(39).Coords, vec2(10, 10));
}

}  // namespace
}  // namespace client
