#include "base/Random.h"
#include "viewer/post/AnimationAdder.h"

// Duels, celebrations, the wall and the referee.
namespace client {

namespace {
void EndAt(AnimationVamra& clip, int frame) {
    clip.EndPoint.TimeInFrames = static_cast<float>(frame);
    clip.EndFillFrame = frame;
}

// The card of this frame, and the man who gets it. Nobody: there is none.
std::pair<engine::GameEventType, const engine::Footballer*> FindBooking(const UnitMoment& at) {
    using enum engine::GameEventType;
    for (const engine::GameEventPtr& event : FrameAt(at.frames, at.frame).FrameSource->GameEvents) {
        if (event->EventType != YELLOW_CARD && event->EventType != SECOND_YELLOW_CARD && event->EventType != RED_CARD)
            continue;
        const auto* params = static_cast<const engine::GameEvent&>(*event).As<engine::FootballerEventParams>();
        if (params && GetUnitInfo(at.frames, at.frame, params->Footballer.get()))
            return {event->EventType, params->Footballer.get()};
    }
    return {YELLOW_CARD, nullptr};
}

glm::vec2 StepTowards(glm::vec2 from, glm::vec2 to, float most) {
    const float way = glm::distance(from, to);
    return way <= most ? to : glm::mix(from, to, most / way);
}

// The engine's referee books from wherever he is. This one has set off early enough to stand before the man.
void RunUpTo(const UnitMoment& referee, glm::vec2 booked) {
    constexpr float FACE_TO_FACE = 2, STRIDE = .75f;  // Metres, and metres a frame.
    referee.Unit().Coords = StepTowards(booked, referee.Place(), FACE_TO_FACE);
    for (int offset = -1; referee.frame + offset >= referee.stretch.StartFrame; --offset) {
        const glm::vec2 place = StepTowards(referee.Place(offset + 1), referee.Place(offset), STRIDE);
        if (std::exchange(referee.Unit(offset).Coords, place) == place) break;
    }
}
}  // namespace

AnimationPtr AnimationAdder::GetTacklingSuccessDefenderAnimation(At at) {
    constexpr auto NAME = "Tackling Success Defender Front";
    const int start = -std::max(Ceil(Find(NAME)->At().TimeToEvent * FRAMES_PER_SECOND), 1);
    const float angle = at.IsStill(start, 0) ? at.DirToBall(0, -2) : GetAngleNorm(at.Place(start), at.Place());
    Ball(at).CorrectBallRollingFromTo(at.frame, at.Number(4));
    return Build(NAME, at, -1, angle);
}

AnimationPtr AnimationAdder::GetTacklingFailAnimation(At at, bool isDefender) {
    const float play = at.BallDir(-1);
    const float lunge = isDefender ? at.DirToBall(-1, 0) : GetAngleNorm(at.Place(), at.NearestOther());
    const float turn = DeltaAngle(play, lunge);
    const std::string side = std::abs(turn) >= 135 ? "Front" : turn < 0 ? "Back" : "Left";
    return Build((isDefender ? "Tackling Fail Defender " : "Tackling Fail Attacker ") + side, at, 0,
                 isDefender ? lunge : play);
}

AnimationPtr AnimationAdder::GetTacklingFoulDefenderAnimation(At at) {
    const float lunge = at.DirToBall(-1, 0), turn = DeltaAngle(at.BallDir(-1), lunge);
    const std::string side = std::abs(turn) > 135 ? "Back" : turn < -45 ? "Right" : turn > 45 ? "Left" : "Front";
    return Build("Tackling Foul Defender " + side, at, 0, lunge);
}

// He lies where he has fallen, beside the man who tripped him.
AnimationPtr AnimationAdder::GetTacklingFoulAttackerAnimation(At at) {
    constexpr int FRAMES_FALLING = 4, FRAMES_DOWN = 24;
    const float play = at.BallDir(-1), turn = DeltaAngle(play, GetAngleNorm(at.BallPlace(), at.NearestOther()));
    const std::string side = std::abs(turn) <= 45 || std::abs(turn) >= 135 ? "Back" : turn < 0 ? "Right" : "Left";
    for (int offset = FRAMES_FALLING; offset <= FRAMES_DOWN; ++offset)
        at.Unit(offset).Coords = at.Place(FRAMES_FALLING);
    return Build("Tackling Foul Attacker " + side, at, 0, play);
}

AnimationPtr AnimationAdder::GetPainAnimation(At at) {
    const AnimationVamra* fall = GetPrevAnimation(at.frame, at.frames, at.footballer);
    return fall ? Build("Pain", at, 0, fall->EndPoint.ViewAngle) : nullptr;
}

// Each begins a little later than his neighbour, and after what he is doing.
AnimationPtr AnimationAdder::GetSimplestAnimation(At at, State state) {
    const AnimationVamra* last = GetPrevAnimation(at.frame, at.frames, at.footballer);
    if (last && last->CoreAnimation().EndAnimation() == LoopAnimation::BallIdle) return nullptr;  // His hands are full.
    const auto numbered = [](const char* name, int count, int& latest) {
        return name + std::to_string(RandomUnique(count, latest, 1));
    };
    const bool isSad = state == State::GOAL_SAD, isScorer = state == State::GOAL_HAPPY;
    const std::string name = isScorer ? numbered("Goal Happy ", 16, _lastGoalHappy)
                             : isSad  ? numbered("Goal Sad ", 7, _lastGoalSad)
                                      : numbered("Goal Happy Stand ", 6, _lastGoalHappyStand);
    const auto feelsAlike = [state](const auto& other) { return other.second.State == state; };
    const bool isAlone = std::ranges::count_if(FrameAt(at.frames, at.frame).FootballersInfo, feelsAlike) == 1;
    const int delay =
        isScorer || isAlone ? 0 : RandomUnique(10, isSad ? _lastGoalSadOffset : _lastGoalHappyStandOffset, 2);
    float start = static_cast<float>(at.Number(delay - 1) - at.frame);
    if (const AnimationVamra* running = at.Unit(delay - 1).GetAnimation(at.Time(start)))
        start = running->EndTime() - at.Time();
    const int from = Ceil(start) + 1, to = from + 8;
    const bool isUnderWay = glm::distance(at.Place(from), at.Place(to)) > .5f;
    return Build(name, at, start, isUnderWay ? GetAngleNorm(at.Place(from), at.Place(to)) : at.SightDir(from));
}

// For as long as he stands there.
AnimationPtr AnimationAdder::GetIdleWallAnimation(At at) {
    if (at.Number(-1) < at.frame && at.Unit(-1).State == State::IDLE_WALL) return nullptr;
    const std::string name = "Wall Idle " + std::to_string(RandomUnique(5, _lastWallIdle, 1));
    AnimationPtr clip = Build<RandomAnimationVamra>(name, at, 0, at.DirToBall(0, 0));
    int stays = 0;
    while (at.frame + stays < at.stretch.EndFrame && at.IsStill(0, stays + 1)) ++stays;
    EndAt(*clip, at.frame + stays);
    return clip;
}

AnimationPtr AnimationAdder::GetWallJumpAnimation(At at) {
    int passes = 0;
    for (int offset = 1; offset <= 5; ++offset)
        if (glm::distance(at.BallPlace(offset), at.Place()) < glm::distance(at.BallPlace(passes), at.Place()))
            passes = offset;
    if (at.Height(passes) <= 1.5f) return nullptr;
    const float moment = static_cast<float>(passes) + RandomNumber(-.8f, .05f);
    return Build("Wall Jump " + std::to_string(RandomInteger(0, 2)), at, moment, at.DirToBall(0, 0));
}

AnimationPtr AnimationAdder::GetRefereeShowSideAnimation(At at, State state) {
    int stops = 0;
    while (stops < 5 && !at.IsStill(stops, stops + 1)) ++stops;
    const bool above = at.Place().y > at.BallPlace().y;
    const bool left = above == (state == State::REFEREE_SHOW_SIDE_RIGHT);
    const auto moment = static_cast<float>(at.Number(stops % 5 + 1) - at.frame);
    return Build(left ? "Referee Show Side Left" : "Referee Show Side Right", at, moment, above ? -90 : 90);
}

AnimationPtr AnimationAdder::GetRefereeCardAnimation(At at) {
    constexpr int RAISED_AFTER = 6;
    constexpr float IN_HAND_BEFORE = 3.5f, YELLOW_BEFORE_RED = 4;
    const auto [card, booked] = FindBooking(at);
    const glm::vec2 facing =
        booked ? UnitMoment(at.frames, booked, at.frame, at.stretch).Place(RAISED_AFTER) : at.Unit().Sight;
    if (booked) RunUpTo(at, facing);
    for (int offset = 1; at.frame + offset <= at.stretch.EndFrame; ++offset)  // A cut follows every card.
        at.Unit(offset).Coords = at.Place();
    const auto clip =
        Build<RefereeAnimationVamra>("Referee Show Card", at, RAISED_AFTER, GetAngleNorm(at.Place(), facing));
    const float out = clip->EventTime() - IN_HAND_BEFORE, away = clip->EndTime();
    const float change = card == engine::GameEventType::YELLOW_CARD ? away
                         : card == engine::GameEventType::RED_CARD  ? out
                                                                    : clip->EventTime() + YELLOW_BEFORE_RED;
    clip->YellowCard = {out, change};
    clip->RedCard = {change, away};
    return clip;
}

AnimationPtr AnimationAdder::GetRefereeRunWithBallAnimation(At at) {
    AnimationPtr clip =
        Build("Referee Run With Ball", at, 0, GetMoveAngleNorm(at.frames, at.Number(2), at.footballer, 90));
    EndAt(*clip, at.Number(7));
    return clip;
}

}  // namespace client
