#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "platform/ui/Slider.h"
#include "screens/competitions/LiveScreen.h"
#include "screens/competitions/marathons/MarathonViews.h"
#include "tables/Leagues.h"
#include "ui/rewards/RewardQueue.h"
#include "ui/rewards/ScoreStageItem.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

MarathonsManager& Marathons() { return Game::State().MarathonsManager(); }

// A stage on an entry's bar. It glows while its reward waits.
class MarathonItemDot : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_dotStyle, _dotGlow); }

    void Init(const tables::MarathonThresholdParam& threshold, const Marathon& marathon) {
        const bool reached = marathon.Score() >= threshold.Score;
        const bool waits = reached && marathon.ClaimedRewardScore() < threshold.Score;
        _dotStyle->SetCurStyleName(waits ? "Warning" : reached ? "Usual" : "Muted");
        _dotGlow->SetActive(waits);
    }

private:
    Weak<UIColorStyle> _dotStyle;
    Weak<Object> _dotGlow;
};

// An entry of the window's list.
class MarathonItem : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_marathonName, _time, _scoreValue, _rewardInfo, _progress, _progressStyle, _dot, _completedIcon,
                 _notificationIcon, _picture);
    }

    void Init(MarathonPtr marathon) {
        _marathon = std::move(marathon);
        _marathonName->SetAlias(_marathon->Params().Name);
        _picture->SetSprite(MarathonPicture(_marathon->Params().Background));
        _progressStyle->SetCurStyleName(_marathon->Params().UIStyle);
        for (size_t i = 0; i < _marathon->Params().Thresholds.size(); ++i) {
            Object& dot = _dot->CloneInto(_progress->GetObject());
            dot.SetActive(true);
            dot.transform.SetAnchors({PlaceOfStage(*_marathon, i), .5f}, {PlaceOfStage(*_marathon, i), .5f});
            _dots.emplace_back(dot.Get<MarathonItemDot>());
        }
    }

    void UpdateContent() {
        const Marathon& marathon = *_marathon;
        const auto& stages = marathon.Params().Thresholds;
        const bool started = HasStarted(marathon), runs = started && !marathon.Rewarded();
        if (auto* toggle = Get<TovikUIToggle>(); toggle->ToggleEnabled() != started) toggle->SetToggleEnabled(started);
        _picture->GetObject().SetActive(!started);
        _progress->GetObject().SetActive(runs);
        _scoreValue->GetObject().SetActive(runs);
        _completedIcon->SetActive(started && !runs);
        _rewardInfo->GetObject().SetActive(started && (!runs || !IsOver(marathon)));
        _time->SetAlias(IsOver(marathon) ? "marathon_over" : started ? "tournament_ends_in" : "marathon_start_timer");
        if (!IsOver(marathon))
            _time->Format(DurationText(started ? marathon.FinishTimeLeft() : marathon.StartTimeLeft()));
        ShowMarathonBadge(*_notificationIcon, {_marathon});
        _rewardInfo->SetAlias(marathon.Rewarded()    ? "marathon_status_collect_all"
                              : marathon.HasReward() ? "marathon_reward_on"
                                                     : "marathon_reward_points_next");
        if (!runs) return;
        if (!marathon.HasReward() && marathon.NextReward())
            _rewardInfo->Format(marathon.NextReward()->Score - marathon.Score());
        _progress->SetSilently(ProgressOf(marathon));
        _scoreValue->Format(marathon.Score(), stages.back().Score);
        for (size_t i = 0; i < _dots.size(); ++i) _dots[i]->Init(stages[i], marathon);
    }

private:
    Weak<TovikUIText> _marathonName, _time, _scoreValue, _rewardInfo;
    Weak<Image> _picture;
    Weak<Slider> _progress;
    Weak<UIColorStyle> _progressStyle;
    Weak<Object> _dot, _completedIcon;
    Weak<NotificationIcon> _notificationIcon;
    std::vector<Weak<MarathonItemDot>> _dots;
    MarathonPtr _marathon;
};

// Its argument is the std::shared_ptr<Marathon> to show first.
class MarathonsWindow : public LiveScreen {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_leftPanel, _marathonItemsContent, _marathonName, _image, _time, _infoText, _score, _progress, _styles,
                 _claimButton, _rewardedObj, _nextText, &MarathonsWindow::OnClaimClick);
    }
    void Open(const WindowArgs& args) override {
        _selectedMarathon = args.Get<MarathonPtr>(0);
        LiveScreen::Open();
    }

private:
    static MarathonsManager::List SortedMarathons() {
        MarathonsManager::List all = Marathons().Marathons();
        std::ranges::stable_sort(all, {}, [](const MarathonPtr& one) {
            if (!HasStarted(*one)) return std::pair(4, one->StartTimeLeft());
            return std::pair(one->HasReward()  ? 1
                             : one->Rewarded() ? 3
                             : IsUnseen(*one)  ? 0
                                               : 2,
                             one->FinishTimeLeft());
        });
        return all;
    }

    void OnOpen() override {
        if (!_selectedMarathon) _selectedMarathon = Marathons().BannerMarathon();
        if (!_selectedMarathon) return Close(true);
        Follow({ServerCmd::MarathonsProgressUpdateEvent});
        Game::ServerEventSystem().Add(ServerCmd::MarathonReward, this, &MarathonsWindow::OnCollectReward);

        for (const auto& item : std::exchange(_marathonItems, {})) item->GetObject().Destroy();
        _leftPanel->SetActive(Marathons().CurrentActiveMarathons().size() > 1);
        if (_leftPanel->IsActive())
            for (const MarathonPtr& marathon : SortedMarathons()) AddItem(marathon);
    }

    void AddItem(const MarathonPtr& marathon) {
        Object& item =
            *Weak(Game::AssetsManager().AddObject(PrefabNames::MarathonItem, _marathonItemsContent->GetObject()));
        _marathonItems.emplace_back(item.Get<MarathonItem>())->Init(marathon);
        Toggle& toggle = *item.Get<Toggle>();
        toggle.SetGroup(_marathonItemsContent.Get());
        toggle.SetIsOn(marathon == _selectedMarathon);
        toggle.OnValueChanged.Do(this, [this, marathon](bool selected) {
            if (!selected) return;
            _selectedMarathon = marathon;
            Refresh();
        });
    }

    void OnNews() override {
        const Marathon& marathon = *_selectedMarathon;
        const tables::MarathonParam& params = marathon.Params();
        _marathonName->SetAlias(params.Name);
        _image->SetSprite(MarathonPicture(params.Background));
        for (const auto& style : _styles) style->SetCurStyleName(params.UIStyle);
        _score->Format(marathon.Score());
        _progress->SetSilently(ProgressOf(marathon));
        _infoText->SetAlias(marathon.Rewarded() ? "marathon_congrat_descr" : params.PointsAlias);
        if (!marathon.Rewarded())
            _infoText->FormatWith({params.PointsForActions.begin(), params.PointsForActions.end()});
        _claimButton->GetObject().SetActive(!marathon.Rewarded());
        _rewardedObj->SetActive(marathon.Rewarded());
        UpdateRewards();
        if (Game::Settings().ShownMarathons().insert(marathon.EventID()).second) Game::Settings().SaveShownMarathons();
    }

    void UpdateRewards() {
        const auto& stages = _selectedMarathon->Params().Thresholds;
        for (; _stageItems.size() > stages.size(); _stageItems.pop_back()) _stageItems.back()->GetObject().Destroy();
        for (size_t i = 0; i < stages.size(); ++i) {
            if (i == _stageItems.size())
                _stageItems.emplace_back(
                    Weak(Game::AssetsManager().AddObject(PrefabNames::ScoreStageItem, _progress->GetObject()))
                        ->Get<ScoreStageItem>());
            const vec2 place(PlaceOfStage(*_selectedMarathon, i), .5f);
            _stageItems[i]->Init(stages[i], *_selectedMarathon);
            _stageItems[i]->Transform().SetAnchors(place, place);
        }
    }

    void OnTimerTick() override {
        const Marathon& marathon = *_selectedMarathon;
        const bool runs = !IsOver(marathon);
        _time->SetAlias(runs ? "tournament_ends_in" : "marathon_over");
        if (runs) _time->Format(DurationText(marathon.FinishTimeLeft()));
        _claimButton->SetButtonEnabled(runs && marathon.HasReward());
        _nextText->GetObject().SetActive(runs && marathon.NextReward());
        _nextText->SetAlias(marathon.HasReward() ? "marathon_reward_on" : "marathon_reward_points_next");
        if (!marathon.HasReward() && marathon.NextReward())
            _nextText->Format(marathon.NextReward()->Score - marathon.Score());
        for (const auto& item : _marathonItems) item->UpdateContent();
    }

    void OnClaimClick() {
        Marathons().CollectReward(_selectedMarathon);
        OnTimerTick();
    }
    void OnCollectReward(const vamra::ScoreStepRewards& rewards) {
        Refresh();
        ShowRewardsCollectionQueue(rewards);
    }

    Weak<Object> _leftPanel, _rewardedObj;
    Weak<ToggleGroup> _marathonItemsContent;
    Weak<TovikUIText> _marathonName, _time, _infoText, _score, _nextText;
    Weak<Image> _image;
    Weak<Slider> _progress;
    std::vector<Weak<UIColorStyle>> _styles;
    Weak<TovikUIButton> _claimButton;
    MarathonPtr _selectedMarathon;
    std::vector<Weak<MarathonItem>> _marathonItems;
    std::vector<Weak<ScoreStageItem>> _stageItems;
};

const Components<MarathonItemDot, MarathonItem, MarathonsWindow> registeredMarathonsWindow;

}  // namespace
}  // namespace client
