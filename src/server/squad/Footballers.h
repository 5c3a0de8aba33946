#pragma once

#include "server/squad/Lineups.h"

#include <array>

// Makes footballers up, by the generation tables. They get an id and a shirt number from whoever takes them.
namespace server {

struct FootballerOrder {
    vamra::Position position = vamra::UNDEFINED_POSITION;  // Undefined: any.
    int level = 1, talent = 1, rarity = 0;
    int countryId = 0, age = 0;  // 0: any.
};

// Fit and complete: name, look, age, the skills of his level and the bonus of his rarity. He has no perks yet.
vamra::Kicker MakeFootballer(const tables::Parameters& tables, Dice& dice, const FootballerOrder& order,
                             const Kickers& teammates = {});

enum class Worth { Usual, Reinforcement };

// One of a generation template, as packs, contracts and the market bring them: his talent suits the league, which is
// the club's own when negative, and his level the club's best eleven. A reinforcement, and everybody who is not common,
// beats its weakest man as far as his talent allows. Throws for a template that the tables lack.
vamra::Kicker MakeFootballer(Request& request, int templateId, vamra::Position position = vamra::UNDEFINED_POSITION,
                             int league = -1, Worth worth = Worth::Usual);

// How much stronger he is than the weakest of the club's best eleven whom he could replace, once that one
// has had his first quick training.
int GainFor(const Request& request, const vamra::Kicker& kicker);

void AddPerk(Dice& dice, vamra::Kicker& kicker);  // One that he doesn't have, at its first level.
void AddSecondPosition(const tables::Parameters& tables, Dice& dice, vamra::Kicker& kicker);

// Gives him a name and a look of this country, or of any when the tables have none such. His family name is none of
// his teammates' as long as the country has others.
void SetOrigin(const tables::Parameters& tables, Dice& dice, vamra::Kicker& kicker, int countryId,
               const Kickers& teammates);

// Changes his rarity, and with it the bonus on each of his skills.
void SetRarity(const tables::Parameters& tables, vamra::Kicker& kicker, int rarity);

// The perks that make sense at his position.
const std::vector<vamra::PerkType>& PerksFor(vamra::Position position);

// The five skills that count at a position, athleticism last.
using Skills = std::array<int, 5>;
Skills SkillsOf(const vamra::Skill& record, vamra::Position position);
void SetSkills(vamra::Skill& record, vamra::Position position, const Skills& skills);

// One of these by chance; the list must not be empty.
template <class List>
const auto& AnyOf(Dice& dice, const List& list) {
    return list[static_cast<size_t>(dice.Between(0, static_cast<int>(std::size(list)) - 1))];
}

// One of these rows by its `Weight`; nullptr when there is nothing to choose from.
template <class Row>
const Row* ByWeight(Dice& dice, const std::vector<Row>& rows) {
    std::vector<int> weights;
    for (const Row& row : rows) weights.push_back(row.Weight);
    const int place = dice.Pick(weights);
    return place < 0 ? nullptr : &rows[static_cast<size_t>(place)];
}

}  // namespace server
