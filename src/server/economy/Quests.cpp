/*
 * Turns the deeds that a request left behind into tallies, daily progress and finished
 * achievements, and pays out what they earn. The state lies in two places: the club's quest log
 * holds the tallies and the day's quests, the book in the profile holds the closed achievements
 * and the quests as the client last heard of them. Commands check a claim against the book, mark
 * it in the log or the book and pay. UpdateBook then rebuilds the book and pushes the difference,
 * while BeginDay replaces the day's quests as time passes.
 */
#include "server/economy/Quests.h"

#include "protocol/ClubResources.h"
#include "protocol/OrderedMap.h"
#include "server/Features.h"
#include "server/economy/Buildings.h"
#include "server/economy/Rewards.h"
#include "server/squad/Lineups.h"
#include "server/squad/Squad.h"

// Daily quests and achievements, and the packs that they earn. The profile's quest book follows from the club's log
// after each request; what changed in it goes to the client.
namespace server {

namespace {
using tables::Action;
using tables::QuestParam;

vamra::Quests& Book(Request& request) { return *request.details.mutable_quests(); }

// An action that was never tallied has no entry and reads as 0.
int64_t Tally(const Request& request, Action action) {
    const auto* tally = protocol::Find(request.club.quests().tallies(), ToText(action));
    return tally ? tally->value() : 0;
}

void SetTally(Request& request, Action action, int64_t value) {
    protocol::Set(*request.club.mutable_quests()->mutable_tallies(), ToText(action), value);
}

// The highest counts: an achievement stays earned when the footballer is sold or the league is lost.
void NoteLevels(Request& request) {
    int talent = 0, rarity = 0;
    for (const vamra::Kicker& kicker : request.details.kickers()) {
        talent = std::max(talent, kicker.talent());
        rarity = std::max(rarity, kicker.rarity());
    }
    Reach(request, Action::Talent, talent);
    Reach(request, Action::Rarity, rarity);
    Reach(request, Action::Best11, Best11(request.tables, request.details.kickers()));
    Reach(request, Action::League, request.League());
    Reach(request, Action::ManagerLevel, request.info.manager_level());
}

// Adds to the tallies, so it must run once per request: the deeds are not cleared here, and a
// second run would count them twice. A deed also moves forward each of the day's quests that has
// its action.
void NoteDeeds(Request& request) {
    for (const Deed& deed : request.deeds) {
        SetTally(request, deed.action, Tally(request, deed.action) + deed.times);
        for (QuestLog::Daily& daily : *request.club.mutable_quests()->mutable_dailies())
            if (const QuestParam* row = request.tables.QuestsParams.GetParamById(daily.id()))
                if (row->Action == deed.action) daily.set_progress(daily.progress() + deed.times);
    }
}

// True as soon as one footballer qualifies for one of the four trainings, with the bonus that the
// club's building gives to that training.
bool HasPupil(const Request& request) {
    for (const auto type :
         {vamra::PERK_TRAINING, vamra::POSITION_TRAINING, vamra::TALENT_TRAINING, vamra::RARITY_TRAINING}) {
        const int bonus = BuildingBonus(request, tables::GetBuildingBonusTypeForMC(type));
        for (const vamra::Kicker& kicker : request.details.kickers())
            if (request.tables.MasterClassParameters.GetMcAvailabilityStatus(type, kicker, bonus) ==
                tables::McAvailabilityStatus::Available)
                return true;
    }
    return false;
}

bool IsTournamentOnTonight(const Request& request) {
    // The last millisecond before the next midnight: a tournament that starts later today still
    // counts, one that is over by then does not.
    const int64_t tonight = NextMidnight(request.now) - 1;
    return std::ranges::any_of(request.tables.TouramentEventsParam.PvpTournamentsEvents,
                               [&](const auto& event) { return event.IsActive(tonight); });
}

// One that cannot be done would cost the player the day's pack.
bool IsOpen(const Request& request, const QuestParam& daily) {
    if (daily.ManagerLevel > request.info.manager_level()) return false;
    switch (daily.Action) {
        case Action::Construction:
            return !IsBaseComplete(request);
        case Action::ProPointsCollected:
            return Capacity(request, vamra::PRO_POINTS) > 0;
        case Action::MasterClass:
            return HasPupil(request);
        case Action::TournamentPlayed:
            return IsTournamentOnTonight(request);
        case Action::WorldTourMatchWon:
            // The tally holds the highest number of countries reached, so the quest closes once it
            // equals the number in the tables.
            return Tally(request, Action::WorldTourCountries) < request.tables.WorldTourParameters.CountriesCount();
        default:
            return true;
    }
}

// An early end, when set, replaces the normal one. Otherwise day 100 ends at 101 * DAY_MS, the
// first moment of day 101.
int64_t DailiesEnd(const QuestLog& log) { return log.early_end() != 0 ? log.early_end() : (log.day() + 1) * DAY_MS; }

// The first day has the table's first quests, which the guide for beginners counts on.
void BeginDay(Request& request) {
    QuestLog& log = *request.club.mutable_quests();
    const int64_t today = request.now / DAY_MS;
    // The old quests stay for GRACE_MS past their end, so that a reward earned just before it can
    // still be claimed. A new club has day 0, whose end is long past, and gets its quests at once.
    if (request.now < DailiesEnd(log) + GRACE_MS) return;
    std::vector<int> open;
    for (const QuestParam& row : request.tables.QuestsParams.Quests)
        if (row.QuestType == tables::QuestPanelType::Daily && IsOpen(request, row)) open.push_back(row.Id);
    // Must be read before set_day below overwrites the 0 that marks a club without a day so far.
    const bool first = log.day() == 0;
    log.set_day(today);
    log.clear_early_end();
    log.set_daily_pack_taken(false);
    log.clear_dailies();
    // Draws without putting back, so no quest comes twice in a day. With five open and three
    // wanted, the dice choose among five, then four, then three; on the first day the front one is
    // taken each time, which keeps the table's order. When fewer are open than wanted, the day has
    // just those.
    while (!open.empty() && log.dailies_size() < request.tables.ServerRules.DailyQuests) {
        const auto chosen = open.begin() + (first ? 0 : request.dice.Between(0, static_cast<int>(open.size()) - 1));
        log.add_dailies()->set_id(*chosen);
        open.erase(chosen);
    }
}

vamra::Quest Show(const Request& request, const QuestParam& row, int64_t progress) {
    vamra::Quest quest;
    quest.set_id(row.Id);
    quest.set_type(row.QuestType == tables::QuestPanelType::Daily ? vamra::DAILY : vamra::ACHIEVEMENT);
    quest.set_show(true);
    // Completion looks at the full progress, the shown number stops at the goal: 7 of 5 is
    // complete and reads 5 of 5.
    quest.set_complete(progress >= row.Count);
    quest.set_current_progress(std::min(progress, row.Count));
    quest.set_total_progress(row.Count);
    quest.add_description_param(std::to_string(row.Count));
    // Resources without a reward field in the protocol are left out. Amounts follow the club's
    // present league, so a change of league can alter a quest and make UpdateBook send it again.
    for (const tables::ResourcesParameter& reward : row.Rewards)
        if (const auto* fields = protocol::FieldsOf(reward.ResourceType()); fields && fields->inReward)
            fields->inReward(*quest.mutable_reward())
                ->set_delta(request.tables.LeaguesParameters.GetAmount(reward, request.League()));
    return quest;
}

std::vector<vamra::Quest> ShownQuests(const Request& request) {
    const auto closed = [&](int id) { return std::ranges::count(request.details.quests().closed_quests(), id) > 0; };
    std::vector<vamra::Quest> shown;
    for (const QuestParam& row : request.tables.QuestsParams.Quests) {
        if (row.QuestType != tables::QuestPanelType::Achievement) continue;
        // Achievements can form chains: one with After set appears when the quest of that id is
        // closed. Its tally runs on unseen until then, so it may be complete the moment it
        // appears.
        if (row.ManagerLevel > request.info.manager_level() || closed(row.Id) || (row.After && !closed(row.After)))
            continue;
        // Tallies are kept by action alone and could not tell one building from another, so this
        // level is read from the building itself.
        const bool building = row.Action == Action::BuildingLevel;
        shown.push_back(
            Show(request, row, building ? BuildingLevel(request, row.Building) : Tally(request, row.Action)));
    }
    // A collected quest is left out but stays in the log, where Counters still needs it.
    for (const QuestLog::Daily& daily : request.club.quests().dailies())
        if (const QuestParam* row = request.tables.QuestsParams.GetParamById(daily.id()); row && !daily.collected())
            shown.push_back(Show(request, *row, daily.progress()));
    return shown;
}

// The book without its lists.
vamra::Quests Counters(const Request& request) {
    const QuestLog& log = request.club.quests();
    vamra::Quests counters;
    // Counts the quests whose reward was collected, not those that are merely complete. The day's
    // pack waits for this number to reach the total.
    counters.set_daily_current(static_cast<int>(std::ranges::count_if(log.dailies(), &QuestLog::Daily::collected)));
    counters.set_daily_total(log.dailies_size());
    counters.set_daily_withdraw(log.daily_pack_taken());
    counters.set_daily_update_time(DailiesEnd(log));
    counters.set_achievements_reached(request.details.quests().closed_quests_size());
    counters.set_next_shop_pack_reward_index(request.details.quests().next_shop_pack_reward_index());
    return counters;
}

void UpdateBook(Request& request) {
    // Deeds and levels go first, since the counters and quests built below read the tallies that
    // these two write.
    NoteDeeds(request);
    NoteLevels(request);
    vamra::Quests& book = Book(request);
    // The push starts with the counters alone, while next becomes the whole book. Closed quests
    // and daily rewards are carried over, or the new book would lose them.
    vamra::Quests change = Counters(request), next = change;
    *next.mutable_closed_quests() = book.closed_quests();
    *next.mutable_daily_rewards() = book.daily_rewards();
    for (vamra::Quest& quest : ShownQuests(request)) *next.add_quests() = std::move(quest);
    // Compares whole messages, so a request that changed nothing in the book sends nothing.
    if (next.SerializeAsString() == book.SerializeAsString()) return;

    // The client gets the quests that are new or differ from the ones it knows.
    for (const vamra::Quest& quest : next.quests()) {
        const auto before = std::ranges::find(book.quests(), quest.id(), &vamra::Quest::id);
        if (before == book.quests().end() || !protocol::Equal(*before, quest)) *change.add_quests() = quest;
    }
    // Quests that dropped out, by being collected, closed or replaced by a new day, go as ids for
    // the client to hide.
    for (const vamra::Quest& quest : book.quests())
        if (!std::ranges::count(next.quests(), quest.id(), &vamra::Quest::id)) change.add_new_hidden_quests(quest.id());
    // Both loops above compare with the old book, so it may be replaced only after them.
    book = std::move(next);
    request.Push("quest_change_event", change);
}

vamra::QuestUpdateReward RewardQuest(Request& request, const Int32Value& id) {
    // Searches the book, which lists just what is shown. Once UpdateBook has dropped a rewarded
    // quest, a second claim finds nothing and is refused.
    const auto quest = std::ranges::find(Book(request).quests(), id.value(), &vamra::Quest::id);
    if (quest == Book(request).quests().end() || !quest->complete())
        throw Refusal(common::INVALID_REQUEST, "no reward waits for this quest");
    if (quest->type() == vamra::DAILY) {
        for (QuestLog::Daily& daily : *request.club.mutable_quests()->mutable_dailies())
            if (daily.id() == id.value()) daily.set_collected(true);
        // This deed is tallied by UpdateBook after the command, and so can itself advance an
        // achievement.
        Count(request, Action::DailyQuestDone);
    } else {
        Book(request).add_closed_quests(id.value());
    }
    vamra::QuestUpdateReward answer;
    *answer.mutable_resource_update() =
        Give(request, request.tables.QuestsParams.GetParamById(id.value())->Rewards).resources;
    // Taken anew from the log and the closed list, because the counters in the book don't include
    // this quest until UpdateBook runs.
    const vamra::Quests counters = Counters(request);
    answer.set_daily_current(counters.daily_current());
    answer.set_daily_total(counters.daily_total());
    answer.set_achievements_reached(counters.achievements_reached());
    return answer;
}

vamra::ResourceUpdateList CollectDailyPack(Request& request, const Empty&) {
    const vamra::Quests& book = Book(request);
    // Each of the day's quests must be collected, and the pack not yet taken. Both values are from
    // the last UpdateBook; the flag set below reaches the book with the next one.
    if (book.daily_withdraw() || book.daily_current() < book.daily_total())
        throw Refusal(common::INVALID_REQUEST, "the day's pack is not due");
    request.club.mutable_quests()->set_daily_pack_taken(true);
    const tables::ManagerPack& pack = request.tables.PacksParameters.ManagerPack;
    return OpenPrize(request, pack.Prize, pack.GetReward(request.League(), request.info.manager_level()))
        .resource_updates();
}

vamra::ShopPack CollectAchievementPack(Request& request, const Int32Value& index) {
    const auto& queue = request.tables.PacksParameters.AchievPackQueue;
    vamra::Quests& book = Book(request);
    const auto next = static_cast<size_t>(book.next_shop_pack_reward_index());
    // Packs come strictly in the order of the queue, so the client must name the one that is next.
    // A repeated request carries an old index and is refused, as is one past the end of the queue.
    if (index.value() != book.next_shop_pack_reward_index() || next >= queue.size() ||
        book.achievements_reached() < queue[next].Count)
        throw Refusal(common::INVALID_REQUEST, "this pack is not due");
    // Checked before the index moves on, since OpenPack itself adds footballers even to a full
    // squad.
    RequireRoomInSquad(request);
    book.set_next_shop_pack_reward_index(index.value() + 1);
    return OpenPack(request, queue[next].Id);
}
}  // namespace

void Reach(Request& request, Action action, int64_t value) {
    if (value > Tally(request, action)) SetTally(request, action, value);
}

void AddQuests(Commands& commands) {
    // The handlers needn't tell the client about changes in the book: UpdateBook does it after
    // each of them.
    commands.On("reward_quest", RewardQuest);
    commands.On("collect_manager_pack", CollectDailyPack);
    commands.On("get_free_shop_pack", CollectAchievementPack);
    commands.AsTimePasses(BeginDay);
    commands.AfterEach(UpdateBook);
}

}  // namespace server
