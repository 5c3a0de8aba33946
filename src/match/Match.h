#pragma once

#include "base/Event.h"
#include "engine/core/GameEvents.h"
#include "match/LastMatchInfo.h"
#include "match/MatchPhase.h"
#include "match/MatchTimes.h"
#include "match/MatchViewer.h"
#include "model/IMatchFlow.h"
#include "platform/scene/Tasks.h"

#include <optional>
#include <string>
#include <vector>

namespace client {

class Player;
class PlayerTeam;
struct Bonuses;
struct MatchForReplay;

// Leads every match of every competition, a restored one and a replay too: each step of a time is a request and an
// event of the server, and the time itself is generated here, from exactly the lineups and the seed that the server
// holds. So whoever asks the server later generates the same time again. No wait lasts for ever.
class Match : public Target, public MatchTimes, public IMatchFlow {
public:
    Match();
    ~Match() override;

    // False, and nothing has changed, while the last order is unanswered or a match is being played.
    bool CreateMatch(int64_t opponentId, MatchType type) override;
    void CreateChampionshipPreSeasonMatch();  // These two only make the team play with that competition's squad.
    void CreateChampionsLeaguePreSeasonMatch();
    void FindBots();
    void LeaveBotMatch();
    std::string RestoreMatch(const std::shared_ptr<vamra::MatchRestore>& restore);  // Gives the scene to load.
    bool LoadReplay(std::shared_ptr<const MatchForReplay> replay);                  // If true, load the viewer's scene.
    void ClearAll() override;

    // The lineup builder's. Before the first time it loads the viewer's scene when StartPvpTime is answered.
    void StartPvPTime();
    void AutoTechLoose();

    // The viewer's.
    void OnViewerReadyToGenerate(IMatchViewer& viewer);
    void OnViewerReadyToShowMatch();
    void ShowMatchStatistics();
    void OnViewerTimeEnded();

    // The result windows'.
    void OnCloseMatchStatistic();
    void OnCloseMatchRewards();
    void OnCloseLeagueChange();
    void OpenLastMatchPack() override;
    void ShowTechWin(std::shared_ptr<vamra::MatchFinish> finish) override;

    Event<> UpdateMatchStatistics;  // The statistics window may count down and be closed.
    Event<> OnLastTimeEnded;        // For the tutorial.

    MatchPhase Phase() const { return _phase; }
    RestoreType Restoring() const { return _restoring; }
    bool NeedSendStartRequestInRestore() const { return _needSendStartRequestInRestore; }  // The time has not begun.
    MatchType Type() const;
    void SetType(MatchType type);  // Any but None begins a new LastMatchInfo.
    bool IsPvPMatchType() const;
    bool IsChampOrCLMatchType() const;
    bool IsReplayMatch() const { return _replayTeam != nullptr; }
    int64_t CurrentMatchId() const { return _currentMatchId; }  // 0 when idle, -1 in a replay.
    void SetCurrentMatchId(int64_t id) override { _currentMatchId = id; }
    const std::shared_ptr<client::LastMatchInfo>& LastMatchInfo() const { return _lastMatchInfo; }
    std::string ToString() const;

    client::PlayerTeam& PlayerTeam() const;  // In a replay the recorded one.
    const std::shared_ptr<client::OpponentTeam>& OpponentTeam() const { return _opponent; }
    bool HasOpponent() const override { return _opponent != nullptr; }
    bool OpponentReady() const;

    const std::optional<engine::MatchOrder>& MatchOrder() const { return _matchOrder; }  // Of the last time.
    int64_t Seed() const { return _seed; }
    bool IsAutobalancedMatch() const;  // Otherwise the newcomer is let win.
    bool IsMatchNeedReplay() const;
    PlayerMatchResult GetMatchResult() const;

    int64_t MatchStartTime() const { return _matchStartTime; }  // The next deadline, by the server's clock.
    int64_t TimeoutBeforeNextTime() const;                      // Seconds, both.
    int64_t TimeInStatsScreen() const;
    int64_t TimeToCloseMatchStatistics() const;

    const Weak<IMatchViewer>& Viewer() const { return _viewer; }
    bool Pause() const { return !_viewer || _viewer->Pause(); }
    void SetPause(bool pause);
    int CurrentCountFrameInMatch() const { return _viewer ? _viewer->CurrentCountFrames() : -1; }
    const Frame3d* GetFrame(int frame) const { return _viewer ? _viewer->GetFrame(frame) : nullptr; }
    void RewindOn(int frame, bool resume);
    void DisableMatchCamera();

private:
    // The handshake: Match.cpp
    bool HasKickedOff() const;
    void Enter(MatchPhase phase);
    double SecondsToWaitForNews() const;
    Task GiveUpAfter(double seconds);
    void PvpOpponentReceived(const std::shared_ptr<vamra::PvPTimeOrder>& order);
    void SetTeams(const std::shared_ptr<vamra::Team>& first, const std::shared_ptr<vamra::Team>& second);
    void SendLineups(engine::TimeNumber time);
    void AwaitOpponent();
    void PvPOpponentReady(const std::shared_ptr<vamra::PvPTimeInfo>& ready);
    void PvPOpponentFormationReceived(const std::shared_ptr<vamra::PvPTimeInfo>& info);
    void AwaitView();
    void StartViewTime();
    void OnPvpPrepareTeam(const std::shared_ptr<common::Timestamp>& nextTime);
    void UpdateFormations();

    // Generating: MatchGenerating.cpp
    void GenerateTime(engine::TimeNumber time);
    void Run(Task generating);
    Task GenerateAndShow(engine::TimeNumber time);
    Task Generate(engine::TimeNumber time, const Bonuses* stored, std::optional<engine::Scores> scores = {});
    void GenerateMatchOrder(engine::TimeNumber time, const Bonuses* stored);

    // Restore and replay: MatchRestore.cpp
    std::string RestoreToBeforeMatchBuilder(const std::shared_ptr<vamra::MatchRestore>& restore);
    void RestoreTo(RestoreType point, const std::shared_ptr<vamra::MatchRestore>& restore);
    Task GenerateRestoredTimes(std::shared_ptr<vamra::MatchRestore> restore);
    void TakeOwnLineup(const std::shared_ptr<vamra::Formation>& lineup);
    Task GenerateReplay(std::shared_ptr<const MatchForReplay> replay);
    Task ShowAllTimes();
    void ResumeTime(const vamra::TimeState& state);
    void ResumeBreak(const std::shared_ptr<vamra::MatchRestore>& restore);
    void SendRestoredView();

    // The end: MatchEnd.cpp
    void OnMatchEnd();
    void MatchFinished(const std::shared_ptr<vamra::MatchFinish>& finish);
    void OnPvpTechWinEvent(const std::shared_ptr<vamra::MatchFinish>& finish);
    void EndTechnically(MatchResultType how, std::shared_ptr<vamra::MatchFinish> finish);
    void ShowPvPMatchResult();
    void ResetPlayersData();
    void ClearAllEvents();

    MatchPhase _phase = MatchPhase::Idle;
    Tasks::Id _patience;  // The time limit of this phase.
    RestoreType _restoring = RestoreType::None;
    int64_t _currentMatchId = 0, _matchStartTime = 0, _seed = 0;
    float _injuryCoef = 1;                   // A restore doesn't tell it.
    bool _needToShowPvPMatchResult = false;  // The statistics were closed before the finish came.
    bool _needWaitOpponentViewRequestInRestore = false, _needSendStartRequestInRestore = false;

    std::shared_ptr<client::LastMatchInfo> _lastMatchInfo;
    std::shared_ptr<client::OpponentTeam> _opponent;
    std::unique_ptr<client::PlayerTeam> _replayTeam;
    Weak<IMatchViewer> _viewer;
    std::optional<engine::MatchOrder> _matchOrder;
    std::vector<std::shared_ptr<Player>> _changedPlayers;  // The user's, hurt or sent off in the current time.
    std::shared_ptr<vamra::PvPTimeInfo> _earlyReady;       // It came while the times before were generated again.
};

}  // namespace client
