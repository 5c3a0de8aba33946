#include "ui/cards/FootballerBadges.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/text/Localization.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/squad/Player.h"
#include "platform/animation/Animator.h"
#include "tables/Parameters.h"
#include "tables/Rows.h"
#include "ui/hints/TextHint.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"

#include <climits>

namespace client {

namespace {
const Components<PositionItem, TalentItem, PlayerLevelItem, PlayerLevelBonusItem, TeamLevelItem, RarityItem, PerkItem,
                 PerksItem>
    registeredPerks;

constexpr int BEST_STAR_LEVEL = 3, BEST_PERK_LEVEL = 3, EMPTY_SLOT_STYLE = 5;

std::string HintLine(const std::string& key, int value) { return "\n" + Localization::Get(key).String + ToText(value); }
}  // namespace

void PositionItem::Describe(Description& d) {
    d("_back", _back)("_posText", _posText).Optional("_hintCreator", _hintCreator);
}

void PositionItem::SetPosition(engine::Positions position) {
    _position = position;
    GetObject().SetActive(position != engine::Positions::UNDEFINED);
    const std::string name = base::ToText(position);
    _posText->SetAlias("position_" + name);
    _back->SetColor(GameColorPalette::GetColor(name).value_or(Color{0, 0, 0, 1}));
    if (_hintCreator) _hintCreator->Data.Alias = "hint_" + name;
}

int StarLevel(int talent, int star, int stars) {
    return std::clamp(talent / stars + (star < talent % stars ? 1 : 0), 0, BEST_STAR_LEVEL);
}

SpriteRef StarSprite(int level) {
    return Game::AssetsManager().GetSprite(ResourceNames::TalentsFolder, Format("star_{0}.png", level));
}

void TalentItem::Describe(Description& d) {
    d("_talentStars", _talentStars).Optional("_hintCreator", _hintCreator);
    d.FIELDS(_useBlackStars, _blackStarsAlpha);
}

void TalentItem::SetTalent(int talent) {
    _talent = talent;
    if (!IsSupportedColorIndex()) return;
    UpdateStars();
    UpdateHint();
}

bool TalentItem::IsSupportedColorIndex() const { return _talent != INT_MAX && _talent != INT_MIN; }

void TalentItem::UpdateStars() {
    const int stars = static_cast<int>(_talentStars.size());
    for (int i = 0; i < stars; ++i) {
        const int level = StarLevel(_talent, i, stars);
        const bool isDark = level == 0 && _useBlackStars;
        Image& star = *_talentStars[static_cast<size_t>(i)];
        star.SetSprite(isDark ? Game::AssetsManager().GetSprite(ResourceNames::TalentsFolder, "star_01.png")
                              : StarSprite(level));
        star.SetColor({1, 1, 1, isDark ? _blackStarsAlpha : 1});
    }
}

void TalentItem::UpdateHint() {
    if (!_hintCreator) return;
    _hintCreator->Data.Alias = "hint_talent";
    _hintCreator->Data.Replacement = {_talent};
}

void PlayerLevelItem::Describe(Description& d) {
    d("_levelText", _levelText)("_style", _style).Optional("_topTailObject", _topTailObject);
    d.Optional("_animator", _animator).Optional("_hintCreator", _hintCreator);
    d.FIELDS(&PlayerLevelItem::ChangeLevelFromAnimation);
}

void PlayerLevelItem::SetPlayer(const Player& player) {
    _style->UpdateStyle(static_cast<int>(player.AgeState()));
    _levelText->SetText(ToText(player.Strength()));
    if (!_hintCreator) return;
    _hintCreator->Data.Alias = "hint_strength";
    _hintCreator->Data.Replacement = {player.Level(), player.StrengthPenalty(),
                                      player.AdditionalLevelForRarity() + player.AdditionalLevelForPerk(),
                                      player.Strength()};
}

void PlayerLevelItem::SetBest11Mark(bool isInBest11) {
    if (_topTailObject) _topTailObject->SetActive(isInBest11);
}

void PlayerLevelItem::UpdateLevelWithAnimation() {
    if (_animator && _animator->IsEnabled()) _animator->SetTrigger("ChangeLevel");
}

void PlayerLevelBonusItem::Describe(Description& d) { d.FIELDS(_bonusText); }

void PlayerLevelBonusItem::SetBonus(int bonus) {
    GetObject().SetActive(bonus > 0);
    _bonusText->SetText(Format("+{0}", bonus));
}

void TeamLevelItem::Describe(Description& d) { d.FIELDS(_levelText, _text, _backStyle, _valueStyle, _textStyle); }

void TeamLevelItem::SetLevel(int level) {
    _text->SetAlias("best11_badge");
    _backStyle->SetCurStyleName("Dark");
    _valueStyle->SetCurStyleName("Value");
    _textStyle->SetCurStyleName("Caption");
    _levelText->SetText(ToText(level));
}

void RarityItem::Describe(Description& d) {
    d.Optional("_back", _back)("_rarityText", _rarityText).Optional("_hintCreator", _hintCreator);
}

void RarityItem::SetRarity(int rarity) {
    const tables::PlayersProgress& progress = Game::Parameters().PlayersProgress;
    const tables::RarePlayer* row = progress.GetPlayerRarityById(rarity);
    row ? _rarityText->SetAlias(row->Alias) : _rarityText->SetText("");
    if (_back)
        _back->SetColor(GameColorPalette::GetColor(Format("{0}-square", rarity + 1)).value_or(Color{0, 0, 0, 1}));
    _rarityText->SetColor(RarityColor(rarity));
    if (!_hintCreator) return;
    _hintCreator->HintEnabled = row;
    if (!row) return;
    _hintCreator->Data.Text = Localization::Get(Format("hint_rarity_{0}", rarity)).String +
                              HintLine("hint_rarity_bonus", tables::Entry(progress.BonusForRarity, rarity)) +
                              HintLine("hint_rarity_perks", progress.GetMaxPerks(rarity));
}

Color RarityColor(int rarity) {
    return GameColorPalette::GetColor(Format("{0}-text", rarity + 1)).value_or(Color{1, 1, 1, 1});
}

SpriteRef RarityBackground(int rarity, RarityGround ground) {
    return Game::AssetsManager().GetSprite(
        ResourceNames::PlayerRaritiesBgFolder,
        Format("PlayerRarity{0}{1}.png", ground == RarityGround::Avatar ? "Avatar" : "", rarity));
}

void ShowRarity(TovikUIText& name, UIColorStyle& style, int rarity) {
    const tables::RarePlayer* row = Game::Parameters().PlayersProgress.GetPlayerRarityById(rarity);
    row ? name.SetAlias(row->Alias) : name.SetText("");
    style.UpdateStyle(rarity);
}

void ShowTalentRange(TalentItem& lowest, TalentItem& highest, int min, int max) {
    lowest.SetTalent(min);
    highest.SetTalent(max);
    highest.GetObject().SetActive(max != min);
}

SpriteRef PerkSprite(engine::Perk perk) {
    return Game::AssetsManager().GetSprite(ResourceNames::PerksFolder, base::ToText(perk) + ".png");
}

void PerkItem::Describe(Description& d) {
    d("_back", _back)("_icon", _icon)("_style", _style).Optional("_hintCreator", _hintCreator);
}

void PerkItem::SetPerk(engine::Pair<engine::Perk, int> perk) {
    const auto [type, level] = _perk = perk;
    const bool isEmpty = type >= engine::Perk::NONE;
    _icon->GetObject().SetActive(!isEmpty);
    if (!isEmpty) _icon->SetSprite(PerkSprite(type));
    _back->SetSprite(Game::AssetsManager().GetSprite(isEmpty ? ResourceNames::EmptyPerkBg : ResourceNames::PerkBg));
    _style->UpdateStyle(isEmpty ? EMPTY_SLOT_STYLE : std::clamp(level, 1, BEST_PERK_LEVEL) - 1);
    if (_hintCreator) UpdateHint();
}

void PerkItem::UpdateHint() {
    const auto [type, level] = _perk;
    TextHintData& hint = _hintCreator->Data;
    hint.Alias = "hint_empty_perk_slot";
    hint.Text.clear();
    if (type >= engine::Perk::NONE) return;
    hint.Text = Format(Localization::Get("hint_sp_ab_" + base::ToText(type)).String, level);
    if (const int bonus = tables::Entry(Game::Parameters().PlayersProgress.BonusForPerkLevel, level - 1); bonus > 0)
        hint.Text += HintLine("hint_rarity_bonus", bonus);
}

void PerksItem::Describe(Description& d) { d.FIELDS(_perkItems); }

bool PerksItem::UpdatePerks(const Player& player, bool disableForUnavailablePerks) {
    const auto& owned = player.Perks();
    const auto slots = std::max(static_cast<size_t>(player.MaxPerksCount()), owned.size());
    GetObject().SetActive(slots > 0 || !disableForUnavailablePerks);
    for (size_t i = 0; i < _perkItems.size(); ++i) {
        _perkItems[i]->SetPerk(i < owned.size() ? owned[i] : PERK_NONE);
        _perkItems[i]->SetLocked(i >= slots);
    }
    return slots > 0;
}

}  // namespace client
