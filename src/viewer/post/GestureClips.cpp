/*
 * Chooses a clip, its moment and the direction he faces for men who are not playing the ball, and
 * returns it, or null where none is wanted. Moments are offsets in frames from the one at hand,
 * while a clip's own times are absolute, so they are converted in both directions. Where the track
 * does not suit the clip, it is changed first, because the angles are read from the new places.
 */
#include "base/Random.h"
#include "viewer/post/AnimationAdder.h"
#include "viewer/post/Detours.h"

#include <algorithm>
#include <optional>

// Protests, celebrations, the wall and the referee.
namespace client {

namespace {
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
    // Without a booking the referee's clip is treated as a yellow card shown to nobody.
    return {YELLOW_CARD, nullptr};
}

// How many frames ago the penalty that he has just taken went in.
std::optional<int> FramesSinceHisPenalty(const UnitMoment& at, const AnimationVamra* last) {
    constexpr float JUST_NOW = 25;  // Frames.
    if (!last || !last->Name().starts_with("Penalty") || at.Time() - last->EventTime() > JUST_NOW) return {};
    // Begins with the first whole frame after his kick. An answer of 0 is a real one, the goal
    // being in this very frame, so callers have to test the optional and not its value.
    for (int frame = Ceil(last->EventTime()); frame <= at.frame; ++frame)
        for (const engine::GameEventPtr& event : FrameAt(at.frames, frame).FrameSource->GameEvents)
            if (event->EventType == engine::GameEventType::GOAL) return at.frame - frame;
    return {};
}

// On his own side of the man, unless somebody stands or lies there.
glm::vec2 PlaceForBooking(const UnitMoment& referee, const UnitMoment& booked) {
    constexpr float FACE_TO_FACE = 2, ROOM = 2;  // Metres.
    const auto placeAt = [&](float aside) {
        return booked.Place() + Direction(GetAngleNorm(booked.Place(), referee.Place()) + aside) * FACE_TO_FACE;
    };
    const auto roomAt = [&](float aside) {
        // More room than 2 m does not count. So all places that are clear enough are equal, and
        // max takes the first of them, the one with the smallest turn. If somebody is .5 m from
        // the straight place and nobody is near the one at 35 degrees, he goes there.
        float room = ROOM;
        for (const auto& [footballer, unit] : FrameAt(booked.frames, booked.frame).FootballersInfo)
            if (footballer != booked.footballer && footballer != referee.footballer)
                room = std::min(room, glm::distance(unit.Coords, placeAt(aside)));
        return room;
    };
    return placeAt(std::ranges::max(std::array{0.f, 35.f, -35.f, 70.f, -70.f, 105.f, -105.f}, {}, roomAt));
}

// The engine's referee books from wherever he is. This one has set off early enough to stand before the man.
void RunUpTo(const UnitMoment& referee, const UnitMoment& booked) {
    constexpr float STRIDE = .75f;  // Metres a frame.
    referee.Unit().Coords = PlaceForBooking(referee, booked);
    // Works backwards from the place he has to reach until it meets his own track. If he stood 3 m
    // away, he is 2.25, 1.5 and .75 m off it in the three frames before, and on it in the fourth.
    // If the stretch begins sooner, he is already on his way in its first frame.
    for (int offset = -1; referee.frame + offset >= referee.stretch.StartFrame; --offset) {
        const glm::vec2 place = StepTowards(referee.Place(offset + 1), referee.Place(offset), STRIDE);
        if (std::exchange(referee.Unit(offset).Coords, place) == place) break;
    }
}
}  // namespace

AnimationPtr AnimationAdder::GetDisturbance2Animation(At at) {
    // From the next frame on he stands still, so this direction is taken once, for the place where
    // he stays.
    StayUntilCut(at);
    const float toReferee = GetAngleNorm(at.Place(), at.Of(RefereePlayer()).Place());
    return Build(_animationBuilder.DrawVariant("Disturbance"), at, 0, toReferee);
}

// Each begins a little later than his neighbour, and after what he is doing. A penalty's scorer does not wait.
AnimationPtr AnimationAdder::GetSimplestAnimation(At at, State state) {
    const AnimationVamra* last = GetPrevAnimation(at.frame, at.frames, at.footballer);
    if (last && last->CoreAnimation().EndAnimation() == LoopAnimation::BallIdle) return nullptr;  // His hands are full.
    const bool isSad = state == State::GOAL_SAD, isScorer = state == State::GOAL_HAPPY;
    const std::string name = _animationBuilder.DrawVariant(isScorer ? "Goal Happy"
                                                           : isSad  ? "Goal Sad"
                                                                    : "Goal Happy Stand");
    int delay = isScorer ? 0 : RandomUnique(10, isSad ? _lastGoalSadOffset : _lastGoalHappyStandOffset, 2);
    const auto sincePenalty = FramesSinceHisPenalty(at, last);
    // Counted from the goal, not from here: 2 frames after it. If it went in 5 frames ago, the
    // delay is -3.
    if (sincePenalty && !isScorer) delay = 2 - *sincePenalty;
    float start = static_cast<float>(at.Number(delay - 1) - at.frame);
    // A clip that still runs at that moment overrides the delay, and its end becomes the start.
    // With an end at 130.5 and the present at 126 that is 4.5.
    if (const AnimationVamra* running = at.Unit(delay - 1).GetAnimation(at.Time(start)))
        start = running->EndTime() - at.Time();
    // This one is added here, at the frame of the goal, because the method can return only one
    // clip.
    if (sincePenalty && isScorer)  // His arms go up before he sets off.
        client::AddAnimation(Build("Goal Happy Stand 0", at.Later(-*sincePenalty), 0, at.SightDir(-*sincePenalty)),
                             at.frames, at.footballer, at.stretch);
    // Looks at the eight frames after the start: 4.5 gives 6 to 14. If he covers more than half a
    // metre in them he faces where he is going, otherwise he goes on looking where he looked.
    const int from = Ceil(start) + 1, to = from + 8;
    const bool isUnderWay = glm::distance(at.Place(from), at.Place(to)) > .5f;
    return Build(name, at, start, isUnderWay ? GetAngleNorm(at.Place(from), at.Place(to)) : at.SightDir(from));
}

// For as long as he stands there.
AnimationPtr AnimationAdder::GetIdleWallAnimation(At at) {
    // One clip serves the whole stand, so only its first frame gets one. In the first frame of a
    // stretch the state before is not asked.
    if (at.Number(-1) < at.frame && at.Unit(-1).State == State::IDLE_WALL) return nullptr;
    AnimationPtr clip =
        _animationBuilder.BuildRandomAnimation(_animationBuilder.DrawVariant("Wall Idle"), at, at.DirToBall(0, 0));
    // Still up to the 12th frame but not the 13th gives 12, and the clip is cut to end there, or
    // at the end of the stretch.
    int stays = 0;
    while (at.frame + stays < at.stretch.EndFrame && at.IsStill(0, stays + 1)) ++stays;
    clip->EndAt(at.Later(stays).Time(), at.Number(stays));
    return InPlace(clip);
}

AnimationPtr AnimationAdder::GetWallJumpAnimation(At at) {
    // The offset, from 0 to 5, at which the ball is nearest to where he stands now; of equal ones
    // the earliest.
    int passes = 0;
    for (int offset = 1; offset <= 5; ++offset)
        if (glm::distance(at.BallPlace(offset), at.Place()) < glm::distance(at.BallPlace(passes), at.Place()))
            passes = offset;
    // Too low to jump for.
    if (at.Height(passes) <= 1.5f) return nullptr;
    // Mostly a little before the ball passes, and different for each man, so that the wall does
    // not rise as one.
    const float moment = static_cast<float>(passes) + RandomNumber(-.8f, .05f);
    return InPlace(Build(_animationBuilder.DrawVariant("Wall Jump"), at, moment, at.DirToBall(0, 0)));
}

AnimationPtr AnimationAdder::GetRefereeShowSideAnimation(At at, State state) {
    // Stays 5 if he does not stand in any of the next frames. The remainder below then makes it 0,
    // and he begins in the next frame; if he stands from offset 2, he begins at 3.
    int stops = 0;
    while (stops < 5 && !at.IsStandAtFrame(stops)) ++stops;
    const bool above = at.Place().y > at.BallPlace().y;
    // He faces the opposite way on the other side of the ball, so the same side of the pitch is on
    // his other hand: above it, right is shown with the left clip, below it with the right one.
    const bool left = above == (state == State::REFEREE_SHOW_SIDE_RIGHT);
    const auto moment = static_cast<float>(at.Number(stops % 5 + 1) - at.frame);
    return Build(left ? "Referee Show Side Left" : "Referee Show Side Right", at, moment, above ? -90 : 90);
}

AnimationPtr AnimationAdder::GetRefereeCardAnimation(At at) {
    constexpr int RAISED_AFTER = 6;
    constexpr float IN_HAND_BEFORE = 3.5f, YELLOW_BEFORE_RED = 4;
    const auto [card, booked] = FindBooking(at);
    const glm::vec2 facing = booked ? at.Of(booked).Place(RAISED_AFTER) : at.Unit().Sight;
    // Has to come before the loop and the clip, which both use the place that it gives him. He
    // stands before the spot where the man will be when the card goes up.
    if (booked) RunUpTo(at, at.Of(booked).Later(RAISED_AFTER));
    for (int offset = 1; at.frame + offset <= at.stretch.EndFrame; ++offset)  // A cut follows every card.
        at.Unit(offset).Coords = at.Place();
    const auto clip = _animationBuilder.BuildAnimation<RefereeAnimationVamra>("Referee Show Card", at, RAISED_AFTER,
                                                                              GetAngleNorm(at.Place(), facing));
    const float out = clip->EventTime() - IN_HAND_BEFORE, away = clip->EndTime() + 1;  // Or with the cut.
    // The yellow card is out until this moment and the red one from then on. For a plain yellow it
    // is the end, for a straight red the beginning, so the other card's span is empty. For a
    // second yellow with the event at 106, yellow shows from 102.5 and red from 110.
    const float change = card == engine::GameEventType::YELLOW_CARD ? away
                         : card == engine::GameEventType::RED_CARD  ? out
                                                                    : clip->EventTime() + YELLOW_BEFORE_RED;
    clip->YellowCard = {out, change};
    clip->RedCard = {change, away};
    return clip;
}

AnimationPtr AnimationAdder::GetRefereeGetBallAnimation(At at, State state) {
    if (state == State::GET_BALL) return Build("Referee Take Ball", at, 0, at.SightDir());
    if (state == State::STOP_WITH_BALL) return Build("Referee With Ball Idle", at, 0, at.SightDir());
    if (state == State::PUT_BALL) return Build("Referee Put Ball", at, 0, at.SightDir());
    // Every other state is the run. Its direction is taken two frames ahead, and the clip is cut
    // to end seven frames on.
    AnimationPtr clip =
        Build("Referee Run With Ball", at, 0, GetMoveAngleNorm(at.frames, at.Number(2), at.footballer, 90));
    clip->EndAt(at.Later(7).Time(), at.Number(7));
    return clip;
}

}  // namespace client
