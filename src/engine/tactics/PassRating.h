#pragma once

#include "engine/core/FixedList.h"
#include "engine/math/Coordinates.h"

namespace engine {

class CurrentStateOnField;
class TeamOnField;
struct PassPoint;

// Judges the passes that a team could play at this moment, by one of three standards.
class PassRating {
public:
    // canIntercept: the enemies may get at the ball on its way.
    PassRating(const CurrentStateOnField& currentState, const TeamOnField& team, bool canIntercept);

    // Open play: what the pass gains, and whether it arrives. Also decides whether a high pass is better played low.
    double ratePassPointBySmartEvaluator(PassPoint& passPoint) const;
    // For passes that scripts ask for: the shortest that nobody can reach; -105 for those that don't do.
    double ratePassPointByReliability(PassPoint& passPoint) const;
    // The next best for scripts: forward. 0 for those that don't do.
    double ratePassPointByDistanceToGate(PassPoint& passPoint) const;

    // Whether an enemy can meet the ball on its way through the air, where it is low enough.
    bool isInterceptable(const PassPoint& passPoint) const;

private:
    struct EnemyInfo {
        const FootballerOnField* enemy;
        double speed;
    };

    double getPassRating(const PassPoint& passPoint, bool isInterceptable, double interceptorsPenalty,
                         double bonus) const;

    const CurrentStateOnField& _currentState;
    const TeamOnField& _team;
    FixedList<EnemyInfo, 64> _enemies;
};

// How far it still is to the goal that the team attacks: from 25 m on along the pitch, then to the goal itself.
double getDistanceToGateSummand(const Coords& coords, const TeamOnField& teamAttack);

// What a place is worth that is so near to the goal, from 0 (the far end) on. Contested ones are worth less.
double rateFreePoint(double distToGatesRatio);
double ratePointByDistance(double distToGatesRatio, double penalty);

}  // namespace engine
