/*
 * Answers what a footballer's growth costs and yields: training, level and perk limits, strength,
 * selling price and healing. Reading and joining prepare the tables first: AfterReading fills
 * Thresholds from the curve, and Join stores the youngest age and the contract types of the
 * selling rows. GetTrainCost depends on both steps. The other methods combine table rows with the
 * record of the player and change nothing.
 */
#include "tables/PlayersProgress.h"

#include "tables/PlayersGeneration.h"
#include "tables/Rounding.h"
#include "tables/Rows.h"

#include <team.pb.h>
#include <cmath>

namespace tables {

// Parses the text anew on each call. The variable starts as undefined, so that is the answer when
// FromText leaves it untouched.
vamra::ResourceType RarePlayer::ResourceType() const {
    auto type = vamra::UNDEFINED_RESOURCE_TYPE;
    FromText(Resource, type);
    return type;
}

// Thresholds given directly win over the curve. Otherwise the gaps are filled in a straight line:
// rows (1, 100) and (4, 400) also give level 2 with 200 and level 3 with 300. Curve rows must
// ascend by level.
void ProgressParam::AfterReading() {
    if (!Thresholds.empty()) return;
    for (const Threshold& row : ThresholdCurve) {
        // A copy, because push_back may move the vector's elements. The first row starts from
        // itself, so nothing is filled in before it.
        const Threshold from = Thresholds.empty() ? row : Thresholds.back();
        for (int level = from.Level + 1; level < row.Level; ++level)
            Thresholds.push_back({level, from.Experience + (row.Experience - from.Experience) * (level - from.Level) /
                                                               (row.Level - from.Level)});
        Thresholds.push_back(row);
    }
}

// 10 points with multiplier 1.5, base level 5 and 2 points per further level cost 15 + 4 = 19 at
// level 7. A level below the base lowers the price; without a rarity row only the level part
// remains.
int64_t ProPointsParam::GetPrice(const vamra::Kicker& player) const {
    const auto* row = FindRow(TalentPrice, &TalentPoints::Talent, player.talent());
    const auto* factor = FindRow(RarityMultiplier, &RarityFactor::Rarity, player.rarity());
    const TalentPoints price = row ? *row : TalentPoints{};
    const float points = static_cast<float>(price.Points) * (factor ? factor->Multiplier : 0.f);
    return static_cast<int64_t>(
        std::ceil(points + static_cast<float>((player.level() - price.Level) * price.AdditionalLevelPoints)));
}

const Threshold* PlayersProgress::GetTrainingThreshold(int level) const {
    return FindRow(Progress.Thresholds, &Threshold::Level, level);
}

const RarePlayer* PlayersProgress::GetPlayerRarityById(int id) const {
    return FindRow(Progress.RarePlayers, &RarePlayer::Id, id);
}

const RarePlayer* PlayersProgress::GetPlayerRarityByContractType(vamra::ResourceType contractType) const {
    return FindRow(Progress.RarePlayers, &RarePlayer::ResourceType, contractType);
}

const Contracts* PlayersProgress::GetPlayerRarityForTransferById(int rarityId) const {
    return FindRow(SellPrice.Contracts, &Contracts::RarityGive, rarityId);
}

const std::vector<vamra::Position>& PlayersProgress::GetPossibleCombinations(vamra::Position position, int step) const {
    static const std::vector<vamra::Position> none;
    const auto* row = FindRow(Progress.PositionCombination.AllowedPositions, &AllowedPosition::MainPosition, position);
    // Besides giving the empty answer, this keeps the upper bound of the clamp at 1 or more. With
    // 3 entries, step 0 then reads the first and step 5 the third.
    if (!row || row->SecondPositions.empty()) return none;
    const int last = static_cast<int>(row->SecondPositions.size());
    return row->SecondPositions[static_cast<size_t>(std::clamp(step, 1, last) - 1)].Positions;
}

// Level 10 with a rarity bonus of 5, no perks, and skills summing to 47 against a base of 50 gives
// 12. Perk levels count from 1, rarities from 0.
int PlayersProgress::GetStrength(const vamra::Kicker& player) const {
    int strength = player.level() + Entry(BonusForRarity, player.rarity());
    for (const auto& perk : player.perks()) strength += Entry(BonusForPerkLevel, perk.level() - 1);

    // What a skill has lost below its base value is missing on the pitch.
    const auto& now = player.skill();
    const auto& base = player.base_skill();
    const auto goalkeeper = [](const vamra::Skill& s) {
        return s.one_on_one() + s.reaction() + s.gk_technical() + s.positioning() + s.athleticism();
    };
    const auto outfield = [](const vamra::Skill& s) {
        return s.shooting() + s.passing() + s.dribbling() + s.tackling() + s.athleticism();
    };
    return player.position() == vamra::GK ? strength - goalkeeper(base) + goalkeeper(now)
                                          : strength - outfield(base) + outfield(now);
}

int PlayersProgress::GetMaxLevel(const vamra::Kicker& player, int managerLevel) const {
    const auto* talent = FindRow(Progress.MaxLevelForTalent, &TalentLevelPair::Talent, player.talent());
    return (talent ? talent->MaxLevel : 0) + Entry(MaxLevelForRarity, player.rarity()) +
           Entry(LevelsForManagerLvl, managerLevel - 1);
}

int PlayersProgress::GetMaxPerks(int rarityId) const { return Entry(PerksForRarity, rarityId); }

// A level without a threshold costs 0. Ages count from the youngest generated one: with 16 as the
// youngest, age 18 reads entry 2 of AgeCoeff.
int64_t PlayersProgress::GetTrainCost(const vamra::Kicker& player) const {
    const Threshold* threshold = GetTrainingThreshold(player.level());
    if (!threshold) return 0;
    return RoundDownToFirstDigits(Entry(Progress.TrainDiscountForTalent, player.talent() - 1) *
                                      static_cast<float>(threshold->Experience) *
                                      Entry(Progress.AgeCoeff, player.age() - _youngestAge),
                                  3);
}

// Rows whose RarityGet has no rarity row keep their previous contract type.
void PlayersProgress::Join(const GenerationOptions& generation) {
    _youngestAge = generation.YoungestAge();
    for (Contracts& row : SellPrice.Contracts)
        if (const RarePlayer* rarity = GetPlayerRarityById(row.RarityGet))
            row.RarityToResRarity = rarity->ResourceType();
}

float MedKitParams::GetCoef(int strength) const { return Entry(Medkit, strength - 1).MedkitCoef; }

// Time already over counts as 0 and still takes one kit. With coefficient 2, an hour gives 2 *
// 60^0.6 + 1, about 24.3, so 24 kits.
int64_t MedKitParams::GetMedkitsForHeal(int strength, float secondsLeft) const {
    const float minutes = std::max(secondsLeft, 0.f) / 60;
    return static_cast<int64_t>(std::floor(GetCoef(strength) * std::pow(minutes, 0.6f) + 1));
}

}  // namespace tables
