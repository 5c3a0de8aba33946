#pragma once

#include "viewer/frames/AnimationVamra.h"
#include "viewer/post/BallCorrections.h"
#include "viewer/post/UnitMoment.h"

#include <map>

namespace client {

// One of `max` numbers, and at least `dif` away from the last, which it replaces.
int RandomUnique(int max, int& last, int dif);
// How far to one side of where he faces the ball leaves: " 0", " 45 Left", " 90 Right" and so on.
std::string GetAnimationSuffix(float footballerAngle, float ballAngle, bool biDirForward);

// Chooses a clip for each thing that the engine has somebody do, by the geometry of the moment, and bends the ball's
// way to meet it. Variants are drawn by chance, never the same twice running; the match itself is not changed by that.
// Ball play is in AnimationAdder.cpp; the others in KeeperClips.cpp, PenaltyClips.cpp and DuelClips.cpp.
class AnimationAdder {
public:
    AnimationAdder(const AnimationsListCreator& animationsList, const engine::Generator& engine);

    void AddAnimation(const UnitMoment& at);  // For his state there, if that has a clip.

    // A name that the catalogue lacks loses words from its end until it is found, and at last becomes "Stand Idle".
    const std::shared_ptr<const CoreAnimationVamra>& Find(const std::string& name);
    const std::vector<std::string>& MissingNames() const { return _missingNames; }

    template <class Clip = AnimationVamra>
    std::shared_ptr<Clip> Build(const std::string& name, const UnitMoment& at, float eventOffset, float angle,
                                BlendParams blend = {}) {
        return std::make_shared<Clip>(Find(name), at.frames, at.footballer, at.Time(eventOffset), angle,
                                      std::move(blend));
    }

private:
    using State = engine::InstantUnitState;
    using At = const UnitMoment&;

    AnimationPtr SelectAnimation(State state, At at);
    BallCorrections Ball(At at) const { return {at.frames, at.stretch, _engine}; }

    AnimationPtr GetShotAnimation(At at);
    AnimationPtr AddIdlePassAnimation(At at);
    AnimationPtr AddRunPassAnimation(At at);
    AnimationPtr GetCrossAnimation(At at);
    AnimationPtr GetDribblingAnimation(At at);
    AnimationPtr GetTryHandleBallAnimation(At at);
    AnimationPtr GetThrowInAnimation(At at);
    AnimationPtr Released(AnimationPtr clip, At at);

    AnimationPtr GetGoalKickAnimation(At at);
    AnimationPtr GetCatchBallAnimation(At at);
    AnimationPtr Caught(AnimationPtr clip, At at);
    AnimationPtr GetParryBallAnimation(At at, bool isPenalty);
    AnimationPtr GetParryHighBallAnimation(At at);
    AnimationPtr GetJumpAnimation(At at);
    AnimationPtr GetPickBallUpAnimation(At at);
    AnimationPtr GetOneOnOneAnimation(At at, State state);
    AnimationPtr GetPenaltyJumpAnimation(At at);
    AnimationPtr Dive(At at, bool toRight, float length, float eventOffset, float angle);

    AnimationPtr GetPenaltyShotAnimation(At at, bool panenka);

    AnimationPtr GetTacklingSuccessDefenderAnimation(At at);
    AnimationPtr GetTacklingFailAnimation(At at, bool isDefender);
    AnimationPtr GetTacklingFoulDefenderAnimation(At at);
    AnimationPtr GetTacklingFoulAttackerAnimation(At at);
    AnimationPtr GetPainAnimation(At at);
    AnimationPtr GetSimplestAnimation(At at, State state);
    AnimationPtr GetIdleWallAnimation(At at);
    AnimationPtr GetWallJumpAnimation(At at);
    AnimationPtr GetRefereeShowSideAnimation(At at, State state);
    AnimationPtr GetRefereeCardAnimation(At at);
    AnimationPtr GetRefereeRunWithBallAnimation(At at);

    const engine::Generator& _engine;
    std::map<std::string, std::shared_ptr<const CoreAnimationVamra>> _coreAnimations;
    std::vector<std::string> _missingNames;
    int _lastGoalSad = -1, _lastGoalSadOffset = -1, _lastGoalHappyStand = -1, _lastGoalHappyStandOffset = -1;
    int _lastGoalHappy = -1, _lastPenalty = -1, _lastGkPrepare = -1, _lastWallIdle = -1;
};

}  // namespace client
