#include "viewer/post/AnimationAdder.h"

#include "base/Random.h"
#include "viewer/post/Detours.h"

namespace client {

namespace {
constexpr float HEAD_SHOT_MIN_BALL_HEIGHT = 1.8f;

std::string CalcCrossName(float deltaAngle, const std::string& moveMod, bool strong) {
    const std::string side = deltaAngle < -20 ? " Right" : deltaAngle > 20 ? " Left" : " Forward";
    return "Cross" + side + moveMod + (strong ? " Strong" : "");
}

// The ball has bounced off somebody. The engine lets the man who runs after it run on to where it was going.
void TurnBackToBall(const UnitMoment& at) {
    constexpr int LONGEST = 40;  // Frames until he has it again.
    constexpr float TURN = .1f;  // Of his speed, from one frame to the next.
    const engine::Footballer* runner = FrameAt(at.frames, at.frame).FrameSource->FootballerWithBall;
    if (runner == at.footballer || !GetUnitInfo(at.frames, at.frame, runner)) return;
    const UnitMoment his = at.Of(runner);
    int next = 1;
    while (next < LONGEST && his.Number(next) == at.frame + next && his.OwnsBall(next) &&
           !StateIsEvent(his.Unit(next).State))
        ++next;
    if (next == LONGEST || his.Number(next) != at.frame + next || !his.OwnsBall(next)) return;

    std::vector<glm::vec2> way{his.Place()};
    glm::vec2 step = his.Place() - his.Place(-1);
    for (int left = next; left > 1; --left) {
        step += StepTowards({}, (his.Place(next) - way.back()) / static_cast<float>(left) - step, TURN);
        way.push_back(way.back() + step);
    }
    if (glm::distance(way.back(), his.Place(next)) > glm::length(step) + TURN) return;
    for (int offset = 1; offset < next; ++offset) his.Unit(offset).Coords = way[static_cast<size_t>(offset)];
}

std::pair<const char*, float> ReceptionAndTurn(bool standing, float height) {
    if (standing) {
        if (height > 1.1f) return {"Handling Ball Chest", .3f};
        return height > .6f ? std::pair("Handling Ball Knee", .4f) : std::pair("Handling Ball Bottom", .3f);
    }
    if (height > 1.1f) return {"Handling Ball Chest Run", .4f};
    if (height > .8f) return {"Handling Ball Knee Run High", .35f};
    return {height > .5f ? "Handling Ball Knee Run" : "Handling Ball Bottom Run", .3f};
}

// By the engine's own track. Whoever is nearest then; nullptr: the ball goes its way, or was never fast. A shot that he
// stops at once has had no room to show its speed.
const engine::Footballer* WhoStopsBall(const Frames3d& frames, int number) {
    constexpr float FAST = 1, SUDDEN = .9f, MOST_FRICTION = .35f;  // Metres a frame, and a share of the speed.
    const Frame3d& frame = FrameAt(frames, number);
    const glm::vec2 ball = frame.BallCoords2d, in = ball - glm::vec2(FrameAt(frames, number - 1).BallCoords2d);
    const float change = glm::distance(in, glm::vec2(FrameAt(frames, number + 1).BallCoords2d) - ball);
    const auto hasShot = [&](const engine::Footballer* footballer) {
        const UnitInfo3d* unit = GetUnitInfo(frames, number - 1, footballer);
        return unit && unit->State == engine::InstantUnitState::SHOT;
    };
    const bool isShot = std::ranges::any_of(frame.FootballersInfo, hasShot, [](const auto& man) { return man.first; });
    if ((glm::length(in) < FAST && !isShot) || change < std::max(SUDDEN, glm::length(in) * MOST_FRICTION))
        return nullptr;
    const engine::Footballer* nearest = nullptr;
    for (float least = 1; const auto& [footballer, unit] : frame.FootballersInfo)
        if (const float way = glm::distance(unit.Coords, ball);
            way < least && footballer != RefereePlayer() && !hasShot(footballer))
            nearest = footballer, least = way;
    return nearest;
}
}  // namespace

std::string GetAnimationSuffix(float footballerAngle, float ballAngle, bool biDirForward) {
    const float turn = DeltaAngle(footballerAngle, ballAngle);
    const std::string side = turn > 0 ? " Left" : " Right";
    if (std::abs(turn) >= 67) return " 90" + side;
    if (std::abs(turn) >= 20) return " 45" + side;
    return biDirForward ? " 0" + side : " 0";
}

void AnimationAdder::AddAnimation(const UnitMoment& at) {
    constexpr float FARTHEST_STRETCH = .45f;
    const AnimationPtr clip = SelectAnimation(at.Unit().State, at);
    if (!clip) return;
    client::AddAnimation(clip, at.frames, at.footballer, at.stretch);
    if (at.Unit().State == State::SHOT) AddBeatenKeeper(at);

    // A kicker stretches for the ball by himself. Only a moving one that he could not reach comes to his foot.
    const BoneTarget bone = clip->CoreAnimation().Data().BoneTarget;
    const bool kicks = (bone == BoneTarget::LeftFoot || bone == BoneTarget::RightFoot) &&
                       clip->EventTime() == at.Time() && at.OwnsBall();
    if (kicks && at.Ball(-1) != at.Ball() && glm::distance(at.Ball(), clip->BoneTargetEventCoords()) > FARTHEST_STRETCH)
        Ball(at).CorrectBallFlights(at.frame, clip->BoneTargetEventCoords());
}

void AnimationAdder::AddUntoldTouch(Frames3d& frames, int frame, FramesSegment stretch) {
    constexpr int FRAMES_TO_NEXT_DEED = 3;
    const engine::Footballer* footballer = frame > stretch.StartFrame ? WhoStopsBall(frames, frame) : nullptr;
    if (!footballer || !FrameAt(frames, frame).FrameSource->isMatchRunning) return;
    const UnitMoment at(frames, footballer, frame, stretch);
    const AnimationPtr& clip = at.Unit().Animation;
    const bool isInWall = clip && clip->Name().starts_with("Wall");
    if ((clip && !isInWall) || IsBallMetInClip(FrameAt(frames, frame), frame)) return;
    if (isInWall) return client::AddAnimation(GetWallHeaderAnimation(at), frames, footballer, stretch);
    for (int offset = 1; offset < FRAMES_TO_NEXT_DEED; ++offset)
        if (StateIsEvent(at.Unit(offset).State) && at.Unit(offset).State != State::DRIBBLING) return;
    if (at.Unit().State == State::STRUGGLE_DEFENDER)
        client::AddAnimation(GetBlockAnimation(at), frames, footballer, stretch);
    else if (at.Height() <= HEAD_SHOT_MIN_BALL_HEIGHT)
        client::AddAnimation(at.IsStandAtFrame(-1) ? GetDribblingAnimation(at) : GetTryHandleBallAnimation(at), frames,
                             footballer, stretch);
}

AnimationPtr AnimationAdder::SelectAnimation(State state, At at) {
    using enum engine::InstantUnitState;
    if ((state == PASS || state == SHORT_PASS || state == CROSS_KICK) && at.Height() > HEAD_SHOT_MIN_BALL_HEIGHT)
        state = SHOT;  // No foot gets up there.
    // clang-format off
    switch (state) {
        case SHOT: return GetShotAnimation(at);
        case PASS: return GetPassAnimation(at);
        case SHORT_PASS: return GetMiniPassAnimation(at);
        case CROSS_KICK: return GetCrossAnimation(at);
        case DRIBBLING: return GetDribblingAnimation(at);
        case TRY_HANDLE_BALL:
            TurnBackToBall(at);
            return GetTryHandleBallAnimation(at);
        case THROW_IN: return GetThrowInAnimation(at);
        case IDLE_WITH_BALL: return GetIdleWithBallAnimation(at);

        case GOAL_KICK: return GetGoalKickAnimation(at);
        case GOAL_KICK_FROM_HAND: return GetKickFromHandAnimation(at);
        case PASS_FROM_HAND: return AddPassFromHandAnimation(at);
        case CAUGHT_BALL: case PENALTY_CAUGHT_BALL: return GetCatchBallAnimation(at);
        case CAUGHT_BALL_HIGH: return GetCatchBallHighAnimation(at);
        case PARRY_BALL: case PENALTY_PARRY_BALL: return GetParryBallAnimation(at, state == PENALTY_PARRY_BALL);
        case PARRY_HIGH_BALL: return GetParryHighBallAnimation(at);
        case GK_JUMP: return GetJumpAnimation(at);
        case PICK_BALL_UP: return GetPickBallUpAnimation(at);
        case ONE_ON_ONE_GK_TAKES_BALL: return GetOneOnOneGkTakesBallAnimation(at);
        case ONE_ON_ONE_ATTACKER_LOOSES_BALL: return GetOneOnOneAttackerLosesBallAnimation(at);
        case ONE_ON_ONE_GK_MISS: return GetOneOnOneGkMissAnimation(at);
        case ONE_ON_ONE_ATTACKER_WIN: return GetOneOnOneAttackerWinAnimation(at);
        case GK_PREPARE_TO_PENALTY: return GetGkPrepareToPenaltyAnimation(at);
        case GK_PENALTY_JUMP: return GetPenaltyJumpAnimation(at);
        case PANENKA_SHOT: case PENALTY_SHOT: return GetPenaltyShotAnimation(at, state == PANENKA_SHOT);

        case TACKLING_SUCCESS_DEFENDER: return GetTacklingSuccessDefenderAnimation(at);
        case TACKLING_SUCCESS_ATTACKER: return GetTacklingSuccessAttackerAnimation(at);
        case TACKLING_FAIL_DEFENDER: return GetTacklingFailDefenderAnimation(at);
        case TACKLING_FAIL_ATTACKER: return GetTacklingFailAttackerAnimation(at);
        case TACKLING_FOUL_DEFENDER: return GetTacklingFoulDefenderAnimation(at);
        case TACKLING_FOUL_ATTACKER: return GetTacklingFoulAttackerAnimation(at);
        case STRUGGLE_ATTACKER: return GetStruggleAttackerAnimation(at);
        case STRUGGLE_FOUL_SUFFERER: return GetStruggleFoulSuffererAnimation(at);
        case STRUGGLE_FOUL_VIOLATOR: return GetStruggleFoulViolatorAnimation(at);
        case PAIN: return GetPainAnimation(at);

        case DISTURBANCE: case DISTURBANCE_2: return GetDisturbance2Animation(at);
        case GOAL_HAPPY: case GOAL_HAPPY_STAND: case GOAL_SAD: return GetSimplestAnimation(at, state);
        case IDLE_WALL: return GetIdleWallAnimation(at);
        case WALL_JUMP: return GetWallJumpAnimation(at);
        case REFEREE_SHOW_SIDE_LEFT: case REFEREE_SHOW_SIDE_RIGHT: return GetRefereeShowSideAnimation(at, state);
        case GIVE_YELLOW_CARD: return GetRefereeCardAnimation(at);
        case GET_BALL: case RUN_WITH_BALL: case STOP_WITH_BALL: case PUT_BALL: return GetRefereeGetBallAnimation(at, state);
        default: return nullptr;
    }
    // clang-format on
}

AnimationPtr AnimationAdder::GetShotAnimation(At at) {
    const bool standing = at.IsStill(0, -1);
    const float body = standing ? at.SightDir() : at.MoveDir();
    const std::string suffix = GetAnimationSuffix(body, at.BallDir(), true);
    if (at.Height() > HEAD_SHOT_MIN_BALL_HEIGHT)
        return standing ? GetStandingHeaderAnimation(at) : Build("Head Kick" + suffix, at, 0, body);
    return Build("Shot" + suffix + (standing ? " Stand" : "") + (at.KickSpeed() > 4.8f ? "" : " Low"), at, 0, body);
}

// One who wins it from beside another man leaps to where it is, and comes down there.
AnimationPtr AnimationAdder::GetStandingHeaderAnimation(At at) {
    constexpr float UNDER_IT = .15f;
    constexpr int FRAMES_TO_LAND = 5;
    if (glm::distance(at.Place(), at.BallPlace()) > 2 * UNDER_IT) {
        ArriveAt(at, StepTowards(at.BallPlace(), at.Place(), UNDER_IT));
        StayFor(at, FRAMES_TO_LAND);
    }
    return Build("Head Kick Stand", at, 0, at.BallDir());
}

AnimationPtr AnimationAdder::GetPassAnimation(At at) {
    return at.Place() == at.Place(-1) ? AddIdlePassAnimation(at) : AddRunPassAnimation(at);
}

AnimationPtr AnimationAdder::AddIdlePassAnimation(At at) {
    const float spread = std::abs(at.footballer->FootballerId()) == 1 ? .25f : .7f;
    const float speed = at.KickSpeed(), aim = at.BallDir();
    const float most = speed > 4.8f ? 55 : speed > 3.9f ? 75 : 70;
    const float turn = std::clamp(DeltaAngle(LerpAngle(at.SightDir(), aim, RandomNumber(0, spread)), aim), -most, most);
    const float body = aim - turn;
    if (speed > 4.8f) return Build(CalcCrossName(turn, " Stand", speed > 5.2f), at, 0, body);
    if (speed > 3.9f) return Build(turn > 0 ? "Pass Low Left" : "Pass Low Right", at, 0, body, {{"BallAngle", turn}});
    return Build("Pass Short" + GetAnimationSuffix(body, aim, false), at, 0, body);
}

AnimationPtr AnimationAdder::AddRunPassAnimation(At at) {
    const float aim = at.BallDir(Vec2Equals(at.BallPlace(1), at.BallPlace(2)) ? 0 : 1);
    const float speed = at.KickSpeed(), turn = DeltaAngle(at.MoveDir(), aim);
    if (std::abs(turn) > 135) return Build("Pass Run Heel", at, 0, at.MoveDir());
    const float body = aim - std::clamp(turn, -65.f, 65.f);
    const std::string suffix = GetAnimationSuffix(body, aim, true);
    if (suffix.starts_with(" 0")) return Build(speed > 4 ? "Pass Run 0 Long" : "Pass Run" + suffix, at, 0, body);
    return Build("Pass Run" + suffix + (speed < 3.8f ? " Short" : ""), at, 0, body);
}

AnimationPtr AnimationAdder::GetMiniPassAnimation(At at) { return Build("Mini Pass", at, 0, at.BallDir()); }

AnimationPtr AnimationAdder::GetCrossAnimation(At at) {
    const bool before = at.IsStill(-2, -1), now = at.IsStill(-1, 0), after = at.IsStill(0, 1);
    const bool runs = !before && !now && !after;
    const float aim = at.BallDir(), body = now ? at.SightDir() : at.StepDir(-1);
    const float turn = std::clamp(DeltaAngle(LerpAngle(body, aim, runs ? 0 : RandomNumber(0, .1f)), aim), -70.f, 70.f);
    const char* movement = runs ? " Run" : before && now && after ? " Stand" : "";
    AnimationPtr clip = Build(CalcCrossName(turn, movement, at.KickSpeed() > 5.3f), at, 0, aim - turn);
    if (at.Height() > .4f) Ball(at).CorrectBallFlights(at.frame, clip->BoneTargetEventCoords());
    return clip;
}

AnimationPtr AnimationAdder::GetDribblingAnimation(At at) {
    if (at.Height() > .5f) return GetTryHandleBallAnimation(at);
    if (!at.IsStandAtFrame(-1)) return nullptr;
    const float body = at.DirToBall(0, -1), turn = DeltaAngle(body, at.DirToBall(0, 1));
    return Build(turn < 0 ? "Handling Right" : "Handling Left", at, 0, body, {{"BallAngle", turn}});
}

AnimationPtr AnimationAdder::GetTryHandleBallAnimation(At at) {
    const bool standing = at.IsStill(-2, -1);
    const float out = at.BallDir(), back = GetAngleNorm(at.BallPlace(), at.BallPlace(-2));
    const bool passesOn = std::abs(DeltaAngle(back, out)) > 160;
    const float height = passesOn ? std::min(at.Height(), standing ? .59f : .79f) : at.Height();
    const auto [name, turn] = ReceptionAndTurn(standing, height);
    float body = LerpAngle(back, out, turn);
    // One who runs on cannot face back to where the ball came from.
    for (const int from : {0, -1})
        if (at.StepLength(from) > .28f) body = MoveTowardsAngle(at.StepDir(from), body, 45);
    AnimationPtr clip = Build(name, at, 0, body);
    if (height > 1.1f)
        Ball(at).CorrectBallFlightBefore(at.frame, clip->BoneTargetEventCoords());
    else
        Ball(at).CorrectBallFlights(at.frame, clip->BoneTargetEventCoords());
    return clip;
}

// It comes off the front of him, at whatever height it flies; or off his side, if it goes on past him.
AnimationPtr AnimationAdder::GetBlockAnimation(At at) {
    constexpr float BODY_AND_BALL = .3f, ARM_AND_BALL = .4f, HIS_SHOULDER = 1.45f;
    const float way = at.BallDir(-1), facing = way + 180, turn = DeltaAngle(way, at.BallDir());
    const glm::vec2 off = std::abs(turn) < 90 ? Direction(way + std::copysign(90.f, turn)) * ARM_AND_BALL
                                              : Direction(facing) * BODY_AND_BALL;
    Ball(at).CorrectBallFlights(at.frame, {at.Place() + off, std::min(at.Height(), HIS_SHOULDER)});
    return InPlace(Build("Block", at, 0, facing, {{"Height", at.Height()}}));
}

// Whichever way it leaves, it has to clear the men beside him.
AnimationPtr AnimationAdder::GetWallHeaderAnimation(At at) {
    AnimationPtr clip = InPlace(Build("Head Kick Stand", at, 0, at.BallDir(-1) + 180));
    Ball(at).CorrectBallFlights(at.frame, clip->BoneTargetEventCoords());
    return clip;
}

AnimationPtr AnimationAdder::GetIdleWithBallAnimation(At at) { return Build("Pick Ball Up", at, 2, at.SightDir(1)); }

AnimationPtr AnimationAdder::GetThrowInAnimation(At at) {
    const float length = glm::distance(at.BallPlace(), at.BallPlace(1));
    return Released(Build("Throw In", at, 0, at.BallDir(), {{"Length", length}}), at);
}

AnimationPtr AnimationAdder::Released(AnimationPtr clip, At at) {
    Ball(at).CorrectBallFlightAfter(at.frame, clip->EndBallAnimationCoords());
    return clip;
}

}  // namespace client
