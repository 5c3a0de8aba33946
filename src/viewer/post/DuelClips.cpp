#include "viewer/post/AnimationAdder.h"
#include "viewer/post/Detours.h"

// Tackles and struggles. The engine only brings the two men near each other; their clips are made for each other, so
// the one who acts is led to where he can reach the other, or the ball.
namespace client {

namespace {
constexpr float BALL_IN_THE_AIR = 1.2f;  // Metres.

// He is turned against a ball that comes down to him; with one at his feet he goes his way.
float FacingInStruggle(const UnitMoment& at) {
    if (at.Height() > BALL_IN_THE_AIR) return at.BallDir(-1) + 180;
    return at.IsStill(-2, 0) ? at.SightDir(-1) : at.MoveDir();
}

// It comes from behind or from the side: from the front the two would end up in each other's arms.
float DirectionOfPush(const UnitMoment& violator, const UnitMoment& sufferer) {
    const float most = sufferer.Height() > BALL_IN_THE_AIR ? 60 : 100;
    return MoveTowardsAngle(FacingInStruggle(sufferer), GetAngleNorm(violator.EnginePlace(-2), sufferer.Place()), most);
}

// As near to that direction as he can go down without lying in a goal's netting, or across its post.
float ClearOfNets(glm::vec2 place, float direction) {
    constexpr float ARM = .7f;  // Metres.
    const auto isClear = [place](float angle) {
        return std::ranges::none_of(std::array{1.f, 1.7f, 2.4f}, [&](float way) {
            const glm::vec2 reached = glm::abs(place + Direction(angle) * way);
            return reached.x > Pitch::GOAL_LINE - ARM && std::abs(reached.y - Pitch::POST) < ARM;
        });
    };
    for (const float aside : {0.f, 20.f, -20.f, 40.f, -40.f, 60.f, -60.f, 80.f, -80.f})
        if (isClear(direction + aside)) return direction + aside;
    return direction;
}

const char* SideOfFailedTackle(float turn) { return std::abs(turn) >= 135 ? "Front" : turn < 0 ? "Back" : "Left"; }
}  // namespace

AnimationPtr AnimationAdder::GetTacklingSuccessDefenderAnimation(At at) {
    constexpr auto NAME = "Tackling Success Defender Front";
    const int start = -std::max(Ceil(_animationBuilder.Find(NAME)->At().TimeToEvent * FRAMES_PER_SECOND), 1);
    const float angle = at.IsStill(start, 0) ? at.DirToBall(0, -2) : GetAngleNorm(at.Place(start), at.Place());
    Ball(at).CorrectBallRollingFromTo(at.frame, at.Number(4));
    return Build(NAME, at, -1, angle);
}

AnimationPtr AnimationAdder::GetTacklingSuccessAttackerAnimation(At at) {
    return Build("Tackling Success Attacker Front", at, 0, at.BallDir(-1));
}

AnimationPtr AnimationAdder::GetTacklingFailDefenderAnimation(At at) {
    const float lunge = at.DirToBall(-1, 0);
    const std::string side = SideOfFailedTackle(DeltaAngle(at.BallDir(-1), lunge));
    return Build("Tackling Fail Defender " + side, at, 0, lunge);
}

AnimationPtr AnimationAdder::GetTacklingFailAttackerAnimation(At at) {
    const float play = Vec2Equals(at.BallPlace(-1), at.BallPlace()) ? at.BallDir() : at.BallDir(-1);
    const std::string side = SideOfFailedTackle(DeltaAngle(play, GetAngleNorm(at.Place(), at.NearestOther())));
    return Build("Tackling Fail Attacker " + side, at, 0, play);
}

// His boot meets the other's shin, and he slides on behind the falling man. Head-on that one would land on him.
AnimationPtr AnimationAdder::GetTacklingFoulDefenderAnimation(At at) {
    constexpr float LEG = .55f, SLIDE = .6f, MOST_ACROSS = 115;
    constexpr int FRAMES_DOWN = 14;
    const float play = at.BallDir(-1), turn = DeltaAngle(play, at.DirToBall(-1, 0));
    const std::string side = std::abs(turn) > 135 ? "Back" : turn < -45 ? "Right" : turn > 45 ? "Left" : "Front";
    float lunge = play + turn;
    if (const auto victim = at.FindOther(State::TACKLING_FOUL_ATTACKER)) {
        lunge = MoveTowardsAngle(play, GetAngleNorm(at.Place(-2), victim->Place()), MOST_ACROSS);
        ArriveAt(at.Later(-2), victim->Place() - Direction(lunge) * (LEG + SLIDE * (1 + SLIDING_DECAY)));
        SlideOn(at.Later(-2), Direction(lunge) * SLIDE, FRAMES_DOWN);
    }
    return InPlace(Build("Tackling Foul Defender " + side, at, 0, lunge));
}

// His pace carries him on a little, and he lies where he has fallen.
AnimationPtr AnimationAdder::GetTacklingFoulAttackerAnimation(At at) {
    constexpr int FRAMES_DOWN = 24;
    const float play = at.BallDir(-1), turn = DeltaAngle(play, GetAngleNorm(at.BallPlace(), at.NearestOther()));
    const std::string side = std::abs(turn) <= 45 || std::abs(turn) >= 135 ? "Back" : turn < 0 ? "Right" : "Left";
    const float fall = ClearOfNets(at.Place(), play);
    SlideOn(at, Direction(fall) * std::clamp(at.StepLength(-1) * .8f, .3f, .5f), FRAMES_DOWN);
    return InPlace(Build("Tackling Foul Attacker " + side, at, 0, fall));
}

// The engine has him right under the ball even when the other wins it: then he goes up beside that one.
AnimationPtr AnimationAdder::GetStruggleAttackerAnimation(At at) {
    constexpr float SHOULDER_TO_SHOULDER = .62f;
    const engine::Footballer* winner = FrameAt(at.frames, at.frame).FrameSource->FootballerWithBall;
    if (winner != at.footballer && GetUnitInfo(at.frames, at.frame, winner)) {
        const float approach = GetAngleNorm(at.Of(winner).EnginePlace(0), at.BallPlace());
        const float aside = std::copysign(80.f, DeltaAngle(approach, at.BallDir() + 180));
        ArriveAt(at.Later(-2), at.BallPlace() + Direction(approach + aside) * SHOULDER_TO_SHOULDER);
        StayFor(at.Later(-2), 6);
    }
    return InPlace(Build("Struggle Attacker", at, -1, FacingInStruggle(at)));
}

AnimationPtr AnimationAdder::GetStruggleFoulSuffererAnimation(At at) {
    constexpr float STAGGER = .34f;
    constexpr int FRAMES_STAGGERING = 5;
    const float facing = FacingInStruggle(at);
    const auto violator = at.FindOther(State::STRUGGLE_FOUL_VIOLATOR);
    const float push = violator ? DeltaAngle(facing, DirectionOfPush(*violator, at)) : 0;
    SlideOn(at, Direction(facing + push) * STAGGER, FRAMES_STAGGERING);
    return InPlace(Build("Struggle Foul Sufferer", at, -1, facing, {{"Height", at.Height()}, {"PushAngle", push}}));
}

AnimationPtr AnimationAdder::GetStruggleFoulViolatorAnimation(At at) {
    constexpr float ARMS_LENGTH = .68f;
    constexpr int FRAMES_TO_RECOVER = 6;
    float push = FacingInStruggle(at);
    if (const auto sufferer = at.FindOther(State::STRUGGLE_FOUL_SUFFERER)) {
        push = DirectionOfPush(at, *sufferer);
        ArriveAt(at, sufferer->Place() - Direction(push) * ARMS_LENGTH);
        StayFor(at, FRAMES_TO_RECOVER);
    }
    return InPlace(Build("Struggle Foul Violator", at, -1, push, {{"Height", at.Height()}}));
}

AnimationPtr AnimationAdder::GetPainAnimation(At at) {
    const AnimationVamra* fall = GetPrevAnimation(at.frame, at.frames, at.footballer);
    if (!fall) return nullptr;
    StayUntilCut(at);
    return InPlace(Build("Pain", at, 0, fall->EndPoint.ViewAngle));
}

}  // namespace client
