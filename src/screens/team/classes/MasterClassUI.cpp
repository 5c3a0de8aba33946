#include "screens/team/classes/MasterClassUI.h"

#include "screens/team/classes/MCPanel.h"
#include "ui/widgets/NotificationIcon.h"

namespace client {

static const Registered<MasterClassUI> registeredMasterClassUI("MasterClassUI");

void MasterClassUI::Describe(Description& d) { d.FIELDS(_panels, _notificationIcon, _mcActiveIcon); }

void MasterClassUI::SetPlayer(PlayerPtr player) {
    _player = std::move(player);
    _mcType = _player->MasterClassType();
    for (const auto& panel : _panels) panel->SetPlayer(_player);
    UpdateNotificationIcon();
}

void MasterClassUI::DisablePanel() {
    _player = nullptr;
    for (const auto& panel : _panels) panel->DisablePanel();
    _notificationIcon->ResetValues();
}

void MasterClassUI::UpdateState() {
    if (!_player) return;
    if (_player->IsMasterClassRewardPending()) _mcType = _player->MasterClassType();
    for (const auto& panel : _panels) panel->UpdateState(false);
    UpdateNotificationIcon();
}

MCPanel* MasterClassUI::PanelOf(vamra::MasterClassType type) const {
    for (const auto& panel : _panels)
        if (panel->McType() == type) return panel.Get();
    return nullptr;
}

void MasterClassUI::OnMcResult() {
    if (MCPanel* panel = PanelOf(_player->MasterClassType())) panel->OnMcResult();
}

void MasterClassUI::OnMcComplete() {
    MCPanel* const finished = PanelOf(std::exchange(_mcType, {}));
    UpdateState();
    if (finished) finished->OnMcComplete();
}

void MasterClassUI::ForceFinishMc() {
    if (MCPanel* panel = PanelOf(_player->MasterClassType()); panel && _player->IsMasterClassComplete())
        panel->CompleteMc();
}

void MasterClassUI::UpdateNotificationIcon() {
    _mcActiveIcon->SetActive(_player->IsOnMasterClass());
    if (!_player->IsMasterClassRewardPending())
        _notificationIcon->SetValue(0, _player->GetAvailableMCs());
    else if (_player->IsOnMasterClass())
        _notificationIcon->SetValue(0, 0);
    else
        _notificationIcon->SetRedText(NotificationIcon::EXCLAMATION_MARK);
}

}  // namespace client
