#include "model/TutorialController.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/cards/RewardBox.h"
#include "ui/rewards/AnimationWindow.h"
#include "ui/rewards/BaseRewardsWindow.h"
#include "ui/rewards/RewardLight.h"
#include "ui/rewards/SponsorPackView.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"

#include <pack.pb.h>

namespace client {
namespace {

// Argument: the vamra::ResourceUpdateList.
class ResourceListRewardsWindow : public BaseRewardsWindow {
public:
    using BaseRewardsWindow::Open;
    void Open(const WindowArgs& args) override {
        BaseRewardsWindow::Open(args);
        if (const auto* updates = FindRecord<vamra::ResourceUpdateList>(args, 0)) InitializeTween(*updates);
    }
};

// The sponsor's case rattles and bursts into what it holds. Arguments: the vamra::SponsorPack and its
// vamra::ResourceUpdateList.
class SponsorPackRewardsWindow : public BaseRewardsWindow {
public:
    void Describe(Description& d) override {
        BaseRewardsWindow::Describe(d);
        d.FIELDS(_pack, _title, _light, _scaleCurve, _startSound, _packTweenDuration, _packStayOnScreenDuration);
    }

    using BaseRewardsWindow::Open;
    void Open(const WindowArgs& args) override {
        BaseRewardsWindow::Open(args);
        const auto* pack = FindRecord<vamra::SponsorPack>(args, 0);
        const auto* contents = FindRecord<vamra::ResourceUpdateList>(args, 1);
        _pack->GetObject().SetActive(pack && contents);
        if (!pack || !contents) return;
        _pack->Get<SponsorPackView>()->Init(*pack);
        _title->SetAlias(SponsorAlias(*pack));
        _light->SetColor(SponsorColor(*pack));
        AppendOpening();
        InitializeTween(*contents);
        _sequence->AddComplete([] { Tutor().OnRewardWindowAnimationEnd(); });
        PlaySound(_startSound, &GetObject());
    }

private:
    void AppendOpening() {
        RectTransform& place = _pack->Transform();
        place.SetLocalScale(vec3(0));
        _pack->SetAlpha(1);
        const auto rattle = [this](float part) {
            _pack->Transform().SetLocalEulerAngles({0, 0, 24 * part * (1 - part) * std::sin(part * 34)});
        };
        _sequence->Append(ScaleTo(place, vec3(1), _packTweenDuration * .55).By(_scaleCurve));
        _sequence->Append(Change(0.f, 1.f, _packTweenDuration * .45, rattle).By(Ease::LINEAR));
        _sequence->Call([this] { _light->Burst(); }).Append(FadeTo(*_pack, 0, .3)).Join(ScaleTo(place, vec3(1.6f), .3));
        _sequence->Pause(_packStayOnScreenDuration).Call([this] { _pack->GetObject().SetActive(false); });
    }

    Weak<CanvasGroup> _pack;
    Weak<TovikUIText> _title;
    Weak<RewardLight> _light;
    Ease _scaleCurve = Ease::OUT_BACK;
    ResourceNames _startSound = ResourceNames::RewardSound;
    float _packTweenDuration = 1, _packStayOnScreenDuration = .3f;
};

const Components<ResourceListRewardsWindow, SponsorPackRewardsWindow> registeredSponsorRewards;

}  // namespace
}  // namespace client
