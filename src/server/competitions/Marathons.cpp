/*
 * Keeps the club's marathon runs up to date, turns its deeds into points and pays out the steps
 * reached. Renew drops runs that are over and lets AddRun compute the present or next one from the
 * calendar. CountDeeds adds points only while a run is on, whereas Claim works for as long as the
 * run is kept, so the last steps can still be fetched during the grace time after its end.
 */
#include "server/Features.h"
#include "server/economy/Rewards.h"

#include <algorithm>

// Marathons: the profile holds one run of each kind, the present one or else the next. Rewards that were not taken end
// with their run.
namespace server {

namespace {
// Run 2 of kind 7 has the event id 2007. Kinds need ids below this step, or two runs could share
// an event id.
constexpr int ID_STEP = 1000;  // Between two runs of a kind.

google::protobuf::RepeatedPtrField<vamra::MarathonData>& Runs(Request& request) {
    return *request.details.mutable_marathons_info()->mutable_marathons();
}

void AddRun(Request& request, const tables::MarathonParam& kind) {
    const int64_t length = kind.Days * DAY_MS, period = kind.RepeatDays * DAY_MS;
    const int64_t sinceFirstEnd = request.now - kind.Start.ms - length;
    // A kind that doesn't repeat is over for good after its first run. This also keeps a period of
    // 0 out of the division below.
    if (sinceFirstEnd >= 0 && period <= 0) return;
    // Runs count from 0, and the moment one ends the next is chosen. With 5 days in every 14, days
    // 0 to 4 give run 0, days 5 to 18 give run 1, which starts on day 14, and day 19 gives run 2.
    const int64_t number = sinceFirstEnd < 0 ? 0 : sinceFirstEnd / period + 1;
    vamra::MarathonData& run = *Runs(request).Add();
    run.set_event_id(static_cast<int>(number * ID_STEP) + kind.Id);
    run.set_marathon_id(kind.Id);
    run.set_start_time(kind.Start.ms + number * period);
    run.set_stop_time(run.start_time() + length);
}

void Renew(Request& request) {
    auto& runs = Runs(request);
    // One that has not begun is found anew, since the clock may have been wrong when it was.
    const auto isOn = [&](const vamra::MarathonData& run) {
        return run.start_time() <= request.now && request.now < run.stop_time() + GRACE_MS;
    };
    // The partition returns the runs that are not on, which now stand at the end.
    runs.erase(std::ranges::stable_partition(runs, isOn).begin(), runs.end());
    // A run in its grace time still counts as present, so the next of its kind is added only once
    // it is gone.
    for (const tables::MarathonParam& kind : request.tables.MarathonParams.Marathons)
        if (std::ranges::count(runs, kind.Id, &vamra::MarathonData::marathon_id) == 0) AddRun(request, kind);
}

int64_t PointsFor(const tables::MarathonParam& kind, const std::vector<Deed>& deeds) {
    int64_t points = 0;
    // The two lists belong together by index; entries beyond the shorter one are ignored. A deed
    // done 3 times at 20 points adds 60.
    for (size_t i = 0; i < std::min(kind.Actions.size(), kind.PointsForActions.size()); ++i)
        for (const Deed& deed : deeds)
            if (deed.action == kind.Actions[i]) points += deed.times * kind.PointsForActions[i];
    return points;
}

void CountDeeds(Request& request) {
    if (request.deeds.empty() || request.info.manager_level() < request.tables.ManagerProgress.MarathonUnlock) return;
    vamra::MarathonUpdatesList news;
    for (vamra::MarathonData& run : Runs(request)) {
        const tables::MarathonParam* kind = request.tables.MarathonParams.GetParamById(run.marathon_id());
        if (!kind || kind->Thresholds.empty() || request.now < run.start_time() || request.now >= run.stop_time())
            continue;
        // The last threshold caps the score, so thresholds must be listed in rising order. With
        // 500 as the last, 480 and 50 points make 500, and later deeds cause no more news.
        const int64_t score =
            std::min<int64_t>(run.score() + PointsFor(*kind, request.deeds), kind->Thresholds.back().Score);
        if (score <= run.score()) continue;
        run.set_score(static_cast<int>(score));
        vamra::MarathonUpdate& update = *news.add_updates();
        update.set_event_id(run.event_id());
        update.set_score(run.score());
    }
    if (!news.updates().empty()) request.Push("marathons_progress_update_event", news);
}

vamra::ScoreStepRewards Claim(Request& request, const Int32Value& eventId) {
    const auto run = std::ranges::find(Runs(request), eventId.value(), &vamra::MarathonData::event_id);
    // `kind` is null both for an unknown run and for one whose kind has left the tables.
    const auto* kind =
        run == Runs(request).end() ? nullptr : request.tables.MarathonParams.GetParamById(run->marathon_id());
    if (!kind) throw Refusal(vamra::NOT_EXISTED_TOURNAMENT, "no such marathon");
    // One call pays one step, the lowest not yet claimed. At 250 points with steps at 100, 200 and
    // 300, two calls succeed and the third is refused.
    const auto next = std::ranges::find_if(
        kind->Thresholds, [&](const auto& threshold) { return threshold.Score > run->last_claimed_reward_score(); });
    if (next == kind->Thresholds.end() || next->Score > run->score())
        throw Refusal(vamra::WRONG_STAGE, "no reward waits");
    run->set_last_claimed_reward_score(next->Score);

    Rewards given;
    // Without a row for the club's league the step still counts as claimed, and the answer holds
    // no resources.
    if (const tables::ResourcesParameter* row = next->GetCurrentLeagueReward(request.League()))
        Give(request, {row, 1}, given);
    vamra::ScoreStepRewards answer;
    *answer.mutable_resources() = given.resources;
    *answer.mutable_packs() = given.packs;
    answer.set_last_claimed_reward_score(next->Score);
    return answer;
}
}  // namespace

void AddMarathons(Commands& commands) {
    commands.On("marathon_reward", Claim);
    commands.AsTimePasses(Renew);
    commands.AfterEach(CountDeeds);
}

}  // namespace server
