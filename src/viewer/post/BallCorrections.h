#pragma once

#include "viewer/frames/AnimationVamra.h"
#include "viewer/post/UnitMoment.h"

namespace engine {
class Generator;
}

namespace client {

// Bends the ball's way within one stretch of play, so that it meets the foot, chest or hands of a clip. The points
// between the frames always follow: the ball never jumps.
class BallCorrections {
public:
    BallCorrections(Frames3d& frames, FramesSegment stretch, const engine::Generator& engine)
        : _frames(frames), _stretch(stretch), _engine(engine) {}

    void CorrectBallFlightBefore(int frame, glm::vec3 contact);  // From where it was played,
    void CorrectBallFlightAfter(int frame, glm::vec3 contact);   // and up to where it lands or is played again.
    void CorrectBallFlights(int frame, glm::vec3 contact) {
        CorrectBallFlightBefore(frame, contact);
        CorrectBallFlightAfter(frame, contact);
    }

    void CorrectBallRollingBefore(const AnimationVamra& clip);  // Straight to where the clip touches it.
    void CorrectBallRollingAfter(const AnimationVamra& clip);
    void CorrectBallRollingFromTo(int frameFrom, int frameTo);  // Slowing down.

    // In the engine a pass swerves to its receiver in its last step. Here it is aimed at him from the start.
    void StraightenArrivals();
    void LiftOver(const UnitMoment& man, float height);               // If it is about to fly through him.
    void DropBeside(const UnitMoment& one, const UnitMoment& other);  // If it is about to fall through one of them.

    // In the engine it leaves a foot like a bullet and then creeps. Here it loses its speed evenly, on the same way and
    // in the same time from touch to touch. Only after the clips: they are chosen by the engine's speeds.
    void EvenOutSpeeds();

    // The engine carries a dribbler's ball at his feet. Here he knocks it ahead, and catches it up.
    void AddDribblingTouches();

private:
    const engine::Footballer* LastToucherAt(int frame) const;
    bool IsHeldFrom(int frame) const;
    float SpeedLoss(int to, float points, float average, float last) const;
    void EvenOutSpeed(int from, int to);
    bool IsCarriedFrom(int frame) const;
    void KnockAhead(int from, int to);
    glm::vec3 At(int frame) const;
    bool HasKinkAt(int frame) const;
    bool IsWithinReachAt(int frame) const;
    bool IsDrawnToFootAt(int frame) const;
    bool IsPlayedAt(int frame) const;
    bool IsTurnedAt(int frame) const;
    bool BouncesAround(int frame) const;
    void Fly(int from, int to);
    void RollTo(int frame, glm::vec3 place);
    int EndOfWay(int frame, int direction) const;
    void Put(int frame, glm::vec3 place);
    void Bend(int from, int frame, int to, glm::vec3 place);

    Frames3d& _frames;
    FramesSegment _stretch;
    const engine::Generator& _engine;
};

}  // namespace client
