/*
 * Holds a footballer's record, with skills and perks as short lists of pairs that are searched
 * from the front. Changing a level keeps the entry's place and a new one goes to the end, because
 * the order of the lists is part of the match.
 */
#include "engine/units/Footballer.h"

#include "engine/math/GMath.h"

namespace engine {

namespace {

// The pointer is good only until the list next grows.
template <class T>
const Pair<T, int>* find(const std::vector<Pair<T, int>>& levels, T wanted) {
    for (const auto& entry : levels)
        if (entry.First == wanted) return &entry;
    return nullptr;
}

template <class T>
int levelOf(const std::vector<Pair<T, int>>& levels, T wanted) {
    const auto* found = find(levels, wanted);
    return found ? found->Second : 0;
}

template <class T>
void setLevel(std::vector<Pair<T, int>>& levels, T wanted, int level) {
    if (const auto* found = find(levels, wanted))
        levels[found - levels.data()].Second = level;
    else
        levels.push_back({wanted, level});
}

}  // namespace

// Number, positions and team come through the virtual accessors, so a derived footballer's answers
// are frozen into plain fields.
Footballer::Footballer(const Footballer& source)
    : _number(source.Number()), _position(source.Position()), _combination(source.CombinationPosition()),
      _teamType(source.TeamType()), _footballerId(source._footballerId), _stamina(source._stamina),
      _currentPositionOnField(source._currentPositionOnField), _skills(source._skills), _perks(source._perks) {}

int Footballer::SummarySkill() const {
    int sum = 0;
    for (const auto& skill : _skills) sum += skill.Second;
    return sum;
}

int Footballer::SummaryPerksLevel() const {
    int sum = 0;
    for (const auto& perk : _perks)
        if (perk.First != Perk::NONE) sum += perk.Second;
    return sum;
}

int Footballer::getSkill(Skill skill) const { return levelOf(_skills, skill); }
void Footballer::setSkill(Skill skill, int level) { setLevel(_skills, skill, level); }
int Footballer::getPerkLevel(Perk perk) const { return levelOf(_perks, perk); }
void Footballer::setPerkLevel(Perk perk, int level) { setLevel(_perks, perk, level); }
// Also true for a perk held at level 0, which getPerkLevel can't tell from a missing one.
bool Footballer::ContainsPerk(Perk perk) const { return find(_perks, perk) != nullptr; }

bool Footballer::Compare(const Footballer& other) const {
    return TeamType() == other.TeamType() && _footballerId == other._footballerId && Number() == other.Number();
}

int Footballer::CompareTo(const Footballer& other) const {
    return GMath::CompareTo(_footballerId, other._footballerId);
}

}  // namespace engine
