/*
 * Decides what the footballer on the ball does next and carries it out. A decision starts by
 * making his team the attacking one and ends early if a one-on-one script takes over. Otherwise
 * pass, shot and dribble are rated, a cross or a knock away is considered when those ratings are
 * low, and the winner is dispatched by its type in the variant. Shots and crosses go to the script
 * manager, while passes and dribbles move the ball directly. The steps share the match's random
 * stream and the gaps computed at the start, so their order is part of the behaviour.
 */
#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/Goalkeeper.h"

#include <algorithm>

namespace engine {
namespace {

constexpr double OWN_GOAL_AREA = 73;  // Metres from the end line that the team attacks.

}  // namespace

void GameLogic::makeDecisionWithBall(FootballerOnField& footballer) {
    // Possession has to be settled first: the gaps computed later are those of the team that
    // defends, which would be his own if the roles were stale.
    updateStateBeforeMakeDecision(footballer);
    if (checkSpecialConditionsForFootballer(footballer)) return;

    const int dribblingDuration = footballer.getNewDecisionCountValue(6);
    const Decision decision = getDecisionWithBall(footballer, dribblingDuration);
    const CommonTriggers& triggers = _currentState.Generator().Config().CommonTriggers();

    // Shots and crosses are played by scripts.
    if (const auto* shot = std::get_if<ShotDecision>(&decision)) {
        _scriptManager.startTriggerAndIterate(shot->isTerrible ? triggers.shotTerribleTrigger : triggers.shotTrigger);
    } else if (const auto* pass = std::get_if<PassDecision>(&decision)) {
        passTo(footballer, *pass, pass->Interceptable);
        if (footballer.SlowpokeCount() == 0) footballer.setTowardWaypoint(5);
    } else if (const auto* dribbling = std::get_if<DribblingDecision>(&decision)) {
        dribblingTo(footballer, *dribbling);
    } else if (std::holds_alternative<CrossDecision>(decision)) {
        _scriptManager.startTriggerAndIterate(triggers.crossTrigger);
    } else {
        // Only KnockBallDecision is left for this branch.
        footballer.knockBallAway(_currentState.ball);
    }
}

Decision GameLogic::getDecisionWithBall(FootballerOnField& footballer, int dribblingDuration) {
    calcVoronoiForAllField();
    const PassDecision pass = calcPassDecision(footballer);
    const ShotDecision shot = calcShotDecision(footballer);
    // A ball in the air has to be brought down first.
    if (GMath::Greater(_currentState.ball.Coords().Z, 0)) dribblingDuration = dribblingDuration / 2 + 1;
    // Rated over the shortened time when the ball is in the air: 12 frames become 12 / 2 + 1 = 7.
    // The same number travels in the decision, so dribblingTo plays exactly the time that was
    // rated.
    const DribblingDecision dribbling = calcDribblingDecision(footballer, dribblingDuration);
    if (DebugFrame* frame = _currentState.Generator().CurrentDebugFrame()) {
        frame->shotRate = shot.Rating;
        frame->passRate = pass.Rating();
        frame->dribblingRate = dribbling.Rating;
    }

    const auto areAllAtMost = [&](double rating) {
        return GMath::LessOrEqual(dribbling.Rating, rating) && GMath::LessOrEqual(pass.Rating(), rating) &&
               GMath::LessOrEqual(shot.Rating, rating);
    };
    // Asked for even when the ratings will rule it out, because the candidates may draw for their
    // perk here. Calling it only after the rating test would shift each later draw. A cross has no
    // rating of its own; it wins whenever it is possible and nothing else exceeds 0.8.
    const auto cross = calcCrossDecision(footballer);
    if (cross && areAllAtMost(0.8)) return *cross;

    const bool isBeforeOwnGoal =
        GMath::Greater(Geometry::getDistanceToLineX(footballer.coords, footballer.team.EndFieldLine()), OWN_GOAL_AREA);
    if (isBeforeOwnGoal && areAllAtMost(0.25) && footballer.isRunningToDefendingGates()) return KnockBallDecision{};

    const bool isShotBest = GMath::Greater(shot.Rating, dribbling.Rating) && GMath::Greater(shot.Rating, pass.Rating());
    // Being best is not enough for a shot, it must also exceed 0.25.
    if (isShotBest && GMath::Greater(shot.Rating, 0.25)) return shot;
    // A pass has to beat both.
    if (GMath::Greater(pass.Rating(), shot.Rating) && GMath::Greater(pass.Rating(), dribbling.Rating)) return pass;
    // Dribbling is also the fallback for ties and weak shots. With shot 0.2, pass 0.1 and
    // dribbling 0.05 the shot is too weak and the pass does not beat it, so he dribbles despite
    // the lowest rating.
    return dribbling;
}

ShotDecision GameLogic::calcShotDecision(FootballerOnField& footballer) {
    PerksMods& perks = footballer.perkMods;
    if (!footballer.team.enemyTeam->goalkeeper->activeZone().isCoordsIn(footballer.coords) &&
        perks.tryActive(Perk::TERRIBLE_SHOT))
        perks.activate(Perk::TERRIBLE_SHOT, 1);

    // The perk is tried before this test, so it has to be taken back when no shot is possible. The
    // empty decision has a rating of 0.
    if (!canFootballerShoot(footballer)) {
        perks.deactivate(Perk::TERRIBLE_SHOT);
        return {};
    }
    // Goal probability times the openness of the best window, raised by half: 0.4 * 1.5 * 0.5 =
    // 0.3. The perk adds a tenth, which makes 0.33. Nothing caps the result at 1.
    const double rating = _currentState.getGoalProbability(false) * 1.5 * calcBestScatter(footballer).Second;
    const bool isTerrible = perks.isActive(Perk::TERRIBLE_SHOT);
    return {isTerrible ? rating * 0.1 + rating : rating, isTerrible};
}

std::optional<CrossDecision> GameLogic::calcCrossDecision(FootballerOnField& footballer) {
    if (_scriptManager.IsTriggerRunning() || !canFootballerCross(footballer)) return std::nullopt;
    CrossDecision cross{getFootballersForCross(footballer, true)};
    if (cross.footballers.empty()) return std::nullopt;
    return cross;
}

bool GameLogic::checkOneOnOneConditions(const FootballerOnField& footballer) const {
    constexpr double AT_THE_BALL_SQUARED = 0.16;
    const TeamOnField& enemies = *footballer.team.enemyTeam;
    const Coords ball = _currentState.ball.Coords().Coords2d();
    const double ballX = GMath::Abs(ball.X);
    // The ball must be more than 30 and less than 40 from the halfway line, on either side, and
    // the nearest enemy more than 0.4 away from it (0.16 is the square). These cheap tests come
    // before the search through all enemies.
    if (!GMath::Greater(ballX, 30) || !GMath::Less(ballX, 40) ||
        !GMath::Greater(Geometry::calcDistanceToCompare(enemies.closestToBall->coords, ball), AT_THE_BALL_SQUARED) ||
        !enemies.isGoalkeeperCanSave(ball))
        return false;

    // Nobody but the goalkeeper may be nearer to the goal.
    const Coords goal = Geometry::getNearestPointInGates(footballer.coords, enemies.Gates());
    const double distance = Geometry::calcDistanceToCompare(footballer.coords, goal);
    return std::none_of(enemies.footballersOnField.begin(), enemies.footballersOnField.end(),
                        [&](const FootballerOnField* enemy) {
                            // An enemy exactly as far from the goal as the footballer also counts
                            // as being in the way.
                            return !enemy->isGoalkeeper() &&
                                   !GMath::Less(distance, Geometry::calcDistanceToCompare(enemy->coords, goal));
                        });
}

void GameLogic::dribblingTo(FootballerOnField& footballer, const DribblingDecision& decision) {
    Ball& ball = _currentState.ball;
    const int frames = decision.FramesToDribbling;
    // Comes first because the kick point and the length of his trajectory are read from him
    // afterwards.
    footballer.dribblingTo(ball, decision);

    // He kicks the ball ahead and is there when it arrives.
    const Coords kick = footballer.getDribbleKickCoords(frames);
    const int frameNow = _currentState.Generator().CurrentFrameNumber();
    logicOf(footballer).SetInterceptor(Interceptor{&footballer, kick, frameNow + frames});
    // The ball never travels longer than his run lasts: with 6 frames decided but a trajectory of
    // 4 steps it arrives after 4.
    ball.sendByGroundTo(&footballer, kick, Frames{std::min(int(footballer.Trajectory().size()), frames)}, true,
                        BallSendType::Dribble);
}

}  // namespace engine
