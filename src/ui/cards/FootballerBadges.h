#pragma once

#include "base/Namespaces.h"
#include "engine/units/Footballer.h"
#include "platform/ui/Image.h"

// The small signs that describe a footballer. Each has a template of its name, and keeps up the hint that it is given.
namespace platform {
class Animator;
}

namespace client {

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
    Weak<TextHintCreator> _hintCreator;
    engine::Positions _position = engine::Positions::UNDEFINED;
};

// Talent fills a row of stars one by one, and beyond their number anew with stars of the next level.
int StarLevel(int talent, int star, int stars);
SpriteRef StarSprite(int level);

class TalentItem : public Component {
public:
    void Describe(Description& d) override;
    int Talent() const { return _talent; }
    virtual void SetTalent(int talent);  // The largest and the smallest int mean none, and change nothing.

private:
    bool IsSupportedColorIndex() const;
    void UpdateStars();
    void UpdateHint();

    std::vector<Weak<Image>> _talentStars;
    Weak<TextHintCreator> _hintCreator;
    bool _useBlackStars = false;
    float _blackStarsAlpha = .5f;
    int _talent = 0;
};

// His strength, in the colour of his age.
class PlayerLevelItem : public Component {
public:
    void Describe(Description& d) override;
    void SetPlayer(const Player& player);
    bool Best11Mark() const { return _topTailObject && _topTailObject->IsActive(); }
    void SetBest11Mark(bool isInBest11);
    void UpdateLevelWithAnimation();
    void ChangeLevelFromAnimation() { ChangeLevel.Raise(); }

    Event<> ChangeLevel;  // At the height of that animation: the moment to show the new value.

private:
    Weak<Animator> _animator;
    Weak<TovikUIText> _levelText;
    Weak<Object> _topTailObject;
    Weak<UIColorStyle> _style;
    Weak<TextHintCreator> _hintCreator;
};

// "+2"; hidden unless there is something to add.
class PlayerLevelBonusItem : public Component {
public:
    void Describe(Description& d) override;
    void SetBonus(int bonus);

private:
    Weak<TovikUIText> _bonusText;
};

// The strength of a team's best eleven.
class TeamLevelItem : public Component {
public:
    void Describe(Description& d) override;
    void SetLevel(int level);

private:
    Weak<TovikUIText> _levelText, _text;
    Weak<UIColorStyle> _backStyle, _valueStyle, _textStyle;
};

// A rarity's name: on its colour, or without a back as a word in a text.
class RarityItem : public Component {
public:
    void Describe(Description& d) override;
    void SetRarity(int rarity);

private:
    Weak<Image> _back;
    Weak<TovikUIText> _rarityText;
    Weak<TextHintCreator> _hintCreator;
};

Color RarityColor(int rarity);  // Of its name, and of the light in which it is presented.

// Whether a card or a small portrait lies on it.
enum class RarityGround { Card, Avatar };
SpriteRef RarityBackground(int rarity, RarityGround ground);

void ShowRarity(TovikUIText& name, UIColorStyle& style, int rarity);              // As a word among others.
void ShowTalentRange(TalentItem& lowest, TalentItem& highest, int min, int max);  // The second only if they differ.

SpriteRef PerkSprite(engine::Perk perk);

// One slot: a perk in the colour of its level, or empty.
class PerkItem : public Component {
public:
    void Describe(Description& d) override;
    engine::Pair<engine::Perk, int> Perk() const { return _perk; }
    virtual void SetPerk(engine::Pair<engine::Perk, int> perk);
    void SetLocked(bool locked) { GetObject().SetActive(!locked); }

private:
    void UpdateHint();

    Weak<Image> _back, _icon;
    Weak<UIColorStyle> _style;
    Weak<TextHintCreator> _hintCreator;
    engine::Pair<engine::Perk, int> _perk{engine::Perk::NONE, 0};
};

class PerksItem : public Component {
public:
    void Describe(Description& d) override;
    bool UpdatePerks(const Player& player, bool disableForUnavailablePerks);  // Whether he has any slot.
    const std::vector<Weak<PerkItem>>& Items() const { return _perkItems; }

private:
    std::vector<Weak<PerkItem>> _perkItems;
};

}  // namespace client
