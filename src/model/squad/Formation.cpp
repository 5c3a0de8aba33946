/*
 * Edits and checks a lineup directly in its record. The editing methods change the record first
 * and raise the event last, so a listener already sees the new lineup. A field is valid when its
 * size, its goalkeeper and each footballer on it pass, and the last of these is asked of the
 * player's own team in the game state.
 */
#include "model/squad/Formation.h"

#include "app/Game.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"

namespace client {

// A footballer listed for both sides comes out twice.
std::vector<int> GetRolesByType(const vamra::TeamRoles& roles, FootballerRole type) {
    const auto both = [](const auto& left, const auto& right) {
        std::vector<int> ids(left.begin(), left.end());
        ids.insert(ids.end(), right.begin(), right.end());
        return ids;
    };
    if (type == FootballerRole::FreeKick) return both(roles.free_kick_left(), roles.free_kick_right());
    if (type == FootballerRole::Corner) return both(roles.corner_left(), roles.corner_right());
    return {roles.penalty_shooters().begin(), roles.penalty_shooters().end()};
}

// The mutable calls put an empty strategy and empty roles into the record, so both count as
// present from the start.
Formation::Formation(vamra::FormationSource source) : _data(std::make_shared<vamra::Formation>()) {
    _data->mutable_key()->set_source(source);
    _data->mutable_strategy();
    _data->mutable_roles();
}

Formation::Formation(std::shared_ptr<vamra::Formation> data) : _data(std::move(data)) {}

Formation::Formation(const Formation& source)
    : LightInjuredPlayers(source.LightInjuredPlayers), _data(std::make_shared<vamra::Formation>(*source._data)) {}

void Formation::RemovePlayer(int id) {
    protocol::RemoveFromLineup(*_data, id);
    OnFormationChanged.Raise();
}

// Places count from 1: three ids get places 1, 2 and 3 of 3. An empty span sets nobody, yet the
// event is raised.
void Formation::UpdatePlayerFromField(vamra::Position position, std::span<const int> ids) {
    int place = 0;
    for (const int id : ids)
        protocol::Set(PlayersOnField(), id, protocol::Shared(position, ++place, static_cast<int>(ids.size())));
    OnFormationChanged.Raise();
}

void Formation::AddPlayerOnField(int id, vamra::Position position) {
    if (protocol::Find(PlayersOnField(), id))
        throw std::runtime_error("footballer " + std::to_string(id) + " is on the field already");
    protocol::Set(PlayersOnField(), id, position);
    OnFormationChanged.Raise();
}

bool Formation::PlayerCountCheck() const { return PlayersOnField().size() < MaxPlayersCount; }

// With ten of eleven there and no goalkeeper, 10 + 1 < 11 fails and the last place stays his; with
// a goalkeeper among the ten, 10 + 0 < 11 lets one more in.
bool Formation::PlayerCountWithGkCheck() const {
    return PlayersOnField().size() + (GKOnFieldCheck() ? 0 : 1) < MaxPlayersCount;
}

bool Formation::GKOnFieldCheck() const {
    return std::ranges::any_of(PlayersOnField(), [](const auto& entry) { return entry.value() == vamra::GK; });
}

// An empty field passes, so the count has to be checked apart.
bool Formation::InvalidPlayerOnFieldCheck() const {
    return std::ranges::all_of(PlayersOnField(), [](const auto& entry) {
        const PlayerPtr player = Game::State().Team().GetPlayer(entry.key());
        return player && player->CanBeOnField();
    });
}

bool Formation::IsValidPlayersOnField() const {
    return PlayersOnField().size() == MaxPlayersCount && GKOnFieldCheck() && InvalidPlayerOnFieldCheck();
}

bool Formation::Equals(const Formation& other) const { return protocol::Equal(*_data, *other._data); }

// The takers who stay keep their order, and no event is raised.
void Formation::ClearRoles() {
    for (auto* takers : protocol::RoleLists(*_data->mutable_roles())) {
        const auto gone =
            std::ranges::remove_if(*takers, [&](int id) { return !protocol::Find(PlayersOnField(), id); });
        takers->erase(gone.begin(), gone.end());
    }
}

}  // namespace client
