#pragma once

#include "viewer/frames/Frame3d.h"
#include "viewer/frames/PitchMeasures.h"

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
inline float GetAngleToBallNorm(glm::vec2 from, glm::vec3 ball) { return GetAngleNorm(from, ball); }
float MoveTowardsAngle(float from, float to, float most);
glm::vec2 Direction(float degrees);
bool Vec2Equals(glm::vec2 a, glm::vec2 b);  // To within 3 cm.
bool IsAnglesSimilarDeg(float a, float b);  // Less than 55 degrees apart, and not across the wrap.
bool StateIsEvent(engine::InstantUnitState state);

// By his places in three frames running.
bool IsUnitStanding(glm::vec2 previous, glm::vec2 current, glm::vec2 next);
bool IsUnitStarting(glm::vec2 previous, glm::vec2 current, glm::vec2 next, bool isBeginOfSegment);
bool IsUnitStopping(glm::vec2 previous, glm::vec2 current, glm::vec2 next);

inline int LastFrame(const Frames3d& frames) { return static_cast<int>(frames.size()) - 1; }
Frame3d& FrameAt(Frames3d& frames, int frame);
const Frame3d& FrameAt(const Frames3d& frames, int frame);

// nullptr: he is not on the pitch then.
UnitInfo3d* GetUnitInfo(Frames3d& frames, int frame, const engine::Footballer* footballer);
const UnitInfo3d* GetUnitInfo(const Frames3d& frames, int frame, const engine::Footballer* footballer);
glm::vec2 CoordsAt(const Frames3d& frames, float time, const engine::Footballer* footballer);

// From this frame to the next; `lastAngle` if he doesn't move.
float GetMoveAngleNorm(const Frames3d& frames, int frame, const engine::Footballer* footballer, float lastAngle);

// Where his way begins after a cut, and where it ends before the next. He is in that frame.
KeyPoint CreateKeyPointAtFrame(const Frames3d& frames, int frame, const engine::Footballer* footballer);
KeyPoint CreateKeyPointBeforeFadeIn(const Frames3d& frames, int frame, const engine::Footballer* footballer);

}  // namespace client
