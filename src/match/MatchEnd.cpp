/*
 * Ends a match, on the field or technically, and returns Match to Idle. After the last time
 * OnMatchEnd asks the server for the finish, MatchFinished stores it as the rewards, and the
 * result window follows once the statistics are closed too; a technical end skips that handshake
 * and goes straight to the window. Closing the windows leads to ClearAll. The steps share
 * _lastMatchInfo, which ClearAll keeps, so the last match can still be told of when Match is idle.
 */
#include "app/Game.h"
#include "app/IWindows.h"
#include "app/connection/ServerEventSystem.h"
#include "engine/core/TimeRecord.h"
#include "match/Match.h"
#include "match/MatchSurroundings.h"
#include "match/OpponentTeam.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/World.h"
#include "protocol/Values.h"

// How a match ends.
namespace client {

using surroundings::MAIN_SCENE;

PlayerMatchResult Match::GetMatchResult() const {
    const engine::Scores scores = CurrentTimeRecord() ? CurrentTimeRecord()->Stats.Scores : engine::Scores();
    if (scores.Home == scores.Guest) return PlayerMatchResult::Draw;
    // With an opponent who is the guest the user plays at home: 2:1 gives true == true, a victory.
    // With the user as the guest the same 2:1 gives true == false, a defeat.
    return (scores.Home > scores.Guest) == _opponent->IsGuest() ? PlayerMatchResult::Victory
                                                                : PlayerMatchResult::Defeat;
}

void Match::OnMatchEnd() {
    Enter(MatchPhase::Finishing);
    Game::ReplayController().SaveMatch(*CurrentTimeRecord());
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add(ServerCmd::FinishPvpMatch, this, &Match::MatchFinished);
    server.Request(ServerCmd::FinishPvpMatch, protocol::Int64(_currentMatchId));
    server.Remove(ServerCmd::ReceivePvpFormationEvent, this, &Match::PvPOpponentFormationReceived);
    _lastMatchInfo->Result = GetMatchResult();
    // ClearAll drops _opponent, and this pointer keeps the team alive for whoever reads the last
    // match.
    _lastMatchInfo->Opponent = _opponent;
    ResetPlayersData();

    IWindows& windows = Game::Windows();
    windows.RemoveFromStack(MAIN_SCENE, {PrefabNames::TeamBuilder});
    if (Type() != MatchType::PvPTournament) return;
    windows.ClearStack(MAIN_SCENE);  // Only there: a profile may lie over this match's final statistics.
    windows.OpenInScene(MAIN_SCENE, PrefabNames::TournamentScheduleWindow);
}

// An answer of another kind counts as a finish without rewards: the user must get out of the match.
void Match::MatchFinished(const std::shared_ptr<vamra::MatchFinish>& finish) {
    // This removes the handlers of a technical end as well, so such an event can't end the match
    // again after its finish.
    ClearAllEvents();
    const vamra::MatchFinish& rewards =
        *(_lastMatchInfo->Rewards = finish ? finish : std::make_shared<vamra::MatchFinish>());
    if (!IsChampOrCLMatchType())
        PlayerTeam().UpdatePlayersAfterMatch(rewards.kickers_injuries(), rewards.kickers_cards());
    surroundings::TellCompetitions(*_lastMatchInfo);
    // While the statistics are still open the phase stays Finishing, with the rewards stored for
    // later.
    if (!_needToShowPvPMatchResult) return;
    surroundings::ShowWaiting(false);
    ShowPvPMatchResult();
}

void Match::ShowPvPMatchResult() {
    // The phase must be Result before the window opens, since OnCloseMatchRewards ignores a
    // closing in any other phase.
    Enter(MatchPhase::Result);
    surroundings::TakeSponsorPacks(*_lastMatchInfo);
    DisableMatchCamera();
    Game::Windows().Open(PrefabNames::MatchRewardsWindow, _lastMatchInfo);
}

void Match::OnCloseMatchRewards() {
    if (_phase != MatchPhase::Result) return;  // The window told of a win without a match.
    // If the match was noted with league 3 and the user is now in 4, the change is shown first,
    // and closing that window leads to OnCloseLeagueChange; with 3 and 3 it is called at once.
    if (Type() == MatchType::PvPLeague && _lastMatchInfo->MatchStateID != surroundings::League())
        Game::Windows().Open(PrefabNames::LeagueChangeWindow);
    else
        OnCloseLeagueChange();
}

void Match::OnCloseLeagueChange() {
    // Read before ClearAll sets _viewer to null; read afterwards, it would be false and the main
    // scene would never be loaded.
    const bool inMatchScene = static_cast<bool>(_viewer);
    ClearAll();
    if (inMatchScene) surroundings::LoadMainScene();
}

void Match::OnPvpTechWinEvent(const std::shared_ptr<vamra::MatchFinish>& finish) {
    Game::Windows().CloseWindows(false);
    EndTechnically(MatchResultType::TechWin, finish ? finish : std::make_shared<vamra::MatchFinish>());
}

void Match::AutoTechLoose() {
    if (_viewer) Game::Windows().CloseWindows(false);
    // No finish will settle the injuries of this match: the server's news of them must be heard.
    for (const PlayerPtr& player : PlayerTeam().TeamList())
        if (!player->IsInjuryValidated()) player->SetInjury(player->Injury(), Player::Validation::NotNeeded);
    EndTechnically(MatchResultType::TechLoss, std::make_shared<vamra::MatchFinish>());
}

void Match::EndTechnically(MatchResultType how, std::shared_ptr<vamra::MatchFinish> finish) {
    ClearAllEvents();
    // A generation still running would otherwise go on and add its time, or change the phase,
    // after the match has ended.
    Game::World().tasks.StopAll(this);
    Game::ReplayController().CancelReplayMatch();
    if (_viewer) {
        _viewer->SetPause(true);
        _viewer->OnMatchEnd();
    }
    surroundings::ShowWaiting(false);
    ResetPlayersData();
    PlayerTeam().UpdatePlayersAfterMatch(finish->kickers_injuries(), finish->kickers_cards());

    _lastMatchInfo->Rewards = std::move(finish);
    _lastMatchInfo->Opponent = _opponent;
    // The score plays no part: a technical win at 0:2 is still a victory.
    _lastMatchInfo->Result = how == MatchResultType::TechWin ? PlayerMatchResult::Victory : PlayerMatchResult::Defeat;
    _lastMatchInfo->ResultType = how;
    surroundings::TellCompetitions(*_lastMatchInfo);
    ShowPvPMatchResult();
    Game::Windows().RemoveFromStack(MAIN_SCENE, {PrefabNames::TeamBuilder});
}

void Match::OpenLastMatchPack() {
    const std::shared_ptr<vamra::MatchFinish> rewards = _lastMatchInfo->Rewards;
    if (!rewards || !rewards->has_shop_pack_reward()) return;
    const vamra::ShopPack pack = rewards->shop_pack_reward();
    // The pack was copied above and is removed before it is handed out, so a second call gives
    // nothing.
    rewards->clear_shop_pack_reward();
    Game::State().Team().AddFootballersOf(pack);
    Game::State().OnShopPackWon.Raise(pack);
}

void Match::ShowTechWin(std::shared_ptr<vamra::MatchFinish> finish) {
    _lastMatchInfo = std::make_shared<client::LastMatchInfo>();
    _lastMatchInfo->Type = MatchType::PvPTournament;
    _lastMatchInfo->ResultType = MatchResultType::TechWin;
    _lastMatchInfo->MatchStateStage = finish->tournament_stage();
    _lastMatchInfo->Rewards = std::move(finish);
    Game::Windows().OpenInTurn(PrefabNames::MatchRewardsWindow, _lastMatchInfo);
    OpenLastMatchPack();
}

void Match::ResetPlayersData() {
    for (const PlayerPtr& player : PlayerTeam().TeamList()) player->RedCards = player->YellowCards = 0;
}

void Match::ClearAllEvents() { Game::ServerEventSystem().Remove(this); }

void Match::ClearAll() {
    ClearAllEvents();
    Game::World().tasks.StopAll(this);
    Game::State().MatchStatus() = {};
    Game::ReplayController().CancelReplayMatch();
    Enter(MatchPhase::Idle);
    _restoring = RestoreType::None;
    _currentMatchId = _matchStartTime = _seed = 0;
    _needToShowPvPMatchResult = _needSendStartRequestInRestore = _needWaitOpponentViewRequestInRestore = false;
    // In a replay the opponent was built on *_replayTeam, so it is released before that team.
    _opponent = nullptr;
    _replayTeam = nullptr;
    _viewer = nullptr;  // Each match has a scene of its own.
    _matchOrder.reset();
    ClearTimes();
    _changedPlayers.clear();
    _earlyReady = nullptr;
}

}  // namespace client
