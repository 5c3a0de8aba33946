#pragma once

#include "model/shop/PromoManager.h"
#include "platform/time/Tween.h"
#include "platform/ui/Image.h"

// A pack as shop, calendar and the opening window show it: the templates ShopPackItem and ManagerPack.
namespace client {

class Sparks;
class TalentItem;
class TovikUIText;

class BasePackItem : public Component {
public:
    void Describe(Description& d) override;
    void OnEnable() override { SetIdleAnimationActive(_idleActive); }
    void OnDisable() override;

    void SetIdleAnimationActive(bool active);  // It floats and sparkles.
    virtual void InitForOpenPack();            // Only the foil, in two pieces.

    const Color& GetColor() const { return _color; }
    Image& Top() const { return *_top; }  // What is torn off; it turns about the right end of the cut.
    Graphic* InfoIcon() const { return _infoIcon.Get(); }

protected:
    void ShowPack(const tables::ShopPack& pack);

    Weak<Image> _spineImage;
    Weak<Graphic> _infoIcon;

private:
    Weak<RectTransform> _figure;
    Weak<Image> _top, _body;
    Weak<Sparks> _sparks;
    std::vector<Weak<Object>> _disableForPackOpenAnimation;
    Color _color;
    bool _idleActive = true;
    TweenId _idle;
};

class ShopPackItem : public BasePackItem {
public:
    void Describe(Description& d) override;
    void OnDisable() override;

    void Init(const tables::ShopPack& pack);
    void Init(PromoManager::Promo packPromo);  // With its advantage and the time that is left.
    void InitForReward(const tables::ShopPack& pack);

    const PromoManager::Promo& PackPromo() const { return _packPromo; }

private:
    void OnTimer();

    Weak<Object> _topBadge, _timeBadge;
    Weak<TovikUIText> _topBadgeText, _timerValueText;
    Weak<TalentItem> _talentItem;
    PromoManager::Promo _packPromo;
};

// The day's pack: dark with the count of the quests done, bright when it can be taken, then dark with a countdown.
class ManagerPackItem : public BasePackItem {
public:
    void Describe(Description& d) override;
    void OnDisable() override;

    void Init();
    void InitForOpenPack() override;

private:
    void UpdatePack();
    void OnTimer();

    Weak<TovikUIText> _packNameText, _timerValueText, _counterText;
    Weak<Object> _timeBadge, _counterBadge;
};

}  // namespace client
