/*
 * Takes a club through a knock-out tournament, from paying the ticket to the cup or the exit. Join
 * fills the cup's state and PassTime draws the bracket once the search time is over. After that,
 * each round ends in EnterResult, either through a match that was offered and finished or through
 * PassTime, when one side stays away. EnterResult pays the round, then sets the next kick-off or
 * plays out the bracket and releases the club. The cup's state outlives the tournament, so only
 * the id in the profile tells whether the club is still in it.
 */
#include "protocol/OrderedMap.h"
#include "server/Features.h"
#include "server/competitions/Brackets.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "server/squad/Lineups.h"
#include "tables/HappyTime.h"

// PvP tournaments: a knock-out for tickets, played in one sitting. Each match has its kick-off; who doesn't come to it
// has lost. The profile names the tournament for as long as the club is in it.
namespace server {

namespace {
// A recommended strength of 400 gives bots from 340 to 440.
constexpr double WEAKEST_SHARE = 0.85, STRONGEST_SHARE = 1.1;  // Of the strength that the tier recommends.
constexpr int64_t NO_SHOW_NEWS_MS = 5000;                      // Before the client would open the lineup.
constexpr int TECHNICAL_GOALS = 3;

TournamentState& Cup(Request& request) { return *request.club.mutable_competitions()->mutable_tournament(); }
bool IsInTournament(const Request& request) { return request.details.pvp_tournaments().tournament_id() > 0; }
// Both -1 and an unset 0 count as no tournament.
void Leave(Request& request) { request.details.mutable_pvp_tournaments()->set_tournament_id(-1); }

const tables::PvPTournamentOptionsParameter& Options(const Request& request) {
    return request.tables.PvPTournamentParameters.Options;
}

// Null also for a tier without a stage, so callers that get a tier may use its Stage unchecked.
const tables::PvPTournamentTiersParameter* TierOf(Request& request) {
    const auto* tier = request.tables.PvPTournamentParameters.GetTournamentParameters(Cup(request).tournament_id(),
                                                                                      Cup(request).tier());
    return tier && tier->Stage ? tier : nullptr;
}

int RoundsOfTier(Request& request) {
    return TierOf(request) ? static_cast<int>(TierOf(request)->Stage->Rounds.size()) : 0;
}

int TierWon(const Request& request, int eventId) {
    const auto* won = protocol::Find(request.details.pvp_tournaments().event_tiers(), eventId);
    // With 0 for an event without a cup, Join opens tier 1 first.
    return won ? won->value() : 0;
}

bool IsHappyTime(const Request& request) {
    // Seconds since midnight UTC: half past six in the evening is 66,600.
    const std::chrono::seconds timeOfDay(request.now % DAY_MS / 1000);
    return std::ranges::any_of(Options(request).HappyTime, [&](const auto& time) { return time.Contains(timeOfDay); });
}

vamra::PvPTournament RecordOf(Request& request) {
    const TournamentState& cup = Cup(request);
    vamra::PvPTournament record;
    record.set_schedule_id(cup.id());
    record.set_event_id(cup.event_id());
    record.set_tournament_id(cup.tournament_id());
    record.set_tier(cup.tier());
    record.set_start_time(cup.start());
    *record.mutable_schedule() = ScheduleOf(request, cup.draw(), RoundsOfTier(request), [&](int round) {
        // Only rounds the club has reached have a kick-off; the others are told as 0.
        return round < cup.kick_offs_size() ? cup.kick_offs(round) : 0;
    });
    return record;
}

// Also of one that has just ended: the profile may have named it a moment ago.
vamra::PvPTournament Schedule(Request& request, const Empty&) {
    if (Cup(request).id() == 0) throw Refusal(vamra::NOT_EXISTED_TOURNAMENT, "the club has joined none");
    return RecordOf(request);
}

vamra::TournamentJoinResponse Join(Request& request, const vamra::PvpTournamentJoinRequest& wish) {
    if (request.info.manager_level() < request.tables.ManagerProgress.PvPTourLevelUnlock)
        throw Refusal(vamra::NOT_ENOUGH_MANAGER_LEVEL, "tournaments are not open yet");
    if (IsInTournament(request)) throw Refusal(vamra::WRONG_STAGE, "the club is in a tournament");
    const auto* event = request.tables.TouramentEventsParam.GetTournamentsEventsByEventId(wish.event_id());
    if (!event || !event->IsActive(request.now)) throw Refusal(vamra::NOT_EXISTED_TOURNAMENT, "no such event now");
    // Tiers open one by one: after winning tier 2, tier 3 is the highest that can be joined.
    if (wish.tier() > TierWon(request, event->EventId) + 1) throw Refusal(vamra::WRONG_STAGE, "the tier is not open");

    TournamentState& cup = Cup(request);
    // Read before Clear wipes it, so each tournament gets a new id. Clearing also removes the old
    // draw and kick-offs, without which PassTime would not start the new one.
    const int64_t id = cup.id() + 1;
    cup.Clear();
    cup.set_id(id);
    cup.set_event_id(event->EventId);
    cup.set_tournament_id(event->TournamentId);
    cup.set_tier(wish.tier());
    cup.set_start(request.now + 1000 * request.tables.ServerRules.Tournaments.SearchSeconds);
    cup.set_happy_time(IsHappyTime(request));
    // TierOf reads tournament and tier from the cup, so it can be asked only after they are set.
    const auto* tier = TierOf(request);
    if (!tier) throw Refusal(vamra::NOT_EXISTED_TOURNAMENT, "no such tier");
    // The client names the price it has shown, so the club never pays another one unawares.
    if (wish.expected_price() != tier->EntryPrice()) throw Refusal(vamra::BAD_REQUEST, "the price is another");

    vamra::TournamentJoinResponse answer;
    *answer.mutable_resource_update() = Change(request, vamra::TICKET, -tier->EntryPrice());
    *answer.mutable_tournament() = RecordOf(request);
    answer.set_is_happy_time(cup.happy_time());
    // From here on a further Join is refused, and PassTime takes care of the tournament.
    request.details.mutable_pvp_tournaments()->set_tournament_id(cup.tournament_id());
    Count(request, tables::Action::TournamentPlayed);
    return answer;
}

// Adds the kick-off of the club's next match and decides at once whether the opponent will come.
// The last entry of the list is thus always the one that counts.
void SetKickOff(Request& request, int64_t from) {
    const tables::TournamentRules& rules = request.tables.ServerRules.Tournaments;
    Cup(request).add_kick_offs(from + 1000 * rules.PauseSeconds);
    Cup(request).set_opponent_came(!request.dice.Chance(rules.NoShowChance));
}

// Needs a tier, which PassTime has checked. Setting the draw is also the sign that keeps it from
// running twice.
void Start(Request& request) {
    TournamentState& cup = Cup(request);
    const double best11 = TierOf(request)->GetCurrentDifficulty(request.League());
    *cup.mutable_draw() = DrawBracket(request, request.dice.Next(), RoundsOfTier(request), WEAKEST_SHARE * best11,
                                      STRONGEST_SHARE * best11);
    // Counted from the planned start, not from now: if the client returns late, this kick-off may
    // already lie in the past, and PassTime goes on to judge it in the same call.
    SetKickOff(request, cup.start());
    request.Push("pvp_tournament_start_event", RecordOf(request));
}

// Needs at least one kick-off, so it may be called only after Start.
int64_t KickOffTime(Request& request) { return *Cup(request).kick_offs().rbegin(); }

Fixture Offer(Request& request, int64_t opponentId) {
    TournamentState& cup = Cup(request);
    // NextOpponent gives 0 when there is none, so an id of 0 must be refused by itself or it would
    // match.
    if (!IsInTournament(request) || opponentId == 0 || opponentId != NextOpponent(request, cup.draw()))
        throw Refusal(vamra::BOT_NOT_FOUND, "not the next opponent");
    // An opponent whose match has been offered can't stay away any more, otherwise PassTime might
    // still award the round without a match.
    cup.set_opponent_came(true);
    return {.opponent = BotTeam(request.tables, BotIn(cup.draw(), opponentId)),
            .lineupDeadline = KickOffTime(request),
            .breakSeconds = Options(request).TimeoutBeforeNextTime,
            .patienceSeconds = request.tables.ServerRules.Tournaments.PatienceSeconds};
}

// What the client shows for the stage: the first cup of a tier in an event takes the place of the final's prize.
std::vector<tables::ResourcesParameter> PrizeFor(Request& request, int stage) {
    const TournamentState& cup = Cup(request);
    if (!TierOf(request)) return {};
    const tables::PvPTournamentStageParameter& rules = *TierOf(request)->Stage;
    const auto* once = rules.CurrentOneTimeReward(request.League());
    // Stage 0 is the final. This holds only until HandOverCup enters the tier as won, so the prize
    // must be worked out before.
    if (stage == 0 && once && TierWon(request, cup.event_id()) < cup.tier()) return {*once};

    std::vector<tables::ResourcesParameter> rows;
    const auto* prize = rules.PrizeByRound(stage);
    if (!prize) return rows;
    // Happy time at joining is enough; otherwise the span from the start until now decides.
    const bool happy = cup.happy_time() || tables::IsHappyTime(Options(request), cup.start(), request.now);
    for (const auto& row : happy ? prize->RewardsWithMultiplier(Options(request).HappyTimeCoef) : prize->Rewards)
        if (row.League == request.League()) rows.push_back(row);
    return rows;
}

void HandOverCup(Request& request, vamra::MatchFinish& finish) {
    const TournamentState& cup = Cup(request);
    vamra::PvPTournaments& won = *request.details.mutable_pvp_tournaments();
    // TierWon reads this entry: it opens the next tier in Join and ends the one-time prize in
    // PrizeFor.
    protocol::Raise(*won.mutable_event_tiers(), cup.event_id(), cup.tier());
    protocol::Raise(*won.mutable_won_tournaments(), cup.tournament_id(), cup.tier());
    finish.mutable_won_tournament()->set_id(cup.tournament_id());
    finish.mutable_won_tournament()->set_tier(cup.tier());
    Count(request, tables::Action::TournamentWon);
}

void EnterResult(Request& request, const Outcome& outcome, vamra::MatchFinish& finish) {
    Draw& bracket = *Cup(request).mutable_draw();
    // Stages count down to the final: of three rounds the first is 2, the second 1 and the last 0.
    // It has to be taken before the round is played, since a win changes RoundsWon.
    finish.set_tournament_stage(Rounds(bracket) - 1 - RoundsWon(request, bracket));
    PlayNextRound(request, bracket, {&outcome});
    // Paid before the cup is handed over, because PrizeFor must still see the tier as not won.
    if (outcome.Won()) PayRound(request, PrizeFor(request, finish.tournament_stage()), finish);
    if (IsWon(request, bracket)) HandOverCup(request, finish);
    // The pause runs from the end of this match, so a match that ends late delays the next
    // kick-off.
    if (NextOpponent(request, bracket) != 0) return SetKickOff(request, request.now);
    // The club is out or has won. The remaining rounds are filled in so that the schedule can
    // still be shown complete.
    PlayOut(request, bracket);
    Leave(request);
}

void Announce(Request& request) { request.Push("pvp_tournament_change_event", RecordOf(request)); }

void Finish(Request& request, const Outcome& outcome, vamra::MatchFinish& finish) {
    EnterResult(request, outcome, finish);
    Announce(request);
}

// Nobody waits for a club that could not play anyway. The automatic lineup puts anybody in goal, but only one
// goalkeeper on the field.
bool CanFieldEleven(const Request& request) {
    constexpr int ELEVEN = 11;
    int goalkeepers = 0, others = 0;
    for (const vamra::Kicker& kicker : request.details.kickers())
        if (MayPlay(kicker, request.now, vamra::PVP_TOURNAMENT))
            ++(kicker.position() == vamra::GK ? goalkeepers : others);
    // Ten others and two goalkeepers are enough, nine others and three goalkeepers are not.
    return others + std::min(goalkeepers, 1) >= ELEVEN;
}

// Starts the tournament when its time has come, then settles at most one round in which a side has
// stayed away. Being late is tested first, so a club that misses its kick-off loses even if the
// opponent would not have come either.
void PassTime(Request& request) {
    if (!IsInTournament(request) || request.now < Cup(request).start()) return;
    // If the tables no longer have the tier, the club is let go, as it could neither be drawn nor
    // paid.
    if (!TierOf(request)) return Leave(request);
    if (!Cup(request).has_draw()) Start(request);
    // A match under way ends through Finish, so its kick-off no longer matters.
    if (MatchUnderWay(request) && request.club.matches().running().type() == vamra::PVP_TOURNAMENT) return;

    vamra::MatchFinish finish;
    // The grace lasts only while the club could still field a team; otherwise the loss comes right
    // after the kick-off.
    const int64_t grace = CanFieldEleven(request) ? request.tables.ServerRules.Tournaments.LateSeconds : 0;
    if (request.now > KickOffTime(request) + 1000 * grace) {
        ForfeitOrder(request, vamra::PVP_TOURNAMENT);
        // The client learns of this loss from the change event alone, as `finish` isn't sent.
        Finish(request, {.end = Outcome::End::TechLoss, .goalsAgainst = TECHNICAL_GOALS}, finish);
    } else if (!Cup(request).opponent_came() &&
               request.now > KickOffTime(request) - 1000 * Options(request).TimeInBuilder - NO_SHOW_NEWS_MS) {
        // With 30 seconds in TimeInBuilder this comes from 35 seconds before the kick-off.
        // EnterResult is called without Finish so that the news of the win goes out before the
        // changed schedule.
        EnterResult(request, {.end = Outcome::End::TechWin, .goals = TECHNICAL_GOALS}, finish);
        request.Push("pvp_tech_win_with_no_match_event", finish);
        Announce(request);
    }
}
}  // namespace

void AddTournaments(Commands& commands) {
    commands.On("pvp_tournaments_join", Join);
    commands.On("pvp_tournament_schedule", Schedule);
    commands.ForNewClub(Leave);
    commands.AsTimePasses(PassTime);
    commands.AddCompetition({vamra::PVP_TOURNAMENT, Offer, Finish});
}

}  // namespace server
