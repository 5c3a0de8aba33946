#pragma once

#include "viewer/frames/PostProcessorUtils.h"

#include <glm/geometric.hpp>

#include <optional>
#include <stdexcept>

namespace client {

// One unit in one frame, and what lies around it. Every argument counts frames from there: -1 is the one before.
// Nothing is read across a cut, or from a frame in which he is not on the pitch: the nearest on this side stands in.
class UnitMoment {
public:
    UnitMoment(Frames3d& frames, const engine::Footballer* footballer, int frame, FramesSegment stretch)
        : frames(frames), footballer(footballer), frame(frame), stretch(stretch) {}

    int Number(int offset) const { return std::clamp(frame + offset, stretch.StartFrame, stretch.EndFrame); }
    float Time(float offset = 0) const { return static_cast<float>(frame) + offset; }

    UnitMoment Later(int offset) const { return {frames, footballer, Number(offset), stretch}; }
    UnitMoment Of(const engine::Footballer* other) const { return {frames, other, frame, stretch}; }
    std::optional<UnitMoment> FindOther(engine::InstantUnitState state) const {  // Of a duel, known by his state.
        for (const auto& [other, unit] : FrameAt(frames, frame).FootballersInfo)
            if (unit.State == state) return Of(other);
        return {};
    }

    UnitInfo3d& Unit(int offset = 0) const {
        // Towards this frame and past it, then the other way: whoever is sent off at once is gone in it already.
        const int first = Number(offset), towards = first < frame ? 1 : -1;
        for (const int step : {towards, -towards})
            for (int number = first; number == Number(number - frame); number += step)
                if (UnitInfo3d* unit = GetUnitInfo(frames, number, footballer)) return *unit;
        throw std::runtime_error("A footballer is animated in a stretch that he is not in");
    }
    glm::vec2 Place(int offset = 0) const { return Unit(offset).Coords; }
    glm::vec2 EnginePlace(int offset) const {  // Whatever detours he has been given.
        const UnitInfo2d* unit = FrameAt(frames, Number(offset)).Frame2d::FootballersInfo.Find(footballer);
        return unit ? unit->Coords : Place(offset);
    }
    float SightDir(int offset = 0) const { return GetAngleNorm(Place(offset), Unit(offset).Sight); }
    float MoveDir() const { return GetAngleNorm(Place(-2), Place()); }
    float StepDir(int offset) const { return GetAngleNorm(Place(offset), Place(offset + 1)); }
    float StepLength(int offset) const { return glm::distance(Place(offset), Place(offset + 1)); }
    bool IsStill(int first, int second) const { return Vec2Equals(Place(first), Place(second)); }
    bool IsStandAtFrame(int offset) const { return IsStill(offset, offset + 1); }
    bool OwnsBall(int offset = 0) const {
        return FrameAt(frames, Number(offset)).FrameSource->FootballerWithBall == footballer;
    }

    glm::vec3 Ball(int offset = 0) const { return FrameAt(frames, Number(offset)).BallCoords3d; }
    glm::vec2 BallPlace(int offset = 0) const { return Ball(offset); }
    float Height(int offset = 0) const { return Ball(offset).z; }
    float BallDir(int offset = 0) const { return GetAngleNorm(BallPlace(offset), BallPlace(offset + 1)); }
    float KickSpeed() const { return glm::distance(Ball(), Ball(1)); }  // Metres a frame.
    float DirToBall(int from, int ball) const { return GetAngleToBallNorm(Place(from), Ball(ball)); }

    glm::vec2 NearestOther() const {
        glm::vec2 nearest(1e6f);
        for (const auto& [other, unit] : FrameAt(frames, frame).FootballersInfo)
            if (other != footballer && glm::distance(unit.Coords, Place()) < glm::distance(nearest, Place()))
                nearest = unit.Coords;
        return nearest;
    }
    float GetDistToNearestFootballer() const { return glm::distance(NearestOther(), Place()); }

    Frames3d& frames;
    const engine::Footballer* const footballer;
    const int frame;
    const FramesSegment stretch;
};

}  // namespace client
