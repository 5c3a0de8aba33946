#pragma once

#include "app/assets/GObjectPoolManager.h"
#include "platform/ui/Graphic.h"
#include "tables/Rewards.h"

namespace tables {
struct MarathonThresholdParam;
}

namespace client {

class Marathon;
class RewardItem;
class TovikUIText;

// One mark on a bar of stages: a dot on the bar, its reward above and what it takes below.
class ScoreStageItem : public Component, public IPoolObject {
public:
    void Describe(Description& d) override;
    PrefabNames Group() const override { return PrefabNames::ScoreStageItem; }

    void Init(const tables::MarathonThresholdParam& stageParam, const Marathon& marathon);
    void Init(const tables::StepResourcesParameter& stageParam);  // Of the referrals.
    // `dotStyle`: the name of a pack's colour for a dot that is not reached; any other name gives a plain one.
    void Init(const tables::ResourcesParameter& resParam, bool completed, bool rewarded, const std::string& dotStyle);

private:
    Weak<RewardItem> _rewardItem;
    Weak<TovikUIText> _scoreValue;
    Weak<Graphic> _dot, _plate;
    Weak<Object> _dotGlow, _rewardedObj;
    float _rewardedAlpha = .2f;
};

}  // namespace client
