#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "app/text/Localization.h"
#include "model/CurrentRows.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/ManagerRanks.h"
#include "model/Settings.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/ShopManager.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Slider.h"
#include "screens/shop/quests/QuestsWindowPanelBase.h"
#include "screens/shop/quests/TaskRow.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/hints/RewardHints.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/Durations.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/TabsMenu.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TweenAnimators.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

QuestsManager& AllQuests() { return Game::State().Quests(); }

// The quests of one kind beside the pack that they earn.
class QuestsPanel : public QuestsWindowPanelBase {
public:
    void Describe(Description& d) override {
        QuestsWindowPanelBase::Describe(d);
        d.FIELDS(_questType, _scrollRect, _noTasks, _packImage, _packName, _packProgress, _packProgressFill,
                 _packProgressTxt, _packButton, _buttonGlow, _subHeader, _taken, _glow, _rays, _packHintCreator,
                 _tweenDuration);
        d("OnButtonClick", &QuestsPanel::OnClick);
    }

    void Init(bool resetScroll) override {
        EventManager::AddEventListener({InGameEvent::QuestsUpdate, InGameEvent::ManagerLevelChange}, this,
                                       &QuestsPanel::OnChange);
        Game::ServerEventSystem().Add({ServerCmd::RewardQuest, ServerCmd::GetFreeShopPack}, this,
                                      &QuestsPanel::OnChange);
        if (resetScroll) _scrollRect->Content()->SetAnchoredPosition(vec2(0));
        ForgetWhatIsOver();
        UpdatePackProgress(0);
        UpdateNotificationIcon();
    }

    void OnOpenPanel() override {
        QuestsWindowPanelBase::OnOpenPanel();
        UpdateQuests();
    }

    void OnClosePanel() override {
        QuestsWindowPanelBase::OnClosePanel();
        for (const auto& row : _taskRows)
            if (row) row->SetNew(false);
    }

    void OnDisable() override {
        QuestsWindowPanelBase::OnDisable();
        OnClosePanel();
    }

protected:
    struct PackProgress {
        const tables::ShopPack* pack;
        int current, total;
        const char* alias;
        bool ready, available;  // It can be taken now; at all.
    };
    virtual PackProgress Progress() const = 0;
    virtual void Refresh(const tables::ShopPack& pack) = 0;
    virtual void OnClick() = 0;
    virtual void ForgetWhatIsOver() {}

    void DropRows() {
        for (const auto& row : std::exchange(_taskRows, {})) row->GetObject().Destroy();
    }

    Weak<TovikUIText> _packName;
    Weak<RewardsHintCreator> _packHintCreator;

private:
    std::vector<std::shared_ptr<Quest>> Quests() const {
        std::vector<std::shared_ptr<Quest>> own = AllQuests().ActiveQuests();
        std::erase_if(own, [this](const auto& quest) { return quest->PanelType() != _questType; });
        return own;
    }

    void OnChange() {
        ForgetWhatIsOver();
        UpdatePackProgress(_tweenDuration);
        _isOpened ? UpdateQuests() : UpdateNotificationIcon();
    }

    // The list stands still while a row is on its way out; the row's end leads here again.
    void UpdateQuests() {
        if (std::ranges::any_of(_taskRows, [](const auto& row) { return row->IsLeaving(); })) return;
        const auto quests = Quests();
        std::erase_if(_taskRows, [&quests](const auto& row) {
            const bool isGone = !std::ranges::count(quests, row->GetQuest());
            if (isGone) row->GetObject().Destroy();
            return isGone;
        });
        bool anyNew = false;
        for (const auto& quest : quests) {
            const bool isNew = Game::Settings().ShownQuests().insert(quest->Id()).second;
            anyNew |= isNew;
            if (std::ranges::none_of(_taskRows, [&](const auto& row) { return row->GetQuest() == quest; }))
                AddRow(quest, isNew);
        }
        if (anyNew) Game::Settings().SaveShownQuests();
        std::ranges::sort(_taskRows, [](const auto& a, const auto& b) { return a->ComesBefore(*b); });
        for (size_t i = 0; i < _taskRows.size(); ++i) {
            _taskRows[i]->GetObject().SetSiblingIndex(i);
            _taskRows[i]->UpdateQuestState(i);
        }
        _noTasks->SetActive(quests.empty());
        UpdateNotificationIcon();
    }

    void AddRow(const std::shared_ptr<Quest>& quest, bool isNew) {
        TaskRow& row = *_taskRows.emplace_back(
            Game::AssetsManager().AddObject<TaskRow>(PrefabNames::TaskRow, _scrollRect->Content()->GetObject()));
        row.Initialize(quest, isNew);
        row.OnGone.Add(this, &QuestsPanel::OnRowGone);
    }

    void OnRowGone() {
        if (_isOpened) UpdateQuests();
    }

    void UpdatePackProgress(float seconds) {
        const PackProgress progress = Progress();
        if (!progress.pack) return;
        const bool isFull = progress.current >= progress.total;
        const Color color = PackColor(progress.pack->UIStyle);
        Refresh(*progress.pack);
        _packImage->SetSprite(
            Game::AssetsManager().GetSprite(ResourceNames::ShopPackDir, progress.pack->PackIconSprite()));
        _packImage->SetMaterial(progress.available ? Material::Usual : Material::Grey);
        for (const auto& light : {_glow, _rays}) light->SetColor(color.WithAlpha(light->GetColor().a));
        _glow->GetObject().SetActive(progress.available);
        _rays->GetObject().SetActive(progress.ready);
        _subHeader->SetActive(progress.available);
        _taken->SetActive(!progress.available);
        _packProgressFill->SetColor(NamedColor(isFull ? "accent" : "infoLight"));
        _packProgressTxt->SetAlias(isFull ? "completed" : progress.alias);
        if (!isFull) _packProgressTxt->Format(progress.current, progress.total);
        _packButton->SetButtonEnabled(progress.ready);
        progress.ready ? _buttonGlow->Play(true) : _buttonGlow->Stop();

        const float part = isFull ? 1 : static_cast<float>(progress.current) / static_cast<float>(progress.total);
        if (_tweenProgress) _tweenProgress->Stop();
        if (seconds == 0 || part < _packProgress->Value()) return _packProgress->SetValue(part);
        _tweenProgress = StartTween(
            *this, Change(_packProgress->Value(), part, seconds, [this](float now) { _packProgress->SetValue(now); }));
    }

    void UpdateNotificationIcon() {
        int completed = 0, unseen = 0;
        for (const auto& quest : Quests()) {
            completed += quest->Completed();
            unseen += !Game::Settings().ShownQuests().contains(quest->Id());
        }
        NotificationIcon& badge = _menuButton->NotificationIcon();
        Progress().ready ? badge.SetRedText(NotificationIcon::EXCLAMATION_MARK) : badge.SetValue(completed, unseen);
    }

    tables::QuestPanelType _questType = tables::QuestPanelType::Daily;
    Weak<ScrollRect> _scrollRect;
    Weak<Object> _noTasks, _subHeader, _taken;
    Weak<Image> _packImage;
    Weak<Graphic> _packProgressFill, _glow, _rays;
    Weak<Slider> _packProgress;
    Weak<TovikUIText> _packProgressTxt;
    Weak<TovikUIButton> _packButton;
    Weak<ButtonGlowAnimator> _buttonGlow;
    float _tweenDuration = 1.5f;
    std::vector<Weak<TaskRow>> _taskRows;
    TweenId _tweenProgress;
};

class DailyQuestsPanel : public QuestsPanel {
public:
    void Describe(Description& d) override {
        QuestsPanel::Describe(d);
        d.FIELDS(_packLevelTxt, _countdowns);
    }

    void Init(bool resetScroll) override {
        QuestsPanel::Init(resetScroll);
        OnTimerTick();
        Game::Routiner().AddOnTimerTick(this, &DailyQuestsPanel::OnTimerTick);
    }

private:
    PackProgress Progress() const override {
        const QuestsManager& quests = AllQuests();
        return {&Game::Parameters().PacksParameters.ManagerPack,
                quests.DailyQuestsRewardedCount(),
                quests.DailyQuestsTotalCount(),
                "daily_quests_progress",
                quests.DailyPackReady(),
                !quests.DailyPackWithdraw()};
    }

    void Refresh(const tables::ShopPack& pack) override {
        _packName->SetAlias(pack.AliasHeader);
        _packLevelTxt->Format(Game::ClubInfo().manager_level());
    }

    void OnClick() override { Game::WindowsManager().OpenWindow(PrefabNames::Shop, ShopTabType::Packs); }

    // A new day's quests are new, also those that have the ids of yesterday's.
    void ForgetWhatIsOver() override {
        Settings& settings = Game::Settings();
        if (settings.DailyQuestsUpdateTime() >= AllQuests().DailyQuestsUpdateTime()) return;
        for (const tables::QuestParam& row : Game::Parameters().QuestsParams.Quests) {
            if (row.QuestType != tables::QuestPanelType::Daily) continue;
            settings.ShownQuests().erase(row.Id);
            QuestsManager::PrevQuestsData.erase(row.Id);
        }
        settings.SetDailyQuestsUpdateTime(AllQuests().DailyQuestsUpdateTime());
        settings.SaveShownQuests();
        DropRows();
    }

    void OnTimerTick() {
        std::string time = DurationText(AllQuests().DailyQuestsTimeLeft());
        if (time == std::exchange(_currentTimeString, time)) return;
        for (const auto& label : _countdowns) label->Format(time);
    }

    Weak<TovikUIText> _packLevelTxt;
    std::vector<Weak<TovikUIText>> _countdowns;
    std::string _currentTimeString;
};

class AchievementsQuestsPanel : public QuestsPanel {
public:
    void Describe(Description& d) override {
        QuestsPanel::Describe(d);
        d.FIELDS(_packTalent);
    }

private:
    PackProgress Progress() const override {
        const QuestsManager& quests = AllQuests();
        return {Game::Parameters().PacksParameters.GetShopPack(GetCurrentAchievPackInfo().Id),
                quests.AchievementsCurrentForPack(),
                quests.AchievementsMaxForPack(),
                "achievements_progress",
                quests.AchievementPackReady(),
                quests.AchievementPackAvailable()};
    }

    void Refresh(const tables::ShopPack& pack) override {
        _packName->SetAlias("achievement_shop_pack_" + ToText(pack.Id));
        _packTalent->SetTalent(GetMinTalent(pack.Prize));
        _packHintCreator->Data.PackID = pack.Id;
        _packHintCreator->Data.LeagueID = CurrentLeague();
    }

    void OnClick() override {
        if (IsTeamFull()) return ShowPlayersLimitTooltip();
        Game::State().ShopManager().GetFreeShopPack();
    }

    Weak<TalentItem> _packTalent;
};

// Names the licence that achievements lead to, if there is one to reach.
class AchievementsHint : public Component {
public:
    void Start() override {
        EventManager::AddEventListener(InGameEvent::ManagerRankPointsChange, this, &AchievementsHint::Show);
        Show();
    }

private:
    void Show() {
        const ManagerRanks& rank = Game::State().ManagerRank();
        GetObject().SetActive(rank.PointsEndValue > 0);
        Get<TovikUIText>()->Format(Game::AssetsManager().GetSprite(ResourceNames::IconLicense),
                                   Localization::Get(rank.NextRankAlias()).String);
    }
};

const Components<DailyQuestsPanel, AchievementsQuestsPanel, AchievementsHint> registeredAchievementsHint;

}  // namespace
}  // namespace client
