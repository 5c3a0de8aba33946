#pragma once

#include "tables/Rewards.h"

#include <optional>
#include <set>

namespace tables {

// How talented footballers of a template are, counted from a base talent.
struct TemplateParams {
    struct TalentWeight {
        int Talent = 0, Weight = 0;

        void Describe(auto& d) { d("Talent", Talent)("Weight", Weight); }
    };
    std::vector<TalentWeight> Talents;

    int MinTalent() const;
    int MaxTalent() const;

    void Describe(auto& d) { d("Talents", Talents); }
};

struct PlayersTemplate {
    int Id = 0, Rarity = 0;
    bool TalentDependsOnTeam = false;  // Counted from the team's talent, not from the least of the league.
    TemplateParams DistributionParameters;

    int GetAdditionalTalent(bool min) const {
        return min ? DistributionParameters.MinTalent() : DistributionParameters.MaxTalent();
    }

    void Describe(auto& d) {
        d("Id", Id)("Rarity", Rarity)("TalentDependsOnTeam", TalentDependsOnTeam);
        d("DistributionParameters", DistributionParameters);
    }
};

struct GenerationOptions {
    std::vector<int> LeagueMinTalents, LeagueMaxTalents;
    int PlayersTransferLimit = 0;  // Most footballers that a squad may hold.
    std::vector<int> AgeRange;

    int YoungestAge() const { return AgeRange.empty() ? 0 : AgeRange.front(); }
    int OldestAge() const { return AgeRange.empty() ? 0 : AgeRange.back(); }

    void Describe(auto& d) {
        d("LeagueMinTalents", LeagueMinTalents)("LeagueMaxTalents", LeagueMaxTalents);
        d("PlayersTransferLimit", PlayersTransferLimit)("AgeRange", AgeRange);
    }
};

struct TemplateWeightList {
    struct TemplateWeight {
        int Template = 0, Weight = 1;

        void Describe(auto& d) { d("Template", Template)("Weight", Weight); }
    };
    int Id = 0;  // The rarity of the contract.
    std::vector<TemplateWeight> Weights;

    std::set<int> TemplateIds() const;

    void Describe(auto& d) { d("Id", Id)("Weights", Weights); }
};

// What kinds of footballers packs, contracts and the market bring.
struct PlayersGenerationParameters {
    std::vector<PlayersTemplate> PlayersTemplates;
    GenerationOptions Options;
    std::vector<TemplateWeightList> ContractsTemplatesWeights;

    const PlayersTemplate* GetTemplate(int id) const;
    std::set<int> GetContractTemplateIds(int rarity) const;

    // The lowest and highest talent that these templates give. Without a team talent each counts from the league's
    // least one.
    int GetMinTalent(const std::set<int>& templates, int league, std::optional<int> teamTalent) const;
    int GetMaxTalent(const std::set<int>& templates, int league, std::optional<int> teamTalent) const;

    void Describe(auto& d) {
        d("PlayersTemplates", PlayersTemplates)("Options", Options);
        d("ContractsTemplatesWeights", ContractsTemplatesWeights);
    }

private:
    int GetTalent(const std::set<int>& templates, int league, std::optional<int> teamTalent, bool min) const;
};

// What a team is worth to a template that depends on it: its best goalkeeper or its tenth-best other footballer,
// whichever has less talent; -1 when there are too few.
int GetTeamTalent(const std::vector<int>& goalkeeperTalents, std::vector<int> otherTalents);

}  // namespace tables
