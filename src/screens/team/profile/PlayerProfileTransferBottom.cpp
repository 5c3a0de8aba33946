#include "screens/team/profile/PlayerProfileTransferBottom.h"

#include "app/Game.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/squad/PlayerTeam.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"

namespace client {

static const Registered<PlayerProfileTransferBottom> registeredTransferBottom("PlayerProfileTransferBottom");

void PlayerProfileTransferBottom::Describe(Description& d) {
    d.FIELDS(_noBonusLabel, _best11BonusObject, _best11BonusLabel, _buyButton,
             &PlayerProfileTransferBottom::OnBuyClick);
}

void PlayerProfileTransferBottom::Init(std::shared_ptr<TransferSlot> player) {
    _player = std::move(player);
    UpdateBonusLabels();
    _buyButton->SetButtonEnabled(std::ranges::count(Game::State().Transfer().Players(), _player) > 0);
    _buyButton->Label()->Format(GetResourceIconNormal(_player->PriceType), ToStringNumber(_player->Price));
}

void PlayerProfileTransferBottom::UpdateBonusLabels() {
    const int gain = Game::State().Team().GetSkillWithPlayer(_player);
    _best11BonusObject->SetActive(gain > 0);
    _best11BonusLabel->Format(Format("<color=white>+{0}</color>", gain));
    _noBonusLabel->SetActive(gain == 0);
}

void PlayerProfileTransferBottom::OnBuyClick() { PlayerUtils::TryBuyPlayer(_player); }

}  // namespace client
