#pragma once

#include "base/Date.h"
#include "base/Weak.h"
#include "model/BadgeCounts.h"
#include "model/quests/Quest.h"

#include <map>

namespace client {

// The quests that the server shows, and the packs that they earn: the day's pack for all daily quests, and a queue of
// packs for so many achievements. It has no clock: a new day comes as an event of the server, which raises
// QuestsUpdate.
class QuestsManager : public Target {
public:
    void InitFromProfile(const std::shared_ptr<vamra::Quests>& quests);

    // By id. A quest stays the same object while the server tells its progress.
    const std::vector<std::shared_ptr<Quest>>& ActiveQuests() const { return _activeQuests; }
    std::shared_ptr<Quest> GetQuest(int id) const;
    int TotalCompletedQuests() const;
    int TotalNewQuests() const;  // That the player has not seen.
    BadgeCounts UpdateQuestsCount() const;

    int DailyQuestsRewardedCount() const { return _dailyQuestsRewardedCount; }
    int DailyQuestsTotalCount() const { return _dailyQuestsTotalCount; }
    Moment DailyQuestsUpdateTime() const { return _dailyQuestsUpdateTime; }
    int64_t DailyQuestsTimeLeft() const;  // Seconds, never below 0.
    bool DailyPackWithdraw() const { return _dailyPackWithdraw; }
    bool DailyPackReady() const { return _dailyQuestsRewardedCount == _dailyQuestsTotalCount && !_dailyPackWithdraw; }

    int ShopPackRewardIndex() const { return _shopPackRewardIndex; }
    bool AchievementPackAvailable() const;  // The queue has not run out.
    int AchievementsMaxForPack() const;
    int AchievementsCurrentForPack() const;  // May be more than it takes.
    bool AchievementPackReady() const;

    // The quest leaves the list, or the pack counts as taken, before the answer. False, and nothing changes, when
    // nothing was sent.
    bool CollectQuestReward(const Quest& quest);
    bool CollectManagerQuestReward();

    // By quest: the progress that its row showed last. It outlasts the log-in, so that each change runs up once.
    static inline std::map<int, int64_t> PrevQuestsData;

private:
    void Init(const std::shared_ptr<vamra::Quests>& quests);
    void TakeBook(const vamra::Quests& book);
    void RemoveQuest(int id);
    void UpdateSocialAchievements(const vamra::Quests& book) const;
    void FBLoginCallback(bool isLoggedIn);

    void UpdateQuests(const std::shared_ptr<vamra::Quests>& change);
    void HideQuests(const vamra::Int32List& ids);
    void OnCollectQuestReward(const vamra::QuestUpdateReward& answer);
    void OnGetFreeShopPack() { ++_shopPackRewardIndex; }

    std::vector<std::shared_ptr<Quest>> _activeQuests;
    int _dailyQuestsRewardedCount = 0, _dailyQuestsTotalCount = 0;
    Moment _dailyQuestsUpdateTime = 0;
    bool _dailyPackWithdraw = false;
    int _achievementsRewardedCount = 0, _shopPackRewardIndex = 0;
};

}  // namespace client
