#pragma once

#include "engine/core/MatchOrder.h"
#include "model/squad/Formation.h"
#include "model/squad/PlayerList.h"

namespace engine {
struct Statistics;
}

namespace client {

enum class KitOf { Own, Opponent };
vamra::Tshirt GetGKTShirt(KitOf side);

// One side of a match: its footballers, its kits, and the lineup of the time to play, which it turns into the match
// engine's order and keeps in step with what happened. Ids in a lineup that the team doesn't have are passed over.
class BaseTeam : public Target {
public:
    virtual const PlayerList& TeamList() const { return _teamList; }
    virtual void AddPlayer(PlayerPtr player) { _teamList.push_back(std::move(player)); }
    virtual void RemovePlayer(PlayerPtr player) { _teamList.RemoveById(player->PlayerId()); }
    PlayerPtr GetPlayer(int id) const { return TeamList().GetById(id); }  // nullptr for none.
    PlayerList SortedByPosition() const { return TeamList().SortedList(PlayersPositionCompare); }
    PlayerList ClearCopyTeamList() const;  // Copies of all, fit and not suspended.

    int Skill() const;                             // Of the best eleven.
    int GetTop(const Formation& formation) const;  // Of those on its field.
    const vamra::Tshirt& GetTshirt(const engine::Footballer* footballer = nullptr) const;

    // Nothing without a half-time formation. `stats` are those of the times before; none in the first.
    std::optional<engine::Order> GetOrder(engine::TeamType type, const engine::Statistics* stats) const;

    // Everybody off the pitch, all who may still play onto the bench, set pieces only to those on the field.
    virtual void PrepareForTime(engine::TimeNumber time);
    // The same for a bot, whose footballers keep their places and whose cards don't count; shares the lineup's record.
    FormationPtr PrepareForTimeFormation();

    void UpdateHalfTimeFormation(const Formation& formation);       // Takes a copy.
    void UpdateHalfTimeFormation(const engine::Statistics& stats);  // After a time: substitutions, cards, injuries.
    void RemoveInvalidPlayers(Formation& formation) const;          // Strangers, the injured and the suspended.

    int64_t ProfileID = 0;  // Negative for a bot.
    std::string Name;
    int CountryID = 0;
    FormationPtr HalfTimeFormation;  // Of the time to play; none before a match.

protected:
    explicit BaseTeam(KitOf side) : _tshirtGK(GetGKTShirt(side)) {}
    BaseTeam(const std::shared_ptr<vamra::Team>& team, KitOf side);  // Shares its footballers, kit and lineup.
    BaseTeam(const BaseTeam& source);                                // Shares footballers and kit, copies the lineup.

    PlayerList _teamList;
    std::shared_ptr<vamra::Tshirt> _tshirt;

private:
    PlayerPtr Own(const engine::FootballerPtr& footballer) const;
    void FillReserve(const PlayerList& players);
    void AddPlannedSubstitutions(engine::Order& order, const engine::Statistics& stats) const;

    vamra::Tshirt _tshirtGK;
};

}  // namespace client
