#include "viewer/frames/PostProcessorUtils.h"

#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>

namespace client {

float NormalizeAngle(float degrees) { return std::abs(degrees) <= 180 ? degrees : std::remainder(degrees, 360.f); }

float DeltaAngle(float from, float to) {
    const float turn = NormalizeAngle(to - from);
    return turn == -180 ? 180 : turn;
}

float LerpAngle(float from, float to, float share) { return from + DeltaAngle(from, to) * std::clamp(share, 0.f, 1.f); }
float GetAngleNorm(glm::vec2 from, glm::vec2 to) { return glm::degrees(std::atan2(to.y - from.y, to.x - from.x)); }
glm::vec2 Direction(float degrees) { return {std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees))}; }
bool Vec2Equals(glm::vec2 a, glm::vec2 b) { return std::abs(a.x - b.x) < .03f && std::abs(a.y - b.y) < .03f; }
bool IsAnglesSimilarDeg(float a, float b) { return std::abs(a - b) < 55; }

float MoveTowardsAngle(float from, float to, float most) {
    return NormalizeAngle(from + std::clamp(DeltaAngle(from, to), -most, most));
}

bool IsUnitStanding(glm::vec2 previous, glm::vec2 current, glm::vec2 next) {
    return Vec2Equals(previous, current) && Vec2Equals(current, next);
}
bool IsUnitStarting(glm::vec2 previous, glm::vec2 current, glm::vec2 next, bool isBeginOfSegment) {
    return (isBeginOfSegment || Vec2Equals(previous, current)) && !Vec2Equals(current, next);
}
bool IsUnitStopping(glm::vec2 previous, glm::vec2 current, glm::vec2 next) {
    return !Vec2Equals(previous, current) && Vec2Equals(current, next);
}

bool StateIsEvent(engine::InstantUnitState state) {
    using enum engine::InstantUnitState;
    return state != RUN_STRAIGHT && state != RUN_STRAFE_FOR_BALL && state != STAND;
}

Frame3d& FrameAt(Frames3d& frames, int frame) {
    return frames[static_cast<size_t>(std::clamp(frame, 0, LastFrame(frames)))];
}
const Frame3d& FrameAt(const Frames3d& frames, int frame) { return FrameAt(const_cast<Frames3d&>(frames), frame); }

UnitInfo3d* GetUnitInfo(Frames3d& frames, int frame, const engine::Footballer* footballer) {
    return FrameAt(frames, frame).FootballersInfo.Find(footballer);
}
const UnitInfo3d* GetUnitInfo(const Frames3d& frames, int frame, const engine::Footballer* footballer) {
    return FrameAt(frames, frame).FootballersInfo.Find(footballer);
}

glm::vec2 CoordsAt(const Frames3d& frames, float time, const engine::Footballer* footballer) {
    const int frame = Floor(time);
    const UnitInfo3d *from = GetUnitInfo(frames, frame, footballer), *to = GetUnitInfo(frames, frame + 1, footballer);
    if (!from) return to ? to->Coords : glm::vec2(0);
    if (!to || FrameAt(frames, frame + 1).IsFadeOut) return from->Coords;
    return glm::mix(from->Coords, to->Coords, time - static_cast<float>(frame));
}

float GetMoveAngleNorm(const Frames3d& frames, int frame, const engine::Footballer* footballer, float lastAngle) {
    const UnitInfo3d *from = GetUnitInfo(frames, frame, footballer), *to = GetUnitInfo(frames, frame + 1, footballer);
    if (!from || !to || from->Coords == to->Coords || FrameAt(frames, frame + 1).IsFadeOut)
        return NormalizeAngle(lastAngle);
    return GetAngleNorm(from->Coords, to->Coords);
}

KeyPoint CreateKeyPointAtFrame(const Frames3d& frames, int frame, const engine::Footballer* footballer) {
    const UnitInfo3d& unit = *GetUnitInfo(frames, frame, footballer);
    const float sight = GetAngleNorm(unit.Coords, unit.Sight);
    return {static_cast<float>(frame), unit.Coords, sight, sight, UnitMovingState::FADEOUT};
}

KeyPoint CreateKeyPointBeforeFadeIn(const Frames3d& frames, int frame, const engine::Footballer* footballer) {
    const UnitInfo3d& unit = *GetUnitInfo(frames, frame, footballer);
    const float angle = unit.IsStrafing()
                            ? GetAngleToBallNorm(unit.Coords, FrameAt(frames, frame).BallCoords3d)
                            : GetMoveAngleNorm(frames, frame - 1, footballer, GetAngleNorm(unit.Coords, unit.Sight));
    return {static_cast<float>(frame), unit.Coords, angle, angle, UnitMovingState::STAND, unit.IsStrafing()};
}

}  // namespace client
