#include "ui/cards/FootballerBadges.h"

#include "app/Game.h"
#include "match/Player.h"
#include "model/GameRules.h"
#include "tables/Parameters.h"
#include "ui/hints/TextHint.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"

namespace client {

namespace {
const Registered<PositionItem> registeredPositionItem("PositionItem");
const Registered<TalentItem> registeredTalentItem("TalentItem");
const Registered<PlayerLevelItem> registeredPlayerLevelItem("PlayerLevelItem");
const Registered<PerkItem> registeredPerkItem("PerkItem");
const Registered<PerksItem> registeredPerksItem("PerksItem");

constexpr int BEST_PERK_LEVEL = 3, EMPTY_SLOT_STYLE = 5;
}  // namespace

void PositionItem::Describe(Description& d) { d("_back", _back)("_posText", _posText); }

void PositionItem::SetPosition(engine::Positions position) {
    _position = position;
    GetObject().SetActive(position != engine::Positions::UNDEFINED);
    const std::string name = base::ToText(position);
    _posText->SetText(name);
    _back->SetColor(GameColorPalette::GetColor(name).value_or(Color{0, 0, 0, 1}));
}

void TalentItem::Describe(Description& d) {
    d("_talentStars", _talentStars)("_levels", _levels).Optional("_hintCreator", _hintCreator);
}

void TalentItem::SetTalent(int talent) {
    _talent = talent;
    const int stars = static_cast<int>(_talentStars.size()), best = static_cast<int>(_levels->stylesList.size()) - 1;
    for (int i = 0; i < stars; ++i) {
        const int level = std::clamp(talent / stars + (i < talent % stars ? 1 : 0), 0, best);
        _talentStars[static_cast<size_t>(i)]->SetColor(_levels->GetColorByIndex(level));
    }
    if (!_hintCreator) return;
    _hintCreator->Data.Alias = "hint_talent";
    _hintCreator->Data.Replacement = {talent};
}

void PlayerLevelItem::Describe(Description& d) {
    d("_levelText", _levelText)("_style", _style).Optional("_topTailObject", _topTailObject);
}
void PlayerLevelItem::SetPlayer(const Player& player) {
    _style->UpdateStyle(static_cast<int>(player.AgeState()));
    _levelText->SetText(ToText(player.Strength()));
}
void PlayerLevelItem::SetBest11Mark(bool isInBest11) {
    if (_topTailObject) _topTailObject->SetActive(isInBest11);
}

void PerkItem::Describe(Description& d) { d("_icon", _icon)("_style", _style)("_icons", _icons); }

void PerkItem::SetPerk(engine::Pair<engine::Perk, int> perk) {
    const auto [type, level] = perk;
    const auto index = static_cast<size_t>(type);
    const bool isEmpty = index >= _icons.size();
    _icon->GetObject().SetActive(!isEmpty);
    if (!isEmpty) _icon->SetSprite(_icons[index]);
    _style->UpdateStyle(isEmpty ? EMPTY_SLOT_STYLE : std::clamp(level, 1, BEST_PERK_LEVEL) - 1);
}

void PerksItem::Describe(Description& d) { d("_perkItems", _perkItems); }

bool PerksItem::UpdatePerks(const Player& player, bool disableForUnavailablePerks) {
    const auto& owned = player.Perks();
    const auto slots = std::max(static_cast<size_t>(player.MaxPerksCount()), owned.size());
    GetObject().SetActive(slots > 0 || !disableForUnavailablePerks);
    for (size_t i = 0; i < _perkItems.size(); ++i) {
        _perkItems[i]->SetPerk(i < owned.size() ? owned[i] : PERK_NONE);
        _perkItems[i]->GetObject().SetActive(i < slots);
    }
    return slots > 0;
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

}  // namespace client
