#pragma once

#include "viewer/frames/PostProcessorUtils.h"

#include <glm/geometric.hpp>

namespace client {

// One unit in one frame, and what lies around it. Every argument counts frames from there: -1 is the one before.
// Nothing is read across a cut, or from a frame in which he is not on the pitch: the nearest on this side stands in.
class UnitMoment {
public:
    UnitMoment(Frames3d& frames, const engine::Footballer* footballer, int frame, FramesSegment stretch)
        : frames(frames), footballer(footballer), frame(frame), stretch(stretch) {}

    int Number(int offset) const { return std::clamp(frame + offset, stretch.StartFrame, stretch.EndFrame); }
    float Time(float offset = 0) const { return static_cast<float>(frame) + offset; }

    UnitInfo3d& Unit(int offset = 0) const {
        for (int number = Number(offset);; number += number < frame ? 1 : -1)
            if (UnitInfo3d* unit = GetUnitInfo(frames, number, footballer)) return *unit;
    }
    glm::vec2 Place(int offset = 0) const { return Unit(offset).Coords; }
    float SightDir(int offset = 0) const { return GetAngleNorm(Place(offset), Unit(offset).Sight); }
    float MoveDir() const { return GetAngleNorm(Place(-2), Place()); }
    bool IsStill(int first, int second) const { return Vec2Equals(Place(first), Place(second)); }

    glm::vec3 Ball(int offset = 0) const { return FrameAt(frames, Number(offset)).BallCoords3d; }
    glm::vec2 BallPlace(int offset = 0) const { return Ball(offset); }
    float Height(int offset = 0) const { return Ball(offset).z; }
    float BallDir(int offset = 0) const { return GetAngleNorm(BallPlace(offset), BallPlace(offset + 1)); }
    float KickSpeed() const { return glm::distance(Ball(), Ball(1)); }  // Metres a frame.
    float DirToBall(int from, int ball) const { return GetAngleNorm(Place(from), BallPlace(ball)); }

    glm::vec2 NearestOther() const {
        glm::vec2 nearest(1e6f);
        for (const auto& [other, unit] : FrameAt(frames, frame).FootballersInfo)
            if (other != footballer && glm::distance(unit.Coords, Place()) < glm::distance(nearest, Place()))
                nearest = unit.Coords;
        return nearest;
    }

    Frames3d& frames;
    const engine::Footballer* const footballer;
    const int frame;
    const FramesSegment stretch;
};

}  // namespace client
