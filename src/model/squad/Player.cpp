/*
 * Answers questions about a footballer from the server's record and the parameter tables, and
 * writes news of training, master classes and injuries back into that record. The engine base
 * keeps skills and perks of its own, so a new record has to come in through UpdateFromKicker,
 * which refreshes them. Timers are worked out from end dates at each call, and -1 stands for one
 * that doesn't run. FieldProblem brings injury, cards, bans and substitutions together into one
 * verdict on whether he may play.
 */
#include "model/squad/Player.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "base/Log.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/squad/EngineRecords.h"
#include "model/squad/Formation.h"
#include "tables/Parameters.h"
#include "tables/Rows.h"

namespace client {

using engine::Skill;
using tables::Entry;

namespace {
// The engine adds skills up in the order in which it got them.
constexpr Skill GOALKEEPER_SKILLS[] = {Skill::ONE_ON_ONE, Skill::REACTION, Skill::GK_TECHNICAL, Skill::POSITIONING,
                                       Skill::ATHLETICISM};
constexpr Skill OUTFIELD_SKILLS[] = {Skill::TACKLING, Skill::PASSING, Skill::SHOOTING, Skill::TECHNICAL,
                                     Skill::ATHLETICISM};

const tables::PlayersProgress& Progress() { return Game::Parameters().PlayersProgress; }
const tables::GenerationOptions& Generation() { return Game::Parameters().PlayersGenerationParams.Options; }
float SecondsUntil(int64_t end) { return static_cast<float>(GetTimeToServerEndTime(end)); }
bool SpeaksRussian() { return Localization::Language() == Language::Russian; }
}  // namespace

Player::Player(KickerPtr kicker) { UpdateFromKicker(std::move(kicker)); }

// The record goes in first, since the position that picks the skill set and the skills themselves
// are read from it.
void Player::UpdateFromKicker(KickerPtr kicker) {
    _kicker = std::move(kicker);
    for (const Skill skill : IsGoalkeeper() ? GOALKEEPER_SKILLS : OUTFIELD_SKILLS) setSkill(skill, GetSkill(skill));
    SetPerks(PerksForGenerator(*_kicker));
}

engine::Positions Player::CombinationPosition() const { return static_cast<engine::Positions>(_kicker->combination()); }

// Worked out from the record's id, not the engine's current one: 42 is 42 at home and -42 as a
// guest, however often he changes sides.
void Player::SetTeamType(engine::TeamType teamType) {
    Footballer::SetTeamType(teamType);
    SetFootballerId(teamType == engine::TeamType::HOME ? PlayerId() : -PlayerId());
}

bool Player::IsNaturalOn(int position) const {
    return position == _kicker->position() || position == _kicker->combination();
}

const std::string& Player::FirstName() const { return SpeaksRussian() ? _kicker->first_name_ru() : FirstNameEng(); }
const std::string& Player::LastName() const { return SpeaksRussian() ? _kicker->last_name_ru() : LastNameEng(); }

int Player::GetSkill(Skill skill) const { return SkillFromProto(_kicker->skill(), skill); }
int Player::GetBaseSkill(Skill skill) const { return SkillFromProto(_kicker->base_skill(), skill); }
int Player::GetExtraSkill(Skill skill) const { return SkillFromProto(_kicker->extra_skill(), skill); }

// Both places are written: the engine plays with its own value, while GetSkill reads the record.
void Player::SetSkill(Skill skill, int value) {
    setSkill(skill, value);
    SkillToProto(*_kicker->mutable_skill(), skill, value);
}

int Player::MaxPerksCount() const { return Progress().GetMaxPerks(RarityId()); }

std::optional<PerkLevel> Player::GetPerk(engine::Perk perk) const {
    if (!ContainsPerk(perk)) return std::nullopt;
    return PerkLevel{perk, getPerkLevel(perk)};
}

int Player::Strength() const { return Progress().GetStrength(*_kicker); }
int Player::AdditionalLevelForRarity() const { return Entry(Progress().BonusForRarity, RarityId()); }

int Player::AdditionalLevelForPerk() const {
    int sum = 0;
    // Perk levels count from 1 and the table from 0, so level 3 takes entry 2.
    for (const PerkLevel& perk : Perks()) sum += Entry(Progress().BonusForPerkLevel, perk.Second - 1);
    return sum;
}

// Works backwards from the strength: level 20 with additions of 3 and 2 and a strength of 22 means
// a penalty of 3.
int Player::StrengthPenalty() const {
    return Level() + AdditionalLevelForRarity() + AdditionalLevelForPerk() - Strength();
}

int Player::MaxLevelCurrent() const { return Progress().GetMaxLevel(*_kicker, Game::ClubInfo().manager_level()); }

// Both limits belong to the older group: with limits of 30 and 34 he is Young at 29, Middle from
// 30 to 33 and Veteran from 34.
AgeColor Player::AgeState() const {
    if (Age() < Progress().Progress.StartRetirement) return AgeColor::Young;
    return Age() < Generation().OldestAge() ? AgeColor::Middle : AgeColor::Veteran;
}

// A result for another footballer is logged and dropped.
void Player::StartTraining(const vamra::TrainKickerResult& result) {
    if (result.id() != PlayerId()) return Log(LogLevel::Info, "StartTraining Kicker.Id != data.Id");
    _kicker->set_training_end_date(result.end_time());
}

// Unspent skill points mean that the training is over, whatever the end date says.
float Player::TrainingTime() const { return SkillPoints() != 0 ? -1 : SecondsUntil(_kicker->training_end_date()); }
bool Player::IsTrainingEnding() const {
    constexpr float LATEST_NEWS = -10;
    // True from 0 down to just above -10 seconds, so at -3 but not at -10. The skill points are
    // asked for as well, because with them TrainingTime gives -1, which lies inside this window.
    return TrainingTime() <= 0 && TrainingTime() > LATEST_NEWS && SkillPoints() == 0;
}
int64_t Player::GetTrainCost() const { return Progress().GetTrainCost(*_kicker); }
int64_t Player::FinishTrainingCost() const { return GameState::GetBoostCost(TrainingTime()); }

// Touching the master class creates it in the record, and its presence is what
// IsMasterClassRewardPending looks for.
void Player::StartMasterClassTraining(vamra::MasterClassType type, int64_t endDate) {
    _kicker->mutable_master_class()->set_masterclasstype(type);
    _kicker->mutable_master_class()->set_masterclassenddate(endDate);
}

void Player::FinishMasterClassTraining() {
    // Seconds where milliseconds belong: long past, however the clocks of client and server differ.
    if (IsMasterClassRewardPending()) _kicker->mutable_master_class()->set_masterclassenddate(GetTovikTime());
}

// A result without perks leaves the earlier choice standing; otherwise the new perks replace it.
void Player::SetMasterClassResult(const vamra::MasterClassResult& result) {
    if (result.perks().empty()) return;
    _masterClassPerks.clear();
    for (const vamra::Perk& perk : result.perks())
        _masterClassPerks.push_back({static_cast<engine::Perk>(perk.type()), perk.level()});
}

// The type has to be read before the update, which swaps the record that holds it. The perks to
// choose from go only after a perk training.
void Player::EndMasterClassTraining(KickerPtr kicker) {
    Log(LogLevel::Info, "EndMasterClassTraining(vamra.Kicker parm) with Player " + LastName());
    if (MasterClassType() == vamra::PERK_TRAINING) _masterClassPerks.clear();
    UpdateFromKicker(std::move(kicker));
}

float Player::MasterClassTime() const {
    return IsMasterClassRewardPending() ? SecondsUntil(_kicker->master_class().masterclassenddate()) : -1;
}

int64_t Player::FinishMasterClassTrainCost() const { return GameState::GetBoostCost(MasterClassTime()); }

int Player::GetAvailableMCs() const {
    if (IsOnMasterClass()) return 0;
    return Game::Parameters().MasterClassParameters.GetAvailableMCsForPlayer(*_kicker, Game::State().ClubView());
}

// The time stays 0 until news from the server brings one.
void Player::SetInjury(vamra::InjuryType injury, Validation validation) {
    _kicker->set_injury(injury);
    _kicker->set_injury_update_time(0);
    _isInjuryValidated = validation == Validation::NotNeeded;
}

// Being healed needs no confirmation. If he is still injured, the flag stays as it was, and only
// ValidateInjury sets it.
void Player::UpdateInjury(const vamra::InjuryKicker& news) {
    _kicker->set_injury(news.injury());
    _kicker->set_injury_update_time(news.injury_update_time());
    if (!IsInjured()) _isInjuryValidated = true;
}

void Player::ValidateInjury(const vamra::InjuryKicker& news) {
    UpdateInjury(news);
    _isInjuryValidated = true;
}

float Player::InjuryTime() const { return IsInjured() ? SecondsUntil(_kicker->injury_update_time()) : -1; }

int64_t Player::MedkitsForHeal() const {
    return Game::Parameters().MedKitParams.GetMedkitsForHeal(Strength(), InjuryTime());
}

// With 5 kits needed and 3 in the club, boosters are counted for 2; with enough kits the answer is
// 0.
int64_t Player::BoostersForHeal() const {
    const int64_t missing = MedkitsForHeal() - Game::State().GetResourceCount(vamra::MEDKIT);
    if (missing <= 0) return 0;
    return GetCountBooster(vamra::MEDKIT, missing);
}

bool Player::IsMedkitsHealAvailable() const {
    return Game::State().GetResourceCount(vamra::MEDKIT) >= MedkitsForHeal();
}

// Every bit of the type must be set in the record: type 6 against a ban of 4 gives 4, not 6, so he
// may play. Type 0 is ruled out first, since (x & 0) == 0 would ban everybody.
bool Player::IsDisqualified(MatchType type) const {
    const int bits = static_cast<int>(type);
    return bits != 0 && (_kicker->disqual() & bits) == bits;
}

// The first problem found is the one reported, so a footballer who was taken off shows
// Substitution even when he is injured too.
CanBeOnFieldProblem Player::FieldProblem(const Formation* formation) const {
    using enum CanBeOnFieldProblem;
    if (formation)
        for (const vamra::Substitution& made : formation->Substitutions())
            if (made.who_id() == PlayerId()) return Substitution;
    // A heavy injury bars him as long as it is in the record, a light one only while time is left
    // on it.
    if (_kicker->injury() == vamra::HEAVY || (_kicker->injury() == vamra::LIGHT && InjuryTime() > 0)) return Injury;
    if (RedCards > 0) return RedCard;
    return IsDisqualified(Game::State().MatchStatus().Type) ? Disqualification : None;
}

}  // namespace client
