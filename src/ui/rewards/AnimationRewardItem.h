#pragma once

#include "model/MatchResults.h"
#include "platform/time/Tween.h"
#include "platform/ui/Image.h"

#include <resource.pb.h>

namespace vamra {
class SponsorPack;
}

// The entries of a row of rewards: see BaseRewardsWindow.
namespace client {

class Sparks;
class SponsorPackView;
class TovikUIText;

// How many contracts of a rarity the club has, of those that sign a footballer. It counts up to the new amount.
class AnimatedContractCounterItem : public Component {
public:
    void Describe(Description& d) override;
    void Init(vamra::ResourceType contractResType, int64_t delta, int64_t actualAmount);
    void AppendTweenTo(Tween& sequence);

private:
    void UpdateText(double value);

    Weak<TovikUIText> _contractsValueText, _contractsCapText;
    Weak<Image> _fill;
    std::string _textSeparator = "/";
    float _counterAnimationDuration = .8f, _counterTransformAnimationDuration = .4f, _counterUpscale = 1.2f;
    int64_t _currentContractsValue = 0, _endValue = 0;
    int _valueCap = 0;
};

// It keeps its place in the row from the start, and pops up when its turn comes.
class AnimationRewardItem : public Component {
public:
    static AnimationRewardItem& Make(const vamra::ResourceUpdate& update, Object& parent);  // Filled.

    void Describe(Description& d) override;
    virtual void Initialize(const vamra::ResourceUpdate&) {}
    void InitializeTween(Tween& sequence);
    virtual void AppendTweenTo(Tween&) {}  // What moves once it is there.
    void SetObjectsActive(bool active);

protected:
    void SetColor(const Color& color);

    Weak<TovikUIText> _nameText, _valueText;
    std::function<void(float progress)> _showValue;  // If it counts while it appears.

private:
    Weak<Graphic> _glow, _rim;
    Weak<Sparks> _bokeh;
    std::vector<Weak<Object>> _activateOnTweenStart;
    float _animationTime = .5f;
    Ease _scaleCurve = Ease::OUT_BACK;
};

// An amount of 0 reads "limited".
class AnimationResourceRewardItem : public AnimationRewardItem {
public:
    void Describe(Description& d) override;
    void Initialize(const vamra::ResourceUpdate& res) override;

protected:
    Weak<Image> _icon;
};

class AnimationContractRewardItem : public AnimationResourceRewardItem {
public:
    void Describe(Description& d) override;
    void Initialize(const vamra::ResourceUpdate& res) override;
    void AppendTweenTo(Tween& sequence) override { _contractCounter->AppendTweenTo(sequence); }

private:
    Weak<AnimatedContractCounterItem> _contractCounter;
};

// The rating, which can also fall.
class AnimationEloRewardItem : public AnimationResourceRewardItem {
public:
    void Initialize(const vamra::ResourceUpdate& res) override;
    void Initialize(PlayerMatchResult result);  // Only its light.
};

// Made from the template SponsorPackRewardItem.
class AnimationSponsorPackRewardItem : public AnimationRewardItem {
public:
    void Describe(Description& d) override;
    using AnimationRewardItem::Initialize;
    void Initialize(const vamra::SponsorPack& sponsorPack);

private:
    Weak<SponsorPackView> _pack;
};

}  // namespace client
