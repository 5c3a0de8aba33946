#pragma once

#include "base/Event.h"
#include "model/squad/Player.h"
#include "protocol/Lineup.h"

#include <set>
#include <span>

namespace client {

enum class FootballerRole { FreeKick, Corner, Penalty };

// The takers from the left, then those from the right.
std::vector<int> GetRolesByType(const vamra::TeamRoles& roles, FootballerRole type);

// A lineup: who plays where, the bench, the substitutions of a running match, set pieces and strategy. It works on the
// very record that the server stores; the order of those on the field is kept, since the match engine lines up by it.
class Formation {
public:
    explicit Formation(vamra::FormationSource source);           // Empty.
    explicit Formation(std::shared_ptr<vamra::Formation> data);  // Whoever holds the record shares every change.
    Formation(const Formation& source);                          // With a record of its own, and no listeners.
    Formation& operator=(const Formation&) = delete;

    vamra::Formation& FormationData() const { return *_data; }
    const std::shared_ptr<vamra::Formation>& SharedData() const { return _data; }
    const vamra::Strategy& Strategy() const { return _data->strategy(); }
    void SetStrategy(const vamra::Strategy& strategy) { *_data->mutable_strategy() = strategy; }
    const vamra::TeamRoles& Roles() const { return _data->roles(); }
    void SetRoles(const vamra::TeamRoles& roles) { *_data->mutable_roles() = roles; }

    // The record's own lists. The field is a map that keeps its order: see protocol::Find, Set and Erase.
    auto& PlayersOnField() const { return *_data->mutable_players_on_field(); }
    auto& PlayersInReserve() const { return *_data->mutable_players_in_reserve(); }
    auto& Substitutions() const { return *_data->mutable_substitutions(); }

    // These three raise OnFormationChanged.
    void RemovePlayer(int id);
    void UpdatePlayerFromField(vamra::Position position, std::span<const int> ids);  // All who stand there, in order.
    void AddPlayerOnField(int id, vamra::Position position);                         // Throws when he is there already.

    bool PlayerCountCheck() const;        // One more fits.
    bool PlayerCountWithGkCheck() const;  // One more fits, and a place stays for a goalkeeper.
    bool GKOnFieldCheck() const;
    bool InvalidPlayerOnFieldCheck() const;  // True when all are of the player's team and may play.
    bool IsValidPlayersOnField() const;
    bool ContainsPlayer(const Player& player) const { return protocol::Find(PlayersOnField(), player.PlayerId()); }
    bool Equals(const Formation& other) const;

    void RefreshPositionsOnField() { protocol::NumberSharedPositions(*_data); }
    void ClearRoles();  // Of those who are not on the field.
    std::string FormationCode() const { return protocol::FormationCode(*_data); }

    int MaxPlayersCount = 11;                 // Fewer at half time after red cards.
    std::set<PlayerPtr> LightInjuredPlayers;  // In the running match, which they may finish.
    Event<> OnFormationChanged;

private:
    std::shared_ptr<vamra::Formation> _data;
};

using FormationPtr = std::shared_ptr<Formation>;

}  // namespace client
