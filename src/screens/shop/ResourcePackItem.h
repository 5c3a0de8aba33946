#pragma once

#include "app/assets/ResourceNames.h"
#include "platform/ui/Image.h"
#include "tables/ResourcePrices.h"

namespace client {

class TovikUIText;

// A card that sells a resource for boosters. The amount follows the club's league.
class ResourcePackItem : public Component {
public:
    void Describe(Description& d) override;
    void Init(const tables::ResourcePackParam& packParam);

private:
    void OnButtonClick();
    void Purchase();
    void OnBuyResourcePack();

    Weak<TovikUIText> _topBadgeText, _amountText, _buttonText;
    Weak<Image> _packImage, _glow;
    const tables::ResourcePackParam* _resourcePackParam = nullptr;
};

}  // namespace client
