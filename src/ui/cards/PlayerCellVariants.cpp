#include "ui/cards/PlayerCellVariants.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/squad/PlayerTeam.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"

namespace client {

namespace {
// One's own footballer, with what selling him brings.
class SellPlayerCell : public PlayerCell {
public:
    PlayerCellType CellType() const override { return PlayerCellType::SellPlayer; }

    void OnEnable() override {
        PlayerCell::OnEnable();
        Game::ServerEventSystem().Add(ServerCmd::KickerLvlChangeEvent, this, &SellPlayerCell::OnEndTraining);
    }

    void OnDisable() override {
        Game::ServerEventSystem().Remove(this);
        PlayerCell::OnDisable();
    }

    void Init(PlayerPtr player) override {
        PlayerCell::Init(std::move(player));
        SetupButton();
        SetupNewPlayerIndicator();
    }

private:
    void SetupButton() override {
        SetButtonToFullSize();
        WindowButton& button = *Data().Button;
        button.SetButtonType(WindowButtonType::Blue);
        const auto [type, amount] = PlayerUtils::SellPrice(*_player);
        button.Label()->SetAlias("sell_for_contracts");
        button.Label()->Format(GetResourceIconBig(type), ToStringNumber(amount));
    }

    void OnEndTraining(const vamra::TrainingCompleteResult& result) {
        if (!_player || result.kicker().id() != _player->PlayerId()) return;
        UpdateLevelItem();
        SetupButton();
    }

    void OnButtonClick() override {
        if (_player && PlayerUtils::TrySellPlayer(_player)) PlaySound(Data().SellSound, &GetObject());
    }
};

const Components<BuyPlayerCell, SellPlayerCell, OpponentPlayerCell> registeredOpponentCell;
}  // namespace

void BuyPlayerCell::Init(PlayerPtr player) {
    PlayerCell::Init(std::move(player));
    SetupButton();
    UpdateTopLabel();
}

void BuyPlayerCell::SetupButton() {
    const auto& slot = dynamic_cast<const TransferSlot&>(*_player);
    SetButtonToFullSize();
    WindowButton& button = *Data().Button;
    button.SetButtonType(WindowButtonType::Green);
    button.Label()->SetAlias("buy_with_currency");
    button.Label()->Format(GetResourceIconNormal(slot.PriceType), ToStringNumber(slot.Price));
}

void BuyPlayerCell::UpdateTopLabel() {
    const int gain = Game::State().Team().GetSkillWithPlayer(_player);
    Data().FirstBonus->SetActive(gain > 0);
    Data().FirstBonusValue->SetText(Format("+{0}", gain));
    Data().LevelItem->SetBest11Mark(gain > 0);
}

void BuyPlayerCell::OnButtonClick() {
    if (!_player || !PlayerUtils::TryBuyPlayer(std::dynamic_pointer_cast<TransferSlot>(_player))) return;
    PlaySound(Data().BuySound, &GetObject());
    Data().Button->SetButtonEnabled(false);
}

void OpponentPlayerCell::Init(PlayerPtr player) {
    PlayerCell::Init(std::move(player));
    Data().NameText->SetText(Literal(_player->LastName()));
    Data().Button->GetObject().SetActive(false);
    Data().RarityItem->GetObject().SetActive(true);
    Data().RarityItem->SetRarity(_player->RarityId());
}

void OpponentPlayerCell::Init(PlayerPtr player, const vamra::Tshirt& shirt) {
    Init(std::move(player));
    ShowShirt(shirt);
}

void OpponentPlayerCell::OnPointerClick(PointerEventData&) {
    PlaySound(Data().ClickSound, &GetObject());
    Data().MiniProfileHintData.HintLayout = HintLayout::Horizontal;
    ShowMiniProfile();
}

}  // namespace client
