#include "platform/animation/figure/FigureAnimator.h"
#include "platform/animation/figure/FootPlanter.h"

#include <gmock/gmock.h>

namespace platform {
namespace {

constexpr int32_t REST = FigureHash("Rest"), JUMP = FigureHash("Jump"), HEIGHT = FigureHash("Height");

MotionSet SmallMotionSet() {
    MotionSet set;
    set.Read("small", R"(
        motion rest 1 loop
          hips 0 0 1 0
        motion jump 2 dials lh
          hips 0 0 1 0 | 1 1l 1+1h 0 | 2 0 1 0
        motion march 1 gait 2
          footR 0 .1 0 .4 0 | .4 = 0 | .7 .1 .2 0 0
        state Rest rest
        state Jump jump mirrored blend Length l 0 10 blend Height h 2 4
        state March march)");
    return set;
}

TEST(FigureAnimator, AStateThatEndsLeadsBackToRest) {
    const MotionSet set = SmallMotionSet();
    FigureAnimator animator(set, REST);
    animator.CrossFade(JUMP, .12f);
    animator.Update(.2f);
    EXPECT_EQ(animator.Latest().state->hash, JUMP);
    animator.Update(2);
    EXPECT_EQ(animator.Latest().state->hash, REST);
}

TEST(FigureAnimator, ParametersBlendWithinTheirRanges) {
    const MotionSet set = SmallMotionSet();
    FigureAnimator animator(set, REST);
    animator.SetFloat(FigureHash("Length"), 50);
    animator.Play(JUMP, .5f);
    animator.SetFloat(HEIGHT, 3);
    EXPECT_EQ(animator.GetStance()[Stance::HIPS], glm::vec4(-1, 1.5f, 0, 0));
}

TEST(FigureMotion, APlantedFootOfAGaitStandsStillOnTheGround) {
    const MotionSet set = SmallMotionSet();
    for (const float time : {0.f, .13f, .4f}) {
        EXPECT_NEAR(set.Get("March").At(time, {})[Stance::FOOT_R].z + 2 * time, .4f, 1e-4);
        EXPECT_NEAR(set.Get("March").At(time + .5f, {})[Stance::FOOT_L].z + 2 * time, .4f, 1e-4);
    }
}

TEST(FigureMotion, MistakesAreToldWithTheirLine) {
    for (const char* line : {"hip 0 1", "hips 0 1x", "hips 1 0 | 0 0", "hips 0 1 2 3 4 5", "like b", "state A b",
                             "state A a q=1", "motion a 1", "motion b 0", "marks event"})
        EXPECT_THAT([&] { MotionSet().Read("file", std::string("motion a 1\n") + line); },
                    testing::ThrowsMessage<std::runtime_error>(testing::StartsWith("file:2: ")))
            << line;
}

TEST(FootPlanter, AFootStaysBehindUntilItMustStep) {
    FootPlanter planter;
    const auto rightFootAt = [&](float z) {
        Stance stance;
        planter.Plant(stance, {{0, 0, z}}, .02f);
        return glm::vec3(stance[Stance::FOOT_R]) + glm::vec3(0, 0, z);
    };
    rightFootAt(0);
    EXPECT_NEAR(rightFootAt(.1f).z, 0, 1e-5);
    EXPECT_GT(rightFootAt(.25f).y, 0);
    for (int i = 0; i < 20; ++i) rightFootAt(.25f);
    EXPECT_NEAR(rightFootAt(.25f).z, .25f, .02);
}

}  // namespace
}  // namespace platform
