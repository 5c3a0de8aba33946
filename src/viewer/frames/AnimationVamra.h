#pragma once

#include "viewer/frames/CoreAnimationVamra.h"
#include "viewer/frames/Frame3d.h"

namespace client {

// A clip of the catalogue, fitted to one unit so that its event falls on a given moment. Times are frames of its time.
class AnimationVamra {
public:
    static constexpr float TABLE_VELOCITY_DEFAULT = 4;  // The "Velocity" at which a clip has its measured length.

    // `angle`: where its action is aimed.
    AnimationVamra(std::shared_ptr<const CoreAnimationVamra> core, const Frames3d& frames,
                   const engine::Footballer* footballer, float eventTime, float angle, client::BlendParams blend = {});
    virtual ~AnimationVamra() = default;

    const CoreAnimationVamra& CoreAnimation() const { return *_coreAnimation; }
    const std::string& Name() const { return _coreAnimation->Name(); }
    int32_t HashName() const { return _coreAnimation->HashName(); }
    const client::BlendParams& BlendParams() const { return _blendParams; }
    float GetBlendParam(std::string_view name) const;  // 0 when it has none of that name.

    float StartTime() const { return StartPoint.TimeInFrames; }
    float EndTime() const { return EndPoint.TimeInFrames; }  // Earlier than its length says if it was cut short.
    float EventTime() const { return EventPoint.TimeInFrames; }
    float Duration() const { return _duration; }
    virtual float GetNormalizedTime(float time) const;  // 0 at its start, 1 after its whole length; not limited.

    void EndAt(float time, int fillFrame) { EndPoint.TimeInFrames = time, EndFillFrame = fillFrame; }

    bool HasContact() const { return _coreAnimation->Data().BoneTarget != BoneTarget::Root; }  // With the ball.
    bool IsBallAnimatedAtFrame(int frame, float bias) const;  // The ball is where the clip has it.
    float EndBallAnimationTime() const { return EndBallAnimPoint.TimeInFrames; }

    // On the pitch, as the frames have the ball: a height of 0 is a ball that lies on the grass.
    glm::vec3 BoneTargetEventCoords() const { return OnPitch(EventPoint, _measures.BoneTargetEventCoords); }
    glm::vec3 StartBallAnimationCoords() const { return OnPitch(StartBallAnimPoint, _measures.StartBallCoords); }
    glm::vec3 EndBallAnimationCoords() const { return OnPitch(EndBallAnimPoint, _measures.EndBallCoords); }

    KeyPoint StartPoint, EndPoint, EventPoint, StartBallAnimPoint, EndBallAnimPoint;
    int StartFillFrame = 0, EndFillFrame = 0;  // The frames that may carry it.
    // START_MOVE or STOP_MOVE: it lasts one frame, and only tells his gait what comes.
    UnitMovingState Cue = UnitMovingState::STAND;
    bool KeepsHisPlace = false;  // He stands where another man's clip needs him, and gives way to nobody.

private:
    glm::vec3 OnPitch(const KeyPoint& from, glm::vec3 offset) const;

    std::shared_ptr<const CoreAnimationVamra> _coreAnimation;
    client::BlendParams _blendParams;
    CoreAnimationVamra::Measures _measures;
    float _duration = 0, _zeroTime = 0;
};
using AnimationPtr = std::shared_ptr<AnimationVamra>;

// A loop that several men play side by side: each is at another point of it, for as long as it is placed.
class RandomAnimationVamra : public AnimationVamra {
public:
    using AnimationVamra::AnimationVamra;
    float GetNormalizedTime(float time) const override;

private:
    static float DrawShift();
    float _shift = DrawShift();
};

class RefereeAnimationVamra : public AnimationVamra {
public:
    struct Window {
        float start = 0, stop = 0;
        bool Contains(float time) const { return start < time && time < stop; }
    };

    using AnimationVamra::AnimationVamra;
    bool IsYellowCardAtFrame(int frame, float bias) const { return YellowCard.Contains(float(frame) + bias); }
    bool IsRedCardAtFrame(int frame, float bias) const { return RedCard.Contains(float(frame) + bias); }

    Window YellowCard, RedCard;
};

// Writes it onto the unit's track within the stretch, and ends an older clip that it interrupts; its own start
// may be put off for that.
void AddAnimation(const AnimationPtr& clip, Frames3d& frames, const engine::Footballer* footballer,
                  FramesSegment limits);
// The latest that ran at or before this frame, since the last cut. nullptr: none.
const AnimationVamra* GetPrevAnimation(int frame, const Frames3d& frames, const engine::Footballer* footballer);

}  // namespace client
