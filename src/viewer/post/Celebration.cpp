#include "viewer/post/Celebration.h"

#include "viewer/post/Detours.h"

#include <glm/common.hpp>

namespace client {

using glm::vec2;
using State = engine::InstantUnitState;

namespace {
constexpr float CHASING_STEP = .78f, QUICKENING = .15f;  // Metres a frame.
constexpr int FRAMES_TO_SET_OFF = 3, FRAMES_TOGETHER = 12, COMPANY = 3;

// Own goals have none.
std::optional<UnitMoment> FindScorer(Frames3d& frames, int frame, FramesSegment stretch) {
    constexpr int FRAMES_TO_CHEER = 12;
    const auto& events = FrameAt(frames, frame).FrameSource->GameEvents;
    if (std::ranges::none_of(events, [](const auto& event) { return event->EventType == engine::GameEventType::GOAL; }))
        return {};
    for (int later = frame; later <= std::min(frame + FRAMES_TO_CHEER, stretch.EndFrame); ++later)
        for (const auto& [footballer, unit] : FrameAt(frames, later).FootballersInfo)
            if (unit.State == State::GOAL_HAPPY) return UnitMoment(frames, footballer, frame, stretch);
    return {};
}

using Men = std::vector<const engine::Footballer*>;

int FramesTo(vec2 place, const UnitMoment& man) {
    return FRAMES_TO_SET_OFF + Ceil(glm::distance(man.Place(), place) / CHASING_STEP);
}

// He slows down on his way, and stands where he would have been after so many frames.
void StopAfter(const UnitMoment& scorer, int stop, int last) {
    std::vector<vec2> way;
    for (int offset = 0; offset <= stop + 1; ++offset) way.push_back(scorer.Place(offset));
    for (int offset = 1; offset <= last; ++offset) {
        const auto time = static_cast<float>(std::min(offset, 2 * stop));
        const float reached = time - time * time / static_cast<float>(4 * stop);
        const auto before = static_cast<size_t>(reached);
        scorer.Unit(offset).Coords = glm::mix(way[before], way[before + 1], reached - std::floor(reached));
    }
}

// As far along his way as two friends can still be with him for a while.
int FindMeeting(const UnitMoment& scorer, const Men& friends, int last) {
    constexpr int SHORTEST = 5, LONGEST = 17;  // Before a break there is more time than he needs.
    for (int stop = std::min(last / 2, LONGEST); stop > SHORTEST; --stop)
        if (std::ranges::count_if(friends, [&](const engine::Footballer* man) {
                return FramesTo(scorer.Place(stop), scorer.Of(man)) <= last - FRAMES_TOGETHER;
            }) >= 2)
            return stop;
    return SHORTEST;
}

// Where he runs in his close-up, which begins a moment after the goal. The camera awaits him there.
float HeadingOf(const UnitMoment& scorer, int last) {
    int begin = 0;
    while (begin < last / 2 &&
           FrameAt(scorer.frames, scorer.Number(begin)).FrameSource->cameraMode != engine::CameraMode::SCORED_PLAYER)
        ++begin;
    return GetAngleNorm(scorer.Place(begin), scorer.Place(last));
}

// Side by side with the others, and not before his face.
vec2 PlaceBeside(const UnitMoment& scorer, int last, const UnitMoment& man, const std::vector<vec2>& taken) {
    constexpr float ARMS_LENGTH = 1.05f, BEFORE_HIS_FACE = 70, STEP = 15;
    const vec2 meeting = scorer.Place(last);
    const float heading = HeadingOf(scorer, last), from = GetAngleNorm(meeting, man.Place());
    const auto isFree = [&](float angle) {
        return std::abs(DeltaAngle(heading, angle)) > BEFORE_HIS_FACE && std::ranges::none_of(taken, [&](vec2 other) {
                   return glm::distance(other, meeting + Direction(angle) * ARMS_LENGTH) < ARMS_LENGTH * .9f;
               });
    };
    float angle = from;
    for (float aside = STEP; aside < 180 && !isFree(angle); aside += STEP)
        angle = isFree(from + aside) ? from + aside : from - aside;
    return meeting + Direction(angle) * ARMS_LENGTH;
}

// His close-up is taken from where he runs to.
vec2 LensFor(const UnitMoment& scorer, int last) {
    constexpr float TO_THE_LENS = 8;
    return scorer.Place(last) + Direction(HeadingOf(scorer, last)) * TO_THE_LENS;
}

// Whoever would cross the view between the scorer and the lens goes along its edge.
vec2 StepRoundView(vec2 place, vec2 step, vec2 scorer, vec2 lens, float room) {
    constexpr float SIDESTEP = .35f;
    const vec2 view = lens - scorer;
    const auto away = [&](vec2 from) {
        return from - (scorer + view * std::clamp(glm::dot(from - scorer, view) / glm::dot(view, view), 0.f, 1.f));
    };
    const float gap = room - glm::length(away(place + step));
    const vec2 out = away(place);
    if (gap <= 0 || out == vec2(0)) return step;
    const vec2 side = glm::normalize(out);
    return StepTowards({}, step + side * (std::min(gap, SIDESTEP) - std::min(glm::dot(step, side), 0.f)), CHASING_STEP);
}

void RunTo(vec2 place, const UnitMoment& man, const UnitMoment& scorer, int last) {
    constexpr float BESIDE_HIM = .9f;
    const vec2 face = scorer.Place(last), lens = LensFor(scorer, last);
    vec2 step = man.Place() - man.Place(-1);
    const int arrival = std::min(FramesTo(place, man), last);
    for (int offset = 1; offset <= last; ++offset) {
        UnitInfo3d& unit = man.Unit(offset);
        const vec2 before = man.Place(offset - 1);
        const float most = std::min(glm::length(step) + QUICKENING, CHASING_STEP);
        const vec2 straight = StepTowards(before, place, most) - before;
        const float turned = std::min(static_cast<float>(offset) / FRAMES_TO_SET_OFF, 1.f);
        step = StepRoundView(before, glm::mix(step, straight, turned), scorer.Place(offset), lens, BESIDE_HIM);
        unit.Coords = before + step;
        unit.Sight = face;
        unit.State = offset == arrival ? State::GOAL_HAPPY_STAND : State::RUN_STRAIGHT;
    }
}

// Opponents and the referee stay out of his way, and out of the picture.
void MakeRoom(const UnitMoment& man, const UnitMoment& scorer, int last) {
    constexpr float ROOM = 3.5f;
    const vec2 lens = LensFor(scorer, last);
    for (int offset = 1; offset <= last; ++offset) {
        UnitInfo3d& unit = man.Unit(offset);
        const vec2 before = man.Place(offset - 1), step = StepTowards(before, unit.Coords, CHASING_STEP) - before;
        unit.Coords = before + (unit.Deed() ? step : StepRoundView(before, step, scorer.Place(offset), lens, ROOM));
    }
}
}  // namespace

void GatherRoundScorer(Frames3d& frames, int frame, FramesSegment stretch) {
    const std::optional<UnitMoment> scorer = FindScorer(frames, frame, stretch);
    const int last = stretch.EndFrame - frame;
    if (!scorer || last < FRAMES_TOGETHER) return;
    Men friends, others;
    for (const auto& [footballer, unit] : FrameAt(frames, frame).FootballersInfo)
        if (footballer != scorer->footballer)
            (footballer != RefereePlayer() && footballer->TeamType() == scorer->footballer->TeamType() ? friends
                                                                                                       : others)
                .push_back(footballer);

    StopAfter(*scorer, FindMeeting(*scorer, friends, last), last);
    const vec2 meeting = scorer->Place(last);
    std::ranges::sort(friends, {}, [&](const auto* man) { return glm::distance(scorer->Of(man).Place(), meeting); });
    std::vector<vec2> taken;
    for (const engine::Footballer* footballer : friends) {
        const UnitMoment man = scorer->Of(footballer);
        if (taken.size() == COMPANY || (!taken.empty() && FramesTo(meeting, man) > last)) break;
        taken.push_back(PlaceBeside(*scorer, last, man, taken));
        RunTo(taken.back(), man, *scorer, last);
    }
    for (const engine::Footballer* other : others) MakeRoom(scorer->Of(other), *scorer, last);
}

}  // namespace client
