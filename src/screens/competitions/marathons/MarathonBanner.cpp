#include "app/EventManager.h"
#include "app/Game.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "platform/ui/Slider.h"
#include "screens/competitions/marathons/MarathonViews.h"
#include "tables/Leagues.h"
#include "ui/rewards/RewardLight.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/SlidingBanner.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// On the main screen: the running marathon that ends first.
class MarathonBanner : public SlidingBanner {
public:
    void Describe(Description& d) override {
        SlidingBanner::Describe(d);
        d.FIELDS(_backGlowStyle, _image, _text, _timer, _progress, _notificationIcon, _smallParticles,
                 &MarathonBanner::OnBannerClick);
    }

private:
    void Listen() override {
        EventManager::AddEventListener(InGameEvent::CurrentMarathonChange, this, &MarathonBanner::UpdateBanner);
    }

    bool Fill() override {
        _bannerMarathon = Game::State().MarathonsManager().BannerMarathon();
        if (!_bannerMarathon || IsInTutorial()) return false;
        _text->SetAlias(_bannerMarathon->Params().Name);
        _image->SetSprite(MarathonPicture(_bannerMarathon->Params().Banner));
        _backGlowStyle->SetCurStyleName(_bannerMarathon->Params().UIStyle);
        OnTimerTick();
        return true;
    }

    void OnTimerTick() override {
        ShowTime(*_timer, _bannerMarathon->FinishTimeLeft());
        _progress->SetSilently(ProgressOf(*_bannerMarathon));
        ShowMarathonBadge(*_notificationIcon, Game::State().MarathonsManager().Marathons());
    }

    void OnArrived() override { _smallParticles->Burst(); }

    void OnBannerClick() {
        if (_bannerMarathon) Game::WindowsManager().OpenWindow(PrefabNames::MarathonWindow, _bannerMarathon);
    }

    Weak<UIColorStyle> _backGlowStyle;
    Weak<Image> _image;
    Weak<TovikUIText> _text, _timer;
    Weak<Slider> _progress;
    Weak<NotificationIcon> _notificationIcon;
    Weak<Sparks> _smallParticles;
    MarathonPtr _bannerMarathon;
};

const Registered<MarathonBanner> registeredMarathonBanner("MarathonBanner");

}  // namespace
}  // namespace client
