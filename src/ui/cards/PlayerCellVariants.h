#pragma once

#include "ui/cards/PlayerCell.h"

namespace client {

// An offer of the market, with what he would add to the best eleven. Its footballer is a TransferSlot.
class BuyPlayerCell : public PlayerCell {
public:
    PlayerCellType CellType() const override { return PlayerCellType::BuyPlayer; }
    void Init(PlayerPtr player) override;
    void UpdateTopLabel();

private:
    void SetupButton() override;
    void OnButtonClick() override;
};

// Another club's footballer: no button and no injury; a tap shows the small profile.
class OpponentPlayerCell : public PlayerCell {
public:
    PlayerCellType CellType() const override { return PlayerCellType::Opponent; }
    void OnEnable() override {}
    void OnPointerClick(PointerEventData& data) override;
    void Init(PlayerPtr player) override;
    void Init(PlayerPtr player, const vamra::Tshirt& shirt);

private:
    void SetupInjuries() override { HideInjury(); }
};

}  // namespace client
