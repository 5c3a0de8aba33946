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

enum class PlayerCellSubstitute { None, PlayerIn, PlayerOut };

// What the game's state knows of the lineup builder, which puts itself into GameState::TeamBuilder while it is open.
class ITeamBuilder {
public:
    virtual ~ITeamBuilder() = default;
    virtual client::BuilderType BuilderType() const = 0;
    virtual bool IsShowCards() const { return false; }  // Bookings and suspensions.
    virtual PlayerCellSubstitute GetInOutStatus(int /*playerId*/) const { return PlayerCellSubstitute::None; }
};

bool IsTeamBuilderOpen(BuilderType type);

}  // namespace client
