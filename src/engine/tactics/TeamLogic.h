#pragma once

#include "engine/pitch/TeamOnField.h"
#include "engine/tactics/AttackLogic.h"
#include "engine/tactics/DefenceLogic.h"

#include <optional>
#include <vector>

namespace engine {

struct GraphEdge;

// How one team moves without the ball: in attack or in defence, and who of it runs to a free ball.
class TeamLogic {
public:
    TeamLogic(TimeGenerator& generator, TeamOnField& team);
    ~TeamLogic();

    // The gaps between the enemies, as the last decision with the ball found them.
    std::vector<GraphEdge> voronoiEdges;

    TeamOnField& Team() const { return _team; }

    // Both also run the logic once.
    void setAttackLogic();
    void setDefenceLogic();
    void iterate();
    void inverseBackLine();
    FootballerList getIdleFootballers() const;  // Whom open play may send somewhere now.

    const std::optional<engine::Interceptor>& Interceptor() const { return _team.interceptor; }
    // Stops the former one, unless the same man goes on.
    void SetInterceptor(const std::optional<engine::Interceptor>& interceptor);
    // Who of the team can be at the ball first; none when it flies too high all the way.
    std::optional<engine::Interceptor> getInterceptorFootballer() const;

private:
    TimeGenerator& _generator;
    TeamOnField& _team;
    NewAttackLogic _attackLogic;
    NewDefenceLogic _defenceLogic;
    bool _attacks = false;
};

}  // namespace engine
