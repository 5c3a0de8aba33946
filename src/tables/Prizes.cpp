/*
 * Works out what a prize can bring. Footballers come from template sets, whose ids lead to
 * rarities and talents in the generation tables; resources come from rows chosen by league,
 * manager level or place. Pack then splits the chosen row into certain and possible rewards. Join
 * must come before these queries, and the joined tables must outlive the prize, since only their
 * addresses are kept.
 */
#include "tables/Prizes.h"

#include "tables/PlayersProgress.h"
#include "tables/Rows.h"

namespace tables {

namespace {
const std::vector<ResourcesParameter>* RewardsOf(const ConditionResourcesParam* row) {
    return row ? &row->Rewards : nullptr;
}
}  // namespace

// A fixed order wins over the weights. Otherwise the positions are listed in row order, without
// their weights.
std::vector<vamra::Position> PrizePlayerPositionsParam::PositionsList() const {
    if (!Order.empty()) return Order;
    std::vector<vamra::Position> positions;
    for (const auto& row : WithWeights) positions.push_back(row.Position);
    return positions;
}

std::set<int> PrizeParams::TemplateIds() const { return GetTemplateIdsForKickerIndex(-1); }

// With 3 sets, footballer 4 takes set 1. The remainder is only computed inside the loop, so an
// empty list of sets never divides by zero. Ids that occur in several sets are returned once.
std::set<int> PrizeParams::GetTemplateIdsForKickerIndex(int index) const {
    std::set<int> ids;
    for (size_t i = 0; i < SetTemplates.size(); ++i)
        if (index < 0 || static_cast<size_t>(index) % SetTemplates.size() == i)
            for (const auto& row : SetTemplates[i].PlayersTemplates) ids.insert(row.Id);
    return ids;
}

// Ids without a template in the generation tables are skipped.
std::set<int> PrizeParams::GetRarities(int kickerIndex) const {
    std::set<int> rarities;
    for (const int id : GetTemplateIdsForKickerIndex(kickerIndex))
        if (const PlayersTemplate* row = _generation->GetTemplate(id)) rarities.insert(row->Rarity);
    return rarities;
}

// The set is sorted, so its first element is the lowest rarity and its last the highest.
int PrizeParams::MinRarity() const {
    const auto rarities = GetRarities(-1);
    return rarities.empty() ? 0 : *rarities.begin();
}

int PrizeParams::MaxRarity() const {
    const auto rarities = GetRarities(-1);
    return rarities.empty() ? 0 : *rarities.rbegin();
}

int PrizeParams::GetMinTalent(int league, std::optional<int> teamTalent, int kickerIndex) const {
    return _generation->GetMinTalent(GetTemplateIdsForKickerIndex(kickerIndex), league, teamTalent);
}

int PrizeParams::GetMaxTalent(int league, std::optional<int> teamTalent, int kickerIndex) const {
    return _generation->GetMaxTalent(GetTemplateIdsForKickerIndex(kickerIndex), league, teamTalent);
}

const std::vector<ResourcesParameter>* PrizeParams::GetRewardsForLeague(int league) const {
    return RewardsOf(FindRow(Resources, &ConditionResourcesParam::League, league));
}

// An exact level goes first. Otherwise the last row already reached wins, so these rows must
// ascend: with rows from 1, 10 and 20, level 15 gets the one from 10.
const std::vector<ResourcesParameter>* PrizeParams::GetRewardsForManagerLevel(int level) const {
    if (const auto* exact = FindRow(Resources, &ConditionResourcesParam::ManagerLevel, level)) return &exact->Rewards;
    const ConditionResourcesParam* reached = nullptr;
    for (const auto& row : Resources)
        if (row.FromManagerLevel > 0 && row.FromManagerLevel <= level) reached = &row;
    return RewardsOf(reached);
}

const std::vector<ResourcesParameter>* PrizeParams::GetRewardsByPlace(int64_t place) const {
    return Resources.empty() ? nullptr : &Resources[static_cast<size_t>(GetIndexByPlace(place))].Rewards;
}

// With last places 1, 3 and 10, place 2 gives index 1. Places after 10 also give index 2, as the
// last row takes the rest. An empty table gives 0, so callers must check for rows before using the
// index.
int PrizeParams::GetIndexByPlace(int64_t place) const {
    int index = 0;
    while (index + 1 < static_cast<int>(Resources.size()) && Resources[static_cast<size_t>(index)].Place < place)
        ++index;
    return index;
}

PackReward Pack::GetReward(int league, int) const { return Split(Prize.GetRewardsForLeague(league)); }

// Starts with everything as guaranteed, then sorts out by chance: 1 or more stays, a chance
// between 0 and 1 moves to possible, and 0 or less drops the row. Each chance entry affects just
// the first matching row. The work is done on a copy, so the table keeps its rows.
PackReward Pack::Split(const std::vector<ResourcesParameter>* rewards) const {
    if (!rewards) return {};
    PackReward reward{*rewards, {}};
    const auto move = [&](auto fits, float chance) {
        if (chance >= 1) return;  // It is certain.
        const auto row = std::find_if(reward.guaranteed.begin(), reward.guaranteed.end(), fits);
        if (row == reward.guaranteed.end()) return;
        // The copy has to come before the erase, which invalidates the iterator.
        if (chance > 0) reward.possible.push_back(*row);
        reward.guaranteed.erase(row);
    };
    for (const auto& chance : Prize.ResourcesChance)
        move([&](const auto& row) { return row.Type == chance.Type; }, chance.Chance);

    for (size_t id = 0; id < Prize.ContractsChance.size(); ++id) {
        const RarePlayer* rarity = _progress->GetPlayerRarityById(static_cast<int>(id));
        const auto contract = rarity ? rarity->ResourceType() : vamra::UNDEFINED_RESOURCE_TYPE;
        // A rarity without contracts has no type of its own and must not match a row whose type is
        // undefined too.
        if (contract != vamra::UNDEFINED_RESOURCE_TYPE)
            move([&](const auto& row) { return row.ResourceType() == contract; }, Prize.ContractsChance[id]);
    }
    return reward;
}

void Pack::Join(const PlayersGenerationParameters& generation, const PlayersProgress& progress) {
    Prize.Join(generation);
    _progress = &progress;
}

}  // namespace tables
