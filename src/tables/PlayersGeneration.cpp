/*
 * Works out which talents footballers of given templates can have in a league, and what a team's
 * own talent is. GetMinTalent and GetMaxTalent share GetTalent, which adds a template's offset to
 * a base talent and keeps the result within the league's bounds. GetTeamTalent supplies the base
 * for templates that depend on the team.
 */
#include "tables/PlayersGeneration.h"

#include "tables/Rows.h"

#include <limits>

namespace tables {

int TemplateParams::MinTalent() const {
    const auto least = std::min_element(Talents.begin(), Talents.end(),
                                        [](const auto& a, const auto& b) { return a.Talent < b.Talent; });
    // Without rows the offset is 0, so the footballer gets the base talent itself.
    return least == Talents.end() ? 0 : least->Talent;
}

int TemplateParams::MaxTalent() const {
    const auto most = std::max_element(Talents.begin(), Talents.end(),
                                       [](const auto& a, const auto& b) { return a.Talent < b.Talent; });
    return most == Talents.end() ? 0 : most->Talent;
}

std::set<int> TemplateWeightList::TemplateIds() const {
    std::set<int> ids;
    for (const auto& weight : Weights) ids.insert(weight.Template);
    return ids;
}

const PlayersTemplate* PlayersGenerationParameters::GetTemplate(int id) const {
    return FindRow(PlayersTemplates, &PlayersTemplate::Id, id);
}

std::set<int> PlayersGenerationParameters::GetContractTemplateIds(int rarity) const {
    const auto* row = FindRow(ContractsTemplatesWeights, &TemplateWeightList::Id, rarity);
    // A rarity without a row gives an empty set, for which GetTalent has nothing to compare.
    return row ? row->TemplateIds() : std::set<int>();
}

int PlayersGenerationParameters::GetMinTalent(const std::set<int>& templates, int league,
                                              std::optional<int> teamTalent) const {
    return GetTalent(templates, league, teamTalent, true);
}

int PlayersGenerationParameters::GetMaxTalent(const std::set<int>& templates, int league,
                                              std::optional<int> teamTalent) const {
    return GetTalent(templates, league, teamTalent, false);
}

int PlayersGenerationParameters::GetTalent(const std::set<int>& templates, int league, std::optional<int> teamTalent,
                                           bool min) const {
    const int least = Entry(Options.LeagueMinTalents, league);
    // Raised to `least` if the table has it lower, because std::clamp is undefined when its bounds
    // are reversed.
    const int most = std::max(Entry(Options.LeagueMaxTalents, league), least);
    // These start values lose to any real talent. They are also what comes back when no id leads
    // to a template, so callers need at least one that does.
    int result = min ? std::numeric_limits<int>::max() : std::numeric_limits<int>::min();
    for (const int id : templates) {
        const PlayersTemplate* row = GetTemplate(id);
        if (!row) continue;
        const int base = row->TalentDependsOnTeam && teamTalent ? std::max(*teamTalent, least) : least;
        // With league bounds 3 and 8, team talent 6 and offsets from -1 to 4, the lowest is 5 and
        // the highest is 10 cut to 8. A template that ignores the team counts from 3 instead and
        // gives 3 (2 raised) and 7.
        const int talent = std::clamp(base + row->GetAdditionalTalent(min), least, most);
        result = min ? std::min(result, talent) : std::max(result, talent);
    }
    return result;
}

int GetTeamTalent(const std::vector<int>& goalkeeperTalents, std::vector<int> otherTalents) {
    // A zero-based index, so ten footballers besides the goalkeepers are the fewest that give a
    // result.
    constexpr size_t TENTH = 9;
    if (goalkeeperTalents.empty() || otherTalents.size() <= TENTH) return -1;
    // Sorts in descending order only as far as needed to put the tenth-best at its index. It
    // reorders the list, which is why that is taken by value. If the tenth-best has 4 and the best
    // goalkeeper 6, the team is worth 4.
    std::nth_element(otherTalents.begin(), otherTalents.begin() + TENTH, otherTalents.end(), std::greater());
    return std::min(*std::max_element(goalkeeperTalents.begin(), goalkeeperTalents.end()), otherTalents[TENTH]);
}

}  // namespace tables
