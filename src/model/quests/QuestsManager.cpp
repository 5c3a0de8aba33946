/*
 * Holds the shown quests and the counters of the packs, filled from the profile and kept up by
 * server events. The full set and a later change both end in TakeBook, which sorts the list,
 * reports completed quests to the gaming service and takes over the counters. Collecting a quest
 * or the day's pack changes the state once the request is sent; for a quest the answer then brings
 * the new counts. InitFromProfile has to run first, as it adds the handlers.
 */
#include "model/quests/QuestsManager.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/OutsideServices.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/quests/DailyLoginManager.h"
#include "platform/storage/Preferences.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"

namespace client {

namespace {
const tables::QuestParam* RowOf(int id) { return Game::Parameters().QuestsParams.GetParamById(id); }
const tables::PacksParameters& Packs() { return Game::Parameters().PacksParameters; }
const char* KindOf(vamra::QuestType type) { return type == vamra::DAILY ? "daily quest" : "achievement"; }

// Closed quests arrive as bare ids, so the row is looked up here and may be missing. A row without
// an achievement id is passed over.
void ReportProgressInSocial(int questId) {
    if (const tables::QuestParam* row = RowOf(questId); row && !row->AchievementId.empty())
        GamingService::ReportProgress(row->AchievementId, 100);
}
}  // namespace

void QuestsManager::InitFromProfile(const std::shared_ptr<vamra::Quests>& quests) {
    Init(quests);
    constexpr auto HIGH = ServerEventPriority::High;
    ServerEventSystem& server = Game::ServerEventSystem();
    // Takes out the handlers of an earlier log-in, so that the ones below don't come on top of
    // them.
    server.Remove(this);
    server.Add(ServerCmd::QuestChangeEvent, this, &QuestsManager::UpdateQuests, HIGH);
    server.Add(ServerCmd::QuestHideEvent, this, &QuestsManager::HideQuests, HIGH);
    server.Add(ServerCmd::RewardQuest, this, &QuestsManager::OnCollectQuestReward, HIGH);
    server.Add(ServerCmd::GetFreeShopPack, this, &QuestsManager::OnGetFreeShopPack, HIGH);
}

void QuestsManager::Init(const std::shared_ptr<vamra::Quests>& quests) {
    Log(LogLevel::Info, "InitFromProfile QUEST");
    _activeQuests.clear();
    for (const vamra::Quest& record : quests->quests()) {
        const tables::QuestParam* row = RowOf(record.id());
        if (!row) Log(LogLevel::Warning, Format("No quest info found with ID = {0}", record.id()));
        if (!row || !record.show()) continue;
        // A duplicate is logged but still added. GetQuest then finds the first of the two, while
        // RemoveQuest takes out both.
        if (const auto held = GetQuest(record.id()))
            Log(LogLevel::Error, Format("{0} with ID = {1} has a duplicate {2}", KindOf(record.type()), record.id(),
                                        KindOf(held->Type())));
        // The record lies inside the message, so Part gets the owning pointer along with it.
        _activeQuests.push_back(std::make_shared<Quest>(protocol::Part(quests, &record), *row));
    }
    // Must come before TakeBook: with the time of an earlier log-in still set, a profile without a
    // daily time would be turned away there and the old counters would stay.
    _dailyQuestsUpdateTime = 0;
    TakeBook(*quests);
    FacebookHandler::OnLoginResult().Add(this, &QuestsManager::FBLoginCallback);
    // The player may be logged in already, so the present state is handled at once instead of
    // waiting for a result.
    FBLoginCallback(FacebookHandler::IsLoggedIn());
    if (Game::Settings().DailyQuestsUpdateTime() == 0)
        Game::Settings().SetDailyQuestsUpdateTime(_dailyQuestsUpdateTime);
}

// Hidden ids go first, so a quest that is both hidden and sent anew ends up in the list, as a new
// object. One still held only gets a new record, and whoever keeps a pointer to it sees the
// progress. The event comes last, when list and counters agree.
void QuestsManager::UpdateQuests(const std::shared_ptr<vamra::Quests>& change) {
    if (!change) return;
    for (const int id : change->new_hidden_quests()) RemoveQuest(id);
    for (const vamra::Quest& record : change->quests()) {
        const auto held = GetQuest(record.id());
        const tables::QuestParam* row = RowOf(record.id());
        if (!row)
            Log(LogLevel::Warning, "No info found for quest ID: " + ToText(record.id()));
        else if (!record.show())
            RemoveQuest(record.id());
        else if (held)
            held->Initialize(protocol::Part(change, &record));
        else
            _activeQuests.push_back(std::make_shared<Quest>(protocol::Part(change, &record), *row));
    }
    TakeBook(*change);
    EventManager::CallEvent(InGameEvent::QuestsUpdate);
}

// New quests were appended at the end, so the order by id is restored here. The social report
// stands before the early return and is made even when the counters are left alone.
void QuestsManager::TakeBook(const vamra::Quests& book) {
    std::ranges::stable_sort(_activeQuests, {}, &Quest::Id);
    UpdateSocialAchievements(book);
    // An event without counters would read as 0 of 0 quests done, which earns the day's pack.
    if (book.daily_update_time() == 0 && _dailyQuestsUpdateTime != 0) return;
    // From here the counters are replaced together, those of the achievements and the pack index
    // included; after the early return all of them keep their values.
    _dailyQuestsUpdateTime = book.daily_update_time();
    _dailyQuestsRewardedCount = book.daily_current();
    _dailyQuestsTotalCount = book.daily_total();
    _dailyPackWithdraw = book.daily_withdraw();
    _achievementsRewardedCount = book.achievements_reached();
    _shopPackRewardIndex = book.next_shop_pack_reward_index();
}

// Nothing here remembers what was reported, so completed quests still in the list are reported
// again with each book. Closed ones are read from the book, as they may have left the list.
void QuestsManager::UpdateSocialAchievements(const vamra::Quests& book) const {
    if (!GamingService::IsAuthorized()) return;
    for (const auto& quest : _activeQuests)
        if (quest->Completed()) ReportProgressInSocial(quest->Id());
    for (const int id : book.closed_quests()) ReportProgressInSocial(id);
}

// The server hears of it once for a device.
void QuestsManager::FBLoginCallback(bool isLoggedIn) {
    constexpr int SOCIAL_LOGIN_QUEST = 11;
    constexpr auto HANDLED = "facebook_login";
    if (!isLoggedIn || Game::Preferences().Has(HANDLED)) return;
    // A quest missing from the list counts as not completed, so the request is made. A completed
    // one needs no request, but the device is marked all the same.
    if (const auto quest = GetQuest(SOCIAL_LOGIN_QUEST); !quest || !quest->Completed())
        Game::ServerEventSystem().Request(ServerCmd::FacebookLogin);
    Game::Preferences().SetInt(HANDLED, 1);
}

void QuestsManager::HideQuests(const vamra::Int32List& ids) {
    for (const int id : ids.values()) RemoveQuest(id);
    EventManager::CallEvent(InGameEvent::QuestsUpdate);
}

std::shared_ptr<Quest> QuestsManager::GetQuest(int id) const {
    const auto quest = std::ranges::find(_activeQuests, id, &Quest::Id);
    return quest == _activeQuests.end() ? nullptr : *quest;
}

void QuestsManager::RemoveQuest(int id) {
    std::erase_if(_activeQuests, [id](const auto& quest) { return quest->Id() == id; });
}

int QuestsManager::TotalCompletedQuests() const {
    return static_cast<int>(std::ranges::count_if(_activeQuests, &Quest::Completed));
}

int QuestsManager::TotalNewQuests() const {
    const auto unseen = [](int id) { return !Game::Settings().ShownQuests().contains(id); };
    return static_cast<int>(std::ranges::count_if(_activeQuests, unseen, &Quest::Id));
}

// A ready pack or daily reward takes the place of the counts and shows as "!". Otherwise 2
// completed and 3 unseen quests give 2, 3 and no text.
BadgeCounts QuestsManager::UpdateQuestsCount() const {
    if (DailyPackReady() || AchievementPackReady() || Game::State().DailyLoginManager().HasAnyReward())
        return {1, 0, "!"};
    return {TotalCompletedQuests(), TotalNewQuests(), ""};
}

int64_t QuestsManager::DailyQuestsTimeLeft() const {
    return std::max<int64_t>(GetTimeToServerEndTime(_dailyQuestsUpdateTime), 0);
}

bool QuestsManager::AchievementPackAvailable() const {
    return _shopPackRewardIndex < std::ssize(Packs().AchievPackQueue);
}

int QuestsManager::AchievementsMaxForPack() const { return Packs().GetCurrentAchievPackMaxCount(_shopPackRewardIndex); }

// The row's Count is measured against all achievements reached, and this turns it into progress
// within one pack. With Count 30 and a maximum of 10, 24 reached gives 24 + 10 - 30 = 4 of 10, and
// 30 reached fills it.
int QuestsManager::AchievementsCurrentForPack() const {
    return _achievementsRewardedCount + AchievementsMaxForPack() -
           Packs().GetCurrentAchievPackInfo(_shopPackRewardIndex).Count;
}

// Availability is tested first, so the rows of the queue are looked up only for an index before
// its end.
bool QuestsManager::AchievementPackReady() const {
    return AchievementPackAvailable() && AchievementsCurrentForPack() >= AchievementsMaxForPack();
}

// The id is copied beforehand because RemoveQuest may destroy the quest behind the reference.
bool QuestsManager::CollectQuestReward(const Quest& quest) {
    const int id = quest.Id();
    if (!Game::ServerEventSystem().Request(ServerCmd::RewardQuest, protocol::Int32(id))) return false;
    RemoveQuest(id);
    return true;
}

// These counts can make either pack ready. The update time, the withdraw flag and the pack index
// are not touched.
void QuestsManager::OnCollectQuestReward(const vamra::QuestUpdateReward& answer) {
    _dailyQuestsRewardedCount = answer.daily_current();
    _dailyQuestsTotalCount = answer.daily_total();
    _achievementsRewardedCount = answer.achievements_reached();
}

bool QuestsManager::CollectManagerQuestReward() {
    if (!Game::ServerEventSystem().Request(ServerCmd::CollectManagerPack)) return false;
    // Makes DailyPackReady false at once; the flag holds until TakeBook next takes over the
    // server's value.
    _dailyPackWithdraw = true;
    return true;
}

}  // namespace client
