#pragma once

#include "base/Event.h"
#include "base/Namespaces.h"
#include "platform/scene/Component.h"

#include <memory>

namespace platform {
class Animator;
class Image;
class Slider;
}  // namespace platform
namespace vamra {
class SponsorPack;
}

namespace client {

struct ButtonStyle;
class PackRarity;
class SponsorPackView;
class TovikUIButton;
class TovikUIText;
class UIButtonStyle;
class UIColorStyle;

// A slot with a sponsor's pack: offered, then signed and counting down, then ready. It sends nothing itself.
class UISponsorPack : public Component {
public:
    using PackPtr = std::shared_ptr<const vamra::SponsorPack>;

    void Describe(Description& d) override;
    void OnDisable() override;

    void Init(PackPtr pack);
    const PackPtr& Pack() const { return _pack; }
    void SignOnClick();
    void SkipOnClick();
    void InfoOnClick();

    bool InOpen = false;  // Its time runs.
    Event<UISponsorPack&> OnSponsorPackOpenClick, OnSponsorPackCollectClick;
    Event<UISponsorPack&, int64_t> OnSponsorPackBoostSkipClick;  // With the price.
    Event<const PackPtr&> OnSponsorPackBoostSkip;                // The pack's window is about to ask for it.

private:
    void ShowButton(const char* alias, const ButtonStyle* style);
    void OnTimerTick();
    void FormatSkipButton();
    int64_t Duration() const;
    int64_t SkipPrice() const;

    PackPtr _pack;
    Weak<TovikUIText> _packName, _leagueName, _status, _signButtonText, _skipPrice, _leftTime;
    Weak<UIColorStyle> _leagueStyle, _rarityBg;
    Weak<SponsorPackView> _packImage;
    Weak<Object> _skip, _freeSkip;
    Weak<Slider> _progress;
    Weak<TovikUIButton> _sign;
    Weak<PackRarity> _packRarity;
    Weak<UIButtonStyle> _btnStyle;
    const ButtonStyle *_btnOpenStyle = nullptr, *_btnSignStyle = nullptr;
    Weak<Animator> _btnAnimator;
};

}  // namespace client
