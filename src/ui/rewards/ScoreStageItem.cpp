#include "ui/rewards/ScoreStageItem.h"

#include "app/Game.h"
#include "app/assets/Styles.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/competitions/Marathon.h"
#include "model/shop/ReferralsManager.h"
#include "tables/Parameters.h"
#include "ui/cards/RewardBox.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/TovikUIText.h"

namespace client {

static const Registered<ScoreStageItem> registeredScoreStage("ScoreStageItem");

void ScoreStageItem::Describe(Description& d) {
    d.FIELDS(_rewardItem, _scoreValue, _dot, _plate, _dotGlow, _rewardedObj, _rewardedAlpha);
}

void ScoreStageItem::Init(const tables::MarathonThresholdParam& stageParam, const Marathon& marathon) {
    _scoreValue->SetText(ToText(stageParam.Score));
    const auto* reward = stageParam.GetCurrentLeagueReward(CurrentLeague());
    _rewardItem->GetObject().SetActive(reward);
    if (!reward) return;
    Init(*reward, marathon.Score() >= stageParam.Score, marathon.ClaimedRewardScore() >= stageParam.Score,
         marathon.Params().UIStyle);
}

void ScoreStageItem::Init(const tables::StepResourcesParameter& stageParam) {
    const ReferralsManager& referrals = Game::State().ReferralsManager();
    _scoreValue->SetText(ToText(stageParam.Step));
    Init(stageParam, referrals.ReferralCount() >= stageParam.Step,
         referrals.ReferralCountCollected() >= stageParam.Step, "Regular");
}

void ScoreStageItem::Init(const tables::ResourcesParameter& resParam, bool completed, bool rewarded,
                          const std::string& dotStyle) {
    const bool waits = completed && !rewarded;
    _rewardItem->GetObject().SetActive(true);
    _rewardItem->Init(resParam);
    _rewardItem->Value().GetObject().SetActive(!rewarded);
    _rewardItem->ShowGlow(waits);
    _rewardItem->Icon().SetColor(Color().WithAlpha(rewarded ? _rewardedAlpha : 1));
    _rewardItem->Get<Graphic>()->SetTakesHits(!rewarded);
    _rewardedObj->SetActive(rewarded);
    _dotGlow->SetActive(waits);
    _plate->SetColor(NamedColor(waits ? "accentWash" : "raised"));
    _scoreValue->SetColor(NamedColor(completed ? "accent" : "muted"));
    const ImageStyleHolder* own = Styles::All().Colors("PackTitle")->FindByName(dotStyle);
    _dot->SetColor(completed ? NamedColor("accent") : own ? own->color : NamedColor("faint"));
}

}  // namespace client
