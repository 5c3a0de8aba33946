/*
 * Checks whether a gift is due, notes it as taken and passes the table's rewards to Give, whose
 * resources and packs fill the answer. Calendars, the return gift's deadline and the friend counts
 * are in the club's details, while the last day seen and the referrer are kept on the club itself.
 * For friends the work is split between clubs: the newcomer's request stores a referrer id, the
 * referrer's own requests count those ids, and CollectForFriends pays for the count.
 */
#include "base/Text.h"
#include "server/Features.h"
#include "server/economy/Resources.h"
#include "server/economy/Rewards.h"

// What the player gets for coming: each day, after a long absence, and for bringing friends.
namespace server {

namespace {

// Daily rewards. A day that is missed is not lost: the calendar waits.

vamra::DailyRewardShortInfo& CalendarOf(Request& request, vamra::DailyRewardType type) {
    auto& calendars = *request.details.mutable_quests()->mutable_daily_rewards();
    const auto known = std::ranges::find(calendars, type, &vamra::DailyRewardShortInfo::type);
    if (known != calendars.end()) return *known;
    // A new calendar starts with index 0 and time 0, so its first day can be claimed at once.
    vamra::DailyRewardShortInfo& calendar = *calendars.Add();
    calendar.set_type(type);
    return calendar;
}

vamra::SubscriptionsCollection Subscriptions(Request& request, const Empty&) {
    vamra::SubscriptionsCollection running;
    // A subscription that ends at this very moment is already over.
    for (const vamra::Subscription& subscription : request.details.subscription())
        if (subscription.end_date() > request.now) *running.add_subscriptions() = subscription;
    return running;
}

const tables::DailyLoginTierParams* TierOf(Request& request, vamra::DailyRewardType type) {
    const tables::DailyLoginTypeParams* item = request.tables.DailyLoginParams.GetItemParams(type);
    // Other calendars use their first tier for everybody. Only the subscription calendar depends
    // on what the player has bought.
    if (type != vamra::DAILY_SUBSCRIPTION) return item && !item->Tiers.empty() ? &item->Tiers.front() : nullptr;
    const vamra::SubscriptionsCollection running = Subscriptions(request, {});
    if (running.subscriptions().empty()) throw Refusal(vamra::NO_SUBSCRIPTION, "no subscription");
    // With several running, the first in the club's list sets the tier. This refers into the local
    // copy, which is fine because the returned pointer leads into the tables.
    const vamra::Subscription& subscription = running.subscriptions(0);
    const auto* group = request.tables.SubscriptionParams.GetSubscriptionGroup(subscription.group_id());
    return item && group ? item->GetTierParams(group->GetTier(subscription.in_app_pack_id())) : nullptr;
}

vamra::DailyRewardResponse ClaimDailyReward(Request& request, const vamra::DailyRewardRequest& asked) {
    const tables::DailyLoginTierParams* tier = TierOf(request, asked.type());
    if (!tier || tier->DaysRewardsCoefs.empty()) throw Refusal(common::INVALID_REQUEST, "no such calendar");
    vamra::DailyRewardShortInfo& calendar = CalendarOf(request, asked.type());
    if (request.now < calendar.next_reward_time()) throw Refusal(common::INVALID_REQUEST, "today's reward is taken");
    const auto days = static_cast<int>(tier->DaysRewardsCoefs.size());
    // The stored index counts from 0, the day from 1. In a calendar of 7 days index 2 gives day 3
    // and stores 3, and index 6 gives day 7 and stores 0. The remainder also catches an index from
    // a longer calendar: 9 gives day 3.
    const int day = calendar.next_reward_index() % days + 1;
    calendar.set_next_reward_index(day % days);
    // The next claim opens at the next midnight, not a full day after this one.
    calendar.set_next_reward_time(NextMidnight(request.now));

    const Rewards given = Give(request, std::array{tier->GetRewardByDay(day, request.League())});
    vamra::DailyRewardResponse answer;
    *answer.mutable_resources() = given.resources;
    if (!given.packs.empty()) *answer.mutable_pack() = given.packs[0];
    *answer.mutable_nextreward() = calendar;
    return answer;
}

// The gift for coming back. Time passes for a club only while its player is there.

void NoticeReturn(Request& request) {
    const tables::ReturnGiftRules& rules = request.tables.ServerRules.ReturnGift;
    // Whole days since the epoch, so absence is measured in calendar days and not in hours.
    const int64_t today = request.now / DAY_MS, last = request.club.last_seen_day();
    // Noted before the test, so that one absence brings one gift. The larger day is kept, so a
    // clock that steps back can't make an absence look longer.
    request.club.set_last_seen_day(std::max(today, last));
    // A last day of 0 means a club that was never seen, not one that was away. With AwayDays at
    // 30, a gap of 30 days brings the gift and 29 don't.
    if (last == 0 || rules.AwayDays <= 0 || today - last < rules.AwayDays) return;
    vamra::AncientMember& member = *request.details.mutable_ancient_member();
    member.set_linked(true);
    member.set_gift_valid_till_time(request.now + rules.ValidDays * DAY_MS);
    request.Push("ancient_member_update_event", member);
}

vamra::AncientGift TakeReturnGift(Request& request, const Empty&) {
    // Taking the gift sets the time to 0, which fails this test on a second try. Testers pass it
    // at any time.
    if (!IsTester(request) && request.details.ancient_member().gift_valid_till_time() + GRACE_MS < request.now)
        throw Refusal(common::INVALID_REQUEST, "no gift waits");
    request.details.mutable_ancient_member()->set_gift_valid_till_time(0);
    const Rewards given = Give(request, request.tables.ServerRules.ReturnGift.Rewards);
    vamra::AncientGift answer;
    *answer.mutable_resource_updates() = given.resources;
    *answer.mutable_shop_packs() = given.packs;
    return answer;
}

// Friends. Each club notes only who brought it, so that no request changes another's file.

const Club* OwnerOfCode(const Request& request, const std::string& code) {
    // Compares letter by letter, so the caller must have put the code in capitals. An empty code
    // would match a club that has none.
    for (const Club* club : request.AllClubs())
        if (club->profile().detailed_profile().referral_indo().referral_code() == code) return club;
    return nullptr;
}

void MakeReferralCode(Request& request) {
    // I, O, 0 and 1 are left out, because they are easily taken for one another. That leaves 32
    // signs for each of the 8 places.
    constexpr std::string_view UNMISTAKABLE = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    std::string code(8, ' ');
    do {
        for (char& letter : code) letter = UNMISTAKABLE[request.dice.Next() % UNMISTAKABLE.size()];
    } while (OwnerOfCode(request, code));
    request.details.mutable_referral_indo()->set_referral_code(code);
}

vamra::ResourceUpdate EnterFriendsCode(Request& request, const StringValue& typed) {
    const tables::ReferralParams& rules = request.tables.GlobalParams.Referral;
    // Reaching the level in the rules closes this for good, even if no code was ever used.
    if (request.details.referral_indo().code_used() || request.info.manager_level() >= rules.Level)
        throw Refusal(common::INVALID_REQUEST, "only a beginner enters a code, and only once");
    // Codes are made of capitals and digits only, so spaces around the typed text and small
    // letters are forgiven.
    std::string code(base::Trim(typed.value()));
    for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    const Club* referrer = code.empty() ? nullptr : OwnerOfCode(request, code);
    // The empty text was sorted out before the search. The club's own code finds the club itself,
    // which is refused as well.
    if (!referrer || referrer == &request.club) throw Refusal(vamra::REFERRER_NOT_FOUND, "no friend has this code");
    request.club.set_referrer_id(referrer->profile().detailed_profile().profile_id());
    request.details.mutable_referral_indo()->set_code_used(true);
    return Change(request, vamra::BOOSTERS, rules.FriendReward);
}

void CountFriends(Request& request) {
    Int32Value friends;
    // Counts afresh over all clubs each time, since a newcomer leaves no sign in the referrer's
    // file.
    friends.set_value(
        static_cast<int>(std::ranges::count(request.AllClubs(), request.details.profile_id(), &Club::referrer_id)));
    // Only growth is stored and reported. If fewer clubs name this one later, the old count stays,
    // and so do the rewards it opened.
    if (friends.value() <= request.details.referral_indo().referral_count()) return;
    request.details.mutable_referral_indo()->set_referral_count(friends.value());
    request.Push("referral_progress_changed", friends);
}

vamra::ScoreStepRewards CollectForFriends(Request& request, const Empty&) {
    vamra::ReferralInfo& info = *request.details.mutable_referral_indo();
    const int before = info.referral_count_collected();
    Rewards given;
    for (const tables::StepResourcesParameter& step : request.tables.GlobalParams.Referral.Rewards) {
        // Pays every step above what was collected and up to the present count. With 1 collected,
        // 5 friends and steps at 1, 3, 5 and 10, this gives 3 and 5 together.
        if (step.Step <= before || step.Step > info.referral_count()) continue;
        Give(request, std::array<tables::ResourcesParameter, 1>{step}, given);
        // The last step given is what remains, so the table has to list its steps in rising order.
        // The bound in before stays fixed meanwhile.
        info.set_referral_count_collected(step.Step);
    }
    // An unchanged mark means that no step was given.
    if (info.referral_count_collected() == before) throw Refusal(common::INVALID_REQUEST, "no reward waits");
    vamra::ScoreStepRewards answer;
    *answer.mutable_resources() = given.resources;
    *answer.mutable_packs() = given.packs;
    answer.set_last_claimed_reward_score(info.referral_count_collected());
    return answer;
}
}  // namespace

// CountFriends runs as time passes because a friend's request changes only the friend's club; the
// referrer learns of it on its own turn.
void AddGifts(Commands& commands) {
    commands.On("reward_daily_login", ClaimDailyReward);
    commands.On("update_subscriptions", Subscriptions);
    commands.On("take_ancient_gift", TakeReturnGift);
    commands.On("referral_activate", EnterFriendsCode);
    commands.On("referral_collect_reward", CollectForFriends);
    commands.ForNewClub(MakeReferralCode);
    commands.AsTimePasses(NoticeReturn);
    commands.AsTimePasses(CountFriends);
}

}  // namespace server
