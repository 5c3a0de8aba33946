#include "app/EventManager.h"
#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/Tutorial.h"
#include "model/quests/QuestsManager.h"
#include "platform/scene/World.h"
#include "platform/ui/Slider.h"
#include "tables/Parameters.h"
#include "ui/hints/RewardHints.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/windows/MainScreenParts.h"

#include <vamra.pb.h>

namespace client {
namespace {

// Shows a young manager what to do next. A quest stays on it until it is done, also over a restart.
class QuestBadge : public Component, public IMainBanner {
public:
    void Describe(Description& d) override {
        d.FIELDS(_progress, _notificationIcon, _hintCreator, _picture, _title, _clickLogTime,
                 &QuestBadge::OnBadgeClick);
    }

    void Awake() override {
        EventManager::AddEventListener({InGameEvent::QuestsUpdate, InGameEvent::ManagerLevelChange}, this,
                                       &QuestBadge::RefreshState);
        _notificationIcon->SetUpdateNotificationAction(
            [this](int& red, int& green, std::string& text) { UpdateNotification(red, green, text); });
        _notificationIcon->SetEvents({InGameEvent::QuestBadgeHintShown});
    }

    void UpdateBanner() override { RefreshState(); }
    void Hide(bool, bool) override {}  // With its column.

private:
    static std::shared_ptr<Quest> Open(std::shared_ptr<Quest> quest) {
        return quest && !quest->Completed() ? quest : nullptr;
    }

    static bool HasAchievements() {
        return std::ranges::count(Game::State().Quests().ActiveQuests(), vamra::ACHIEVEMENT, &Quest::Type) > 0;
    }

    static std::shared_ptr<Quest> OpenAchievement() {
        for (const auto& quest : Game::State().Quests().ActiveQuests())
            if (quest->Type() == vamra::ACHIEVEMENT && !quest->Completed()) return quest;
        return nullptr;
    }

    static std::shared_ptr<Quest> Choose(int level) {
        const QuestsManager& quests = Game::State().Quests();
        if (auto kept = Open(quests.GetQuest(Game::Settings().CurrentBadgeQuestID()))) return kept;
        for (const tables::QuestsTutorialParam& row : Game::Parameters().QuestsParams.QuestTutorialOrder)
            for (const int id : row.ID)
                if (auto next = Open(quests.GetQuest(id)); next && row.MLevel <= level) return next;
        return OpenAchievement();
    }

    void RefreshState() {
        const int level = Game::ClubInfo().manager_level();
        const auto& order = Game::Parameters().QuestsParams.QuestTutorialOrder;
        const bool guides =
            IsTutorialComplete() && std::ranges::count(order, level, &tables::QuestsTutorialParam::MLevel);
        _quest = guides ? Choose(level) : nullptr;
        if (const int id = _quest ? _quest->Id() : -1; id != Game::Settings().CurrentBadgeQuestID())
            Game::Settings().SetCurrentBadgeQuestID(id);
        GetObject().SetActive(guides && (_quest || HasAchievements()));
        _hintCreator->Data.QuestInfo = _quest;
        _notificationIcon->UpdateValues();
        _progress->GetObject().SetActive(_quest != nullptr);
        _picture->SetSprite(
            Game::AssetsManager().GetSprite(ResourceNames::QuestImages, _quest ? _quest->IconName() : "cup.png"));
        _title->SetAlias(_quest ? _quest->Description() : "quest_badge_done");
        if (!_quest) return;
        const std::vector<FormatValue> values = _quest->TextReplacement();
        _title->FormatWith({values.begin(), values.end()});
        _progress->SetRange(0, static_cast<float>(_quest->TotalProgress()));
        _progress->SetValue(static_cast<float>(_quest->CurrentProgress()));
    }

    void UpdateNotification(int& redCount, int& greenCount, std::string& str) const {
        redCount = HasAchievements() && !OpenAchievement();
        greenCount = !redCount && _quest && _quest->Id() != Game::Settings().ShownBadgeQuestID();
        if (redCount || greenCount) str = NotificationIcon::EXCLAMATION_MARK;
    }

    void OnBadgeClick() {
        const double now = GetWorld().clock.RealNow();
        if (now < _nextLogTime) return;
        _nextLogTime = now + _clickLogTime;
        Game::ServerEventSystem().Request(ServerCmd::LogCityHelper);
    }

    Weak<Slider> _progress;
    Weak<NotificationIcon> _notificationIcon;
    Weak<QuestBadgeHintCreator> _hintCreator;
    Weak<Image> _picture;
    Weak<TovikUIText> _title;
    float _clickLogTime = 1;
    double _nextLogTime = 0;
    std::shared_ptr<Quest> _quest;
};
const Registered<QuestBadge> registeredQuestBadge("QuestBadge");

}  // namespace
}  // namespace client
