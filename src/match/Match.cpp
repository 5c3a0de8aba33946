/*
 * Leads a match through its phases, in step with the server and the scene that shows it.
 * CreateMatch asks for an order, which names the teams and opens the lineup. For each time
 * StartPvPTime sends the lineups, the opponent's ready event brings the seed, and the viewer plays
 * what was generated; then comes a break or the end of the match. The phase decides which calls
 * count, and it changes through Enter, which also renews the watch for news that fails to come.
 * While a match is being restored, server events are noted instead of acted on.
 */
#include "match/Match.h"

#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "app/IWindows.h"
#include "app/connection/ServerEventSystem.h"
#include "engine/core/TimeRecord.h"
#include "match/MatchSurroundings.h"
#include "match/OpponentTeam.h"
#include "match/PvPStates.h"
#include "match/TimeResult.h"
#include "model/GameState.h"
#include "model/TeamBuilderLink.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/World.h"
#include "tables/Parameters.h"

namespace client {

using engine::TimeNumber;
using enum ServerEventPriority;

namespace {
constexpr double VIEWER_SECONDS = 30;  // For its scene to load.

ServerEventSystem& Server() { return Game::ServerEventSystem(); }

// The three tables name their seconds alike.
int64_t BreakSeconds(MatchType type, const char* name, const auto& pick) {
    // The option tables are of different types, so pick is a generic lambda that is compiled for
    // each. Other match types log an error and get 0 seconds.
    const tables::Parameters& all = Game::Parameters();
    if (type == MatchType::PvEChampionship) return pick(all.ChampionshipParameters.Options);
    if (type == MatchType::PvEChampionsLeague) return pick(all.ChampionsLeagueParameters.Options);
    if (type == MatchType::PvPTournament) return pick(all.PvPTournamentParameters.Options);
    Log(LogLevel::Error, Format("{0} unknown for {1}", name, ToText(type)));
    return 0;
}
}  // namespace

Match::Match() : _lastMatchInfo(std::make_shared<client::LastMatchInfo>()) { Game::State().MatchFlow = this; }
Match::~Match() = default;

MatchType Match::Type() const { return Game::State().MatchStatus().Type; }

// None changes only the type and leaves the last record for the result windows. Any other type
// gets a new record instead of a cleared one, so whoever still holds the old one keeps its
// contents.
void Match::SetType(MatchType type) {
    Game::State().MatchStatus().Type = type;
    if (type == MatchType::None) return;
    _lastMatchInfo = std::make_shared<client::LastMatchInfo>();
    _lastMatchInfo->Type = type;
    surroundings::FillPlaceInCompetition(*_lastMatchInfo);
    const bool mayEndLevel = type == MatchType::PvPLeague || type == MatchType::PvEChampionship;
    _matchType = mayEndLevel ? engine::MatchType::REGULAR : engine::MatchType::PLAYOFF;
}

bool Match::IsChampOrCLMatchType() const { return Game::State().MatchStatus().HasOwnSquad(); }
bool Match::IsPvPMatchType() const { return Type() == MatchType::PvPTournament || IsChampOrCLMatchType(); }
PlayerTeam& Match::PlayerTeam() const { return _replayTeam ? *_replayTeam : Game::State().Team(); }
// Without an opponent there is nobody to wait for, so this is true.
bool Match::OpponentReady() const { return !_opponent || _opponent->ReadyForTime; }

// Relies on the order of MatchPhase. At a break the phase goes back to LineUp, so a time record
// also counts as having kicked off.
bool Match::HasKickedOff() const {
    return (_phase > MatchPhase::LineUp || CurrentTimeRecord()) && _phase != MatchPhase::Result;
}

// The former wait is stopped first, so that it can't report a failure in a phase that got its
// news. Generating is watched only while the viewer is still to come; phases that wait for the
// player have no limit here.
void Match::Enter(MatchPhase phase) {
    using enum MatchPhase;
    _phase = phase;
    Tasks& tasks = Game::World().tasks;
    tasks.Stop(_patience);
    if (phase == AwaitingOpponent || phase == AwaitingView || phase == AwaitingBreak)
        _patience = tasks.Start(this, GiveUpAfter(SecondsToWaitForNews()));
    else if (phase == Generating && !_viewer)
        _patience = tasks.Start(this, GiveUpAfter(VIEWER_SECONDS));
}

// The other side may take until the deadline; another manager may also be a whole time behind with watching.
double Match::SecondsToWaitForNews() const {
    // A deadline 20 seconds ahead gives 320 seconds against a manager and 80 against a bot. One
    // that has passed counts as 0, which leaves 300 or 60, and one far ahead is cut to an hour.
    constexpr double LATEST_DEADLINE = 3600, FOR_A_MANAGER = 300, FOR_A_BOT = 60;
    const double deadline = (static_cast<double>(_matchStartTime) - Game::Timer().UnixTimeMs()) / 1000;
    return std::clamp(deadline, 0.0, LATEST_DEADLINE) + (IsPvPMatchType() ? FOR_A_MANAGER : FOR_A_BOT);
}

// The connection's watchdog misses only answers, not news. Starting anew asks the server where the match stands, and
// the server ends one that is restored again and again without getting on.
Task Match::GiveUpAfter(double seconds) {
    co_await RealSeconds(seconds);
    // In this phase the wait was for the viewer alone, and it has come.
    if (_viewer && _phase == MatchPhase::Generating) co_return;
    Log(LogLevel::Warning, "The match doesn't go on: " + ToString());
    surroundings::ShowFailure();
}

// Returns false, with nothing changed, when a match is under way or the request isn't made. The
// tutorial's request carries no body, so there the opponent and the type don't reach the server,
// though the type is still set here.
bool Match::CreateMatch(int64_t opponentId, MatchType type) {
    if (HasKickedOff()) return false;
    vamra::StartMatchRequest wish;
    wish.set_match_type(TovamraMatch(type));
    wish.mutable_opponent_id()->set_value(opponentId);
    const bool ordinary = surroundings::IsTutorialOver();
    const ServerCmd command = ordinary ? ServerCmd::StartMatch : ServerCmd::PvpLeagueStartTutorialMatch;
    if (!(ordinary ? Server().Request(command, wish) : Server().Request(command))) return false;

    if (_phase == MatchPhase::Result) ClearAll();
    // The old events are cleared before the new listeners are added below.
    ClearAllEvents();
    SetType(type);
    Enter(MatchPhase::AwaitingOrder);
    Server().Add(command, this, &Match::PvpOpponentReceived, High);
    Server().Add(ServerCmd::PvpTechWinEvent, this, &Match::OnPvpTechWinEvent, High);
    Server().Add(ServerCmd::PvpTechLossEvent, this, &Match::AutoTechLoose, High);
    return true;
}

// These two set the type alone: the last match's record and the engine's match type stay as they
// are, unlike with SetType.
void Match::CreateChampionshipPreSeasonMatch() { Game::State().MatchStatus().Type = MatchType::PvEChampionship; }
void Match::CreateChampionsLeaguePreSeasonMatch() { Game::State().MatchStatus().Type = MatchType::PvEChampionsLeague; }
void Match::FindBots() { Server().Request(ServerCmd::PvpLeagueFindBot); }
void Match::LeaveBotMatch() { Server().Request(ServerCmd::PvpLeagueLeaveBotMatch); }

void Match::PvpOpponentReceived(const std::shared_ptr<vamra::PvPTimeOrder>& order) {
    // CreateMatch listened for one of these two commands, depending on the tutorial; both are
    // removed, so that it needn't be remembered which.
    Server().Remove(ServerCmd::StartMatch, this, &Match::PvpOpponentReceived);
    Server().Remove(ServerCmd::PvpLeagueStartTutorialMatch, this, &Match::PvpOpponentReceived);
    if (!order) return Log(LogLevel::Error, "PvPTimeOrder == null");
    SetTeams(protocol::Part(order, order->mutable_first()), protocol::Part(order, order->mutable_second()));
    // In milliseconds of Unix time, as the waits and the statistics compare it with the timer.
    _matchStartTime = order->timeout_end();
    _currentMatchId = order->match_id();
    _seed = static_cast<int32_t>(order->time_seed());
    _injuryCoef = order->injury_coef();
    Enter(MatchPhase::LineUp);
    if (IsPvPMatchType())
        Server().Add(ServerCmd::ReceivePvpFormationEvent, this, &Match::PvPOpponentFormationReceived, High);
}

// Only the first team's profile is compared: if it isn't the user's, that team is taken for the
// opponent without a look at the second.
void Match::SetTeams(const std::shared_ptr<vamra::Team>& first, const std::shared_ptr<vamra::Team>& second) {
    const bool userIsFirst = first->profile_id() == PlayerTeam().ProfileID;
    _opponent = std::make_shared<PVPTeam>(userIsFirst ? second : first, userIsFirst, PlayerTeam());
}

// News without a formation, or from before the order has set an opponent, is dropped.
void Match::PvPOpponentFormationReceived(const std::shared_ptr<vamra::PvPTimeInfo>& info) {
    // Once he is ready his lineup is part of the match, and during a time it is kept in step with what happens.
    if (info && info->has_formation() && _opponent && !_opponent->ReadyForTime && _phase != MatchPhase::Generating)
        _opponent->FormationReceived(protocol::Part(info, info->mutable_formation()));
}

void Match::StartPvPTime() {
    // Also stops a second call for the same time, since the first one leaves the phase at
    // AwaitingOpponent.
    if (_phase != MatchPhase::LineUp && _phase != MatchPhase::Break)
        return Log(LogLevel::Warning, "No lineup is awaited: " + ToString());
    const TimeNumber next = NextTimeNumber();
    PlayerTeam().PrepareForTime(next);
    if (IsChampOrCLMatchType()) {
        // Before the first time there are no statistics to carry over into the opponent's lineup.
        if (GetPrevStatistic(next)) _opponent->UpdateHalfTimeFormation(CurrentTimeRecord()->Stats);
        _opponent->PrepareForTimeFormation();
    } else {
        _opponent->PrepareForTime(next);
    }
    if (_viewer) _viewer->OnTimeStart();
    Enter(MatchPhase::AwaitingOpponent);
    // Listening starts before the lineups go out, so that a quick answer isn't missed.
    AwaitOpponent();
    SendLineups(next);
}

// The player's lineup must have been prepared by now, as it is used unchecked; the opponent's goes
// along only if there is one.
void Match::SendLineups(TimeNumber time) {
    vamra::PvPTimeInfo lineups;
    lineups.set_match_id(_currentMatchId);
    lineups.set_state(ToPvPState(time));
    *lineups.mutable_formation() = PlayerTeam().HalfTimeFormation->FormationData();
    if (_opponent->HalfTimeFormation) *lineups.mutable_bot_formation() = _opponent->HalfTimeFormation->FormationData();
    Server().Request(ServerCmd::StartPvpTime, lineups);
}

void Match::AwaitOpponent() {
    Server().Add({ServerCmd::PvpLeagueReadyEvent, ServerCmd::PvpTournamentReadyEvent}, this, &Match::PvPOpponentReady,
                 High);
}

void Match::PvPOpponentReady(const std::shared_ptr<vamra::PvPTimeInfo>& ready) {
    Server().Remove(ServerCmd::PvpLeagueReadyEvent, this, &Match::PvPOpponentReady);
    Server().Remove(ServerCmd::PvpTournamentReadyEvent, this, &Match::PvPOpponentReady);
    if (!ready) return;
    // Kept for the restore, which isn't ready to generate from it yet.
    if (_restoring != RestoreType::None) {
        _earlyReady = ready;
        return;
    }
    // This replaces the opponent as a whole, so it has to come before the formation and
    // ReadyForTime, which would be lost with the old object. Only the side he plays on is carried
    // over.
    if (ready->has_opp_team_sync()) {
        const auto team = protocol::Part(ready, ready->mutable_opp_team_sync());
        _opponent = std::make_shared<PVPTeam>(team, _opponent->IsGuest(), PlayerTeam());
    }
    if (ready->has_formation()) _opponent->FormationReceived(protocol::Part(ready, ready->mutable_formation()));
    _opponent->ReadyForTime = true;
    _seed = ready->time_seed();
    // The viewer and this event may come in either order. Without a viewer the time waits, and
    // OnViewerReadyToGenerate starts it.
    if (_viewer) GenerateTime(NextTimeNumber());
}

void Match::OnViewerReadyToGenerate(IMatchViewer& viewer) {
    _viewer = &viewer;
    // A technical end came while this scene was loading, and its window went with the scene before.
    if (_phase == MatchPhase::Result) {
        viewer.OnMatchEnd();
        DisableMatchCamera();
        Game::Windows().Open(PrefabNames::MatchRewardsWindow, _lastMatchInfo);
    }
    if (_phase == MatchPhase::AwaitingOpponent && OpponentReady()) GenerateTime(TimeNumber::FIRST_TIME);
}

// Entering AwaitingView makes a repeated call return at the check, so the result of a time is sent
// once.
void Match::OnViewerReadyToShowMatch() {
    if (_phase != MatchPhase::Generating || _restoring != RestoreType::None || IsReplayMatch()) return;
    AwaitView();
    Enter(MatchPhase::AwaitingView);
    Server().Request(ServerCmd::ReadyToViewPvpTime, GetTimeResult(*this, _changedPlayers));
    Log(LogLevel::Info, Format("{0} frames {1}", ToText(_currentTimeNumber), CurrentTimeRecord()->Frames.size()));
}

void Match::AwaitView() { Server().Add(ServerCmd::PvpStartViewEvent, this, &Match::StartViewTime, High); }

void Match::StartViewTime() {
    Server().Remove(ServerCmd::PvpStartViewEvent, this, &Match::StartViewTime);
    // Play doesn't start during a restore: it is only noted that the wait is over, and the present
    // moment becomes the start time.
    if (_restoring != RestoreType::None) {
        _needWaitOpponentViewRequestInRestore = false;
        _matchStartTime = Game::Timer().UnixTimeMs();
        return;
    }
    Enter(MatchPhase::Playing);
    SetPause(false);
}

void Match::ShowMatchStatistics() {
    constexpr bool postTime = true, startCountdown = false;
    Game::Windows().RemoveFromStack(surroundings::VIEWER_SCENE,
                                    {PrefabNames::MatchStatisticWindow});  // Looked at during play.
    Game::Windows().Open(PrefabNames::MatchStatisticWindow, postTime, startCountdown);
    if (_viewer) _viewer->HideMatchUI();
}

void Match::OnViewerTimeEnded() {
    if (IsReplayMatch()) return UpdateMatchStatistics.Raise();
    if (_phase != MatchPhase::Playing) return;
    // Otherwise the readiness for the time just played would pass for the next one.
    _opponent->ReadyForTime = false;
    UpdateFormations();
    if (IsItLastTime()) {
        OnMatchEnd();
        OnLastTimeEnded.Raise();
        UpdateMatchStatistics.Raise();
        return Log(LogLevel::Info, "OnMatchEnd");
    }
    surroundings::ShowWaiting(true);
    Enter(MatchPhase::AwaitingBreak);
    vamra::PvPTimeView view;
    view.set_match_id(_currentMatchId);
    view.set_state(ToPvPState(_currentTimeNumber));
    Server().Request(ServerCmd::EndViewPvpTime, view);
    Server().Add(ServerCmd::PvpPrepareTeamEvent, this, &Match::OnPvpPrepareTeam, High);
}

void Match::UpdateFormations() {
    PlayerTeam().UpdateHalfTimeFormation(CurrentTimeRecord()->Stats);
    _opponent->UpdateHalfTimeFormation(CurrentTimeRecord()->Stats);
}

// Without a timestamp the former start time stays.
void Match::OnPvpPrepareTeam(const std::shared_ptr<common::Timestamp>& nextTime) {
    Server().Remove(ServerCmd::PvpPrepareTeamEvent, this, &Match::OnPvpPrepareTeam);
    surroundings::ShowWaiting(false);
    Enter(MatchPhase::Break);
    // A shootout has no break: it starts without statistics or a new lineup. Break has to be
    // entered before, since StartPvPTime accepts only that phase or LineUp.
    if (NextTimeNumber() == TimeNumber::PENALTY_SHOOTOUT) return StartPvPTime();
    if (nextTime) _matchStartTime = nextTime->value();
    UpdateMatchStatistics.Raise();
}

void Match::OnCloseMatchStatistic() {
    if (IsReplayMatch()) {
        ClearAll();
        surroundings::LoadMainScene();
    } else if (_phase == MatchPhase::Finishing) {
        if (_lastMatchInfo->Rewards) return ShowPvPMatchResult();
        // The rewards aren't in yet, so the result is still owed and the player sees that he has
        // to wait.
        _needToShowPvPMatchResult = true;
        surroundings::ShowWaiting(true);
    } else if (_phase == MatchPhase::Break || _phase == MatchPhase::LineUp) {
        // Closing the builder at a break brings the statistics back.
        Enter(MatchPhase::LineUp);
        Game::Windows().Open(PrefabNames::TeamBuilder, BuilderType::HalfTime);
    }
}

int64_t Match::TimeoutBeforeNextTime() const {
    return BreakSeconds(Type(), "TimeoutBeforeNextTime", [](const auto& table) { return table.TimeoutBeforeNextTime; });
}

int64_t Match::TimeInStatsScreen() const {
    return BreakSeconds(Type(), "TimeInStatsScreen", [](const auto& table) { return table.TimeInStatsScreen; });
}

// After the last time the window stays for its full seconds from now. Before another time it
// closes ahead of the start: with a timeout of 60 seconds and 15 for the statistics, 45 seconds
// before, which leaves those for the lineup.
int64_t Match::TimeToCloseMatchStatistics() const {
    if (IsItLastTime()) return Game::Timer().UnixTimeMs() + 1000 * TimeInStatsScreen();
    return _matchStartTime - 1000 * (TimeoutBeforeNextTime() - TimeInStatsScreen());
}

// The viewer is told only of a change, so repeated calls do nothing.
void Match::SetPause(bool pause) {
    if (!_viewer) return Log(LogLevel::Warning, "null reference: _viewer");
    if (_viewer->Pause() != pause) _viewer->SetPause(pause);
}

void Match::RewindOn(int frame, bool resume) {
    if (_viewer) _viewer->RewindOn(frame, resume);
}

void Match::DisableMatchCamera() {
    if (_viewer) _viewer->SetCameraActive(false);
}

std::string Match::ToString() const {
    // Indexed by the value of RestoreType, so the names must keep its order and cover all its
    // values.
    constexpr std::array restoring{"None", "InTime", "InHalfTimeBuilder"};
    return Format("CurrentMatchId: {0}, CurrentTimeNumber: {1}, IsItLastTime: {2}, ", _currentMatchId,
                  ToText(_currentTimeNumber), IsItLastTime()) +
           Format("IsAutoBalancedMatch: {0}, IsReplayMatch: {1}, Restoring: {2}, Type: {3}, ", IsAutobalancedMatch(),
                  IsReplayMatch(), restoring[static_cast<size_t>(_restoring)], ToText(Type())) +
           Format("Seed: {0}, TypeMatch: {1}", _seed, _matchType == engine::MatchType::REGULAR ? "REGULAR" : "PLAYOFF");
}

}  // namespace client
