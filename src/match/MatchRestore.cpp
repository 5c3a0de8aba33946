/*
 * Brings an interrupted match or a stored one back by generating its times once more. RestoreMatch
 * looks at the last state: before the kick-off it leads to the builder or to waiting for the
 * opponent, otherwise a coroutine generates each time from the lineups and seed of its state,
 * waits for the viewer, hands it all times and goes on in the time or in the break. LoadReplay
 * takes a similar path with recorded lineups, seeds and bonuses. The restore flags are set before
 * that coroutine starts and used up when it resumes the match.
 */
#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "app/IWindows.h"
#include "app/connection/ServerEventSystem.h"
#include "base/Describe.h"
#include "engine/core/TimeRecord.h"
#include "match/Match.h"
#include "match/MatchSurroundings.h"
#include "match/OpponentTeam.h"
#include "match/PvPStates.h"
#include "match/TimeResult.h"
#include "match/replays/MatchForReplay.h"
#include "match/replays/ReplayController.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/TeamBuilderLink.h"
#include "model/squad/PlayerTeam.h"

// An interrupted match and a stored one come back in the same way: their times are generated once more.
namespace client {

using engine::TimeNumber;
using enum ServerEventPriority;
using surroundings::MAIN_SCENE;
using surroundings::VIEWER_SCENE;
using RestorePtr = std::shared_ptr<vamra::MatchRestore>;

namespace {
constexpr bool RESTORED = true;

bool HasLineups(const vamra::TimeState& state) { return state.has_first_formation() && state.has_second_formation(); }
// The list must not be empty; RestoreMatch turns such a restore away first.
const vamra::TimeState& LastState(const RestorePtr& restore) { return *restore->time_states().rbegin(); }

std::optional<engine::Scores> ResultOf(const vamra::TimeState& state) {
    if (!state.has_result()) return std::nullopt;
    return engine::Scores(state.result().first_team_score().score(), state.result().second_team_score().score());
}

// The way by which the user had come to the match.
std::vector<PrefabNames> WindowsBefore(MatchType type) {
    using enum PrefabNames;
    switch (type) {
        case MatchType::PvPLeague:
            return {PvpLeagueWindow};
        case MatchType::PvEChampionship:
            return {MatchCentre, ChampionshipWindow};
        case MatchType::PvEWorldTour:
            return {MatchCentre, WorldTournamentScheduleWindow};
        case MatchType::PvPTournament:
            return {TournamentScheduleWindow};
        case MatchType::PvEChampionsLeague:
            return {MatchCentre, ChampionsLeagueScheduleWindow};
        default:
            return {};
    }
}

BuilderType BuilderBefore(MatchType type) {
    if (type == MatchType::PvEChampionship) return BuilderType::ChampionshipBeforeMatch;
    return type == MatchType::PvEChampionsLeague ? BuilderType::ChampionsLeagueBeforeMatch : BuilderType::BeforeMatch;
}

// Whoever didn't come to the kick-off plays in the lineup that he had registered.
void TakeRegisteredLineups(vamra::MatchRestore& restore) {
    const vamra::TimeState& first = restore.time_states(0);
    vamra::TimeState& last = *restore.mutable_time_states()->rbegin();
    // Both lineups must be missing: if one is there, the last state stays as it is. With both
    // taken from the first state, RestoreMatch goes on in the time instead of before the kick-off.
    if (last.pvp_state() != vamra::FIRST_TIME || last.has_first_formation() || last.has_second_formation()) return;
    if (first.has_first_formation()) *last.mutable_first_formation() = first.first_formation();
    if (first.has_second_formation()) *last.mutable_second_formation() = first.second_formation();
}
}  // namespace

std::string Match::RestoreMatch(const RestorePtr& restore) {
    ClearAll();
    if (!restore || restore->time_states().empty()) {
        Log(LogLevel::Error, "A match to restore without a time");
        return MAIN_SCENE;
    }
    _currentMatchId = restore->match_id();
    SetType(static_cast<MatchType>(restore->type()));
    _seed = restore->time_states(0).time_seed();
    _matchStartTime = restore->start_view_time();
    // ClearAll leaves the coefficient of the match before, so it has to be set here.
    _injuryCoef = 1;
    for (const PrefabNames window : WindowsBefore(Type())) Game::Windows().OpenInScene(MAIN_SCENE, window);
    SetTeams(protocol::Part(restore, restore->mutable_first_team()),
             protocol::Part(restore, restore->mutable_second_team()));
    // From here on a technical end can come while the times are still being generated, and stops
    // that task.
    Game::ServerEventSystem().Add(ServerCmd::PvpTechWinEvent, this, &Match::OnPvpTechWinEvent, High);
    Game::ServerEventSystem().Add(ServerCmd::PvpTechLossEvent, this, &Match::AutoTechLoose, High);

    // This may fill the last state, so it must come before that state is judged below.
    if (IsChampOrCLMatchType()) TakeRegisteredLineups(*restore);
    const vamra::TimeState& last = LastState(restore);
    if (last.pvp_state() == vamra::LINE_UP || (last.pvp_state() == vamra::FIRST_TIME && !HasLineups(last)))
        return RestoreToBeforeMatchBuilder(restore);
    // After the kick-off two lineups mean that the time was begun, and fewer that the match stands
    // in the break before it.
    RestoreTo(HasLineups(last) ? RestoreType::InTime : RestoreType::InHalfTimeBuilder, restore);
    surroundings::KeepScreenAwake();
    return VIEWER_SCENE;
}

std::string Match::RestoreToBeforeMatchBuilder(const RestorePtr& restore) {
    const int64_t user = PlayerTeam().ProfileID;
    const auto opponents = OpponentFormationForPvPState(restore, vamra::FIRST_TIME, user);
    _opponent->ReadyForTime = opponents != nullptr;
    _opponent->FormationReceived(opponents);
    Game::ServerEventSystem().Add(ServerCmd::ReceivePvpFormationEvent, this, &Match::PvPOpponentFormationReceived,
                                  High);

    // With the user's own lineup confirmed the builder is skipped and the viewer's scene can be
    // loaded already.
    if (const auto own = PlayerFormationForPvPState(restore, vamra::FIRST_TIME, user)) {
        TakeOwnLineup(own);
        Enter(MatchPhase::AwaitingOpponent);
        AwaitOpponent();
        return VIEWER_SCENE;
    }
    Enter(MatchPhase::LineUp);
    Game::Windows().OpenInScene(MAIN_SCENE, PrefabNames::TeamBuilder, BuilderBefore(Type()), RESTORED);
    return MAIN_SCENE;
}

// The server goes on meanwhile: what it says before the times are there again is kept.
void Match::RestoreTo(RestoreType point, const RestorePtr& restore) {
    const vamra::TimeState& last = LastState(restore);
    _restoring = point;
    Game::State().MatchStatus().IsBeingRestored = true;
    _needSendStartRequestInRestore = point == RestoreType::InTime && last.need_send_start_request();
    _needWaitOpponentViewRequestInRestore = point == RestoreType::InTime && !last.opponent_sent_view_request();
    if (_needWaitOpponentViewRequestInRestore) AwaitView();
    // A user who hasn't confirmed has no opponent to wait for yet; ResumeBreak enters LineUp for
    // him.
    if (point == RestoreType::InHalfTimeBuilder &&
        PlayerFormationForPvPState(restore, last.pvp_state(), PlayerTeam().ProfileID))
        AwaitOpponent();
    Run(GenerateRestoredTimes(restore));
}

void Match::TakeOwnLineup(const std::shared_ptr<vamra::Formation>& lineup) {
    // Held before the update replaces the formation, since its lightly injured players must pass
    // into the new one. Before the first time there is no record, so nothing is carried over from
    // an earlier match.
    const FormationPtr former = CurrentTimeRecord() ? PlayerTeam().HalfTimeFormation : nullptr;
    PlayerTeam().UpdateHalfTimeFormation(Formation(lineup));
    if (former) PlayerTeam().HalfTimeFormation->LightInjuredPlayers = former->LightInjuredPlayers;
}

Task Match::GenerateRestoredTimes(RestorePtr restore) {
    const int64_t user = PlayerTeam().ProfileID;
    for (const vamra::TimeState& state : restore->time_states()) {
        // A state without both lineups has no time to generate, such as an open break at the end
        // of the list.
        if (state.pvp_state() == vamra::LINE_UP || !HasLineups(state)) continue;
        const TimeNumber time = NextTimeNumber();
        // The generated times must follow the states without a gap or a repeat; the exception ends
        // in OrFail.
        if (state.pvp_state() != ToPvPState(time) || RecordOf(time)) throw std::runtime_error("times out of order");
        TakeOwnLineup(PlayerFormationForPvPState(restore, state.pvp_state(), user));
        _opponent->FormationReceived(OpponentFormationForPvPState(restore, state.pvp_state(), user));
        _seed = state.time_seed();
        co_await Generate(time, nullptr, ResultOf(state));
        if (state.has_result()) Game::ReplayController().CancelReplayMatch();  // It would show another match.
        // The addresses are compared, so the loop must go by reference. With the states line-up,
        // first time and an open break, the first time isn't the last state, so the formations are
        // updated for the break; after a time that is itself the last state they are left alone.
        if (&state != &LastState(restore)) UpdateFormations();
    }
    if (!CurrentTimeRecord()) throw std::runtime_error("a break before any time");
    co_await ShowAllTimes();

    Game::State().MatchStatus().IsBeingRestored = false;
    // The exchange reads the point and clears it at once, so Restoring() already says None when
    // the match resumes.
    if (std::exchange(_restoring, RestoreType::None) == RestoreType::InTime)
        ResumeTime(LastState(restore));
    else
        ResumeBreak(restore);
}

Task Match::ShowAllTimes() {
    const auto hasViewer = [this] { return static_cast<bool>(_viewer); };
    // The times may be ready before the scene is loaded, so this waits for its viewer.
    if (!hasViewer()) co_await Until(hasViewer);
    for (const TimeRecordPtr& record : TimeRecords()) {
        _currentTimeNumber = record->TimeNumber();
        _viewer->ProcessFrames(record);
    }
}

void Match::ResumeTime(const vamra::TimeState& state) {
    _opponent->ReadyForTime = true;
    if (state.need_send_start_request()) SendLineups(_currentTimeNumber);
    if (state.need_send_view_request()) {
        // Where the user's start request has only just been sent and the opponent's is
        // outstanding, the view request waits for the ready event.
        if (state.need_send_start_request() && !state.opponent_sent_start_request())
            Game::ServerEventSystem().Add({ServerCmd::PvpLeagueReadyEvent, ServerCmd::PvpTournamentReadyEvent}, this,
                                          &Match::SendRestoredView);
        else
            SendRestoredView();
    }

    const float begin = SecondsBeforeCurrentTime();
    const bool waits = std::exchange(_needWaitOpponentViewRequestInRestore, false);
    // With 120 seconds before this time and a start 30 seconds ago the view goes to 150; if all
    // times last 240, a start 200 seconds ago is cut from 320 to 240. While the opponent's view
    // request is awaited, it stays at the beginning, 120.
    const float watched = waits ? 0 : -static_cast<float>(GetTimeToServerEndTime(_matchStartTime));
    _viewer->RewindOn(std::clamp(begin + watched, 0.0f, SecondsOfAllTimes()));
    Enter(waits ? MatchPhase::AwaitingView : MatchPhase::Playing);
    SetPause(waits);
}

void Match::SendRestoredView() {
    // Two events can lead here, so both handlers go at the first one, and the request is sent
    // once.
    Game::ServerEventSystem().Remove(ServerCmd::PvpLeagueReadyEvent, this, &Match::SendRestoredView);
    Game::ServerEventSystem().Remove(ServerCmd::PvpTournamentReadyEvent, this, &Match::SendRestoredView);
    _matchStartTime = Game::Timer().UnixTimeMs();
    Game::ServerEventSystem().Request(ServerCmd::ReadyToViewPvpTime, GetTimeResult(*this, _changedPlayers));
}

// The builder opens only now, since it edits the lineup as the times before have left it.
void Match::ResumeBreak(const RestorePtr& restore) {
    _viewer->RewindOn(SecondsOfAllTimes());
    SetPause(true);
    const vamra::PvPState next = LastState(restore).pvp_state();
    if (const auto confirmed = PlayerFormationForPvPState(restore, next, PlayerTeam().ProfileID)) {
        TakeOwnLineup(confirmed);
        Enter(MatchPhase::AwaitingOpponent);
        // The member is emptied before the call, so the same answer can't be taken twice. Without
        // an early one the match stays in AwaitingOpponent.
        if (_earlyReady) PvPOpponentReady(std::exchange(_earlyReady, nullptr));
        return;
    }
    _opponent->ReadyForTime = OpponentFormationForPvPState(restore, next, PlayerTeam().ProfileID) != nullptr;
    Enter(MatchPhase::LineUp);
    // Penalties open no builder. StartPvPTime is what leaves LineUp, so that phase is entered
    // first.
    if (next == vamra::PENALTY)
        StartPvPTime();
    else
        Game::Windows().Open(PrefabNames::TeamBuilder, BuilderType::HalfTime, RESTORED);
}

bool Match::LoadReplay(std::shared_ptr<const MatchForReplay> replay) {
    if (!replay || replay->AllTimes.empty() || HasKickedOff()) return false;
    ClearAll();
    // Set after ClearAll, which resets the whole MatchStatus.
    Game::State().MatchStatus().IsReplay = true;
    SetType(replay->MatchType);
    _lastMatchInfo->MatchStateID = replay->MatchStateID;
    _lastMatchInfo->MatchStateStage = replay->MatchStateStage;
    _lastMatchInfo->MatchStateTier = replay->MatchStateTier;
    _currentMatchId = -1;
    _injuryCoef = replay->InjuryCoef;
    const TimeForReplay& first = replay->AllTimes.front();
    // A team of its own keeps the recorded lineups off the user's squad. It must exist before the
    // opponent, who is built on it.
    _replayTeam = std::make_unique<client::PlayerTeam>(std::make_shared<vamra::Team>(first.PlayerTeam));
    _opponent =
        std::make_shared<PVPTeam>(std::make_shared<vamra::Team>(first.OpponentTeam), first.IsGuest, *_replayTeam);
    Run(GenerateReplay(std::move(replay)));
    return true;
}

// The pointer is taken by value, so the recording, and the bonuses that Generate gets by address,
// live as long as the coroutine.
Task Match::GenerateReplay(std::shared_ptr<const MatchForReplay> replay) {
    for (const TimeForReplay& time : replay->AllTimes) {
        TakeOwnLineup(std::make_shared<vamra::Formation>(time.PlayerTeam.formation()));
        _opponent->FormationReceived(std::make_shared<vamra::Formation>(time.OpponentTeam.formation()));
        _seed = time.Seed;
        co_await Generate(time.TimeNumber, &time.Bonus);
    }
    co_await ShowAllTimes();
    Log(LogLevel::Info, Format("{0} frames {1}", ToText(_currentTimeNumber), CurrentTimeRecord()->Frames.size()));
    // No opponent or server is waited for: the replay plays as soon as the viewer has all times.
    Enter(MatchPhase::Playing);
    SetPause(false);
}

}  // namespace client
