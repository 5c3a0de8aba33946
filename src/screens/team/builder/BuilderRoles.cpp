#include "screens/team/builder/BuilderRoles.h"

#include "app/Game.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "screens/team/builder/TeamBuilder.h"
#include "ui/cards/lists/PlayersCellsFilter.h"
#include "ui/cards/lists/TeamPanel.h"

namespace client {

namespace {
const Registered<BuilderRoles> registeredBuilderRoles("BuilderRoles");
}

engine::Perk PerkOf(FootballerRole role) {
    using enum engine::Perk;
    return role == FootballerRole::FreeKick ? FREEKICK_MASTER
           : role == FootballerRole::Corner ? CORNER_MASTER
                                            : PENALTIST;
}

void BuilderRoles::Describe(Description& d) {
    d.FIELDS(_cornerLeftCell, _cornerRightCell, _freeKickLeftCell, _freeKickRightCell, _penaltyShootersCell, _indicator,
             _freekickBox, _cornerBox, _penaltyBox, &BuilderRoles::SetRoleType);
}

std::array<BuilderRoles::List, 5> BuilderRoles::Lists() const {
    using Roles = vamra::TeamRoles;
    return {{{*_freeKickLeftCell, FootballerRole::FreeKick, &Roles::mutable_free_kick_left},
             {*_freeKickRightCell, FootballerRole::FreeKick, &Roles::mutable_free_kick_right},
             {*_cornerLeftCell, FootballerRole::Corner, &Roles::mutable_corner_left},
             {*_cornerRightCell, FootballerRole::Corner, &Roles::mutable_corner_right},
             {*_penaltyShootersCell, FootballerRole::Penalty, &Roles::mutable_penalty_shooters}}};
}

google::protobuf::RepeatedField<int>& BuilderRoles::Takers(const List& list) const {
    return *(_formation->FormationData().mutable_roles()->*list.takers)();
}

void BuilderRoles::Awake() {
    for (const List& list : Lists()) {
        list.cell.Indicator = _indicator;
        const auto save = [this, list](TeamBuilderAvatarPlayerCell&) { SaveRoleArray(list); };
        list.cell.OnAdd.Do(this, save);
        list.cell.OnRemove.Do(this, save);
    }
}

void BuilderRoles::Init(FormationPtr formation, TeamPanel& teamPanel) {
    _formation = std::move(formation);
    _teamPanel = &teamPanel;
    for (const List& list : Lists()) AddAvatarsOnRole(list);
    UpdateByRoleType();
}

void BuilderRoles::ClearAllCells() {
    for (const List& list : Lists()) list.cell.Clear();
}

void BuilderRoles::AddAvatarsOnRole(const List& list) {
    list.cell.Clear();
    for (const int id : Takers(list)) {
        const PlayerPtr player = Game::State().Team().GetPlayer(id);
        if (!player)
            Log(LogLevel::Error, Format("Player with Id: [{0}] for role [{1}] not found", id, base::ToText(list.role)));
        if (!player || !list.cell.CheckAvatarLimit()) continue;
        TeamBuilderAvatarPlayerCell& avatar = TeamBuilder::Opened()->CreateAvatar(player);
        avatar.SetupPerkForBuilder(list.role);
        list.cell.AddStored(avatar, list.cell.AvatarsCount());
        avatar.PopUp();
    }
}

void BuilderRoles::SaveRoleArray(const List& list) {
    const std::vector<int> ids = list.cell.PlayerIds();
    Takers(list).Assign(ids.begin(), ids.end());
    OnRolesChanged.Raise();
}

void BuilderRoles::SetRoleType(int role) {
    _currentRoleType = static_cast<FootballerRole>(role);
    if (_formation) UpdateByRoleType();
}

void BuilderRoles::UpdateByRoleType() {
    _freekickBox->SetActive(_currentRoleType == FootballerRole::FreeKick);
    _cornerBox->SetActive(_currentRoleType == FootballerRole::Corner);
    _penaltyBox->SetActive(_currentRoleType == FootballerRole::Penalty);
    _indicator->Hide();
    _teamPanel->UpdatePlacedPlayers(GetRolesByType(_formation->Roles(), _currentRoleType));
}

// Those with the perk by its level, then the others by their strength.
std::vector<PlayerPtr> BuilderRoles::Candidates() const {
    PlayerList players = Game::State().Team().SortedByPosition();
    const Formation& origin = TeamBuilder::Opened()->OriginFormation();
    std::erase_if(players, [&](const PlayerPtr& one) { return one->IsGoalkeeper() || !one->CanBeOnField(&origin); });
    std::ranges::stable_sort(players, std::greater(), [this](const PlayerPtr& player) {
        const auto perk = player->GetPerk(PerkOf(_currentRoleType));
        return std::pair(perk.has_value(), perk ? perk->Second : player->Strength());
    });
    return players;
}

void BuilderRoles::RandomizeCurTab() {
    std::vector<List> lists;
    for (const List& list : Lists())
        if (list.role == _currentRoleType) Takers(lists.emplace_back(list)).Clear();
    size_t turn = 0;
    for (const PlayerPtr& player : Candidates())
        if (const List& list = lists[turn++ % lists.size()]; Takers(list).size() < list.cell.MaxPlayerCount)
            Takers(list).Add(player->PlayerId());
    for (const List& list : lists) AddAvatarsOnRole(list);
    OnRolesChanged.Raise();
}

}  // namespace client
