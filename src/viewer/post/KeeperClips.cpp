#include "viewer/post/AnimationAdder.h"
#include "viewer/post/Detours.h"

// The goalkeeper's clips, and those of the man who is alone before him.
namespace client {

namespace {
bool IsToTheRight(float facing, float direction) { return DeltaAngle(facing, direction) < 0; }

// A keeper dives along his goal line, wherever the shot comes from.
bool DivesToTheRight(float facing, float towardsBall) {
    return IsToTheRight(facing, std::copysign(std::clamp(std::abs(towardsBall), 70.f, 105.f), towardsBall));
}

// The last frame, up to six back, in which the man on the ball shot or crossed; else the one before. As an offset.
int FindKickFrame(const UnitMoment& at) {
    using enum engine::InstantUnitState;
    const engine::Footballer* kicker = FrameAt(at.frames, at.frame).FrameSource->FootballerWithBall;
    for (int offset = 0; offset >= -6; --offset)
        if (const UnitInfo3d* unit = GetUnitInfo(at.frames, at.Number(offset), kicker))
            if (unit->State == SHOT || unit->State == CROSS_KICK) return offset;
    return -1;
}

// In how many frames the ball is beside him on its way to his goal line. Nothing: it never comes near him.
std::optional<float> WhenBallPasses(const UnitMoment& keeper) {
    constexpr int FARTHEST = 20;
    constexpr float NEAR = 5;  // Metres.
    const auto beyond = [&](int offset) {
        return (keeper.BallPlace(offset).x - keeper.Place().x) * std::copysign(1.f, keeper.Place().x);
    };
    for (int offset = 0; offset < FARTHEST; ++offset)
        if (const float to = beyond(offset + 1), from = std::min(beyond(offset), 0.f); to > 0) {
            if (glm::distance(keeper.BallPlace(offset), keeper.Place(offset)) > NEAR &&
                glm::distance(keeper.BallPlace(offset + 1), keeper.Place(offset + 1)) > NEAR)
                return {};
            return static_cast<float>(offset) - from / (to - from);
        }
    return {};
}

// In so many frames the ball would go right through him, unless he were so far aside of it.
struct Collision {
    float time;
    glm::vec2 ball, aside;
};
std::optional<Collision> FindCollision(const UnitMoment& keeper, float passes) {
    constexpr float HIS_BREADTH = .55f, CLEAR = 1, OVER_HIS_HEAD = 2.1f, TO_THE_POST = .5f;  // Metres.
    constexpr int SAMPLES = 6;                                                               // In a frame.
    std::optional<Collision> collision;
    float nearest = HIS_BREADTH;
    for (int sample = 0; sample < (Ceil(passes) + 1) * SAMPLES; ++sample) {
        const int before = sample / SAMPLES;
        const float share = static_cast<float>(sample % SAMPLES) / SAMPLES;
        const glm::vec2 man = glm::mix(keeper.Place(before), keeper.Place(before + 1), share);
        const glm::vec3 above = glm::mix(keeper.Ball(before), keeper.Ball(before + 1), share);
        const glm::vec2 ball = above;
        if (above.z > OVER_HIS_HEAD || glm::distance(man, ball) >= nearest) continue;
        nearest = glm::distance(man, ball);
        glm::vec2 aside = Direction(keeper.BallDir(before) + 90) * CLEAR;
        if (glm::dot(man - ball, aside) < 0) aside = -aside;
        if (std::abs(ball.y + aside.y) > Pitch::POST - TO_THE_POST) aside = -aside;
        collision = {static_cast<float>(before) + share, ball, aside};
    }
    return collision;
}

// The dive from which he has not got up when the rebound comes. nullptr: he is on his feet.
const AnimationVamra* UnfinishedDive(const UnitMoment& at) {
    const AnimationVamra* clip = at.Unit(-4).GetAnimation(at.Time(-4));
    const bool isDive = clip && (clip->Name() == "Gk Jump Left" || clip->Name() == "Gk Jump Right");
    return isDive && clip->EventTime() < at.Time(-1) ? clip : nullptr;
}

// The engine lets him play a ball on in the frame in which he gets it; the clip would have it in his hands before.
bool HasItInHands(const AnimationVamra& clip, const UnitMoment& at) {
    constexpr float WITHIN_HIS_ARMS = 1;
    const int first = Floor(std::max(clip.StartTime(), clip.StartBallAnimPoint.TimeInFrames)) - at.frame;
    return glm::distance(at.BallPlace(first), at.Place(first)) <= WITHIN_HIS_ARMS;
}

bool OnlyWatches(const UnitMoment& keeper) {
    for (int offset = -3; offset <= 8; ++offset)
        if (const UnitInfo3d& unit = keeper.Unit(offset);
            unit.Animation || (StateIsEvent(unit.State) && unit.State != engine::InstantUnitState::GK_PREPARE))
            return false;
    return true;
}
}  // namespace

AnimationPtr AnimationAdder::GetGoalKickAnimation(At at) {
    const float body = at.IsStill(-2, 0) ? at.BallDir() : at.MoveDir();
    const std::string suffix = GetAnimationSuffix(body, at.BallDir(), true);
    return Build("Shot" + suffix + (at.KickSpeed() > 6.2f ? "" : " Low"), at, 0, body);
}

AnimationPtr AnimationAdder::GetKickFromHandAnimation(At at) {
    AnimationPtr clip = Build("Gk Kick From Hand", at, 0, at.DirToBall(-3, 1));
    return HasItInHands(*clip, at) ? Released(std::move(clip), at) : GetGoalKickAnimation(at);
}

AnimationPtr AnimationAdder::AddPassFromHandAnimation(At at) {
    AnimationPtr clip = Build(at.Height(1) > .001f ? "Gk Hand Pass High" : "Gk Hand Pass Low", at, 0, at.BallDir());
    return HasItInHands(*clip, at) ? Released(std::move(clip), at) : GetPassAnimation(at);
}

AnimationPtr AnimationAdder::GetCatchBallAnimation(At at) {
    if (const AnimationVamra* dive = UnfinishedDive(at))
        return Caught(Build("One On One Gk Takes Ball", at, 0, dive->StartPoint.ViewAngle), at);
    const float facing = at.DirToBall(-2, -3), way = glm::distance(at.Place(), at.Place(-2)), height = at.Height();
    if (at.Height(-1) == 0 && glm::distance(at.Ball(-1), at.Ball()) < 3) {
        const bool rushes = way * FRAMES_PER_SECOND > 5;
        return Caught(
            Build(rushes ? "One On One Gk Takes Ball" : "Pick Ball Up", at, 0, rushes ? at.DirToBall(-2, 1) : facing),
            at);
    }
    if (way >= .8f) {
        const char* name = DivesToTheRight(facing, at.DirToBall(-2, 1)) ? "Gk Catch Jump Right" : "Gk Catch Jump Left";
        BlendParams blend{{"Length", std::clamp(way, 1.58f, 2.96f)}, {"Height", std::clamp(height, 1.22f, 2.22f)}};
        return Caught(Build(name, at, 0, facing, std::move(blend)), at);
    }
    const bool isPressed = at.GetDistToNearestFootballer() < 4;
    const char* name = height > 1.9f   ? (isPressed ? "Gk Jump Front" : "Gk Catch Middle")
                       : height > .8f  ? "Gk Catch To Stomach"
                       : height > .01f ? "Catch Ball Low"
                                       : "Pick Ball Up";
    return Caught(Build(name, at, 0, facing), at);
}

AnimationPtr AnimationAdder::GetCatchBallHighAnimation(At at) {
    return Caught(Build("Gk Jump Front", at, 0, at.DirToBall(0, -1)), at);
}

AnimationPtr AnimationAdder::Caught(AnimationPtr clip, At at) {
    Ball(at).CorrectBallFlightBefore(at.frame, clip->StartBallAnimationCoords());
    return clip;
}

AnimationPtr AnimationAdder::Dive(At at, bool toRight, float length, float height, float eventOffset, float angle) {
    BlendParams blend{{"Length", std::clamp(length, 1.5f, 2.45f)}, {"Height", std::clamp(height, .99f, 2.17f)}};
    return Build(toRight ? "Gk Jump Right" : "Gk Jump Left", at, eventOffset, angle, std::move(blend));
}

AnimationPtr AnimationAdder::GetParryBallAnimation(At at, bool isPenalty) {
    const float facing = at.DirToBall(-4, -4), reach = glm::distance(at.BallPlace(), at.Place(-4));
    AnimationPtr clip;
    if (const AnimationVamra* dive = UnfinishedDive(at)) {
        clip = Build("Gk Fail", at, 0, dive->StartPoint.ViewAngle);
    } else if (reach >= (isPenalty ? .5f : 1)) {
        clip = Dive(at, DivesToTheRight(facing, at.DirToBall(-4, 0)), reach, at.Height(), 0, facing);
    } else {
        const float away = DeltaAngle(facing, at.BallDir());
        const std::string side = away > 15 ? "Left" : away < -15 ? "Right" : "Front";
        clip = Build(at.Height() > .9f ? "Gk Parry Stand " + side : "Gk Fail", at, 0, facing);
    }
    Ball(at).CorrectBallFlights(at.frame, clip->BoneTargetEventCoords());
    return clip;
}

AnimationPtr AnimationAdder::GetParryHighBallAnimation(At at) {
    const float facing = at.DirToBall(-5, -5);
    const bool right = IsToTheRight(facing, at.DirToBall(-5, 0));
    return Build(right ? "Gk High Parry Fist Right" : "Gk High Parry Fist Left", at, 0, facing);
}

// He is beaten: the ball's way stays as it is. The engine may have him go long before it is there: then he waits.
AnimationPtr AnimationAdder::GetJumpAnimation(At at) {
    constexpr int FRAMES_IN_THE_AIR = 3, MOST_FRAMES_LATE = 2, FRAMES_DOWN = 14;
    constexpr float SHORTEST_DIVE = 1.5f, EARLIEST_REACH = 2.6f;
    const std::optional<float> passes = WhenBallPasses(at);
    if (!passes || at.OwnsBall(Ceil(*passes))) return nullptr;  // He may catch it after all.
    if (const int early = Floor(*passes) - FRAMES_IN_THE_AIR; early > 0) {
        HoldBack(at, early);
        return GetJumpAnimation(at.Later(early));
    }
    // The engine has him meet some shots that go in. If he sets out a little later, they are past him.
    std::optional<Collision> collision = FindCollision(at, *passes);
    for (int late = 0; collision && *passes > 1 && late < MOST_FRAMES_LATE; ++late) {
        HoldBack(at, 1);
        collision = FindCollision(at, *passes);
    }
    const int kick = FindKickFrame(at);
    const glm::vec2 leap = at.Place(5) - at.Place();
    const float length = glm::length(leap), height = at.Height(Ceil(*passes)), facing = at.DirToBall(0, kick);
    if (collision) {  // He throws himself to the side on which it is not.
        const UnitMoment then = at.Later(Floor(collision->time + .5f));
        ArriveAt(then, collision->ball + collision->aside);
        StayFor(then, FRAMES_DOWN);
        const bool right = IsToTheRight(facing, GetAngleNorm({0, 0}, collision->aside));
        return InPlace(Dive(at, right, SHORTEST_DIVE, height, std::max(EARLIEST_REACH, collision->time), facing));
    }
    const float across = length - std::abs(glm::dot(Direction(at.BallDir(kick)), leap));
    if (length < SHORTEST_DIVE || across < .4f)
        return Build(height > 1 ? "Gk Parry Front Jump" : "Gk Fail", at, *passes, facing);
    return Dive(at, IsToTheRight(facing, GetAngleNorm({0, 0}, leap)), length, height,
                std::max(EARLIEST_REACH, *passes), facing);
}

AnimationPtr AnimationAdder::GetPickBallUpAnimation(At at) {
    const bool rushes = at.StepLength(-3) * FRAMES_PER_SECOND > 5;
    return Build(rushes ? "One On One Gk Takes Ball" : "Pick Ball Up", at, -1, at.DirToBall(-2, -1));
}

// A frame earlier he is still two metres from the ball.
AnimationPtr AnimationAdder::GetOneOnOneGkTakesBallAnimation(At at) {
    const AnimationVamra* dive = UnfinishedDive(at);
    return Caught(Build("One On One Gk Takes Ball", at, 0, dive ? dive->StartPoint.ViewAngle : at.DirToBall(-1, -1)),
                  at);
}

// He leaps over the keeper, and comes down behind him.
AnimationPtr AnimationAdder::GetOneOnOneAttackerLosesBallAnimation(At at) {
    constexpr float LEAP = .66f, IN_THE_AIR = .85f;  // Metres in its first frame, and what is left of them in the next.
    constexpr int FRAMES_CARRIED_ON = 8;
    const float way = at.IsStandAtFrame(-2) ? at.DirToBall(-1, -1) : at.StepDir(-2);
    SlideOn(at, Direction(way) * LEAP, FRAMES_CARRIED_ON, IN_THE_AIR);
    return InPlace(Build("One On One Attacker Looses Ball", at, -1, way));
}

// He goes down where the other can just get round his leg.
AnimationPtr AnimationAdder::GetOneOnOneGkMissAnimation(At at) {
    constexpr float BEYOND_HIS_REACH = 1.15f;
    constexpr int FRAMES_DOWN = 8;
    glm::vec2 nearest = at.BallPlace();
    for (int offset = 1; offset <= 3; ++offset)
        if (glm::distance(at.BallPlace(offset), at.Place()) < glm::distance(nearest, at.Place()))
            nearest = at.BallPlace(offset);
    if (glm::distance(nearest, at.Place()) < BEYOND_HIS_REACH)
        ArriveAt(at, nearest + Direction(GetAngleNorm(nearest, at.Place())) * BEYOND_HIS_REACH);
    StayFor(at, FRAMES_DOWN);
    const float facing = at.DirToBall(-1, -1);
    const float side = IsToTheRight(facing, at.DirToBall(0, 2)) ? -90 : 90;
    return InPlace(Build("One On One Gk Miss", at, -1, facing, {{"BallAngle", side}}));
}

// One who has rushed out is too near the shot for the engine to let him dive. He would just stand there.
void AnimationAdder::AddBeatenKeeper(At shot) {
    constexpr float POINT_BLANK = 3.5f;
    for (const auto& [footballer, unit] : FrameAt(shot.frames, shot.frame).FootballersInfo) {
        if (glm::distance(unit.Coords, shot.Place()) > POINT_BLANK) continue;
        const UnitMoment keeper = shot.Of(footballer).Later(1);
        if (keeper.Unit().State == State::GK_PREPARE && OnlyWatches(keeper))
            client::AddAnimation(GetOneOnOneGkMissAnimation(keeper), shot.frames, footballer, shot.stretch);
    }
}

AnimationPtr AnimationAdder::GetOneOnOneAttackerWinAnimation(At at) {
    AnimationPtr clip = Build("One On One Attacker Win", at, -1, at.DirToBall(-1, -1));
    Ball(at).CorrectBallRollingBefore(*clip);
    Ball(at).CorrectBallRollingAfter(*clip);
    return clip;
}

AnimationPtr AnimationAdder::GetGkPrepareToPenaltyAnimation(At at) {
    return Build(_animationBuilder.DrawVariant("Gk Prepare to Penalty"), at, -9, at.DirToBall(0, 0));
}

AnimationPtr AnimationAdder::GetPenaltyJumpAnimation(At at) {
    const glm::vec2 leap = at.Place() - at.Place(-4);
    return Dive(at, (at.BallPlace(-4).x < 0) != (leap.y > 0), glm::length(leap), at.Height(), -1.4f,
                at.DirToBall(-4, -5));
}

}  // namespace client
