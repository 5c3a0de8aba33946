#pragma once

#include "engine/units/Footballer.h"
#include "model/MatchType.h"

#include <team.pb.h>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace client {

class Formation;

enum class AgeColor { Veteran, Middle, Young };
enum class CanBeOnFieldProblem { None, Injury, Disqualification, RedCard, Substitution };

using KickerPtr = std::shared_ptr<vamra::Kicker>;
using PerkLevel = engine::Pair<engine::Perk, int>;

// A footballer, the same object for squad, lineups, screens and the match engine. He reads and writes the server's
// record of him in place; a new record replaces the old one, and he stays who he is. Times are seconds left.
class Player : public engine::Footballer {
public:
    explicit Player(KickerPtr kicker);
    Player(const Player&) = delete;

    void UpdateFromKicker(KickerPtr kicker);
    vamra::Kicker& Kicker() const { return *_kicker; }
    const KickerPtr& SharedKicker() const { return _kicker; }

    int Number() const override { return _kicker->number(); }
    void SetNumber(int number) override { _kicker->set_number(number); }
    engine::Positions Position() const override { return static_cast<engine::Positions>(_kicker->position()); }
    engine::Positions CombinationPosition() const override;
    void SetTeamType(engine::TeamType teamType) override;  // Guests get negative ids in the engine.

    int PlayerId() const { return _kicker->id(); }
    int CountryId() const { return _kicker->country_id(); }
    int Level() const { return _kicker->level(); }
    int Talent() const { return _kicker->talent(); }
    int RarityId() const { return _kicker->rarity(); }
    int Age() const { return _kicker->age(); }
    bool IsGoalkeeper() const { return _kicker->position() == vamra::GK; }
    bool IsNaturalOn(int position) const;  // His own or his second one.

    const std::string& FirstName() const;  // In the language of the game.
    const std::string& LastName() const;
    std::string FullName() const { return FirstName() + " " + LastName(); }
    const std::string& FirstNameEng() const { return _kicker->first_name_en(); }
    const std::string& LastNameEng() const { return _kicker->last_name_en(); }

    int GetSkill(engine::Skill skill) const;
    int GetBaseSkill(engine::Skill skill) const;
    int GetExtraSkill(engine::Skill skill) const;
    void SetSkill(engine::Skill skill, int value);
    int PerksCount() const { return _kicker->perks_size(); }
    int MaxPerksCount() const;
    std::optional<PerkLevel> GetPerk(engine::Perk perk) const;

    int Strength() const;  // His level and the two additions, less the penalty.
    int AdditionalLevelForRarity() const;
    int AdditionalLevelForPerk() const;
    int StrengthPenalty() const;
    int MaxLevelCurrent() const;
    bool IsMaxLevelCurrent() const { return Level() >= MaxLevelCurrent(); }
    AgeColor AgeState() const;
    bool IsRetired() const { return AgeState() == AgeColor::Veteran; }

    // Idle, training, then complete until his skill points are spent.
    void StartTraining(const vamra::TrainKickerResult& result);
    float TrainingTime() const;
    bool IsOnTraining() const { return TrainingTime() > 0; }
    bool IsTrainingEnding() const;  // Its time is over, and the news of what he has learned is on its way.
    bool IsTrainingComplete() const { return SkillPoints() > 0; }
    int SkillPoints() const { return _kicker->skill_points(); }
    void ResetSkillPoints() { _kicker->set_skill_points(0); }
    int64_t GetTrainCost() const;
    int64_t FinishTrainingCost() const;

    // None, running, complete, perhaps with perks to choose from, then none again with his new record.
    void StartMasterClassTraining(vamra::MasterClassType type, int64_t endDate);
    void FinishMasterClassTraining();
    void SetMasterClassResult(const vamra::MasterClassResult& result);
    void EndMasterClassTraining(KickerPtr kicker);
    bool IsMasterClassRewardPending() const { return _kicker->has_master_class(); }
    vamra::MasterClassType MasterClassType() const { return _kicker->master_class().masterclasstype(); }
    float MasterClassTime() const;
    bool IsOnMasterClass() const { return MasterClassTime() > 0; }
    bool IsMasterClassComplete() const { return IsMasterClassRewardPending() && MasterClassTime() < 0; }
    const std::vector<PerkLevel>& MasterClassPerks() const { return _masterClassPerks; }
    int64_t FinishMasterClassTrainCost() const;
    int GetAvailableMCs() const;  // How many of the four he could start and the club could pay now.

    // An injury of the running match is not validated until the server has confirmed it.
    enum class Validation { NotNeeded, Required };
    void SetInjury(vamra::InjuryType injury, Validation validation);
    void UpdateInjury(const vamra::InjuryKicker& news);
    void ValidateInjury(const vamra::InjuryKicker& news);
    bool IsInjuryValidated() const { return _isInjuryValidated; }
    vamra::InjuryType Injury() const { return _kicker->injury(); }
    bool IsInjured() const { return Injury() != vamra::NONE; }
    float InjuryTime() const;
    int64_t MedkitsForHeal() const;
    int64_t BoostersForHeal() const;  // For the medical kits that the club lacks.
    bool IsMedkitsHealAvailable() const;

    bool IsDisqualified(MatchType type) const;
    void SetDisqualificationFlag(int matchTypes) { _kicker->set_disqual(matchTypes); }

    // In the current match; with a lineup, he who was taken off may not come back.
    CanBeOnFieldProblem FieldProblem(const Formation* formation = nullptr) const;
    bool CanBeOnField(const Formation* formation = nullptr) const {
        return FieldProblem(formation) == CanBeOnFieldProblem::None;
    }

    int RedCards = 0, YellowCards = 0;  // Of the current match.

private:
    KickerPtr _kicker;
    bool _isInjuryValidated = true;
    std::vector<PerkLevel> _masterClassPerks;
};

using PlayerPtr = std::shared_ptr<Player>;

}  // namespace client
