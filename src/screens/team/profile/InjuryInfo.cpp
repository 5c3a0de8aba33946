#include "screens/team/profile/InjuryInfo.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/Controls.h"

namespace client {

static const Registered<InjuryInfo> registeredInjuryInfo("InjuryInfo");

void InjuryInfo::Describe(Description& d) {
    d.FIELDS(_traumaTypeLbl, _traumaLblStyle, _injuryIcon, _timerLbl, _healBtn, &InjuryInfo::OnHealBtnClick);
}

void InjuryInfo::Init(PlayerPtr player) {
    _player = std::move(player);
    _healBtn->SetButtonEnabled(true);
    UpdateInjury();
}

void InjuryInfo::DisablePanel() {
    _player = nullptr;
    Game::Routiner().RemoveOnTimerTick(this);
    Game::ServerEventSystem().Remove(this);
}

void InjuryInfo::UpdateInjury() {
    const PlayerPtr player = _player;
    DisablePanel();
    GetObject().SetActive(player->IsInjured());
    if (!player->IsInjured()) return;
    _player = player;
    const bool heavy = player->Injury() == vamra::HEAVY;
    _traumaTypeLbl->SetAlias(heavy ? "hard_injury_text" : "light_injury_text");
    _traumaLblStyle->SetCurStyleName(heavy ? "Heavy" : "Light");
    _injuryIcon->SetSprite(
        Game::AssetsManager().GetSprite(heavy ? ResourceNames::IconTraumaHard : ResourceNames::IconTraumaLight));
    Game::ServerEventSystem().Add({ServerCmd::InjuryUpdateEvent, ServerCmd::HealKickerInjury}, this,
                                  &InjuryInfo::UpdateInjury);
    Game::Routiner().AddOnTimerTick(this, &InjuryInfo::OnTimerTick);
    OnTimerTick();
}

void InjuryInfo::OnTimerTick() {
    ShowTime(*_timerLbl, static_cast<int64_t>(_player->InjuryTime()));
    PlayerUtils::ShowSkipPrice(*_healBtn->Label(), "heal_price", vamra::MEDKIT, _player->MedkitsForHeal());
}

void InjuryInfo::OnHealBtnClick() {
    if (!_player || !PlayerUtils::TryHealPlayer(PlayerPtr(_player))) return;
    PlaySound(ResourceNames::CompleteSound, &GetObject());
    _healBtn->SetButtonEnabled(false);
}

}  // namespace client
