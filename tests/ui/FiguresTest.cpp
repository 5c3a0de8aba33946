#include "ui/figures/FootballerBody.h"

#include "ui/figures/PlayerRenderer.h"

#include <gmock/gmock.h>
#include <team.pb.h>

namespace client {
namespace {

TEST(Footballer, NoMotionPutsHimIntoTheGround) {
    const FootballerBody& body = FootballerBody::Get();
    for (const FigureState& state : body.motions.States())
        for (const float turned : {0.f, 1.f}) {
            Motion::Dials dials = state.dials;
            for (const FigureState::Blend& blend : state.blends) dials[blend.dial] = turned;
            float lowest = 1;
            for (float time = 0; time < state.motion->Seconds(); time += .05f)
                for (const BonePlace& bone : state.At(time, dials).Solve(body.skeleton))
                    if (!(bone.position.y >= lowest)) lowest = bone.position.y;
            EXPECT_GT(lowest, -.06f) << state.name;
        }
}

TEST(Footballer, HisOriginChoosesHisBuildButNotInAMatch) {
    PlayerRenderer figure;
    vamra::Kicker kicker;
    kicker.set_race(static_cast<vamra::RaceType>(2));
    figure.UpdateAppearance(kicker);
    kicker.set_race(static_cast<vamra::RaceType>(5));
    figure.UpdateAppearanceInMatch(kicker);
    EXPECT_EQ(figure.BodyShapeWeight(1), 1);
    figure.UpdateAppearance(kicker);
    for (int shape = 0; shape < PlayerRenderer::BLEND_SHAPES_TOTAL; ++shape)
        EXPECT_EQ(figure.BodyShapeWeight(shape), 0);
}

}  // namespace
}  // namespace client
