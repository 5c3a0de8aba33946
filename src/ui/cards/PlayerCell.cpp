#include "ui/cards/PlayerCell.h"

#include "platform/animation/Animator.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/hints/MiniPlayerProfileHint.h"
#include "ui/styles/StyleAppliers.h"

namespace client {

static const Registered<PlayerCellData> registeredPlayerCellData("PlayerCellData");
static const Registered<PlayerCell> registeredPlayerCell("PlayerCell");

void PlayerCellData::Describe(Description& d) {
    d("LevelItem", LevelItem).Optional("HintAnimator", HintAnimator);
    d.Optional("StatusColor", StatusColor).Optional("StatusGlow", StatusGlow).Optional("Shade", Shade);
    d.Optional("YellowCardObj", YellowCardObj).Optional("RedCardObj", RedCardObj);
    d.Optional("RedYellowCardObj", RedYellowCardObj);
    d.Optional("LightInjuryObj", LightInjuryObj).Optional("HeavyInjuryObj", HeavyInjuryObj);
    d.Optional("SubstInObj", SubstInObj).Optional("SubstOutObj", SubstOutObj);
}

void PlayerCell::Init(PlayerPtr player) {
    _player = std::move(player);
    GetObject().SetActive(true);
    if (auto* creator = Get<MiniProfileHintCreator>()) creator->Data.PlayerCell = this;
    Data().LevelItem->SetPlayer(*_player);
}

void PlayerCell::SetStyle(PlayerStatusGlowColor status) {
    using enum PlayerStatusGlowColor;
    _glowStatus = status;
    PlayerStatusGlowColor glow = status;
    if (status == Selected && _player && _player->IsInjured())
        glow = _player->Injury() == vamra::HEAVY ? BigProblem : SmallProblem;
    const auto show = [](const Weak<UIColorStyle>& style, PlayerStatusGlowColor color) {
        if (!style) return;
        style->UpdateStyle(static_cast<int>(color));
        style->GetObject().SetActive(color != Off);
    };
    show(Data().StatusColor, status);
    show(Data().StatusGlow, glow);
    show(Data().Shade, glow);
}

}  // namespace client
