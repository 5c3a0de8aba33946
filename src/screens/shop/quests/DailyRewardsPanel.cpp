#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "model/CurrentRows.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/quests/DailyLoginManager.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Layout.h"
#include "screens/shop/quests/QuestsWindowPanelBase.h"
#include "tables/Parameters.h"
#include "ui/cards/RewardBox.h"
#include "ui/hints/RewardHints.h"
#include "ui/rewards/PackItem.h"
#include "ui/rewards/RewardLight.h"
#include "ui/rewards/RewardQueue.h"
#include "ui/text/Durations.h"
#include "ui/widgets/DynamicScrollView.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/TabsMenu.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TweenAnimators.h"

namespace client {
namespace {

// One day of the calendar.
class DailyRewardItem : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_rewardItem, _day, _background, _glowEffectsObj, _checkObj, _particles, _canvasGroup,
                 _takenRewardAlpha);
    }

    void Init(int day, const tables::ResourcesParameter& reward, bool taken, bool active) {
        _day->Format(day);
        _day->SetColor(NamedColor(active ? "accent" : "muted"));
        _rewardItem->Init(reward);
        _rewardItem->ShowGlow(!taken);
        _rewardItem->Value().GetObject().SetActive(!taken);
        _particles->SetColor(_rewardItem->GlowColor());
        const Color plain = NamedColor(taken ? "sunken" : "surface");
        _background->SetColor(active
                                  ? NamedColor("accentWash")
                                  : Mix(plain, _rewardItem->GlowColor(), reward.IsResourceType() || taken ? 0 : .2f));
        _glowEffectsObj->SetActive(active);
        _checkObj->SetActive(taken);
        _canvasGroup->SetAlpha(taken ? _takenRewardAlpha : 1);
    }

private:
    Weak<RewardItem> _rewardItem;
    Weak<TovikUIText> _day;
    Weak<Graphic> _background, _particles;
    Weak<Object> _glowEffectsObj, _checkObj;
    Weak<CanvasGroup> _canvasGroup;
    float _takenRewardAlpha = .35f;
};

// A calendar of rewards beside the next one, with a button that claims it or counts down to it.
class DailyRewardsPanel : public QuestsWindowPanelBase {
public:
    void Describe(Description& d) override {
        QuestsWindowPanelBase::Describe(d);
        d.FIELDS(_dailyRewardType, _scrollRect, _grid, _dayText, _rewardGroup, _glow, _rays, _rewardImage, _rewardName,
                 _rewardValue, _claimButton, _buttonText, _buttonAnimator, _packItem, _packHint, _nextRewardAlpha,
                 &DailyRewardsPanel::ClaimReward);
    }

    void Init(bool) override {
        const auto* calendar = Game::Parameters().DailyLoginParams.GetItemParams(_dailyRewardType);
        _tierParams = calendar && !calendar->Tiers.empty() ? &calendar->Tiers.front() : nullptr;
        _menuButton->GetObject().SetActive(_tierParams);
        if (!_tierParams) return;
        _rewardShowedIndex = -1;
        Game::ServerEventSystem().Add(ServerCmd::RewardDailyLogin, this, &DailyRewardsPanel::OnRewardClaimed);
        Game::Routiner().AddOnTimerTick(this, &DailyRewardsPanel::OnTimerTick);
        UpdateNotificationIcon();
    }

    void OnOpenPanel() override {
        QuestsWindowPanelBase::OnOpenPanel();
        if (_tierParams) Refresh();
    }

    void OnClosePanel() override {
        QuestsWindowPanelBase::OnClosePanel();
        _buttonAnimator->Stop();
    }

    void LateUpdate() override {  // The days share the width that there is.
        const float width = _scrollRect->Transform().Size().x;
        _grid->SetCell({std::floor((width - GAP * (DAYS_IN_ROW - 1)) / DAYS_IN_ROW), CELL_HEIGHT});
    }

private:
    static constexpr int DAYS_IN_ROW = 7;
    static constexpr float GAP = 12, CELL_HEIGHT = 165;

    static DailyLoginManager& Calendar() { return Game::State().DailyLoginManager(); }
    bool HasReward() const { return Calendar().HasReward(_dailyRewardType); }

    void UpdateNotificationIcon() {
        NotificationIcon& badge = _menuButton->NotificationIcon();
        HasReward() ? badge.SetRedText(NotificationIcon::EXCLAMATION_MARK) : badge.ResetValues();
    }

    void Refresh() {
        const int index = Calendar().CurrentIndex(_dailyRewardType);
        UpdateRewardItems(index, HasReward());
        UpdateRewardPanel(index);
        FocusOnCurrentReward(index);
        SetClaimButton();
        PlayClaimButtonAnimation(index);
    }

    void FocusOnCurrentReward(int index) {
        RebuildLayout(_grid->GetObject());
        FocusOn(*_scrollRect, index, DAYS_IN_ROW);
    }

    void PlayClaimButtonAnimation(int index) {
        if (HasReward()) _buttonAnimator->Play(std::exchange(_rewardShowedIndex, index) != index);
    }

    void UpdateRewardItems(int curIndex, bool hasReward) {
        for (int i = 0; i < std::ssize(_tierParams->DaysRewardsCoefs); ++i) {
            if (i == std::ssize(_rewardItems))
                _rewardItems.emplace_back(
                    Game::AssetsManager().AddObject<DailyRewardItem>(PrefabNames::DailyRewardItem, _grid->GetObject()));
            _rewardItems[static_cast<size_t>(i)]->Init(i + 1, GetRewardByDay(*_tierParams, i + 1), i < curIndex,
                                                       i == curIndex && hasReward);
        }
    }

    void UpdateRewardPanel(int currentIndex) {
        const tables::ResourcesParameter reward = GetRewardByDay(*_tierParams, currentIndex + 1);
        const bool isResource = reward.IsResourceType();
        const auto* pack =
            isResource ? nullptr : Game::Parameters().PacksParameters.GetShopPack(static_cast<int>(reward.Amount));
        _dayText->Format(currentIndex + 1);
        _rewardImage->GetObject().SetActive(isResource);
        _rewardValue->GetObject().SetActive(isResource);
        _packItem->GetObject().SetActive(pack);
        _rewardName->GetObject().SetActive(isResource || pack);
        if (isResource) {
            _rewardImage->SetSprite(ResourcePicture(reward.ResourceType()));
            _rewardName->SetAlias(ToResourceAlias(reward.ResourceType()));
            _rewardValue->SetText(ToStringNumber(reward.Amount));
        } else if (pack) {
            _packItem->InitForReward(*pack);
            _rewardName->SetAlias(pack->AliasHeader);
            _packHint->Data.PackID = pack->Id;
            _packHint->Data.LeagueID = CurrentLeague();
        }
        const Color color = pack         ? PackColor(pack->PackIcon)
                            : isResource ? ResourceColor(reward.ResourceType())
                                         : Color();
        _rewardName->SetColor(color);
        for (const auto& light : {_glow, _rays}) {
            light->SetColor(color.WithAlpha(light->GetColor().a));
            light->GetObject().SetActive(HasReward());
        }
        _rewardGroup->SetAlpha(HasReward() || !isResource ? 1 : _nextRewardAlpha);
    }

    void SetClaimButton() {
        _claimButton->SetButtonEnabled(HasReward());
        _buttonText->SetAlias(HasReward() ? "claim_reward" : "claim_reward_in");
        if (!HasReward()) _buttonText->Format(DurationText(Calendar().TimeToNextReward(_dailyRewardType)));
    }

    void OnTimerTick() {
        UpdateNotificationIcon();
        if (_isOpened) HasReward() == _claimButton->ButtonEnabled() ? SetClaimButton() : Refresh();
    }

    void ClaimReward() {
        if (Calendar().ClaimReward(_dailyRewardType)) _buttonAnimator->Stop();
    }

    void OnRewardClaimed(const vamra::DailyRewardResponse& answer) {
        answer.has_pack() ? ShowShopPackRewardsQueue(answer.pack(), false)
                          : ShowResourceRewardsQueue(answer.resources());
        UpdateNotificationIcon();
        Refresh();
    }

    vamra::DailyRewardType _dailyRewardType = vamra::DAILY_LOGIN;
    Weak<ScrollRect> _scrollRect;
    Weak<GridLayout> _grid;
    Weak<CanvasGroup> _rewardGroup;
    Weak<Graphic> _glow, _rays;
    Weak<Image> _rewardImage;
    Weak<TovikUIText> _rewardName, _rewardValue, _dayText, _buttonText;
    Weak<TovikUIButton> _claimButton;
    Weak<ButtonGlowAnimator> _buttonAnimator;
    Weak<ShopPackItem> _packItem;
    Weak<RewardsHintCreator> _packHint;
    float _nextRewardAlpha = .55f;

    const tables::DailyLoginTierParams* _tierParams = nullptr;
    std::vector<Weak<DailyRewardItem>> _rewardItems;
    int _rewardShowedIndex = -1;  // The day for which the button has popped.
};

const Components<DailyRewardItem, DailyRewardsPanel> registeredDailyRewardsPanel;

}  // namespace
}  // namespace client
