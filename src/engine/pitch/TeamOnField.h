#pragma once

#include "engine/core/Enumerations.h"
#include "engine/core/FixedList.h"
#include "engine/core/Signal.h"
#include "engine/units/Footballer.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

namespace engine {

class Ball;
class FootballerOnField;
class Goalkeeper;
class TimeGenerator;
struct Order;

// A goal: the middle of its line and its posts. The top post is always the one with the larger y.
struct Gates {
    Coords Center;
    Coords Post_top;
    Coords Post_bottom;
};

enum class LineType { DEFENDERS, DEFENDING_MIDFIELDERS, MIDFIELDERS, ATTACKING_MIDFIELDERS, FORWARDS };

// DEFENDERS also for the goalkeeper, who stands in no line.
LineType getLineTypeByPosition(Positions position);

// The man on his way to the ball, where he will meet it, and the number of the frame in which he is there.
struct Interceptor {
    FootballerOnField* Footballer;
    Coords InterceptionCoords;
    int InterceptionFrame;
};

// Who takes the kicks of a shoot-out; after the last it begins again with the first.
class PenaltyTakers {
public:
    explicit PenaltyTakers(const FootballerList& takers) : _takers(takers) {}
    FootballerOnField* takeNext() { return _takers[_next++ % _takers.size()]; }

private:
    FootballerList _takers;
    size_t _next = 0;
};

// One team during one time: who stands on the pitch, in which line, with which role, and what it is worth.
class TeamOnField {
public:
    // The order must have passed its check.
    TeamOnField(TimeGenerator& generator, const Order& order, Side side, int substitutionsRemains);
    ~TeamOnField();

    // Raised with who goes off and who comes on.
    Signal<engine::TeamType, const FootballerPtr&, const FootballerPtr&> substitutionEvent;

    const Order& order;
    Goalkeeper* goalkeeper = nullptr;
    FootballerOnField* captain = nullptr;
    FootballerOnField* rightCorner = nullptr;
    FootballerOnField* leftCorner = nullptr;
    FootballerOnField* rightFreekick = nullptr;
    FootballerOnField* leftFreekick = nullptr;
    FootballerOnField* penalty = nullptr;
    TeamOnField* enemyTeam = nullptr;
    FootballerOnField* closestToBall = nullptr;  // Refreshed in each frame; may be the goalkeeper.
    // The goalkeeper first, then line by line; a substitute comes last. Walk it by index where the team may change.
    FootballerList footballersOnField;
    std::vector<FootballerPtr> substitutes;          // The bench, by identifier.
    std::optional<engine::Interceptor> interceptor;  // Set it through TeamLogic, which stops the former one.

    engine::TeamType TeamType() const;
    int SubstitutionsRemains() const { return _substitutionsRemains; }
    void SetSubstitutionsRemains(int count) { _substitutionsRemains = count; }

    void setSide(Side side);
    bool IsLeft() const { return _side == Side::Left; }
    bool IsRight() const { return _side == Side::Right; }
    const engine::Gates& Gates() const { return _gates; }  // That the team defends.
    double EndFieldLine() const { return _endFieldLine; }  // The x of the goal line that it attacks.
    using LineList = std::array<FootballerList, 5>;
    const LineList& Lines() const { return _lines; }  // By LineType.
    const FootballerList& Line(LineType type) const { return _lines[size_t(type)]; }

    // Nearest first. Fewer when the team has no more.
    FootballerList getNearestFootballersTo(const Coords& coords, int unitsCount) const;
    // nullptr when nobody is left. exceptUnit may be none.
    FootballerOnField* getNearestFootballerTo(const Coords& coords, const FootballerOnField* exceptUnit) const;
    // By the end of everybody's run.
    FootballerOnField* getNearestFootballerByWaypointTo(const Coords& coords,
                                                        const FootballerOnField* exceptUnit) const;
    void calcClosestFootballersToBall();
    FootballerOnField* getForward() const;  // Nearest to the goal that the team attacks.
    FootballerOnField* getCornerExecutor(double ballY) const;
    FootballerOnField* getFreekickExecutor(double ballY) const;

    double getLastDefenderX() const;  // Of the outfield player nearest to his own goal line.
    // The furthest x for an attacker who wants to stay onside.
    double getFrontLine(const Ball& ball) const;
    double getBackLine(double backLineInAttack, double frontLine) const;

    bool isGoalkeeperCanSave(const Coords& ballCoords) const;
    FootballerList getDefendersCanSave(const Coords& ballCoords) const;
    double getPlayStyleShotDist(bool isTerribleShot) const;  // Metres from which the team shoots.
    double getPlayStyleModificator() const;
    double getTacklingStyleModificator() const;
    double getAverageSkill(Skill skill) const;
    double getAverageCurrentSkill(Skill skill) const;
    double getAverageMasterySkill() const;

    // Reorders footballersOnField.
    PenaltyTakers getPenaltyShootoutPlayers();

    // Does nothing without substitutions left or a man for the job.
    void seriousInjurySubstitution(FootballerOnField& injuredFootballer);
    // Off the pitch: his roles pass on, and those who shared his position are numbered anew.
    void removeFootballer(FootballerOnField& footballer);
    // Puts one more man on the pitch, in no line: for the supporters of the winners.
    FootballerOnField& addFootballer(FootballerPtr footballer);

    void RoundToDigits();

private:
    void initRoles(const std::vector<FootballerPtr>& wanted, FootballerList& takers) const;
    void setRoles();
    void setMaxOpeningStyleToFootballers();
    void sortFootballersOnField();
    void updateTacticPositions(FootballerOnField& footballer) const;
    void updateFootballersPositionOnField(Positions position);
    void addFootballerToLine(FootballerOnField& footballer);
    void removeFootballerFromLine(FootballerOnField& footballer);
    FootballerPtr getBestSubstitute(const FootballerOnField& injuredFootballer) const;
    void setRoleToOtherPlayer(FootballerOnField& footballer);
    void setRoleToBestPlayer(FootballerOnField& footballer);
    FootballerOnField* getBestRolePlayer(const FootballerOnField* exceptFootballer) const;

    TimeGenerator& _generator;
    std::vector<std::unique_ptr<FootballerOnField>> _everybody;  // Also those who have left the pitch.
    engine::Gates _gates;
    double _endFieldLine = 0;
    Side _side = Side::Left;
    int _substitutionsRemains;
    // Who is next for each role. The present taker is not among them.
    FootballerList _penaltyList;
    FootballerList _rightCornerList;
    FootballerList _leftCornerList;
    FootballerList _rightFreekickList;
    FootballerList _leftFreekickList;
    LineList _lines;
};

}  // namespace engine
