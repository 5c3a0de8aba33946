#pragma once

#include "viewer/frames/Frame3d.h"

#include <cmath>

// Geometry and look-ups on the frames of one time. Every frame number is limited to the frames that there are.
namespace client {

inline constexpr float BALL_HEIGHT = .15f;  // Of its middle in the 3D view, when it lies on the grass.

inline int Floor(float time) { return static_cast<int>(std::floor(time)); }
inline int Ceil(float time) { return static_cast<int>(std::ceil(time)); }

float NormalizeAngle(float degrees);     // Into -180 to 180.
float DeltaAngle(float from, float to);  // The shorter way round.
float LerpAngle(float from, float to, float share);
float GetAngleNorm(glm::vec2 from, glm::vec2 to);
glm::vec2 Direction(float degrees);
bool Vec2Equals(glm::vec2 a, glm::vec2 b);  // To within 3 cm.
bool StateIsEvent(engine::InstantUnitState state);

inline int LastFrame(const Frames3d& frames) { return static_cast<int>(frames.size()) - 1; }
Frame3d& FrameAt(Frames3d& frames, int frame);
const Frame3d& FrameAt(const Frames3d& frames, int frame);

// nullptr: he is not on the pitch then.
UnitInfo3d* GetUnitInfo(Frames3d& frames, int frame, const engine::Footballer* footballer);
const UnitInfo3d* GetUnitInfo(const Frames3d& frames, int frame, const engine::Footballer* footballer);
glm::vec2 CoordsAt(const Frames3d& frames, float time, const engine::Footballer* footballer);

// From this frame to the next; `lastAngle` if he doesn't move.
float GetMoveAngleNorm(const Frames3d& frames, int frame, const engine::Footballer* footballer, float lastAngle);

}  // namespace client
