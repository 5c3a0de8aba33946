#include "app/EventManager.h"
#include "app/Game.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "model/squad/PlayerTeam.h"
#include "screens/team/builder/BuilderFieldFormation.h"
#include "screens/team/builder/TeamBuilder.h"
#include "ui/windows/WindowsManager.h"

// Who may go where on the field, and how the lineup follows what happens in the cells.
namespace client {

namespace {
bool IsOnField(const Formation& formation, int id) { return protocol::Find(formation.PlayersOnField(), id); }

// From the goal forwards.
std::vector<int> OnlyOnFieldOf(const Formation& one, const Formation& other) {
    std::vector<std::pair<vamra::Position, int>> found;
    for (const auto& entry : one.PlayersOnField())
        if (!IsOnField(other, entry.key())) found.emplace_back(protocol::Primary(entry.value()), entry.key());
    std::ranges::stable_sort(found, {}, [](const auto& man) { return man.first; });
    std::vector<int> ids;
    for (const auto& man : found) ids.push_back(man.second);
    return ids;
}
}  // namespace

void TeamBuilder::ConnectField() {
    for (const auto& cell : _fieldFormation->Cells()) {
        cell->additionalCheck = [this](Avatar& dragged, const Avatar* target) {
            return CheckCellOnDrop(dragged, target);
        };
        cell->OnAdd.Do(this, [this, cell](Avatar& avatar) { OnAddAvatarOnField(avatar, *cell); });
        cell->OnRemove.Do(this, [this, cell](Avatar& avatar) { OnRemoveAvatarOnField(avatar, *cell); });
        cell->OnSwap.Add(this, &TeamBuilder::OnSwapAvatarsOnField);
        cell->OnDropProblem.Do(
            this, [this, cell](const Player& player) { CheckAndShowAddPlayerProblem(player, cell->CellPosition); });
    }
}

bool TeamBuilder::GetPlayerInLastSubstitutions(int playerId) const {
    return std::ranges::count(OriginFormation().Substitutions(), playerId, &vamra::Substitution::who_id) > 0;
}

int TeamBuilder::GetPlayerSubstitutionsInCount() const {
    return static_cast<int>(OnlyOnFieldOf(*_currentFormation, OriginFormation()).size());
}

bool TeamBuilder::SubstitutionCountCheck(int playerId) const {
    if (!IsHalfTime() || IsOnField(OriginFormation(), playerId) || IsOnField(*_currentFormation, playerId)) return true;
    return OriginFormation().Substitutions().size() + GetPlayerSubstitutionsInCount() < MaxSubstitutionsCount;
}

bool TeamBuilder::PlayerStatusCheck(const Player& player) const {
    return _builderType != client::BuilderType::Team || !GetPlayerInLastSubstitutions(player.PlayerId());
}

bool TeamBuilder::FieldStatusCheck(const Player& player) const {
    return SubstitutionCountCheck(player.PlayerId()) &&
           (player.IsGoalkeeper() ? _currentFormation->PlayerCountCheck()
                                  : _currentFormation->PlayerCountWithGkCheck());
}

bool TeamBuilder::CheckCellOnDrop(Avatar& dragged, const Avatar* target) const {
    if (dragged.CurrentDropCell) return true;
    const Player& player = *dragged.Player();
    if (!PlayerStatusCheck(player)) return false;
    if (!target) return FieldStatusCheck(player);
    // Replacing somebody who came on at this break costs no further substitution.
    return !IsOnField(OriginFormation(), target->Player()->PlayerId()) || SubstitutionCountCheck(player.PlayerId());
}

bool TeamBuilder::CheckAndShowAddPlayerProblem(const Player& player, engine::Positions position) {
    const Formation& lineup = *_currentFormation;
    const bool toGoal = position == engine::Positions::GK;
    if (!SubstitutionCountCheck(player.PlayerId())) {
        if (const auto popup = WindowsManager::OpenPopup("footballer_substitution"))
            popup->UiText().Format(MaxSubstitutionsCount);
    } else if (toGoal != player.IsGoalkeeper()) {
        WindowsManager::OpenPopup(toGoal ? "not_goalkeeper_on_gate" : "goalkeeper_on_field");
    } else if (!toGoal && !lineup.GKOnFieldCheck() && lineup.PlayersOnField().size() + 1 == lineup.MaxPlayersCount) {
        WindowsManager::OpenPopup("gk_empty_txt");
    } else if (!lineup.PlayerCountCheck()) {
        if (const auto popup = WindowsManager::OpenPopup("many_footballers_on_field"))
            popup->UiText().Format(lineup.MaxPlayersCount);
    } else {
        return false;
    }
    return true;
}

bool TeamBuilder::TryAddAvatarToField(const PlayerPtr& player) {
    if (CheckAndShowAddPlayerProblem(*player, player->Position())) return false;
    for (const engine::Positions position : {player->Position(), player->CombinationPosition()}) {
        AvatarDropCellField* cell = _fieldFormation->GetCell(position);
        if (!cell || !cell->CheckAvatarLimit() || !cell->PositionCheck(*player)) continue;
        Avatar& avatar = CreateAvatar(player);
        cell->Add(avatar, cell->AvatarsCount());  // Numbers all who share the position anew.
        avatar.PopUp();
        return true;
    }
    WindowsManager::OpenPopup("builder_position_taken");
    return false;
}

// Those who stay on the field walk to their new places.
void TeamBuilder::AddAvatarsToField() {
    std::map<int, vec3> before;
    for (const auto& cell : _fieldFormation->Cells())
        for (const Avatar* avatar : cell->GetAvatars())
            before[avatar->Player()->PlayerId()] = avatar->Transform().Position();
    _fieldFormation->ClearAllCells();

    std::vector<Avatar*> avatars;
    for (const auto& entry : _currentFormation->PlayersOnField()) {
        const PlayerPtr player = Game::State().Team().GetPlayer(entry.key());
        AvatarDropCellField* cell =
            _fieldFormation->GetCell(static_cast<engine::Positions>(protocol::Primary(entry.value())));
        if (!player || !cell) continue;
        Avatar& avatar = *avatars.emplace_back(&CreateAvatar(player));
        cell->AddStored(avatar, protocol::PlaceOn(entry.value()) - 1);
        UpdateInOutState(avatar);
    }
    for (Avatar* avatar : avatars)
        if (const auto was = before.find(avatar->Player()->PlayerId()); was != before.end())
            avatar->Transform().SetPosition(was->second);
        else
            avatar->PopUp();
}

void TeamBuilder::TakePlayersOf(const AvatarDropCellField& cell) {
    _currentFormation->UpdatePlayerFromField(static_cast<vamra::Position>(cell.CellPosition), cell.PlayerIds());
}

void TeamBuilder::OnAddAvatarOnField(Avatar& avatar, AvatarDropCellField& cell) {
    TakePlayersOf(cell);
    UpdateInOutState(avatar);
}

void TeamBuilder::OnSwapAvatarsOnField() {
    if (Tutor().SubstitutionState()) Tutor().OnSwapAvatarsOnField();
}

void TeamBuilder::OnRemoveAvatarOnField(Avatar& avatar, AvatarDropCellField& cell) {
    // One who only moves to another cell keeps his set pieces.
    if (!avatar.CurrentDropCell) _currentFormation->RemovePlayer(avatar.Player()->PlayerId());
    TakePlayersOf(cell);
}

void TeamBuilder::RemoveAvatar(int playerId) {
    if (_currentTabType == BuilderTabType::Formation) _fieldFormation->RemoveAvatar(playerId);
}

std::vector<vamra::Substitution> TeamBuilder::GetTempSubstituteCount() const {
    const std::vector<int> leaving = OnlyOnFieldOf(OriginFormation(), *_currentFormation);
    const std::vector<int> arriving = OnlyOnFieldOf(*_currentFormation, OriginFormation());
    std::vector<vamra::Substitution> substitutions(leaving.size() == arriving.size() ? leaving.size() : 0);
    for (size_t i = 0; i < substitutions.size(); ++i) {
        substitutions[i].set_who_id(leaving[i]);
        substitutions[i].set_by_whom_id(arriving[i]);
    }
    return substitutions;
}

PlayerCellSubstitute TeamBuilder::GetInOutStatus(int playerId) const {
    using enum PlayerCellSubstitute;
    if (!IsHalfTime() || _currentTabType != BuilderTabType::Formation) return None;
    if (GetPlayerInLastSubstitutions(playerId)) return PlayerOut;
    const bool was = IsOnField(OriginFormation(), playerId), is = IsOnField(*_currentFormation, playerId);
    return was == is ? None : is ? PlayerIn : PlayerOut;
}

void TeamBuilder::UpdateInOutState(Avatar& avatar) const {
    avatar.SetInOutStatus(GetInOutStatus(avatar.Player()->PlayerId()));
}

void TeamBuilder::OnAvatarStartDrag(const CallEventArgs& args) {
    if (_currentTabType == BuilderTabType::Formation)
        _fieldFormation->ShowIndicatorsByPlayerPosition(*args.Get<PlayerPtr>());
}

void TeamBuilder::OnAvatarEndDrag() { _fieldFormation->HideAllIndicators(); }

}  // namespace client
