#include "app/EventManager.h"
#include "app/Game.h"
#include "app/InternalSettings.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/OutsideServices.h"
#include "app/text/Localization.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/shop/OldUserGiftManager.h"
#include "model/shop/PromoManager.h"
#include "platform/system/Desktop.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/Durations.h"
#include "ui/widgets/SlidingBanner.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

// The banners of the main screen, and the popups behind them.
namespace client {
namespace {

// The current offers, one after the other.
class PromoBanner : public SlidingBanner {
public:
    void Describe(Description& d) override {
        SlidingBanner::Describe(d);
        d.FIELDS(_promoImage, _text, _timer, _rim, _smallParticles, _timeToChangeBanner, &PromoBanner::OnBannerClick);
    }

private:
    static const std::vector<PromoManager::Promo>& Offers() {
        return Game::State().PromoManager().StarterPackBanners();
    }

    void Listen() override {
        Game::ServerEventSystem().Add(ServerCmd::PromoChangeEvent, this, &PromoBanner::UpdateBanner);
        EventManager::AddEventListener(InGameEvent::PromoFinished, this, &PromoBanner::UpdateBanner);
    }

    bool Fill() override {
        if (_bannerIndex >= Offers().size()) _bannerIndex = 0;
        if (Offers().empty() || !IsTutorialComplete()) return false;
        _bannerPromo = Offers()[_bannerIndex];
        _text->SetAlias(_bannerPromo->AliasBanner());
        _promoImage->SetSprite(
            Game::AssetsManager().GetSprite(ResourceNames::PromoImages, _bannerPromo->Banner() + ".png"));
        _rim->SetColor(PackColor(_bannerPromo->Pack().UIStyle));
        _smallParticles->SetColor(_rim->GetColor());
        ShowTime(*_timer, _bannerPromo->TimeLeft());
        return true;
    }

    void OnTimerTick() override {
        ShowTime(*_timer, _bannerPromo->TimeLeft());
        if (Offers().size() < 2 || ++_timerChangeBanner <= _timeToChangeBanner) return;
        _timerChangeBanner = 0;
        ++_bannerIndex;
        SlideOutAndBack();
    }

    void OnArrived() override { _smallParticles->Burst(); }

    void OnBannerClick() {
        Game::WindowsManager().OpenWindow(PrefabNames::Shop, ShopTabType::Offers, _bannerPromo->PromoPackID());
    }

    Weak<Image> _promoImage, _rim;
    Weak<TovikUIText> _text, _timer;
    Weak<Sparks> _smallParticles;
    int _timeToChangeBanner = 15, _timerChangeBanner = 0;
    size_t _bannerIndex = 0;
    PromoManager::Promo _bannerPromo;
};

// One that is simply there or not, in the column that the HUD hides as a whole.
class MemberBanner : public Component, public IMainBanner {
public:
    // Not in Awake: the HUD may hide it before it ever wakes.
    void UpdateBanner() override {
        RefreshState();
        if (std::exchange(_listens, true)) return;
        EventManager::AddEventListener({InGameEvent::GiftTimeEnd, InGameEvent::ManagerLevelChange}, this,
                                       &MemberBanner::RefreshState);
        Game::ServerEventSystem().Add(ServerCmd::AncientMemberUpdateEvent, this, &MemberBanner::RefreshState);
    }
    void Hide(bool, bool) override {}

protected:
    static OldUserGiftManager& Gift() { return Game::State().OldUserGiftManager(); }
    virtual bool ShowBanner() = 0;  // Fills it as well.

private:
    void RefreshState() {
        GetObject().SetActive(IsTutorialComplete() && !Game::WindowsManager().HasOpenedWindow(true) && ShowBanner());
    }

    bool _listens = false;
};

class GiftBanner : public MemberBanner {
public:
    void Describe(Description& d) override { d.FIELDS(_timer, &GiftBanner::OnBannerClick); }
    void OnEnable() override { Game::Routiner().AddOnTimerTick(this, &GiftBanner::OnTimerTick); }
    void OnDisable() override { Game::Routiner().RemoveOnTimerTick(this); }

private:
    bool ShowBanner() override {
        OnTimerTick();
        return Gift().IsOldUser() && Gift().TimeLeft() > 0;
    }
    void OnTimerTick() { ShowTime(*_timer, Gift().TimeLeft()); }
    void OnBannerClick() { Game::WindowsQueue().AddWindow(PrefabNames::GetGiftPopup, true); }

    Weak<TovikUIText> _timer;
};

class GetGiftPopup : public PopupInfoWindow {
public:
    using PopupInfoWindow::Open;
    void Open() override {
        PopupInfoWindow::Open();
        EventManager::AddEventListener(InGameEvent::GiftTimeEnd, this, &GetGiftPopup::OnTimeEnd);
        RightButton().SetButtonEnabled(true);
        if (IsTeamFull()) RightButton().SetDisabledInteractable();
    }

    void RightButtonClick() override {
        if (IsTeamFull()) return ShowPlayersLimitTooltip();
        if (Game::State().OldUserGiftManager().GetOldUserGift()) PopupInfoWindow::RightButtonClick();
    }

    void OnBackReaction() override { Window::OnBackReaction(); }

    void Close(bool removeFromStack) override {
        EventManager::RemoveEventListeners(this);
        PopupInfoWindow::Close(removeFromStack);
    }

private:
    void OnTimeEnd() { Close(true); }
};

class BetaTestBanner : public MemberBanner {
public:
    void Describe(Description& d) override { d.FIELDS(_imageLogo, _imageOldUser, &BetaTestBanner::OnBannerClick); }

private:
    bool ShowBanner() override {
        _imageOldUser->SetActive(Gift().IsOldUser());
        _imageLogo->SetActive(!Gift().IsOldUser());
        return Game::ClubInfo().manager_level() < Game::Parameters().OldPlayersGiftParams.Options.RequiredLevel;
    }
    void OnBannerClick() { Game::WindowsManager().OpenWindow(PrefabNames::BetaTestPopup); }

    Weak<Object> _imageLogo, _imageOldUser;
};

// Offers the pages that speakers of the player's language use, as far as they have an address.
class BetaTestPopup : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_compensationText, _telegram, _vk, _facebook, _support, &BetaTestPopup::OnTelegramClick,
                 &BetaTestPopup::OnVKClick, &BetaTestPopup::OnFacebookClick, &BetaTestPopup::OpenHelpShift);
    }

    void OnActivateWindow() override {
        using enum Language;
        const Language language = Localization::Language();
        const bool russian = language == Belarusian || language == Russian || language == Ukrainian;
        const bool china = language == Chinese || language == ChineseSimplified || language == ChineseTraditional;
        _telegram->SetActive(!china && !Paths().Telegram.empty());
        _vk->SetActive(russian && !Paths().PageVK.empty());
        _facebook->SetActive(!russian && !china && !Paths().PageFB.empty());
        _support->SetActive(!Paths().Support.empty());
        _compensationText->SetActive(Game::State().OldUserGiftManager().IsOldUser());
    }

private:
    static const InternalSettings::Addresses& Paths() { return Game::InternalSettings().Paths; }
    void OnTelegramClick() { OpenAddress(Paths().Telegram); }
    void OnVKClick() { OpenAddress(Paths().PageVK); }
    void OnFacebookClick() { OpenAddress(Paths().PageFB); }
    void OpenHelpShift() { HelpshiftHandler::ShowFAQ(); }

    Weak<Object> _compensationText, _telegram, _vk, _facebook, _support;
};

const Components<PromoBanner, GiftBanner, GetGiftPopup, BetaTestBanner, BetaTestPopup> registeredBetaPopup;

}  // namespace
}  // namespace client
