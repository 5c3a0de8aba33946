#include "ui/rewards/AnimationRewardItem.h"

#include "app/Game.h"
#include "model/Formats.h"
#include "model/ResourceTexts.h"
#include "platform/assets/Assets.h"
#include "platform/time/Changes.h"
#include "tables/Parameters.h"
#include "ui/rewards/RewardLight.h"
#include "ui/rewards/SponsorPackView.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"

namespace client {
namespace {
const Components<AnimatedContractCounterItem, AnimationResourceRewardItem, AnimationContractRewardItem,
                 AnimationEloRewardItem, AnimationSponsorPackRewardItem>
    registeredSponsorItem;

Color ColorOfResult(PlayerMatchResult result) {
    if (result == PlayerMatchResult::Draw) return NamedColor("soft");
    return NamedColor(result == PlayerMatchResult::Victory ? "accent" : "dangerLight");
}
}  // namespace

void AnimatedContractCounterItem::Describe(Description& d) {
    d.FIELDS(_contractsValueText, _contractsCapText, _fill, _textSeparator, _counterUpscale, _counterAnimationDuration,
             _counterTransformAnimationDuration);
}

void AnimatedContractCounterItem::Init(vamra::ResourceType contractResType, int64_t delta, int64_t actualAmount) {
    _currentContractsValue = actualAmount - delta;
    _endValue = actualAmount;
    _valueCap = Game::Parameters().PacksParameters.GetContractCap(contractResType);
    _contractsCapText->SetText(_textSeparator + ToText(_valueCap));
    _contractsValueText->Transform().SetLocalScale(vec3(1));
    _fill->SetColor(Mix(ResourceColor(contractResType), Color{0, 0, 0, 1}, .3f));
    UpdateText(static_cast<double>(_currentContractsValue));
}

void AnimatedContractCounterItem::UpdateText(double value) {
    _contractsValueText->SetText(ToStringNumber(std::llround(value)));
    _fill->SetFillAmount(_valueCap > 0 ? std::min(1.f, static_cast<float>(value / _valueCap)) : 0);
}

void AnimatedContractCounterItem::AppendTweenTo(Tween& sequence) {
    RectTransform& value = _contractsValueText->Transform();
    const auto show = [self = Weak(this)](double counted) {
        if (self) self->UpdateText(counted);
    };
    const auto from = static_cast<double>(_currentContractsValue), to = static_cast<double>(_endValue);
    sequence.Append(ScaleTo(value, {_counterUpscale, _counterUpscale, 1}, _counterTransformAnimationDuration))
        .Join(Change(from, to, _counterAnimationDuration, show).By(Ease::LINEAR))
        .Append(ScaleTo(value, vec3(1), _counterTransformAnimationDuration));
}

AnimationRewardItem& AnimationRewardItem::Make(const vamra::ResourceUpdate& update, Object& parent) {
    const char* name = update.type() == vamra::ELO ? "EloRewardItem"
                       : IsContract(update.type()) ? "ContractRewardItem"
                                                   : "ResourceRewardItem";
    AnimationRewardItem& item = *Weak(ContentTemplates().Make(name, parent).Get<AnimationRewardItem>());
    item.GetObject().name = tables::NameOf(update.type());
    item.Initialize(update);
    return item;
}

void AnimationRewardItem::Describe(Description& d) {
    d.FIELDS(_nameText, _valueText, _glow, _rim, _bokeh, _activateOnTweenStart, _animationTime, _scaleCurve);
}

void AnimationRewardItem::InitializeTween(Tween& sequence) {
    Transform().SetLocalScale(vec3(0));
    SetObjectsActive(false);
    const Weak self(this);
    sequence.Call([self] {
        self->_bokeh->Burst();
        PlaySound(ResourceNames::BoosterpackResourceSound);
    });
    sequence.Append(ScaleTo(Transform(), vec3(1), _animationTime).By(_scaleCurve));
    if (_showValue) sequence.Join(Change(0.f, 1.f, _animationTime, [self](float part) { self->_showValue(part); }));
    sequence.Call([self] { self->SetObjectsActive(true); });
    AppendTweenTo(sequence);
}

void AnimationRewardItem::SetObjectsActive(bool active) {
    for (const auto& object : _activateOnTweenStart) object->SetActive(active);
}

void AnimationRewardItem::SetColor(const Color& color) {
    for (const auto& light : {_glow, _rim}) light->SetColor(color.WithAlpha(light->GetColor().a));
    _bokeh->SetColor(color);
}

void AnimationResourceRewardItem::Describe(Description& d) {
    AnimationRewardItem::Describe(d);
    d.FIELDS(_icon);
}

void AnimationResourceRewardItem::Initialize(const vamra::ResourceUpdate& res) {
    _icon->SetSprite(ResourcePicture(res.type()));
    _nameText->SetAlias(ToResourceAlias(res.type()));
    SetColor(res.delta() == 0 ? NamedColor("faint") : ResourceColor(res.type()));
    if (res.delta() == 0 && res.type() != vamra::ELO) {
        _icon->SetMaterial(Material::Grey);
        _valueText->SetAlias("limited");
        return _valueText->SetColor(NamedColor("muted"));
    }
    _showValue = [this, delta = static_cast<double>(res.delta())](float part) {
        _valueText->SetText(ToStringNumber(std::llround(delta * part)));
    };
    _showValue(1);
}

void AnimationContractRewardItem::Describe(Description& d) {
    AnimationResourceRewardItem::Describe(d);
    d.FIELDS(_contractCounter);
}

void AnimationContractRewardItem::Initialize(const vamra::ResourceUpdate& res) {
    AnimationResourceRewardItem::Initialize(res);
    _contractCounter->Init(res.type(), res.delta(), res.actual_amount());
}

void AnimationEloRewardItem::Initialize(const vamra::ResourceUpdate& res) {
    using enum PlayerMatchResult;
    AnimationResourceRewardItem::Initialize(res);
    const PlayerMatchResult like = res.delta() > 0 ? Victory : res.delta() < 0 ? Defeat : Draw;
    Initialize(like);
    if (like != Victory) _valueText->SetColor(ColorOfResult(like));
}

void AnimationEloRewardItem::Initialize(PlayerMatchResult result) { SetColor(ColorOfResult(result)); }

void AnimationSponsorPackRewardItem::Describe(Description& d) {
    AnimationRewardItem::Describe(d);
    d.FIELDS(_pack);
}

void AnimationSponsorPackRewardItem::Initialize(const vamra::SponsorPack& sponsorPack) {
    _pack->Init(sponsorPack);
    _nameText->SetAlias(SponsorRankAlias(sponsorPack));
    _valueText->SetAlias(SponsorAlias(sponsorPack));
    SetColor(SponsorColor(sponsorPack));
}

}  // namespace client
