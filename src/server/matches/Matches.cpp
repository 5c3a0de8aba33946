/*
 * Takes a match from its order to its end as commands arrive from the client. OrderMatch offers
 * it, StartTime stores the lineups of a time, ReadyToView its report and EndView that it was
 * watched; this repeats until a report is final and Finish settles the match. The club's Matches
 * record holds the running match, the id last settled and the last id given out. A running match
 * without times is only an order, which can be replaced or dropped, and its first time makes it
 * under way. Login and passing time end matches that got stuck.
 */
#include "server/matches/Matches.h"

#include "server/EngineVersion.h"
#include "server/Features.h"
#include "server/Tutorial.h"
#include "server/matches/MatchSettlement.h"
#include "server/squad/Lineups.h"
#include "server/squad/Squad.h"

#include <algorithm>

namespace server {

namespace {
constexpr int64_t LINEUP_MILLISECONDS = 120'000;
constexpr int ELEVEN = 11;
constexpr int MOST_GOALS = 99;
// A client that comes back this often without getting any further never will: it must not be locked out of the game.
constexpr int MOST_RESTORES = 8;

void Require(bool holds, int code, const char* what) {
    if (!holds) throw Refusal(code, what);
}

// The reference points into the club's record, so a change through it is kept, and it must not be
// used once the running match is cleared.
RunningMatch& Running(Request& request, int64_t matchId) {
    const Matches& matches = request.club.matches();
    Require(matches.has_running() && matches.running().id() == matchId, vamra::BAD_REQUEST, "no such match");
    return *request.club.mutable_matches()->mutable_running();
}

// A step may cross the news of a technical end on the line; refusing it would restart the client.
bool CameTooLate(const Request& request, int64_t matchId) {
    // Zero is shut out because Abandon resets last_settled to 0, which would otherwise match a
    // request without an id.
    return matchId != 0 && matchId == request.club.matches().last_settled();
}

// Marks that the client got further: EndWhenSilent measures its silence from last_step, and the
// count of fruitless restores starts again.
void Progress(const Request& request, RunningMatch& match) {
    match.set_last_step(request.now);
    match.set_restores(0);
}

// Depends on the match's seed and the state alone, so Restore hands out the same seed that
// StartTime did. The shift lets an unsigned 64-bit draw fit into int64_t without turning negative.
int64_t SeedOf(const RunningMatch& match, int state) {
    return static_cast<int64_t>(FixedDice(match.seed(), state).Next() >> 1);
}

int64_t EndOfBreak(const Request& request, const RunningMatch& match) {
    return request.now + 1000 * match.break_seconds();
}

// Only builds the match; nothing is stored until Keep. The id may still be 0 here.
RunningMatch NewMatch(Request& request, vamra::MatchType type, const Fixture& fixture) {
    RunningMatch match;
    match.set_id(fixture.matchId);
    match.set_type(type);
    *match.mutable_opponent() = fixture.opponent;
    match.set_seed(request.dice.Next());
    match.set_lineup_deadline(fixture.lineupDeadline ? fixture.lineupDeadline : request.now + LINEUP_MILLISECONDS);
    match.set_break_seconds(fixture.breakSeconds);
    match.set_patience_seconds(fixture.patienceSeconds);
    match.set_engine(ENGINE_VERSION);
    return match;
}

// Takes the place of whatever match was running, so callers first make sure that none is under
// way.
RunningMatch& Keep(Request& request, RunningMatch match) {
    if (match.id() == 0) match.set_id(NewMatchId(request));
    Progress(request, match);
    return *request.club.mutable_matches()->mutable_running() = std::move(match);
}

vamra::PvPTimeOrder StartMatch(Request& request, const vamra::StartMatchRequest& wish) {
    const Competition& competition = CompetitionOf(request, wish.match_type());
    return OrderMatch(request, competition.type, competition.offer(request, wish.opponent_id().value()));
}

// Later times may be short of those sent off or carried off.
void CheckSide(const vamra::Formation& lineup, const Kickers& squad, bool kickOff) {
    CheckLineup(lineup, squad);
    Require(lineup.players_on_field_size() >= (kickOff ? ELEVEN : 1), vamra::BAD_REQUEST, "not a team");
}

void CheckFitness(Request& request, const vamra::Formation& lineup, vamra::MatchType type) {
    for (const auto& place : lineup.players_on_field())
        Require(MayPlay(request.Footballer(place.key()), request.now, type), vamra::BAD_REQUEST, "he may not play");
}

// OrderMatch keeps no scheduled match, so the first step of one finds it here: the first
// competition that knows the id supplies the fixture. If none does, nothing is stored and Running
// refuses the step.
void OpenScheduled(Request& request, int64_t matchId) {
    if (MatchUnderWay(request)) return;
    for (const Competition& competition : request.commands.competitions) {
        std::optional<Fixture> fixture = competition.scheduled ? competition.scheduled(request, matchId) : std::nullopt;
        if (!fixture) continue;
        fixture->matchId = matchId;
        Keep(request, NewMatch(request, competition.type, *fixture));
        return;
    }
}

void AddTime(Request& request, RunningMatch& match, const vamra::PvPTimeInfo& lineups) {
    const bool kickOff = match.times().empty();
    // Times come one by one: with one time stored only state 2 is taken, and only after EndView
    // has marked the first as watched.
    Require(lineups.state() == match.times_size() + 1 && (kickOff || match.times().rbegin()->watched()),
            vamra::WRONG_STAGE, "not this time");
    CheckSide(lineups.formation(), request.details.kickers(), kickOff);
    if (kickOff && !PlaysWithCopies(match.type())) CheckFitness(request, lineups.formation(), match.type());

    PlayedTime time;
    *time.mutable_own() = lineups.formation();
    // The client makes the bot's changes, since only it knows what happened to his footballers.
    if (lineups.has_bot_formation()) {
        CheckSide(lineups.bot_formation(), match.opponent().kickers(), kickOff);
        *time.mutable_opponent() = lineups.bot_formation();
    } else {
        *time.mutable_opponent() = kickOff ? match.opponent().formation() : match.times().rbegin()->opponent();
    }
    *match.add_times() = std::move(time);
    Progress(request, match);
    const Competition& competition = CompetitionOf(request, match.type());
    // Comes after the time is stored, so the competition already sees the match as under way.
    if (kickOff && competition.kickedOff) competition.kickedOff(request, lineups.formation());
}

void StartTime(Request& request, const vamra::PvPTimeInfo& lineups) {
    if (CameTooLate(request, lineups.match_id())) return;
    if (request.club.matches().running().id() != lineups.match_id()) OpenScheduled(request, lineups.match_id());
    RunningMatch& match = Running(request, lineups.match_id());
    // Asked again, the time keeps the lineups that it has.
    if (match.times().empty() || lineups.state() != match.times_size()) AddTime(request, match, lineups);

    vamra::PvPTimeInfo ready;
    ready.set_match_id(match.id());
    ready.set_state(lineups.state());
    *ready.mutable_formation() = match.times().rbegin()->opponent();
    ready.set_time_seed(SeedOf(match, lineups.state()));
    request.Push(match.type() == vamra::PVP_TOURNAMENT ? "pvp_tournament_ready_event" : "pvp_league_ready_event",
                 ready);
}

// The test for a state above 0 matters before kick-off, when 0 would equal the size of the empty
// list and there would be no last time to return.
PlayedTime& CurrentTime(RunningMatch& match, vamra::PvPState state) {
    Require(state > 0 && state == match.times_size(), vamra::WRONG_STAGE, "not this time");
    return *match.mutable_times()->rbegin();
}

// The server has no match engine: it takes a score on trust as long as it can be one of this match.
void CheckReport(const Request& request, const RunningMatch& match, const vamra::PvPTimeView& report) {
    const auto require = [](bool holds, const char* what) { Require(holds, vamra::NOT_SYNC_MATCH_RESULT, what); };
    const auto within = [](int goals, int least) { return goals >= least && goals <= MOST_GOALS; };
    const vamra::TeamScore& own = report.last_time_result().first_team_score();
    const vamra::TeamScore& other = report.last_time_result().second_team_score();
    require(own.profile_id() == request.details.profile_id() && other.profile_id() == match.opponent().profile_id(),
            "other sides");

    const int state = report.state();
    // Scores are running totals, so none may fall below the time before: state 2 is held against
    // times(0), while the first time starts from the empty result.
    const vamra::PvPTimeResult& before =
        state > 1 ? match.times(state - 2).report().last_time_result() : vamra::PvPTimeResult::default_instance();
    require(within(own.score(), before.first_team_score().score()) &&
                within(other.score(), before.second_team_score().score()),
            "an impossible score");

    const bool level = own.score() == other.score();
    if (state == vamra::PENALTY)
        require(level && within(own.penalty(), 0) && within(other.penalty(), 0) && own.penalty() != other.penalty(),
                "an impossible shoot-out");
    // Past the first time a knock-out match at 1:1 goes on and at 2:1 ends, while a league match
    // ends at either score. A shoot-out is the end in any case.
    const bool last = state == vamra::PENALTY || (state > vamra::FIRST_TIME && !(level && IsKnockOut(match.type())));
    require(report.final_time() == last, "the match ends at another time");
}

void ReadyToView(Request& request, const vamra::PvPTimeView& report) {
    if (CameTooLate(request, report.match_id())) return;
    RunningMatch& match = Running(request, report.match_id());
    PlayedTime& time = CurrentTime(match, report.state());
    // The first report that passes stands. A repeated one is neither checked nor stored, but the
    // client still gets its event.
    if (!time.has_report()) {
        CheckReport(request, match, report);
        *time.mutable_report() = report;
        time.set_engine(ENGINE_VERSION);
        time.set_view_start(request.now);
        Progress(request, match);
    }
    request.Push("pvp_start_view_event");
}

void EndView(Request& request, const vamra::PvPTimeView& view) {
    if (CameTooLate(request, view.match_id())) return;
    RunningMatch& match = Running(request, view.match_id());
    PlayedTime& time = CurrentTime(match, view.state());
    // After a decided match there is no next time, only Finish, so its last time stays unwatched.
    Require(time.has_report() && !IsDecided(match), vamra::WRONG_STAGE, "no break follows");
    time.set_watched(true);
    Progress(request, match);

    common::Timestamp nextTime;
    nextTime.set_value(EndOfBreak(request, match));
    request.Push("pvp_prepare_team_event", nextTime);
}

// After an update the client would make another time of the same lineups and seed. The one that was being watched
// begins anew; of those before it the results stand.
void FollowEngine(Request& request) {
    RunningMatch& match = *request.club.mutable_matches()->mutable_running();
    PlayedTime& last = *match.mutable_times()->rbegin();
    // The caller makes sure that there is a last time. The deciding one is never marked as
    // watched, so its report is dropped as well and the time is played again.
    if (last.watched() || !last.has_report() || last.engine() == ENGINE_VERSION) return;
    last.clear_report();
    last.clear_view_start();
    Progress(request, match);
}

// Does not ask CameTooLate: after Settle no match is running, so a second request is refused and
// the reward is paid once.
vamra::MatchFinish Finish(Request& request, const Int64Value& matchId) {
    Require(IsDecided(Running(request, matchId.value())), vamra::WRONG_STAGE, "the match is not over");
    return Settle(request, Outcome::End::Played);
}

vamra::MatchRestore Restore(Request& request, const Int64Value& matchId) {
    RunningMatch& match = Running(request, matchId.value());
    // Progress sets this back to 0; eight restores without a step make NameMatchToRestore end the
    // match.
    match.set_restores(match.restores() + 1);

    vamra::MatchRestore restore;
    restore.set_match_id(match.id());
    restore.set_type(match.type());
    *restore.mutable_first_team() = OwnTeam(request);
    *restore.mutable_second_team() = match.opponent();
    const auto addState = [&]() -> vamra::TimeState& {
        vamra::TimeState& state = *restore.add_time_states();
        state.set_pvp_state(static_cast<vamra::PvPState>(restore.time_states_size()));
        return state;
    };
    for (const PlayedTime& time : match.times()) {
        vamra::TimeState& state = addState();
        state.set_time_seed(SeedOf(match, state.pvp_state()));
        *state.mutable_first_formation() = time.own();
        *state.mutable_second_formation() = time.opponent();
        state.set_need_send_view_request(!time.has_report());
        state.set_opponent_sent_start_request(true);
        state.set_opponent_sent_view_request(time.has_report());
        // A time made by this engine can be computed again from seed and lineups; another engine's
        // could come out differently, so its result is sent along.
        if (time.has_report() && time.engine() != ENGINE_VERSION)
            *state.mutable_result() = time.report().last_time_result();
        restore.set_start_view_time(time.view_start());
    }
    if (match.times().empty()) {
        addState();
        // A deadline that is near or past is stretched to a full break: 5 seconds left become 60
        // with the default fixture.
        restore.set_start_view_time(std::max(match.lineup_deadline(), EndOfBreak(request, match)));
    } else if (match.times().rbegin()->watched()) {
        addState();
        restore.set_start_view_time(EndOfBreak(request, match));
    }
    return restore;
}

// Nobody is there to see the lineup being edited.
void ToTheBot(Request&, const vamra::PvPTimeInfo&) {}

// A result that was reported stands, also when nobody came for the reward.
vamra::MatchFinish Abandon(Request& request) {
    // An order that did not kick off goes without a result, so no loss is entered.
    if (!MatchUnderWay(request)) {
        request.club.mutable_matches()->clear_running();
        return {};
    }
    const vamra::MatchFinish finish =
        Settle(request, IsDecided(request.club.matches().running()) ? Outcome::End::Played : Outcome::End::TechLoss);
    // No news of this end is on its way: a client that goes on must be refused, or it would wait for ever.
    request.club.mutable_matches()->set_last_settled(0);
    return finish;
}

// Has to follow Abandon, which resets last_settled to 0; here the news does go out, so late steps
// must be passed over.
void AnnounceTechLoss(Request& request, int64_t matchId) {
    request.club.mutable_matches()->set_last_settled(matchId);
    request.Push("pvp_tech_loss_event");
}

// The client may only have slept, and still be in the match. A decided one waits for it with its reward.
void EndWhenSilent(Request& request) {
    const RunningMatch& match = request.club.matches().running();
    // With a patience of 60 the match ends once more than 60,000 milliseconds have passed since
    // the last step. Decided ones are left out, so Abandon can only enter a loss here.
    if (!MatchUnderWay(request) || IsDecided(match) || match.patience_seconds() <= 0 ||
        request.now <= match.last_step() + 1000 * match.patience_seconds())
        return;
    // Taken before Abandon clears the match that the reference points to.
    const int64_t matchId = match.id();
    const vamra::MatchFinish finish = Abandon(request);
    AnnounceTechLoss(request, matchId);

    // That news has no record, so the state of the squad follows it.
    for (const vamra::InjuryKicker& injury : finish.kickers_injuries()) request.Push("injury_update_event", injury);
    vamra::CardsUpdated cards;
    *cards.mutable_kickers_cards() = finish.kickers_cards();
    request.Push("update_cards_event", cards);
}

void NameMatchToRestore(Request& request) {
    if (InTutorial(request)) request.club.mutable_matches()->clear_running();  // Its lesson begins anew.
    if (MatchUnderWay(request)) FollowEngine(request);
    // Runs after FollowEngine, which may have reset the count; without a running match the count
    // reads 0.
    if (request.club.matches().running().restores() >= MOST_RESTORES) {
        // Begun before an update, it is void: the player can do nothing about it.
        if (request.club.matches().running().engine() == ENGINE_VERSION)
            Abandon(request);
        else
            request.club.mutable_matches()->clear_running();
    }
    auto& list = *request.club.mutable_profile()->mutable_login_notifications()->mutable_matches_to_restore();
    list.Clear();
    if (!request.club.matches().has_running()) return;
    vamra::MatchToRestore& entry = *list.Add();
    entry.set_match_id(request.club.matches().running().id());
    entry.set_match_type(request.club.matches().running().type());
    entry.set_participated(true);
}
}  // namespace

// Any type not named here counts as knock-out, so a new kind of league has to be added.
bool IsKnockOut(vamra::MatchType type) { return type != vamra::PVP_LEAGUE && type != vamra::CHAMPIONSHIP; }

// Counts up before use, so an unset counter gives 1 and 0 stays free to mean no id.
int64_t NewMatchId(Request& request) {
    Matches& matches = *request.club.mutable_matches();
    matches.set_last_id(matches.last_id() + 1);
    return matches.last_id();
}

// An order has no times and so does not count; without a running match the empty default answers.
bool MatchUnderWay(const Request& request) { return request.club.matches().running().times_size() > 0; }

bool MatchUnderWay(const Request& request, int64_t matchId) {
    return MatchUnderWay(request) && request.club.matches().running().id() == matchId;
}

vamra::PvPTimeOrder OrderMatch(Request& request, vamra::MatchType type, const Fixture& fixture) {
    Require(!MatchUnderWay(request), vamra::WRONG_STAGE, "another match is under way");
    RunningMatch match = NewMatch(request, type, fixture);
    // A scheduled match is not kept: OpenScheduled asks for its fixture again at kick-off. An
    // older order is forgotten all the same.
    if (CompetitionOf(request, type).scheduled)
        request.club.mutable_matches()->clear_running();
    else
        match = Keep(request, match);

    vamra::PvPTimeOrder order;
    order.set_match_id(match.id());
    order.set_timeout_end(match.lineup_deadline());
    *order.mutable_first() = OwnTeam(request);
    *order.mutable_second() = match.opponent();
    order.set_time_seed(SeedOf(match, vamra::LINE_UP));
    // A restore doesn't tell it, so that any other value would change the match that is played once more.
    order.set_injury_coef(1);
    return order;
}

// Skips order and handshake: the first time is stored at once without the checks of AddTime, so
// the caller answers for the lineup. The time waits without a report until the client restores the
// match.
bool KickOff(Request& request, vamra::MatchType type, const Fixture& fixture, const vamra::Formation& lineup) {
    if (MatchUnderWay(request)) return false;
    PlayedTime& time = *Keep(request, NewMatch(request, type, fixture)).add_times();
    *time.mutable_own() = lineup;
    *time.mutable_opponent() = fixture.opponent.formation();
    return true;
}

bool DropOrder(Request& request, vamra::MatchType type) {
    const Matches& matches = request.club.matches();
    if (!matches.has_running() || matches.running().type() != type || MatchUnderWay(request)) return false;
    request.club.mutable_matches()->clear_running();
    return true;
}

void ForfeitOrder(Request& request, vamra::MatchType type) {
    const int64_t matchId = request.club.matches().running().id();
    if (DropOrder(request, type)) AnnounceTechLoss(request, matchId);
}

void AwardTechWin(Request& request) {
    // A mere order can be settled too, as a technical end reads no times.
    if (request.club.matches().has_running())
        request.Push("pvp_tech_win_event", Settle(request, Outcome::End::TechWin));
}

void AddMatches(Commands& commands) {
    commands.On("start_match", StartMatch);
    commands.On("send_pvp_formation", ToTheBot);
    commands.On("start_pvp_time", StartTime);
    commands.On("ready_to_view_pvp_time", ReadyToView);
    commands.On("end_view_pvp_time", EndView);
    commands.On("finish_pvp_match", Finish);
    commands.On("restore_pvp_match", Restore);
    commands.AsTimePasses(EndWhenSilent);
    commands.AtLogin(NameMatchToRestore);
}

}  // namespace server
