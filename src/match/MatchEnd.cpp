#include "app/Game.h"
#include "app/ServerEventSystem.h"
#include "engine/core/Generator.h"
#include "match/AutoSchemesCombination.h"
#include "match/Match.h"
#include "match/MatchSurroundings.h"
#include "match/OpponentTeam.h"
#include "match/PlayerTeam.h"
#include "match/PvPStates.h"
#include "match/TimeGeneration.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "platform/scene/World.h"
#include "protocol/Values.h"
#include "ui/windows/WindowsManager.h"

#include <ranges>

// What a time does to the footballers, what the server is told of it, and how a match ends.
namespace client {

using engine::TimeNumber;
using surroundings::MAIN_SCENE;

namespace {
PlayerPtr AsPlayer(const engine::FootballerPtr& footballer) { return std::static_pointer_cast<Player>(footballer); }
bool IsIn(const PlayerList& list, const PlayerPtr& player) { return std::ranges::count(list, player) > 0; }

// The lists run over the whole match, with one entry for each card.
auto OfThisTime(std::vector<engine::FootballerPtr> engine::Statistics::*list, const engine::Statistics& stats,
                const engine::Statistics* before) {
    return stats.*list | std::views::drop(before ? (before->*list).size() : 0);
}

vamra::UpdatedKicker ReportOn(const Player& player) {
    vamra::UpdatedKicker report;
    report.set_kicker_id(player.PlayerId());
    report.set_disqual(player.Kicker().disqual());
    report.set_injury(player.Injury());
    report.set_position(player.Kicker().position());
    report.set_current_position(static_cast<vamra::Position>(player.CurrentPositionOnField()));
    return report;
}
}  // namespace

void Match::UpdatePlayersFromStatistics(TimeNumber time) {
    _changedPlayers.clear();
    UpdateInjuriesFromStatistics(RecordOf(time)->Stats);
    UpdateCardsFromStatistics(RecordOf(time)->Stats, GetPrevStatistic(time));
    if (!_changedPlayers.empty()) Game::State().SchemesCombination().ClearSchemes();
}

void Match::NoteChanged(const PlayerPtr& player) {
    if (IsIn(PlayerTeam().TeamList(), player) && !std::ranges::count(_changedPlayers, player))
        _changedPlayers.push_back(player);
}

void Match::UpdateInjuriesFromStatistics(const engine::Statistics& stats) {
    using enum Player::Validation;
    for (const engine::FootballerPtr& footballer : stats.SeriousInjuredFootballers) {
        AsPlayer(footballer)->SetInjury(vamra::HEAVY, Required);
        NoteChanged(AsPlayer(footballer));
    }
    for (const engine::FootballerPtr& footballer : stats.MinorInjuredFootballers) {
        const PlayerPtr player = AsPlayer(footballer);
        const bool ours = IsIn(PlayerTeam().TeamList(), player);
        Formation& lineup = ours ? *PlayerTeam().HalfTimeFormation : *_opponent->HalfTimeFormation;
        if (!lineup.LightInjuredPlayers.insert(player).second || player->Injury() == vamra::HEAVY) continue;
        player->SetInjury(vamra::LIGHT, ours ? Required : NotNeeded);
        NoteChanged(player);
    }
}

void Match::UpdateCardsFromStatistics(const engine::Statistics& stats, const engine::Statistics* before) {
    for (const engine::FootballerPtr& footballer : OfThisTime(&engine::Statistics::RedCardFootballers, stats, before)) {
        const PlayerPtr player = AsPlayer(footballer);
        ++player->RedCards;
        player->SetDisqualificationFlag(player->Kicker().disqual() | static_cast<int>(Type()));
        NoteChanged(player);
    }
    for (const engine::FootballerPtr& footballer :
         OfThisTime(&engine::Statistics::YellowCardFootballers, stats, before))
        ++AsPlayer(footballer)->YellowCards;
}

vamra::PvPTimeView Match::GetTimeResult() const {
    const engine::TimeRecord& record = *CurrentTimeRecord();
    vamra::PvPTimeView view;
    view.set_match_id(_currentMatchId);
    view.set_state(ToPvPState(_currentTimeNumber));
    view.set_time_length_sec(static_cast<int>(record.Frames.size()) / MatchEngine().KeyFramesByRealSecond());
    view.set_final_time(IsItLastTime());
    for (const PlayerPtr& player : _changedPlayers) *view.add_kickers() = ReportOn(*player);

    const bool shootOut = _currentTimeNumber == TimeNumber::PENALTY_SHOOTOUT;
    const engine::Scores& goals = shootOut ? RecordOf(TimeNumber::EXTRA_TIME)->Stats.Scores : record.Stats.Scores;
    const auto fill = [&](vamra::TeamScore& score, engine::TeamType side) {
        score.set_profile_id(IsOpponentEvent(side, _opponent->IsGuest()) ? _opponent->ProfileID
                                                                         : PlayerTeam().ProfileID);
        score.set_score(goals.Of(side));
        score.set_penalty(shootOut ? record.Stats.Scores.Of(side) - goals.Of(side) : -1);
    };
    vamra::PvPTimeResult& result = *view.mutable_last_time_result();
    result.set_match_id(view.match_id());
    result.set_state(view.state());
    fill(*result.mutable_first_team_score(), engine::TeamType::HOME);
    fill(*result.mutable_second_team_score(), engine::TeamType::GUEST);

    const vamra::TeamScore& own = _opponent->IsGuest() ? result.first_team_score() : result.second_team_score();
    const vamra::TeamScore& other = _opponent->IsGuest() ? result.second_team_score() : result.first_team_score();
    Log(LogLevel::Info,
        Format("<color=red> MatchId:{0}   Player:{1} ProfileId:{2}  Opponent:{3} ProfileId:{4} FinalTime:{5}</color>",
               _currentMatchId, own.score(), own.profile_id(), other.score(), other.profile_id(), view.final_time()));
    return view;
}

PlayerMatchResult Match::GetMatchResult() const {
    const engine::Scores scores = CurrentTimeRecord() ? CurrentTimeRecord()->Stats.Scores : engine::Scores();
    if (scores.Home == scores.Guest) return PlayerMatchResult::Draw;
    return (scores.Home > scores.Guest) == _opponent->IsGuest() ? PlayerMatchResult::Victory
                                                                : PlayerMatchResult::Defeat;
}

void Match::OnMatchEnd() {
    _phase = MatchPhase::Finishing;
    Game::State().ReplayController().SaveMatch(*CurrentTimeRecord());
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add(ServerCmd::FinishPvpMatch, this, &Match::MatchFinished);
    server.Request(ServerCmd::FinishPvpMatch, protocol::Int64(_currentMatchId));
    server.Remove(ServerCmd::ReceivePvpFormationEvent, this, &Match::PvPOpponentFormationReceived);
    _lastMatchInfo->Result = GetMatchResult();
    _lastMatchInfo->Opponent = _opponent;
    ResetPlayersData();

    WindowsManager& windows = Game::WindowsManager();
    windows.RemoveFromStack(MAIN_SCENE, {PrefabNames::TeamBuilder});
    if (Type() != MatchType::PvPTournament) return;
    windows.ClearStack();
    windows.AddToStack(MAIN_SCENE, PrefabNames::TournamentScheduleWindow, true);
}

// An answer of another kind counts as a finish without rewards: the user must get out of the match.
void Match::MatchFinished(const std::shared_ptr<vamra::MatchFinish>& finish) {
    ClearAllEvents();
    const vamra::MatchFinish& rewards =
        *(_lastMatchInfo->Rewards = finish ? finish : std::make_shared<vamra::MatchFinish>());
    if (!IsChampOrCLMatchType())
        PlayerTeam().UpdatePlayersAfterMatch(rewards.kickers_injuries(), rewards.kickers_cards());
    surroundings::TellCompetitions(*_lastMatchInfo);
    if (!_needToShowPvPMatchResult) return;
    surroundings::ShowWaiting(false);
    ShowPvPMatchResult();
}

void Match::ShowPvPMatchResult() {
    _phase = MatchPhase::Result;
    surroundings::TakeSponsorPacks(*_lastMatchInfo);
    DisableMatchCamera();
    Game::WindowsManager().OpenWindow(PrefabNames::MatchRewardsWindow, _lastMatchInfo);
}

void Match::OnCloseMatchRewards() {
    if (_phase != MatchPhase::Result) return;  // The window told of a win without a match.
    if (Type() == MatchType::PvPLeague && _lastMatchInfo->MatchStateID != surroundings::League())
        Game::WindowsManager().OpenWindow(PrefabNames::LeagueChangeWindow);
    else
        OnCloseLeagueChange();
}

void Match::OnCloseLeagueChange() {
    const bool inMatchScene = static_cast<bool>(_viewer);
    ClearAll();
    if (inMatchScene) surroundings::LoadMainScene();
}

void Match::OnPvpTechWinEvent(const std::shared_ptr<vamra::MatchFinish>& finish) {
    Game::WindowsManager().CloseWindows(false);
    EndTechnically(MatchResultType::TechWin, finish ? finish : std::make_shared<vamra::MatchFinish>());
}

void Match::AutoTechLoose() { EndTechnically(MatchResultType::TechLoss, std::make_shared<vamra::MatchFinish>()); }

void Match::EndTechnically(MatchResultType how, std::shared_ptr<vamra::MatchFinish> finish) {
    ClearAllEvents();
    Game::World().tasks.StopAll(this);
    Game::State().ReplayController().CancelReplayMatch();
    if (_viewer) {
        _viewer->SetPause(true);
        _viewer->OnMatchEnd();
    }
    surroundings::ShowWaiting(false);
    ResetPlayersData();
    PlayerTeam().UpdatePlayersAfterMatch(finish->kickers_injuries(), finish->kickers_cards());

    _lastMatchInfo->Rewards = std::move(finish);
    _lastMatchInfo->Opponent = _opponent;
    _lastMatchInfo->Result = how == MatchResultType::TechWin ? PlayerMatchResult::Victory : PlayerMatchResult::Defeat;
    _lastMatchInfo->ResultType = how;
    surroundings::TellCompetitions(*_lastMatchInfo);
    ShowPvPMatchResult();
    Game::WindowsManager().RemoveFromStack(MAIN_SCENE, {PrefabNames::TeamBuilder});
}

void Match::ResetPlayersData() {
    for (const PlayerPtr& player : PlayerTeam().TeamList()) player->RedCards = player->YellowCards = 0;
}

void Match::ClearAllEvents() { Game::ServerEventSystem().Remove(this); }

void Match::ClearAll() {
    ClearAllEvents();
    Game::World().tasks.StopAll(this);
    Game::State().MatchStatus() = {};
    _phase = MatchPhase::Idle;
    _restoring = RestoreType::None;
    _currentMatchId = _matchStartTime = _seed = 0;
    _currentTimeNumber = TimeNumber::FIRST_TIME;
    _needToShowPvPMatchResult = _needWaitOpponentViewRequestInRestore = false;
    _opponent = nullptr;
    _replayTeam = nullptr;
    _viewer = nullptr;  // Each match has a scene of its own.
    _matchOrder.reset();
    _matchTimes = {};
    _changedPlayers.clear();
    _earlyReady = nullptr;
}

}  // namespace client
