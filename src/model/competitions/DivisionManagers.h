#pragma once

#include "app/InGameEvent.h"
#include "app/connection/ServerCmd.h"
#include "model/competitions/ChampionsLeagueDivision.h"
#include "model/competitions/ChampionshipDivision.h"
#include "model/competitions/Flows.h"
#include "model/squad/PlayerTeam.h"

namespace client {

// What championship and champions league do alike: keep the division in step with the server, tell when its deadline
// has passed, and lead to the lineup, the match and the reward.
class DivisionManager : public Target, public CompetitionSquad {
public:
    virtual IDivision& Division() = 0;

    // False: nothing was sent or opened, so there is nothing to wait for.
    // During the season the lineup is changed in front of the next opponent, for whom the server is asked first.
    bool OpenPreSeasonBuilder();
    bool SavePreSeasonFormation(const Formation& formation);  // Before the season that also registers.
    bool TryToWatchMatch();                                   // The game starts anew and finds the match under way.
    bool SendGetReward();

    // Rested copies of the footballers, who play this competition.
    const client::PlayerList& PlayerList() const { return _playerList; }
    void RenewPlayerList();
    const std::shared_ptr<vamra::ChampionshipOpponentInfo>& Opponent() const { return _opponent; }  // Once told.

    client::PlayerList& Players() override { return _playerList; }
    FormationPtr Lineup() override { return Division().Formation; }

protected:
    struct Kind {
        MatchType match;
        vamra::FormationSource formation;
        BuilderType preSeason, beforeMatch;
        InGameEvent timeEnd;
        ServerCmd get, getOpponent, reward, updateFormation, watch;
        const char* wrongDivision;  // For the log.
    };
    explicit DivisionManager(const Kind& kind);

    virtual FormationPtr FirstFormation() const = 0;  // What a new lineup is copied from.
    virtual bool Register() = 0;                      // With the division's lineup.
    virtual void OnTimeEnd() {}

    void AfterLogin(bool hasRecord);
    void AfterAnswer();
    void AfterNews(int64_t formerDeadline);
    void AddEndTimeTimer();
    bool StartMatch();
    void RegisterError(const SFSProtocolResponse& response);

    std::shared_ptr<vamra::ChampionshipOpponentInfo> _opponent;

private:
    void GetOpponentProfile();
    void GetManagerProfileCallback(const std::shared_ptr<vamra::ChampionshipOpponentInfo>& info);
    void WatchMatchReceived(const google::protobuf::BoolValue& canWatch);
    void OnEndTimeTimerTick();

    const Kind& _kind;
    client::PlayerList _playerList;
    MatchRequest _matchRequest;
    bool _isEndTimeTimerTicking = false;
};

class ChampionshipManager : public DivisionManager {
public:
    ChampionshipManager();
    void InitFromProfile(const std::shared_ptr<const vamra::Championship>& record);  // None: it is asked for.

    ChampionshipDivision& Division() override { return _championship; }
    bool IsPlaying() const override { return _championship.IsPlaying(); }
    bool GetChampionship();
    void SetChampionshipTimeId(int id) { _timeIndexForReg = id; }  // Without one the lineup doesn't register.
    bool StartChampionshipMatch() { return StartMatch(); }

private:
    FormationPtr FirstFormation() const override;
    bool Register() override;
    void OnTimeEnd() override;

    void Take(const std::shared_ptr<vamra::Championship>& record);
    void GetEvent(const std::shared_ptr<vamra::Championship>& record);
    void RegisterEvent(const std::shared_ptr<vamra::Championship>& record);
    void UpdateEvent(const std::shared_ptr<vamra::Championship>& record);
    void OnRewardResponse(const std::shared_ptr<vamra::ChampionshipReward>& reward);

    static const Kind KIND;
    ChampionshipDivision _championship;
    int _timeIndexForReg = -1;
};

class ChampionsLeagueManager : public DivisionManager {
public:
    ChampionsLeagueManager();
    void InitFromProfile(const vamra::ChampionsLeagueInfo* info);  // None: it is asked for.

    ChampionsLeagueDivision& Division() override { return _league; }
    bool IsPlaying() const override { return _league.IsPlaying(); }
    TournamentParticipantPair* GetPair(int id) const { return _league.GetPair(id); }
    bool StartChampionsLeagueMatch() { return StartMatch(); }

private:
    FormationPtr FirstFormation() const override;
    bool Register() override;

    void GetEvent(const std::shared_ptr<vamra::ChampionsLeague>& record);
    void RegisterEvent(const vamra::ChampionsLeagueInfo& info);
    void UpdateEvent(const std::shared_ptr<vamra::ChampionsLeague>& record);
    void OnRewardResponse(const vamra::ChampionsLeagueReward& reward);

    static const Kind KIND;
    ChampionsLeagueDivision _league;
};

}  // namespace client
