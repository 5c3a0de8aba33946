#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/ResourceTexts.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "tables/Parameters.h"
#include "ui/cards/ShirtItem.h"
#include "ui/rewards/AnimationRewardItem.h"
#include "ui/rewards/AnimationWindow.h"
#include "ui/rewards/RewardLight.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"

#include <pack.pb.h>

// The windows that show one prize, and close by themselves.
namespace client {
namespace {

// The prize grows in its light while its caption flies in from the left; both leave the same way.
class SinglePrizeWindow : public AnimationWindow {
public:
    void Describe(Description& d) override {
        AnimationWindow::Describe(d);
        d.FIELDS(_prize, _caption, _light, _upscaleCurve, _imageTweenDuration, _delayBeforeHideDuration);
    }

protected:
    static constexpr float OFF_STAGE = 2000;

    Tween& Appear(const Color& color) {
        RectTransform& caption = _caption->Transform();
        _light->SetColor(color);
        _light->Transform().SetLocalScale(vec3(.3f));
        _prize->SetLocalScale(vec3(0));
        _caption->SetAlpha(0);
        caption.SetAnchoredPosition({-OFF_STAGE, caption.AnchoredPosition().y});
        Tween& show = NewSequence().AddComplete([this] { Close(true); });
        show.Call([this] { _light->Burst(); }).Append(ScaleTo(*_prize, vec3(1), _imageTweenDuration).By(_upscaleCurve));
        show.Join(MoveXTo(caption, 0, .5).By(Ease::OUT_QUART)).Join(ScaleTo(_light->Transform(), vec3(1), .5));
        return show.Join(FadeTo(*_caption, 1, .4));
    }

    void Leave(Tween& show) {
        constexpr double SECONDS = .38;
        show.Pause(_delayBeforeHideDuration).Append(ScaleTo(*_prize, vec3(0), SECONDS).By(Ease::IN_BACK));
        show.Join(MoveXTo(_caption->Transform(), OFF_STAGE, SECONDS).By(Ease::IN_CUBIC))
            .Join(FadeTo(*_caption, 0, SECONDS));
        show.Join(ScaleTo(_light->Transform(), vec3(.3f), SECONDS).By(Ease::IN_QUAD));
    }

    Weak<RectTransform> _prize;
    Weak<CanvasGroup> _caption;
    Weak<RewardLight> _light;
    float _imageTweenDuration = .83f, _delayBeforeHideDuration = .83f;
    Ease _upscaleCurve = Ease::OUT_BACK;
};

// Arguments: a vamra::ResourceUpdate or the tables::ResourcePackParam that was bought, and perhaps a sound.
class ResourcePackRewardWindow : public SinglePrizeWindow {
public:
    void Describe(Description& d) override {
        SinglePrizeWindow::Describe(d);
        d.FIELDS(_resourceImage, _resourceValueText, _contractCounter);
    }

private:
    void InitWindow(const WindowArgs& args) override {
        const auto* row = FindRecord<tables::ResourcePackParam>(args, 0);
        const auto* update = FindRecord<vamra::ResourceUpdate>(args, 0);
        if (!row && !update) throw std::invalid_argument("ResourcePackRewardWindow has nothing to show");
        if (const auto* sound = args.Find<ResourceNames>(1)) PlaySound(*sound);

        const vamra::ResourceType type = row ? row->ResourceType() : update->type();
        const auto amount = static_cast<double>(row ? GetCurrentAmount(*row) : update->delta());
        _resourceImage->SetSprite(
            row ? Game::AssetsManager().GetSprite(ResourceNames::ResourcesFolder, row->Image + ".png")
                : ResourcePicture(type));
        _resourceValueText->SetAlias(tables::NameOf(type) + "_reward");
        _resourceValueText->SetColor(Mix(ResourceColor(type), Color(), .35f));
        const auto count = [this](double now) { _resourceValueText->Format(ToStringNumber(std::llround(now))); };
        count(0);
        Tween& show = Appear(ResourceColor(type)).Join(Change(0., amount, _imageTweenDuration, count));
        _contractCounter->GetObject().SetActive(update && IsContract(type));
        if (_contractCounter->GetObject().IsActive()) {
            _contractCounter->Init(type, update->delta(), update->actual_amount());
            Tween counting;
            _contractCounter->AppendTweenTo(counting);
            show.Insert(.3, std::move(counting));
        }
        Leave(show);
    }

    Weak<platform::Image> _resourceImage;
    Weak<TovikUIText> _resourceValueText;
    Weak<AnimatedContractCounterItem> _contractCounter;
};

// Argument: the id of a kit, or the vamra::TshirtCompensation into which one that the club has already turns.
class UniformPackRewardWindow : public SinglePrizeWindow {
public:
    void Describe(Description& d) override {
        SinglePrizeWindow::Describe(d);
        d.FIELDS(_shirtItem, _lblKitName, _description, _alterReward, _lblRewardValue);
    }

private:
    void InitWindow(const WindowArgs& args) override {
        PlaySound(ResourceNames::BoosterpackResourceSound);
        const auto* compensation = FindRecord<vamra::TshirtCompensation>(args, 0);
        const int id = compensation ? compensation->type() : args.Get<int>(0);
        const tables::Kit* kit = Game::Parameters().PlayerKitsParams.GetKit(id);
        if (!kit) Log(LogLevel::Error, Format("there is no kit {0} to show", id));
        if (kit) _shirtItem->UpdateShirt(*kit);
        _shirtItem->GetObject().SetActive(kit);
        _lblKitName->GetObject().SetActive(kit);
        if (kit) _lblKitName->SetAlias(kit->Name);
        _description->SetAlias(compensation ? "kit_owned_already" : "kit_won");
        _alterReward->GetObject().SetActive(false);
        _lblRewardValue->GetObject().SetActive(false);

        Tween& show = Appear(NamedColor("ManagerXp"));
        if (!compensation) show.Call([this] { _light->Confetti(); }).Pause(.6);
        if (compensation && compensation->resources().resource_updates_size() > 0)
            TurnInto(show, compensation->resources().resource_updates(0));
        Leave(show);
    }

    // The shirt spins edge on, and comes round as what the club gets for it.
    void TurnInto(Tween& show, const vamra::ResourceUpdate& instead) {
        show.Pause(1.2).Append(ScaleTo(*_prize, {0, 1.15f, 1}, .3).By(Ease::IN_BACK)).Call([this, instead] {
            _shirtItem->GetObject().SetActive(false);
            _lblKitName->GetObject().SetActive(false);
            _alterReward->SetSprite(ResourcePicture(instead.type()));
            _alterReward->GetObject().SetActive(true);
            _lblRewardValue->SetText(ToText(instead.delta()));
            _lblRewardValue->GetObject().SetActive(true);
            _light->SetColor(ResourceColor(instead.type()));
            _light->Burst();
            PlaySound(ResourceNames::BoosterpackResourceSound);
        });
        show.Append(ScaleTo(*_prize, vec3(1), .5).By(Ease::OUT_BACK)).Pause(.4);
    }

    Weak<ShirtItem> _shirtItem;
    Weak<TovikUIText> _lblKitName, _description, _lblRewardValue;
    Weak<platform::Image> _alterReward;
};

const Components<ResourcePackRewardWindow, UniformPackRewardWindow> registeredUniformWindow;

}  // namespace
}  // namespace client
