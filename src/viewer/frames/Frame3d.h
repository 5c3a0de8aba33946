#pragma once

#include "viewer/frames/Frame2d.h"

// Frames with a track of clips and locomotion for every unit. Angles are degrees on the pitch: 0 along +x, growing
// towards +y. Times count the frames of one time of the match, from 0; 2.5 lies between two of them.
namespace client {

class AnimationVamra;

inline constexpr float FRAMES_PER_SECOND = 10;  // The rules that choose and fit the clips are made for this rate.

struct UnitInfo3d : UnitInfo2d {
    UnitInfo3d() = default;
    explicit UnitInfo3d(const UnitInfo2d& source) : UnitInfo2d(source) {}

    const AnimationVamra* GetAnimation(float time) const;  // nullptr unless his clip runs at that moment.
    const AnimationVamra* Deed() const;                    // His clip, unless that is only a cue.
    bool IsStrafing() const { return State == engine::InstantUnitState::RUN_STRAFE_FOR_BALL; }

    std::shared_ptr<AnimationVamra> Animation;  // Shared by all frames that it covers. None: he stands or runs.
    bool IsFastRun = false;
    bool TouchesBall = false;       // Within his stride, as he dribbles.
    int32_t LastAnimationHash = 0;  // Of his latest clip since the last cut,
    int32_t EndAnimationHash = 0;   // and of the loop that follows it.
    float MoveAngle = 0;            // Where he goes from this frame to the next,
    float ViewAngle = 0;            // and where his body faces; within a clip, as at its start.
    float Velocity = 0;             // Metres a second from this frame to the next; 0 while he stands or plays a clip.
};

struct Frame3d : Frame2d {
    Frame3d() = default;
    explicit Frame3d(Frame2d source, int startFrameIndex = 0);

    int StartFrameIndex = 0;  // How many frames of the match come before this time.
    glm::vec3 BallCoords3d{0};
    std::array<glm::vec3, 3> BallAdditionalCoords{};  // Its way from the frame before; the last is BallCoords3d.
    UnitMap<UnitInfo3d> FootballersInfo;              // With the corrections that Frame2d::FootballersInfo lacks.
};
using Frames3d = std::vector<Frame3d>;

bool IsBallMetInClip(const Frame3d& frame, int number);  // By somebody's foot, head or hands. `number` is its own.

// Where the ball is between two frames.
glm::vec3 BallBetween(const Frame3d& from, const Frame3d& to, float bias);

enum class UnitMovingState { STAND, START_MOVE, MOVE, STOP_MOVE, FADEOUT };
enum class KeyPointType { Segment, AnimationStart, AnimationEnd };

// A moment of somebody's way: where a clip begins or ends, or where he starts, stops or turns.
struct KeyPoint {
    float TimeInFrames = 0;
    glm::vec2 Coords{0};
    float MoveAngle = 0, ViewAngle = 0;  // From -180 to 180.
    UnitMovingState MovingState = UnitMovingState::STAND;
    bool IsStrafe = false;  // He faces the ball, wherever he goes.
    KeyPointType Type = KeyPointType::Segment;
};

// A stretch of play without a cut; both frames belong to it.
struct FramesSegment {
    int StartFrame = 0, EndFrame = 0;
    bool operator==(const FramesSegment&) const = default;
};

}  // namespace client
