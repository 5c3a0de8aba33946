#pragma once

#include "engine/units/Footballer.h"
#include "platform/ui/Image.h"

// The small signs that describe a footballer. Each has a template of its name, and keeps up the hint that it is given.
namespace client {

struct ColorStyle;
class Player;
class TextHintCreator;
class TovikUIText;
class UIColorStyle;

// A position's short name on its colour; hidden for none.
class PositionItem : public Component {
public:
    void Describe(Description& d) override;

    engine::Positions Position() const { return _position; }
    virtual void SetPosition(engine::Positions position);

private:
    Weak<Image> _back;
    Weak<TovikUIText> _posText;
    engine::Positions _position = engine::Positions::UNDEFINED;
};

// A row of stars. Talent beyond their number fills the row anew, in the next colour.
class TalentItem : public Component {
public:
    void Describe(Description& d) override;

    int Talent() const { return _talent; }
    void SetTalent(int talent);

private:
    std::vector<Weak<Image>> _talentStars;
    const ColorStyle* _levels = nullptr;  // From that of a star not reached.
    Weak<TextHintCreator> _hintCreator;
    int _talent = 0;
};

// His strength, in the colour of his age.
class PlayerLevelItem : public Component {
public:
    void Describe(Description& d) override;

    void SetPlayer(const Player& player);
    bool Best11Mark() const { return _topTailObject && _topTailObject->IsActive(); }
    void SetBest11Mark(bool isInBest11);

private:
    Weak<TovikUIText> _levelText;
    Weak<Object> _topTailObject;
    Weak<UIColorStyle> _style;
};

// One slot: a perk in the colour of its level, or empty.
class PerkItem : public Component {
public:
    void Describe(Description& d) override;
    void SetPerk(engine::Pair<engine::Perk, int> perk);

private:
    Weak<Image> _icon;
    Weak<UIColorStyle> _style;
    std::vector<SpriteRef> _icons;  // By perk.
};

class PerksItem : public Component {
public:
    void Describe(Description& d) override;
    bool UpdatePerks(const Player& player, bool disableForUnavailablePerks);  // Whether he has any slot.

private:
    std::vector<Weak<PerkItem>> _perkItems;
};

void ShowRarity(TovikUIText& name, UIColorStyle& style, int rarity);
void ShowTalentRange(TalentItem& lowest, TalentItem& highest, int min, int max);  // The second only if they differ.

}  // namespace client
