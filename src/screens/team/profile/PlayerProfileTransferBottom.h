#pragma once

#include "model/squad/TransferManager.h"
#include "platform/scene/Component.h"

namespace client {

class TovikUIText;
class WindowButton;

// Under the profile of an offer: what he would add to the best eleven, and his price.
class PlayerProfileTransferBottom : public Component {
public:
    void Describe(Description& d) override;
    void Init(std::shared_ptr<TransferSlot> player);

private:
    void UpdateBonusLabels();
    void OnBuyClick();

    Weak<Object> _noBonusLabel, _best11BonusObject;
    Weak<TovikUIText> _best11BonusLabel;
    Weak<WindowButton> _buyButton;
    std::shared_ptr<TransferSlot> _player;
};

}  // namespace client
