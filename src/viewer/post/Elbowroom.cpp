#include "viewer/post/Elbowroom.h"

#include "viewer/frames/AnimationVamra.h"
#include "viewer/frames/PostProcessorUtils.h"

#include <glm/geometric.hpp>

namespace client {

using glm::vec2;

namespace {
constexpr float ELBOWROOM = .72f, NEIGHBOURHOOD = 1.6f, FURTHEST_SWERVE = .8f;  // Metres.
constexpr int SWERVE_FRAMES = 4, SWERVE_ROUNDS = 4;

struct Way {
    std::vector<UnitInfo3d*> units;  // For each frame of the stretch.
    std::vector<float> freedom;      // 0 where he must be exactly there.
    std::vector<vec2> shift, push;

    vec2 At(size_t i) const { return units[i]->Coords + shift[i]; }
    vec2 Step(size_t i) const {
        return units[std::min(i + 1, units.size() - 1)]->Coords - units[i > 0 ? i - 1 : 0]->Coords;
    }
};
struct Meeting {
    Way *one, *other;
    size_t frame;
};

bool KeepsHisPlace(const Frame3d& frame, const engine::Footballer* footballer, const UnitInfo3d& unit) {
    const AnimationVamra* clip = unit.Animation.get();
    if (clip && (clip->KeepsHisPlace || clip->HasContact())) return true;
    return frame.FrameSource->FootballerWithBall == footballer &&
           glm::distance(unit.Coords, vec2(frame.BallCoords3d)) < 1;
}

std::vector<Way> FindWays(Frames3d& frames, FramesSegment stretch) {
    std::vector<Way> ways;
    for (const auto& entry : FrameAt(frames, stretch.StartFrame).FootballersInfo) {
        Way& way = ways.emplace_back();
        for (int frame = stretch.StartFrame; frame <= stretch.EndFrame; ++frame) {
            UnitInfo3d* unit = GetUnitInfo(frames, frame, entry.first);
            if (!unit) break;
            way.units.push_back(unit);
            way.freedom.push_back(KeepsHisPlace(FrameAt(frames, frame), entry.first, *unit) ? 0 : 1);
        }
        const size_t count = way.units.size();
        for (size_t i = 1; i < count; ++i)
            way.freedom[i] = std::min(way.freedom[i], way.freedom[i - 1] + 1.f / SWERVE_FRAMES);
        for (size_t i = count - 1; i-- > 0;)
            way.freedom[i] = std::min(way.freedom[i], way.freedom[i + 1] + 1.f / SWERVE_FRAMES);
        way.shift = way.push = std::vector(count, vec2(0));
    }
    return ways;
}

std::vector<Meeting> FindMeetings(std::vector<Way>& ways) {
    std::vector<Meeting> meetings;
    for (auto one = ways.begin(); one != ways.end(); ++one)
        for (auto other = one + 1; other != ways.end(); ++other)
            for (size_t frame = 0, count = std::min(one->units.size(), other->units.size()); frame < count;) {
                constexpr float FASTEST_APPROACH = 2.2f;
                const float gap = glm::distance(one->units[frame]->Coords, other->units[frame]->Coords) - NEIGHBOURHOOD;
                if (gap < 0) meetings.push_back({&*one, &*other, frame});
                frame += 1 + static_cast<size_t>(std::max(gap, 0.f) / FASTEST_APPROACH);
            }
    return meetings;
}

// Men who pass each other give way sideways, and the faster one does most of it.
void Part(const Meeting& meeting) {
    Way &one = *meeting.one, &other = *meeting.other;
    const size_t frame = meeting.frame;
    vec2 apart = one.At(frame) - other.At(frame);
    const float overlap = ELBOWROOM - glm::length(apart);
    if (overlap <= 0) return;
    const vec2 passing = one.Step(frame) - other.Step(frame);
    if (glm::length(passing) > .3f) {
        const vec2 across = glm::normalize(vec2(-passing.y, passing.x));
        apart = glm::dot(apart, across) < 0 ? -across : across;
    }
    apart = glm::length(apart) > .001f ? glm::normalize(apart) : vec2(0, 1);
    const auto readiness = [frame](const Way& way) {
        return way.freedom[frame] * (.05f + glm::length(way.Step(frame)));
    };
    const float both = readiness(one) + readiness(other);
    if (both == 0) return;
    one.push[frame] += apart * overlap * readiness(one) / both;
    other.push[frame] -= apart * overlap * readiness(other) / both;
}

// A push is spread over the frames around it.
void Swerve(Way& way) {
    const auto count = static_cast<int>(way.units.size());
    for (int frame = 0; frame < count; ++frame) {
        const vec2 push = std::exchange(way.push[frame], vec2(0));
        if (push == vec2(0)) continue;
        for (int i = std::max(frame - SWERVE_FRAMES + 1, 0); i < std::min(frame + SWERVE_FRAMES, count); ++i)
            way.shift[i] += push * way.freedom[i] * float(SWERVE_FRAMES - std::abs(i - frame)) /
                            (SWERVE_FRAMES * SWERVE_FRAMES * .8f);
    }
}
}  // namespace

void KeepApart(Frames3d& frames, FramesSegment stretch) {
    std::vector<Way> ways = FindWays(frames, stretch);
    const std::vector<Meeting> meetings = FindMeetings(ways);
    for (int round = 0; round < SWERVE_ROUNDS; ++round) {
        for (const Meeting& meeting : meetings) Part(meeting);
        for (Way& way : ways) Swerve(way);
    }
    for (Way& way : ways)
        for (size_t i = 0; i < way.units.size(); ++i)
            if (const float length = glm::length(way.shift[i]); length > 0)
                way.units[i]->Coords += way.shift[i] * std::min(FURTHEST_SWERVE / length, 1.f);
}

}  // namespace client
