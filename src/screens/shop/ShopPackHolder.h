#pragma once

#include "model/shop/PromoManager.h"
#include "platform/time/Tween.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Layout.h"
#include "platform/ui/ScrollRect.h"

namespace vamra {
class ResourceUpdateList;
class ShopPack;
}  // namespace vamra

namespace client {

class BasePackItem;
class ButtonGlowAnimator;
class ShopPackItem;
class ShopWindow;
class TovikUIButton;
class TovikUIText;
class UIButtonStyle;

// A pack's card in the shop. A click unfolds it sideways into what the pack holds; only then its button buys, and
// not by the rest of a double click.
class ShopPackHolder : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void OnDisable() override;

    void ManagerPackInit(ShopWindow& shopWindow);
    void ShopPackInit(const tables::ShopPack& pack, ShopWindow& shopWindow);
    void OfferInit(const PromoManager::Promo& offer, ShopWindow& shopWindow);

    void Unfold();
    void OnCloseClick();
    bool IsOpenedNow() const { return _isOpen; }
    float UnfoldedBy() const { return _unfolded * (_endSizeX - _startSizeX); }
    float OpenWidth() const { return _endSizeX; }
    int PromoPackID() const;  // 0 for what is no offer.

private:
    void PackInit(const tables::ShopPack& pack, ShopWindow& shopWindow);
    void UpdateManagerPackButton();
    void ScrollThroughContents();
    void Animate(float unfolded);
    void ShowAt(float unfolded);
    void OnCardClick();
    void OnButtonClick();
    void Buy();
    void CollectManagerPack();
    void StopWaiting();
    void OnPurchaseShopPack(const vamra::ShopPack& pack);
    void OnCollectManagerPack(const vamra::ResourceUpdateList& resources);

    Weak<LayoutElement> _width;
    Weak<Object> _packPlace, _closeObject;
    Weak<CanvasGroup> _infoPanel;
    Weak<ScrollRect> _rewardsScroll;
    Weak<TovikUIText> _headerText, _subHeaderText, _counterText, _buttonText;
    Weak<TovikUIButton> _button;
    Weak<UIButtonStyle> _buttonStyleControl;
    Weak<ButtonGlowAnimator> _buttonGlow;
    std::vector<Weak<Graphic>> _tinted;
    float _startSizeX = 424, _endSizeX = 1340;

    Weak<ShopWindow> _shopWindow;
    Weak<BasePackItem> _packItem;
    Weak<ShopPackItem> _shopPackItem;  // None for the manager's pack.
    const tables::ShopPack* _pack = nullptr;
    bool _isOpen = false;
    float _unfolded = 0;
    double _unfoldedAt = 0;
    TweenId _motion;
};

}  // namespace client
