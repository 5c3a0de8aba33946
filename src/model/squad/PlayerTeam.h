#pragma once

#include "model/BadgeCounts.h"
#include "model/squad/BaseTeam.h"

#include <map>

namespace client {

// What championship and champions league have of their own: the team plays with these while their match is current,
// and tells them who comes and goes.
class CompetitionSquad {
public:
    virtual PlayerList& Players() = 0;
    virtual FormationPtr Lineup() = 0;   // nullptr while there is none.
    virtual bool IsPlaying() const = 0;  // Registered, or in the season.

protected:
    virtual ~CompetitionSquad() = default;
};

// The player's own team: his footballers, his two lineups and his kit, with every request that changes them and all
// that the server tells about them. What they cost is taken by the game's state before the team hears of it.
class PlayerTeam : public BaseTeam {
public:
    explicit PlayerTeam(const std::shared_ptr<vamra::DetailedProfile>& profile);  // The only one that listens.
    explicit PlayerTeam(const std::shared_ptr<vamra::Team>& recorded);            // For showing a replay.
    PlayerTeam(const PlayerTeam& source);                                         // For recording one.

    // By the two competitions at each login; it must be a Target as well.
    void SetCompetitionSquad(MatchType type, CompetitionSquad* squad) { _competitions[type] = squad; }

    const PlayerList& TeamList() const override;  // The competition's during its match.
    const PlayerList& OwnList() const { return _teamList; }
    int PlayersCount() const { return static_cast<int>(_teamList.size()); }
    int GKCount() const;
    int GetAvailableTrainingPlayersCount() const;  // Who has a training or a master class to collect.
    BadgeCounts UpdateAvailableTrainingPlayersCount() const { return {GetAvailableTrainingPlayersCount(), 0, {}}; }
    int64_t MedkitsUpdateTimeLeft() const;
    int GetSkillWithPlayer(const PlayerPtr& player) const;  // What the best eleven would gain with him.

    void AddPlayer(PlayerPtr player) override;
    void AddNewPlayer(PlayerPtr player);                 // With the badge of a newcomer.
    void AddFootballersOf(const vamra::ShopPack& pack);  // Those that the squad doesn't have yet, as newcomers.
    void RemovePlayer(PlayerPtr player) override;
    void UpdateTeam(KickerPtr kicker);  // A new record of one who is there, or one more footballer.

    const FormationPtr& TeamBuilderFormation() const { return _teamBuilderFormation; }
    const FormationPtr& BeforeMatchFormation() const { return _beforeMatchFormation; }
    void SetTeamBuilderFormation(FormationPtr formation);  // Both give it their key.
    void SetBeforeMatchFormation(FormationPtr formation);
    FormationPtr GetFormation(vamra::FormationSource source) const;  // nullptr for a competition's.

    void PrepareForTime(engine::TimeNumber time) override;
    void UpdatePlayersAfterMatch(const google::protobuf::RepeatedPtrField<vamra::InjuryKicker>& injuries,
                                 const google::protobuf::RepeatedPtrField<vamra::KickerCards>& cards);
    void UpdateKickerCards(const google::protobuf::RepeatedPtrField<vamra::KickerCards>& cards);

    // Requests; false: nothing was sent, so no answer will come. The team changes when the answer comes, but for
    // lineups, the kit and skill points.
    bool GenerateTeam(std::string_view name, int countryId);
    bool PurchaseNickname(std::string_view name, int countryId);  // An empty name and a negative country stay.
    bool SellPlayer(const Player& player);
    bool TrainPlayer(const Player& player);  // Also while the answer about others is on its way.
    bool IsTrainingAsked(const Player& player) const {
        return _trainingFees.contains(player.PlayerId()) || player.IsTrainingEnding();
    }
    int64_t TrainingFeesDue() const;  // Of those who have been asked for; the server has not taken them yet.
    bool BoostTrainPlayer(const Player& player);
    bool UpdatePlayerSkills(const Player& player);
    bool StartMasterClassPlayer(const Player& player, vamra::MasterClassType type);
    bool BoostMasterClassPlayer(const Player& player);
    bool RequestMasterClassResult(const Player& player);
    bool CompleteMasterClassPlayer(const Player& player, PerkLevel perk = {engine::Perk::NONE, 0},
                                   vamra::Position combination = vamra::UNDEFINED_POSITION);
    bool HealPlayer(const Player& player);
    bool ChangePlayerNumber(int id, int number);
    bool UpdateTshirt(const vamra::Tshirt& kit);
    void SetTshirt(const vamra::Tshirt& kit);  // One that the server has chosen: nothing is sent.
    // Takes copies of those given. Does nothing while a competition's own lineup is in use.
    bool SaveFormations(const Formation* beforeMatch, const Formation* teamBuilder);
    static bool UpdateFormation(std::span<const FormationPtr> formations);

private:
    CompetitionSquad* CurrentCompetition() const;
    PlayerPtr Named(int id, const char* listener) const;
    void SquadChanged();
    void SetTeamData();

    void Listen();
    void OnTeamGenerated(const std::shared_ptr<vamra::InitialTeam>& team);
    void OnRenamed();
    void OnSold(const vamra::SellKickerResponse& sale);
    void OnTraining(const vamra::TrainKickerResult& result);
    void OnLevelChanged(const std::shared_ptr<vamra::TrainingCompleteResult>& result);
    void OnKickerUpdated(const KickerPtr& kicker);
    void OnStartMC(const vamra::MasterClassStartResponse& start);
    void OnMcFinished(const vamra::MasterClassTimeEndResult& end);
    void OnMcResult(const vamra::MasterClassResult& result);
    void OnMcComplete(const KickerPtr& kicker);
    void OnInjuryStatusUpdate(const vamra::InjuryKicker& news);
    void OnHealInjury(const vamra::HealInjuryResponse& heal);
    void OnMedkitRefill(const vamra::MedkitRefill& refill);
    void OnCardsUpdated(const vamra::CardsUpdated& cards);
    void OnNumbersChanged(const vamra::ChangeKickerNumberResponse& numbers);

    FormationPtr _teamBuilderFormation, _beforeMatchFormation;
    std::map<MatchType, Weak<CompetitionSquad>> _competitions;
    std::map<int, int64_t> _trainingFees;  // By the footballer's id, until the answer.
    std::string _newTeamName;              // These two wait for the server's consent.
    int _newCountryId = -1;
};

}  // namespace client
