#include "viewer/stadium/FootballerMover.h"

#include "base/Random.h"
#include "ui/figures/FootballerBody.h"
#include "viewer/frames/AnimationVamra.h"
#include "viewer/stadium/ContactPoint.h"

namespace client {

namespace {
constexpr int32_t STAND_IDLE_HASH = FigureHash("Stand Idle"), GK_PREPARE_HASH = FigureHash("Gk Prepare"),
                  IDLE_WITH_BALL_HASH = FigureHash("With Ball Idle");
constexpr float NECK_MAX_ROTATION_ANGLE = 40, NECK_RESET_ROTATION_ANGLE = 80, MOST_CHEST_TURN = 45;
constexpr int FORWARD_REWIND_DETECT = 4, DELAY_STAND_FRAMES = 4, RELIVED_FRAMES = 30, RELIVED_STEPS = 3;
constexpr int FRAMES_TO_AIM_A_STRIDE = 5;
constexpr float CLIP_FADE = .1f, REST_FADE = .25f, HAND_OVER = .1f;  // Seconds.
constexpr float FAST_RUN_FROM = 4.95f;                               // Metres a second.
constexpr float LYING = .45f;                                        // With his hips lower than this.
constexpr float FARTHEST_HELD_BALL = 1.6f, MOST_REACH = .7f;         // Metres.

// How he turns: the spring that pulls him round, and degrees a second at most.
struct Agility {
    float stiffness, fastest;
};
constexpr Agility ON_THE_SPOT{15, 520}, ON_HIS_WAY{26, 800}, IN_A_CLIP{36, 800}, FOR_A_CONTACT{60, 1100};

float YawOf(vec3 direction) { return glm::degrees(std::atan2(direction.x, direction.z)); }
vec3 OnGrass(vec2 pitch) { return {pitch.x, 0, pitch.y}; }
float ShareIn(float seconds, float time) { return 1 - std::exp(-seconds / time); }

// 1 while a clip needs the whole body, wherever the match moves him.
float Boundness(const FigureAnimator::Playing& playing) {
    const Motion& motion = *playing.state->motion;
    const auto from = motion.Mark("bound"), to = motion.Mark("free");
    if (!from || !to) return 0;
    return glm::smoothstep(*from - HAND_OVER, *from, playing.seconds) *
           (1 - glm::smoothstep(*to, *to + HAND_OVER * 1.5f, playing.seconds));
}
}  // namespace

struct FootballerMover::Moment {
    Moment(const Playhead& playhead, const engine::Footballer* who)
        : at(playhead), unit(who), from(*at.From().FootballersInfo.Find(unit)),
          to(IsCut(at.From(), at.To()) ? from : *at.To().FootballersInfo.Find(unit)),
          frame(at.frameIndex - at.From().StartFrameIndex), time(static_cast<float>(frame) + at.bias),
          position(OnGrass(glm::mix(from.Coords, to.Coords, at.bias))),
          velocity(OnGrass(to.Coords - from.Coords) * FRAMES_PER_SECOND), speed(glm::length(velocity)),
          ball(ConvertBallCoords(BallBetween(at.From(), at.To(), at.bias))) {
        const bool clipIsOver = from.Deed() && time >= from.Deed()->EndTime();
        view = 90 - LerpAngle(clipIsOver ? from.Deed()->EndPoint.ViewAngle : from.ViewAngle, to.ViewAngle, at.bias);
    }

    // The cues tell it before his track does.
    vec3 IntendedVelocity() const {
        if (!from.Animation || from.Deed()) return velocity;
        if (from.Animation->Cue == UnitMovingState::STOP_MOVE) return vec3(0);
        return OnGrass(Direction(from.MoveAngle)) * std::max(from.Animation->GetBlendParam("Velocity"), speed);
    }

    const Playhead& at;
    const engine::Footballer* unit;
    const UnitInfo3d &from, &to;
    int frame;  // Both within its time of the match.
    float time;
    vec3 position, velocity;
    float speed;
    vec3 ball;
    float view;
};

FootballerMover::FootballerMover() : _animator(FootballerBody::Get().motions, STAND_IDLE_HASH) {}

void FootballerMover::Update(const Playhead& at, const engine::Footballer* unit) {
    bool hasJumped =
        at.hasJumped || _frame < 0 || at.frameIndex < _frame || at.frameIndex > _frame + FORWARD_REWIND_DETECT;
    for (int frame = _frame + 1; frame <= at.frameIndex && !hasJumped; ++frame)
        hasJumped = at.frames[static_cast<size_t>(frame)].IsFadeOut;
    if (hasJumped) Restart(at, unit);
    const float frames = static_cast<float>(at.frameIndex - _frame) + at.bias - _bias;
    Step(Moment(at, unit), std::max(frames, 0.f) / FRAMES_PER_SECOND);
}

void FootballerMover::Restart(const Playhead& at, const engine::Footballer* unit) {
    const auto frame = [&](int index) -> const Frame3d& { return at.frames[static_cast<size_t>(index)]; };
    int first = at.frameIndex;
    while (first > std::max(at.frameIndex - RELIVED_FRAMES, 0) && !frame(first).IsFadeOut &&
           frame(first - 1).FootballersInfo.Find(unit))
        --first;

    const Playhead start{at.frames, first};
    const Moment then(start, unit);
    *this = {};
    const FigureState* loop = FootballerBody::Get().motions.Find(then.from.EndAnimationHash);
    _holdsBall = then.from.State == engine::InstantUnitState::IDLE_WITH_BALL ||
                 (!then.from.Deed() && loop && loop->Note("ball") == "held");
    _animator.Play(RestingState(then), RandomNumber(0, .85f));
    _gait.Reset(RandomNumber(0, 1));
    _facing.value = then.view;
    _balance.Reset(then.velocity);
    Step(then, 0);
    // In whole frames a quick turn would end elsewhere, and a man who falls stays as he lies.
    for (int step = 1; step <= (at.frameIndex - first) * RELIVED_STEPS; ++step) {
        const float bias = static_cast<float>(step % RELIVED_STEPS) / RELIVED_STEPS;
        Step(Moment({at.frames, first + step / RELIVED_STEPS, bias}, unit), 1 / FRAMES_PER_SECOND / RELIVED_STEPS);
    }
}

void FootballerMover::Step(const Moment& now, float seconds) {
    ChooseState(now, seconds);
    SetupMovement(now, seconds);
    _frame = now.at.frameIndex;
    _bias = now.at.bias;
    FindStance(now);
    WatchBall(now, seconds);
    MeetBall(now);
    _planter.Plant(_stance, _place, seconds, _stance[Stance::HIPS].y < .6f);
    _pose = _stance.Solve(FootballerBody::Get().skeleton);
}

bool FootballerMover::IsLying() const { return _stance[Stance::HIPS].y < LYING; }

int32_t FootballerMover::RestingState(const Moment& now) const {
    using enum engine::InstantUnitState;
    if (_holdsBall) return IDLE_WITH_BALL_HASH;
    if (now.from.State == IDLE_WALL && _animator.Latest().state->name.starts_with("Wall Idle"))
        return _animator.Latest().state->hash;
    for (int back = 0; back <= std::min(DELAY_STAND_FRAMES, now.at.frameIndex); ++back) {
        const UnitInfo3d* was =
            now.at.frames[static_cast<size_t>(now.at.frameIndex - back)].FootballersInfo.Find(now.unit);
        if (was && was->State == GK_PREPARE && now.at.To().FrameSource->isMatchRunning) return GK_PREPARE_HASH;
        if (_animator.Latest().state->hash != GK_PREPARE_HASH) break;
    }
    return STAND_IDLE_HASH;
}

void FootballerMover::ChooseState(const Moment& now, float seconds) {
    const AnimationVamra* clip = now.from.Deed() ? now.from.GetAnimation(now.time) : nullptr;
    // The frame in which one clip ends may already carry the next.
    if (!clip && _clip && now.time < _clip->EndTime() && _clip->GetNormalizedTime(now.time) < 1) clip = _clip;
    if (clip && clip != _clip) MoveFootballerWithAnimation(now, *clip, seconds);
    _clip = clip;

    _leadsBall = clip && clip->IsBallAnimatedAtFrame(now.frame, now.at.bias);
    if (clip)
        _holdsBall = _animator.Latest().state->Note("ball") == "held" ||
                     (_leadsBall && clip->CoreAnimation().EndAnimation() == LoopAnimation::BallIdle);
    else if (glm::distance(vec2(now.ball.x, now.ball.z), vec2(now.position.x, now.position.z)) > FARTHEST_HELD_BALL)
        _holdsBall = false;

    const int32_t resting = RestingState(now);
    _animator.SetRestingState(resting);
    if (!clip) WatchDog(now, resting);
    _animator.Update(seconds);
    if (const FigureState& state = *_animator.Latest().state;
        clip && state.hash == clip->HashName() && !state.motion->Loops())
        _animator.SetNormalizedTime(clip->GetNormalizedTime(now.time));
}

// A clip that was cut short may play itself out, unless something else has begun on his track since.
void FootballerMover::WatchDog(const Moment& now, int32_t resting) {
    const FigureState& state = *_animator.Latest().state;
    const bool mayGoOn = !state.motion->Loops() && (state.hash == now.from.LastAnimationHash || now.from.Deed());
    if (state.hash != resting && !mayGoOn) _animator.CrossFade(resting, REST_FADE);
}

void FootballerMover::MoveFootballerWithAnimation(const Moment& now, const AnimationVamra& clip, float seconds) {
    // Getting up and going down take their time.
    const FigureState* state = FootballerBody::Get().motions.Find(clip.HashName());
    const bool beginsLying = state && state->At(0, state->dials)[Stance::HIPS].y < LYING;
    const float untilEvent = (clip.EventTime() - now.time) / FRAMES_PER_SECOND;
    const float slowest = IsLying() != beginsLying ? 4 * CLIP_FADE : CLIP_FADE;
    const float fade = untilEvent > 0 || clip.HasContact() ? std::clamp(untilEvent * .7f, 0.f, slowest) : slowest;
    _animator.CrossFade(clip.HashName(), seconds == 0 ? 0 : fade, clip.GetNormalizedTime(now.time));
    for (const BlendParam& parameter : clip.BlendParams())
        _animator.SetFloat(FigureHash(parameter.Name), parameter.Value);
    if (clip.HasContact()) FindTouch(now, clip);
}

void FootballerMover::FindTouch(const Moment& now, const AnimationVamra& clip) {
    const FigureAnimator::Playing& playing = _animator.Latest();
    const float event = playing.state->motion->Mark("event").value_or(0);
    const float touch = playing.state->motion->Mark("touch").value_or(event);
    const Stance stance = playing.state->At(touch, playing.dials);
    _touchTime = clip.EventTime() + std::round((touch - event) * FRAMES_PER_SECOND);
    _boneAtTouch = ContactPoint(*playing.state, stance, stance.Solve(FootballerBody::Get().skeleton));
    const int index = std::clamp(now.at.From().StartFrameIndex + static_cast<int>(_touchTime), 0,
                                 static_cast<int>(now.at.frames.size()) - 1);
    const Frame3d& frame = now.at.frames[static_cast<size_t>(index)];
    const UnitInfo3d* unit = frame.FootballersInfo.Find(now.unit);
    _ballAtTouch = ConvertBallCoords(frame.BallCoords3d) - OnGrass(unit ? unit->Coords : clip.EventPoint.Coords);
}

void FootballerMover::SetupMovement(const Moment& now, float seconds) {
    Turn(now, seconds);
    _place = {now.position, Turned({0, _facing.value, 0})};
    const vec3 ownVelocity = glm::conjugate(_place.rotation) * now.velocity;
    _gait.Update({ownVelocity.x, ownVelocity.z}, now.from.IsFastRun && now.from.Velocity > FAST_RUN_FROM, seconds);
    for (int ahead = 1; ahead <= FRAMES_TO_AIM_A_STRIDE; ++ahead)
        if (const UnitInfo3d* unit = now.at.Ahead(ahead).FootballersInfo.Find(now.unit); unit && unit->TouchesBall) {
            _gait.AimStride(now.speed * (static_cast<float>(ahead) - now.at.bias) / FRAMES_PER_SECOND,
                            now.speed * seconds);
            break;
        }
    _balance.Update(now.velocity, now.IntendedVelocity(), seconds);
}

// Nobody sprints sideways: from some speed on his legs point where he goes, and only chest and head stay with the ball.
void FootballerMover::Turn(const Moment& now, float seconds) {
    const bool moves = now.speed > .5f;
    const float travel = moves ? YawOf(now.velocity) : _facing.value,
                strafe = std::abs(NormalizeAngle(now.view - travel));
    const float slack = _runsForward ? .85f : 1;
    if (moves) _runsForward = strafe < 50 / slack || now.speed > (strafe < 125 ? 3.6f : 5.4f) * slack;
    float wanted = moves && _runsForward ? travel : now.view, chest = NormalizeAngle(now.view - wanted);

    const FigureAnimator::Playing& playing = _animator.Latest();
    const bool isBound = _clip && Boundness(playing) > 0;
    if (isBound || (_clip && !moves)) {
        wanted = 90 - _clip->StartPoint.ViewAngle + playing.state->At(playing.seconds, playing.dials)[Stance::TURN].x;
        if (now.speed > 3 && _clip->CoreAnimation().EndAnimation() == LoopAnimation::Run)
            wanted = travel + std::clamp(NormalizeAngle(wanted - travel), -50.f, 50.f);
    }
    const Agility agility = isBound ? FOR_A_CONTACT : _clip ? IN_A_CLIP : moves ? ON_HIS_WAY : ON_THE_SPOT;
    _facing.Pull(NormalizeAngle(wanted - _facing.value), agility.stiffness, 1, seconds);
    _facing.rate = IsLying() ? 0 : std::clamp(_facing.rate, -agility.fastest, agility.fastest);
    _facing.Move(seconds);
    if (_frame < 0 && _clip) _facing.value = wanted;  // His first moment.

    if (_clip || std::abs(chest) > 150) chest = 0;
    const float most = MOST_CHEST_TURN * (1 - .7f * glm::smoothstep(4.f, 7.f, now.speed));
    _chestTurn = glm::mix(_chestTurn, std::clamp(chest * .5f, -most, most), ShareIn(seconds, .15f));
}

void FootballerMover::FindStance(const Moment& now) {
    const float moving = _gait.Share();
    const Stance gait = moving > 0 ? _gait.GetStance() : Stance();
    _gaitShare = 0;
    _stance = _animator.GetStance([&](const FigureAnimator::Playing& playing, Stance& stance) {
        const float freedom = 1 - Boundness(playing), legs = moving * freedom;
        const bool keepsArms =
            playing.state->Note("arms") == "kept" && (playing.state->hash != GK_PREPARE_HASH || now.speed < 4);
        stance.MixIn(gait, legs, keepsArms ? 0 : legs);
        _balance.Apply(stance, _place.rotation, freedom, playing.state->hash == STAND_IDLE_HASH);
        _gaitShare = glm::mix(_gaitShare, legs, playing.weight);
    });
}

void FootballerMover::WatchBall(const Moment& now, float seconds) {
    const float fromChest = NormalizeAngle(YawOf(now.ball - now.position) - _facing.value - _chestTurn);
    const bool watches = HeadControl() && !_holdsBall && std::abs(fromChest) <= NECK_RESET_ROTATION_ANGLE;
    const float wanted = watches ? std::clamp(fromChest, -NECK_MAX_ROTATION_ANGLE, NECK_MAX_ROTATION_ANGLE) : 0;
    _headTurn = glm::mix(_headTurn, wanted, ShareIn(seconds, .1f));
    _stance[Stance::TWIST].y += _chestTurn;
    _stance[Stance::LOOK].y += _headTurn + _chestTurn * .55f;
}

// The match puts the ball near him, not on his foot or his forehead: around the contact he reaches for it.
void FootballerMover::MeetBall(const Moment& now) {
    const FigureState& state = *_animator.Latest().state;
    const std::string_view bone = state.Note("bone");
    if (!_clip || bone.empty() || bone == "ball") return;
    vec3 miss = glm::conjugate(_place.rotation) * _ballAtTouch - _boneAtTouch;
    const float distance = glm::length(miss), away = std::abs(now.time - _touchTime) / FRAMES_PER_SECOND;
    if (distance > 3 * MOST_REACH) return;
    if (distance > MOST_REACH) miss *= MOST_REACH / distance;

    const float slowly = 1 - glm::smoothstep(0.f, .24f, away), quickly = 1 - glm::smoothstep(0.f, .13f, away);
    const vec3 body = miss * slowly * (bone == "foot" ? vec3(.6f, 0, .6f) : vec3(1, bone == "head", 1));
    for (const int channel : {Stance::HIPS, Stance::FOOT_R, Stance::FOOT_L}) {
        _stance[channel] += glm::vec4(body, 0);
        _stance[channel].y = std::max(_stance[channel].y, 0.f);
    }
    if (bone != "foot") return;
    glm::vec4& foot = _stance[state.mirrored ? Stance::FOOT_L : Stance::FOOT_R];
    foot += glm::vec4((miss - body) * quickly, 0);
    foot.y = std::max(foot.y, 0.f);
}

vec3 FootballerMover::Contact() const {
    return (_place * BonePlace{ContactPoint(*_animator.Latest().state, _stance, _pose)}).position;
}

std::optional<vec3> FootballerMover::BallBone() const {
    if (!_leadsBall && !_holdsBall) return {};
    vec3 ball = (_place * BonePlace{_stance.PropPosition(_pose)}).position;
    ball.y = std::max(ball.y, BALL_HEIGHT);
    return ball;
}

}  // namespace client
