/*
 * Runs two separate clocks for each footballer, one for training and one for a master class.
 * Training goes from Train to EndTraining, by waiting or by BoostTraining, and leaves skill points
 * that must be spent before the next one. A master class goes from StartMasterClass to
 * EndMasterClass, by waiting or by BoostMasterClass, and changes him only when CompleteMasterClass
 * takes the player's choice. All of this state is kept on the Kicker: an end date of 0 means that
 * the clock is not running.
 */
#include "server/Features.h"
#include "server/economy/Buildings.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "server/matches/Matches.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"

#include <numeric>

// How footballers grow: trainings with their skill points, and the four master classes.
// Paying to end a wait that has just ended by itself is no fault of the player's: it succeeds and costs nothing.
namespace server {

using namespace vamra;

namespace {
// LearnPerk relies on this being three when it looks for the middle card.
constexpr size_t PERKS_OFFERED = 3;

TrainKickerResult Train(Request& request, const Int32Value& id) {
    const tables::PlayersProgress& progress = request.tables.PlayersProgress;
    Kicker& kicker = request.Footballer(id.value());
    // Points left over mean that the last training is not used up. EndTraining sets the points
    // instead of adding to them, so they would be lost.
    if (kicker.skill_points() > 0) throw Refusal(FREE_SKILL_POINTS, "he has skill points to spend first");
    if (kicker.training_end_date() != 0) throw Refusal(KICKER_ALREADY_IN_TRAINING, "he trains already");
    if (kicker.level() >= progress.GetMaxLevel(kicker, request.info.manager_level()))
        throw Refusal(KICKER_MAX_LEVEL_REACHED, "he can learn no more");

    TrainKickerResult answer;
    *answer.mutable_resource_update() = Change(request, XP, -progress.GetTrainCost(kicker));
    // The time follows from the level he has now, before the training raises it.
    kicker.set_training_end_date(request.now +
                                 1000 * request.tables.ServerRules.Footballers.GetTrainingSeconds(kicker.level()));
    answer.set_id(kicker.id());
    answer.set_level(kicker.level());
    answer.set_end_time(kicker.training_end_date());
    Count(request, tables::Action::Training);
    return answer;
}

// Shared by the paid and the natural end. The end date is cleared first, so the footballer sent
// with the news is already out of training.
void EndTraining(Request& request, Kicker& kicker) {
    kicker.set_training_end_date(0);
    kicker.set_level(kicker.level() + 1);
    kicker.set_skill_points(request.tables.ServerRules.Footballers.SkillPoints);
    TrainingCompleteResult news;
    *news.mutable_kicker() = kicker;
    request.Push("kicker_lvl_change_event", news);
}

ResourceUpdateList BoostTraining(Request& request, const Int32Value& id) {
    Kicker& kicker = request.Footballer(id.value());
    ResourceUpdateList paid;
    // Points to spend show that the training has ended by itself, so the list goes back empty and
    // nothing is charged.
    if (kicker.skill_points() > 0) return paid;
    if (kicker.training_end_date() == 0) throw Refusal(KICKER_TRAINING_NOT_IN_PROGRESS, "he does not train");
    RequireNoMatch(request);
    *paid.add_resource_updates() = PayToSkip(request, kicker.training_end_date());
    // Comes after the payment, because it clears the end date from which the price is worked out.
    EndTraining(request, kicker);
    return paid;
}

// Raises the total skill and the base skill by the same points, so the gap between the two stays
// as it was.
void AddSkillPoints(Kicker& kicker, const Skills& points, int maxSkill) {
    Skills now = SkillsOf(kicker.skill(), kicker.position()), base = SkillsOf(kicker.base_skill(), kicker.position());
    const Skills extra = SkillsOf(kicker.extra_skill(), kicker.position());
    for (size_t i = 0; i < points.size(); ++i) {
        // With a maximum of 100, a bonus of 5 and a base of 98, 7 points fit and 8 are refused. A
        // skill that gets no points is not tested, so one that is over the limit does not block
        // the others.
        if (points[i] > 0 && base[i] + points[i] > maxSkill + extra[i]) throw Refusal(BAD_REQUEST, "the skill is full");
        now[i] += points[i];
        base[i] += points[i];
    }
    SetSkills(*kicker.mutable_skill(), kicker.position(), now);
    SetSkills(*kicker.mutable_base_skill(), kicker.position(), base);
}

Kicker SpendSkillPoints(Request& request, const UpdateKickerSkill& wish) {
    RequireNoMatch(request);
    Kicker& kicker = request.Footballer(wish.kicker_id());
    const Skills now = SkillsOf(kicker.skill(), kicker.position());
    // The wish holds the skills as they should become, not the steps: 43 wanted with 40 now costs
    // 3 points.
    Skills points = SkillsOf(wish.skill(), kicker.position());
    for (size_t i = 0; i < points.size(); ++i) {
        if (points[i] < now[i]) throw Refusal(BAD_REQUEST, "a skill cannot be unlearned");
        points[i] -= now[i];
    }
    // Summed in 64 bits, since the client's numbers may be large enough for five of them to
    // overflow an int.
    const int64_t spent = std::accumulate(points.begin(), points.end(), int64_t{0});
    if (spent > kicker.skill_points()) throw Refusal(NOT_ENOUGH_SKILL_POINTS, "more points than he has");
    kicker.set_skill_points(kicker.skill_points() - static_cast<int>(spent));
    AddSkillPoints(kicker, points, request.tables.PlayersProgress.MaxSkill);
    return kicker;
}

int BonusFor(const Request& request, MasterClassType type) {
    return BuildingBonus(request, tables::GetBuildingBonusTypeForMC(type));
}

// For a status other than Available. The building is asked about first, as it can block each type;
// what is left at the end concerns the second position.
int WhyNot(tables::McAvailabilityStatus status, MasterClassType type) {
    if (status == tables::McAvailabilityStatus::BlockedByBuilding) return NOT_ENOUGH_BUILDING_LEVEL;
    if (type == PERK_TRAINING) return REACHED_MAX_PERKS_CNT;
    if (type == TALENT_TRAINING) return REACHED_MAX_TALENT;
    if (type == RARITY_TRAINING) return REACHED_MAX_RARITY;
    return status == tables::McAvailabilityStatus::TotalMax ? ALREADY_HAS_COMBINATION : NOT_ALLOWED_COMBINATION;
}

MasterClassStartResponse StartMasterClass(Request& request, const MasterClassStartRequest& start) {
    const tables::MasterClassParameters& classes = request.tables.MasterClassParameters;
    const MasterClassType type = start.type();
    Kicker& kicker = request.Footballer(start.kicker_id());
    if (!classes.GetTrainingParams(type)) throw Refusal(BAD_REQUEST, "no such master class");
    // True also for a class that is over but not completed, so he must take its result before he
    // starts another.
    if (kicker.has_master_class()) throw Refusal(KICKER_ALREADY_IN_TRAINING, "he is in a master class");
    const auto status = classes.GetMcAvailabilityStatus(type, kicker, BonusFor(request, type));
    if (status != tables::McAvailabilityStatus::Available) throw Refusal(WhyNot(status, type), "not open to him");

    MasterClassStartResponse answer;
    // A new rarity is paid for in the contracts that belong to the one he has now, the other
    // classes in pro points.
    const ResourceType fee =
        type == RARITY_TRAINING ? classes.GetRarityParams(kicker.rarity())->ContractResourceType : PRO_POINTS;
    *answer.mutable_resource_update() = Change(request, fee, -classes.GetTrainPrice(type, kicker));
    answer.set_type(type);
    answer.set_kicker_id(kicker.id());
    answer.set_end_time(request.now + 1000 * classes.GetTrainTime(type, kicker));
    kicker.mutable_master_class()->set_masterclasstype(type);
    // Takes the time from the answer, so the client and the record hold the same end.
    kicker.mutable_master_class()->set_masterclassenddate(answer.end_time());
    Count(request, tables::Action::MasterClass);
    return answer;
}

// A master class that is over, and was announced so, has no end date.
bool IsInClass(const Kicker& kicker) { return kicker.master_class().masterclassenddate() != 0; }

// Clears the date but keeps the master class and its type. That is the state in which Graduate
// lets him through, and it also keeps EndWhatIsDue from announcing the end twice.
void EndMasterClass(Request& request, Kicker& kicker) {
    kicker.mutable_master_class()->set_masterclassenddate(0);
    MasterClassTimeEndResult news;
    news.set_kicker_id(kicker.id());
    request.Push("mc_finished_event", news);
}

// Lets through everybody with a master class, whether it is running or over. Graduate narrows this
// to those that are over.
Kicker& Pupil(Request& request, int id) {
    Kicker& kicker = request.Footballer(id);
    if (!kicker.has_master_class()) throw Refusal(NOT_MASTER_CLASS_FOR_COMPLETION, "he is in no master class");
    return kicker;
}

Kicker& Graduate(Request& request, int id) {
    Kicker& kicker = Pupil(request, id);
    if (IsInClass(kicker)) throw Refusal(NOT_YET_FINISHED_MASTER_CLASS, "his master class is not over");
    return kicker;
}

ResourceUpdateList BoostMasterClass(Request& request, const Int32Value& id) {
    Kicker& kicker = Pupil(request, id.value());
    ResourceUpdateList paid;
    // Already over: nothing is left to pay for, and the end has been announced.
    if (!IsInClass(kicker)) return paid;
    *paid.add_resource_updates() = PayToSkip(request, kicker.master_class().masterclassenddate());
    EndMasterClass(request, kicker);
    return paid;
}

// New perks while he has room for one, and the next levels of his own. They follow from who he is and what he has
// learned, so that asking again or restarting brings no others.
std::vector<Perk> PerksOffered(const Request& request, const Kicker& kicker) {
    const tables::PlayersProgress& progress = request.tables.PlayersProgress;
    // Room matters for new perks only; his own can rise even when he has as many as his rarity
    // allows.
    const bool hasRoom = kicker.perks_size() < progress.GetMaxPerks(kicker.rarity());
    std::vector<Perk> possible;
    int learned = 0;
    for (const PerkType type : PerksFor(kicker.position())) {
        const auto own = std::ranges::find(kicker.perks(), type, &Perk::type);
        const int level = own == kicker.perks().end() ? 0 : own->level();
        learned += level;
        // Without room, a perk at level 0 is skipped and one at level 2 is offered at level 3, as
        // long as the tables allow that level.
        if (level == 0 ? !hasRoom : level >= progress.Limits.MaxPerkLevel) continue;
        possible.emplace_back().set_type(type);
        possible.back().set_level(level + 1);
    }
    // The seed includes the levels learned so far, so the offers stay the same until he learns a
    // perk and are drawn anew after that. ShowResult and LearnPerk count on getting the same list.
    FixedDice dice(request.club.create_date(), kicker.id(), learned);
    const int count = static_cast<int>(possible.size());
    // A full shuffle: each place swaps with itself or a later one. With four perks, place 0 draws
    // from 0 to 3 and place 3 has just itself.
    for (int i = 0; i < count; ++i) std::swap(possible[i], possible[dice.Between(i, count - 1)]);
    // May leave fewer than three, or none, when little is left to learn.
    possible.resize(std::min(possible.size(), PERKS_OFFERED));
    return possible;
}

// Changes nothing, so the client may ask again before it completes the class.
MasterClassResult ShowResult(Request& request, const Int32Value& id) {
    const Kicker& kicker = Graduate(request, id.value());
    MasterClassResult result;
    result.set_kicker_id(kicker.id());
    result.set_type(kicker.master_class().masterclasstype());
    if (result.type() == PERK_TRAINING)
        for (const Perk& perk : PerksOffered(request, kicker)) *result.add_perks() = perk;
    return result;
}

// The client lays the offers out as cards. The club's base opens the middle one first, then the others from the left.
void LearnPerk(Request& request, Kicker& kicker, const Perk& chosen) {
    std::vector<Perk> open = PerksOffered(request, kicker);
    // Cards A, B, C become B, A, C. A bonus of 1 then opens B, a bonus of 2 opens B and A, and 3
    // opens them all. With fewer than three cards there is no middle, and they open from the left.
    if (open.size() == PERKS_OFFERED) std::swap(open[0], open[1]);
    // At least one card opens even without a bonus, but never more than there are.
    open.resize(std::min<size_t>(open.size(), std::max(BonusFor(request, PERK_TRAINING), 1)));
    // Compares the whole perk, so a level other than the one on offer is refused too.
    if (std::ranges::none_of(open, [&](const Perk& perk) { return protocol::Equal(perk, chosen); }))
        throw Refusal(BAD_REQUEST, "this perk is not on offer");
    auto& perks = *kicker.mutable_perks();
    // A perk he has is overwritten by its next level; a new one is added at the end.
    const auto own = std::ranges::find(perks, chosen.type(), &Perk::type);
    (own == perks.end() ? *perks.Add() : *own) = chosen;
}

void LearnPosition(Request& request, Kicker& kicker, Position chosen) {
    // The building's bonus at completion decides how far he may go, not the one at the start.
    const auto& open =
        request.tables.PlayersProgress.GetPossibleCombinations(kicker.position(), BonusFor(request, POSITION_TRAINING));
    if (!std::ranges::count(open, chosen)) throw Refusal(NOT_ALLOWED_COMBINATION, "too far from his own position");
    // Replaces an earlier second position, since he has room for one.
    kicker.set_combination(chosen);
}

Kicker CompleteMasterClass(Request& request, const MasterClassComplete& choice) {
    RequireNoMatch(request);
    Kicker& kicker = Graduate(request, choice.kicker_id());
    const MasterClassType type = kicker.master_class().masterclasstype();
    // A refused choice throws before the class is cleared, so he keeps it and the player can
    // choose again.
    if (type == PERK_TRAINING) LearnPerk(request, kicker, choice.perk());
    if (type == POSITION_TRAINING) LearnPosition(request, kicker, choice.combination());
    if (type == TALENT_TRAINING) kicker.set_talent(kicker.talent() + 1);
    // The row for his present rarity names the next one. SetRarity also adjusts the bonus on his
    // skills.
    if (type == RARITY_TRAINING)
        if (const tables::Training* row = request.tables.MasterClassParameters.GetRarityParams(kicker.rarity()))
            SetRarity(request.tables, kicker, row->NewRarity);
    // Takes the record away altogether, so that StartMasterClass accepts him again.
    kicker.clear_master_class();
    return kicker;
}

void EndWhatIsDue(Request& request) {
    const auto isDue = [&](int64_t end) { return end != 0 && end <= request.now; };
    for (Kicker& kicker : *request.details.mutable_kickers()) {
        // The end of a training changes his level and so waits for the match to finish. The end of
        // a master class merely announces it, and CompleteMasterClass itself refuses during a
        // match.
        if (isDue(kicker.training_end_date()) && !MatchUnderWay(request)) EndTraining(request, kicker);
        if (isDue(kicker.master_class().masterclassenddate())) EndMasterClass(request, kicker);
    }
}
}  // namespace

// The usual order for a master class is mc_start, then mc_boost or the passing of time, then
// mc_result to see the offers, and mc_complete to choose.
void AddTraining(Commands& commands) {
    commands.On("training", Train);
    commands.On("boost_training", BoostTraining);
    commands.On("update_kicker", SpendSkillPoints);
    commands.On("mc_start", StartMasterClass);
    commands.On("mc_boost", BoostMasterClass);
    commands.On("mc_result", ShowResult);
    commands.On("mc_complete", CompleteMasterClass);
    commands.AsTimePasses(EndWhatIsDue);
}

}  // namespace server
