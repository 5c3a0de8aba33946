/*
 * Deals out the captaincy and the set-piece roles, and keeps them filled when men leave or come
 * on. Each set-piece role has its present taker and a queue of successors; when the queue is
 * empty, the best outfield shooter steps in. A departure runs through removeFootballer, which
 * clears the man from the queues before his roles pass on. A substitution adds a man to the pitch
 * and his line but gives him no role.
 */
#include "engine/core/MatchOrder.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/GMath.h"
#include "engine/pitch/TeamOnField.h"
#include "engine/units/Goalkeeper.h"

#include <utility>

namespace engine {

namespace {

// Goalkeepers are passed over, and of equals the first stays. The result is null when the list has
// no outfield player.
FootballerPtr getMostSkilfulFootballer(const std::vector<FootballerPtr>& footballers) {
    FootballerPtr best;
    for (const FootballerPtr& footballer : footballers)
        if (footballer->Position() != Positions::GK && (!best || footballer->SummarySkill() > best->SummarySkill()))
            best = footballer;
    return best;
}

}  // namespace

// Keeps the sequence of the wanted list and skips those who are not on the pitch, so a queue may
// end up shorter or empty.
void TeamOnField::initRoles(const std::vector<FootballerPtr>& wanted, FootballerList& takers) const {
    for (const FootballerPtr& taker : wanted)
        for (FootballerOnField* footballer : footballersOnField)
            if (footballer->footballer->Compare(*taker)) {
                takers.push_back(footballer);
                break;
            }
}

void TeamOnField::setRoles() {
    // The captain comes first because he is the fallback for each empty queue below.
    captain = getBestRolePlayer(nullptr);

    const auto firstOf = [&](FootballerList& takers) {
        if (takers.empty()) return captain;
        FootballerOnField* first = takers[0];
        // The taker leaves his queue, so that a later replacement can't pick him again.
        takers.removeAt(0);
        return first;
    };
    rightCorner = firstOf(_rightCornerList);
    leftCorner = firstOf(_leftCornerList);
    rightFreekick = firstOf(_rightFreekickList);
    leftFreekick = firstOf(_leftFreekickList);
    penalty = firstOf(_penaltyList);
}

FootballerOnField* TeamOnField::getBestRolePlayer(const FootballerOnField* exceptFootballer) const {
    FootballerOnField* best = nullptr;
    int bestSkill = 0;
    for (FootballerOnField* footballer : footballersOnField) {
        if (footballer == exceptFootballer || footballer == goalkeeper) continue;
        // Skills are compared as whole numbers: 70.2 and 70.9 are equal, and the later man wins.
        const int skill = GMath::Floor(footballer->getCurrentSkill(Skill::SHOOTING));
        if (skill < bestSkill) continue;  // Of equals the last.
        best = footballer;
        bestSkill = skill;
    }
    return best;
}

// A team on the right uses its right taker where y is above 0, a team on the left where it is not.
// At y = 0 the left team thus sends rightCorner and the right team leftCorner.
FootballerOnField* TeamOnField::getCornerExecutor(double ballY) const {
    return GMath::Greater(ballY, 0) == IsRight() ? rightCorner : leftCorner;
}

FootballerOnField* TeamOnField::getFreekickExecutor(double ballY) const {
    return GMath::Greater(ballY, 0) == IsRight() ? rightFreekick : leftFreekick;
}

// The kicks go first to the regular taker, then to the rest of his queue, then to the others in
// their new order, and last to the goalkeeper. The queue itself is extended, so a second call
// would add the regular taker and the goalkeeper again.
PenaltyTakers TeamOnField::getPenaltyShootoutPlayers() {
    FootballerList& team = footballersOnField;
    for (size_t i = 0; i < team.size(); ++i)
        for (size_t j = i + 1; j < team.size(); ++j)
            if (team[j]->footballer->ContainsPerk(Perk::PENALTIST) ||
                team[i]->footballer->getSkill(Skill::SHOOTING) < team[j]->footballer->getSkill(Skill::SHOOTING))
                std::swap(team[i], team[j]);

    _penaltyList.insert(0, penalty);
    for (FootballerOnField* footballer : team)
        if (footballer != goalkeeper && !_penaltyList.contains(footballer)) _penaltyList.push_back(footballer);
    _penaltyList.push_back(goalkeeper);
    return PenaltyTakers(_penaltyList);
}

void TeamOnField::seriousInjurySubstitution(FootballerOnField& injuredFootballer) {
    if (_substitutionsRemains < 1) return;
    const FootballerPtr substitute = getBestSubstitute(injuredFootballer);
    if (!substitute) return;

    --_substitutionsRemains;
    std::erase(substitutes, substitute);
    // Raised while the newcomer is not yet on the pitch but already off the bench and counted.
    substitutionEvent.Raise(order.TeamType, injuredFootballer.footballer, substitute);

    // He comes on at the centre spot: his place is known only once his position is numbered.
    FootballerOnField& newcomer = addFootballer(substitute);
    newcomer.position = injuredFootballer.position;
    newcomer.coords = newcomer.tacticPositions.attackCoords;
    // Must come before addFootballerToLine, which sorts by the defending place that is set here.
    updateFootballersPositionOnField(Position::GetPrimaryPosition(newcomer.position));
    addFootballerToLine(newcomer);
}

// A match in either the main or the combination position is preferred. If nobody suitable is
// found, the most skilful outfield player on the bench comes on, whatever his position.
FootballerPtr TeamOnField::getBestSubstitute(const FootballerOnField& injuredFootballer) const {
    const Positions position = Position::GetPrimaryPosition(injuredFootballer.position);
    std::vector<FootballerPtr> fitting;
    for (const FootballerPtr& footballer : substitutes)
        if (footballer->Position() == position || footballer->CombinationPosition() == position)
            fitting.push_back(footballer);

    const FootballerPtr best = getMostSkilfulFootballer(fitting);
    return best ? best : getMostSkilfulFootballer(substitutes);
}

void TeamOnField::removeFootballer(FootballerOnField& footballer) {
    // Checked before anything changes, so a refused removal leaves the team as it was.
    if (footballersOnField.size() <= 2) throw std::runtime_error("A team's last man beside its goalkeeper can't leave");
    footballersOnField.remove(&footballer);
    for (FootballerList* takers :
         {&_penaltyList, &_rightCornerList, &_leftCornerList, &_rightFreekickList, &_leftFreekickList})
        takers->remove(&footballer);

    // The queues are asked first; setRoleToBestPlayer then fills only what he still holds, such as
    // the captaincy, which has no queue.
    setRoleToOtherPlayer(footballer);
    setRoleToBestPlayer(footballer);
    updateFootballersPositionOnField(Position::GetPrimaryPosition(footballer.position));
    // He is gone from the pitch but stays in _everybody, so references to him remain valid.
    removeFootballerFromLine(footballer);
    _generator.TimeRecord().RemovedFootballerStamina.emplace_back(footballer.footballer, footballer.stamina);
}

void TeamOnField::setRoleToOtherPlayer(FootballerOnField& footballer) {
    const std::pair<FootballerOnField**, FootballerList*> roles[] = {{&rightCorner, &_rightCornerList},
                                                                     {&leftCorner, &_leftCornerList},
                                                                     {&rightFreekick, &_rightFreekickList},
                                                                     {&leftFreekick, &_leftFreekickList},
                                                                     {&penalty, &_penaltyList}};
    for (const auto& [role, takers] : roles) {
        // With an empty queue the role stays with him for the moment, for setRoleToBestPlayer to
        // pass on.
        if (*role != &footballer || takers->empty()) continue;
        *role = (*takers)[0];
        takers->removeAt(0);
    }
}

void TeamOnField::setRoleToBestPlayer(FootballerOnField& footballer) {
    // Chosen once, so all the roles he still holds go to the same man.
    FootballerOnField* best = getBestRolePlayer(&footballer);
    for (FootballerOnField** role : {&captain, &rightCorner, &leftCorner, &rightFreekick, &leftFreekick, &penalty})
        if (*role == &footballer) *role = best;
}

}  // namespace engine
