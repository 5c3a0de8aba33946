#pragma once

#include "viewer/post/AnimationBuilder.h"
#include "viewer/post/BallCorrections.h"

namespace client {

// How far to one side of where he faces the ball leaves: " 0", " 45 Left", " 90 Right" and so on.
std::string GetAnimationSuffix(float footballerAngle, float ballAngle, bool biDirForward);

// Chooses a clip for each thing that the engine has somebody do, by the geometry of the moment, and bends the ball's
// way, or his own, to meet it. Variants are drawn by chance, never the same twice running; the match itself is not
// changed by that.
class AnimationAdder {
public:
    AnimationAdder(AnimationBuilder& builder, const engine::Generator& engine)
        : _animationBuilder(builder), _engine(engine) {}

    void AddAnimation(const UnitMoment& at);  // For his state there, if that has a clip.

    // The engine lets a man stop a pass, or block a shot, without any state to tell of it. If that happens in this
    // frame, he gets a clip for it too.
    void AddUntoldTouch(Frames3d& frames, int frame, FramesSegment stretch);

private:
    using State = engine::InstantUnitState;
    using At = const UnitMoment&;

    AnimationPtr SelectAnimation(State state, At at);
    BallCorrections Ball(At at) const { return {at.frames, at.stretch, _engine}; }
    AnimationPtr Build(const std::string& name, At at, float eventOffset, float angle, BlendParams blend = {}) {
        return _animationBuilder.BuildAnimation(name, at, eventOffset, angle, std::move(blend));
    }
    static AnimationPtr InPlace(AnimationPtr clip) {
        clip->KeepsHisPlace = true;
        return clip;
    }

    // AnimationAdder.cpp
    AnimationPtr GetShotAnimation(At at);
    AnimationPtr GetStandingHeaderAnimation(At at);
    AnimationPtr GetPassAnimation(At at);
    AnimationPtr AddIdlePassAnimation(At at);
    AnimationPtr AddRunPassAnimation(At at);
    AnimationPtr GetMiniPassAnimation(At at);
    AnimationPtr GetCrossAnimation(At at);
    AnimationPtr GetDribblingAnimation(At at);
    AnimationPtr GetTryHandleBallAnimation(At at);
    AnimationPtr GetBlockAnimation(At at);
    AnimationPtr GetWallHeaderAnimation(At at);
    AnimationPtr GetIdleWithBallAnimation(At at);
    AnimationPtr GetThrowInAnimation(At at);
    AnimationPtr Released(AnimationPtr clip, At at);

    // KeeperClips.cpp
    AnimationPtr GetGoalKickAnimation(At at);
    AnimationPtr GetKickFromHandAnimation(At at);
    AnimationPtr AddPassFromHandAnimation(At at);
    AnimationPtr GetCatchBallAnimation(At at);
    AnimationPtr GetCatchBallHighAnimation(At at);
    AnimationPtr Caught(AnimationPtr clip, At at);
    AnimationPtr GetParryBallAnimation(At at, bool isPenalty);
    AnimationPtr GetParryHighBallAnimation(At at);
    AnimationPtr GetJumpAnimation(At at);
    AnimationPtr GetPickBallUpAnimation(At at);
    AnimationPtr GetOneOnOneGkTakesBallAnimation(At at);
    AnimationPtr GetOneOnOneAttackerLosesBallAnimation(At at);
    AnimationPtr GetOneOnOneGkMissAnimation(At at);
    AnimationPtr GetOneOnOneAttackerWinAnimation(At at);
    AnimationPtr GetGkPrepareToPenaltyAnimation(At at);
    AnimationPtr GetPenaltyJumpAnimation(At at);
    void AddBeatenKeeper(At shot);
    AnimationPtr Dive(At at, bool toRight, float length, float height, float eventOffset, float angle);

    // PenaltyClips.cpp
    AnimationPtr GetPenaltyShotAnimation(At at, bool panenka);

    // DuelClips.cpp
    AnimationPtr GetTacklingSuccessDefenderAnimation(At at);
    AnimationPtr GetTacklingSuccessAttackerAnimation(At at);
    AnimationPtr GetTacklingFailDefenderAnimation(At at);
    AnimationPtr GetTacklingFailAttackerAnimation(At at);
    AnimationPtr GetTacklingFoulDefenderAnimation(At at);
    AnimationPtr GetTacklingFoulAttackerAnimation(At at);
    AnimationPtr GetStruggleAttackerAnimation(At at);
    AnimationPtr GetStruggleFoulSuffererAnimation(At at);
    AnimationPtr GetStruggleFoulViolatorAnimation(At at);
    AnimationPtr GetPainAnimation(At at);

    // GestureClips.cpp
    AnimationPtr GetDisturbance2Animation(At at);
    AnimationPtr GetSimplestAnimation(At at, State state);
    AnimationPtr GetIdleWallAnimation(At at);
    AnimationPtr GetWallJumpAnimation(At at);
    AnimationPtr GetRefereeShowSideAnimation(At at, State state);
    AnimationPtr GetRefereeCardAnimation(At at);
    AnimationPtr GetRefereeGetBallAnimation(At at, State state);

    AnimationBuilder& _animationBuilder;
    const engine::Generator& _engine;
    int _lastGoalSadOffset = -1, _lastGoalHappyStandOffset = -1, _lastPenalty = -1;
};

}  // namespace client
