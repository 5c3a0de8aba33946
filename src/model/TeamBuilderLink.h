#pragma once

namespace client {

// What the lineup builder is opened for.
enum class BuilderType {
    Team,
    BeforeMatch,
    HalfTime,
    ChampionshipPreSeason,
    ChampionshipBeforeMatch,
    ChampionsLeaguePreSeason,
    ChampionsLeagueBeforeMatch,
};

// What the game's state knows of the lineup builder, which puts itself into GameState::TeamBuilder while it is open.
class ITeamBuilder {
public:
    virtual ~ITeamBuilder() = default;
    virtual client::BuilderType BuilderType() const = 0;
};

bool IsTeamBuilderOpen(BuilderType type);

}  // namespace client
