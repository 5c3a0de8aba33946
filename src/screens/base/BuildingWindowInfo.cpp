#include "app/Game.h"
#include "app/text/Localization.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/Tutorial.h"
#include "model/base/BuildingsManager.h"
#include "model/squad/PlayerTeam.h"
#include "screens/base/BuildingPicture.h"
#include "screens/base/BuildingWindow.h"
#include "ui/buildings/BuildingsUtils.h"
#include "ui/styles/StateStyles.h"
#include "ui/text/Durations.h"

// What the building's window shows.
namespace client {

namespace {
constexpr const char *FOOTBALLER_ICON = "base/footballer", *CLOCK_ICON = "base/clock", *STORE_ICON = "base/store";

int BonusAt(const tables::BuildingUpgradeParams* level, vamra::BuildingBonusType type) {
    const int value = level ? level->GetBuildingBonusValue(type) : 0;
    return value == tables::BuildingUpgradeParams::NO_BONUS ? 0 : value;
}

TovikUIText& Shown(TovikUIText& label, const std::string& key) {
    label.GetObject().SetActive(true);
    label.SetAlias(key);
    return label;
}
}  // namespace

TovikUIText& BuildingWindow::Line::Show(SpriteRef icon, const std::string& valueKey,
                                        const std::string& titleKey) const {
    Root->SetActive(true);
    Icon->SetSprite(std::move(icon));
    if (Title) Title->SetAlias(titleKey);
    if (!valueKey.empty()) Value->SetAlias(valueKey);
    return *Value;
}

void BuildingWindow::UpdateBuildingInfo() {
    const Building& building = GetBuilding();
    _buildingName->SetAlias(building.Name());
    _description->SetAlias(building.Parameters().Description);
    _buildingLevel->SetAlias(building.Level() > 0 ? "level_value" : "not_builded");
    _buildingLevel->Format(building.Level());
    UpdateBonusesInfo();

    const ComplexPart* part = NextPart();
    const bool constructionCompleted = !part && !building.GetNextLevelUpgrade();
    _progressObj->SetActive(!constructionCompleted);
    _button->GetObject().SetActive(!constructionCompleted);
    _maxLevelObj->SetActive(constructionCompleted);
    if (constructionCompleted) return _finishedImage->Show(building, building.Level());

    part ? _buildingImage->Show(*part) : _buildingImage->Show(building, building.Level() + 1);
    for (const Line& gain : _gains) gain.Root->SetActive(false);
    _statusInfoText->GetObject().SetActive(false);
    _upgradeName->GetObject().SetActive(false);
    GetComplex() ? SetComplexUpgradeInfo() : SetBuildingUpgradeInfo();
    UpdateComplexProgress();
    StartConstructionUpdate();
}

void BuildingWindow::UpdateBonusesInfo() {
    const Building& building = GetBuilding();
    const Complex* complex = GetComplex();
    const auto bonus = [&](vamra::BuildingBonusType type) { return BonusAt(building.CurrentUpgrade(), type); };
    _bonusesObj->SetActive(building.Level() > 0 && (complex || _buildingId == Building::OFFICE_ID));
    for (const Line& line : _bonuses) line.Root->SetActive(false);
    if (_buildingId == Building::MED_CENTRE_ID) {
        UpdateMedKits();
    } else if (complex) {
        _bonuses[0]
            .Show(GetResourceIconBig(complex->ResourceType()), "accumulation_value", "accumulation")
            .Format(ToStringNumber(complex->TotalGrowth()));
        _bonuses[1]
            .Show(Sprite::Find(STORE_ICON), {}, "accumulation_limit")
            .SetText(ToStringNumber(complex->TotalCapacity()));
    } else if (_buildingId == Building::OFFICE_ID) {
        _bonuses[0]
            .Show(Sprite::Find(FOOTBALLER_ICON), {}, "office_lvl_bonuses")
            .SetText(ToText(bonus(vamra::COUNT_ON_TRANSFER)));
    }
}

void BuildingWindow::UpdateMedKits() {
    const Complex* complex = GetComplex();
    if (_buildingId != Building::MED_CENTRE_ID || !complex) return;
    const int64_t kits = Game::State().GetResourceCount(vamra::MEDKIT), total = complex->TotalCapacity();
    _bonuses[0]
        .Show(GetResourceIconBig(vamra::MEDKIT), {}, "first_aid_kits")
        .SetText(Format(kits < total ? "{0} <color=muted>/ {1}</color>" : "{0} / {1}", kits, total));
    if (kits >= total) {
        _bonuses[1].Show(Sprite::Find(STORE_ICON), "store_full", "accumulation_limit");
        return;
    }
    ShowTime(_bonuses[1].Show(Sprite::Find(CLOCK_ICON), {}, "replenishment"),
             std::max<int64_t>(Game::State().Team().MedkitsUpdateTimeLeft(), 0));
}

void BuildingWindow::SetBuildingUpgradeInfo() {
    const Building& building = GetBuilding();
    const int level = building.Level();
    const auto* next = building.GetNextLevelUpgrade();
    if (_buildingId == Building::STADIUM_ID) {
        Shown(*_statusInfoText, level == 0 ? "stadium_zero_unlock_1" : "stadium_upgrade_text").Format(next->Level);
    } else if (_buildingId == Building::OFFICE_ID) {
        const int more =
            BonusAt(next, vamra::COUNT_ON_TRANSFER) - BonusAt(building.CurrentUpgrade(), vamra::COUNT_ON_TRANSFER);
        Shown(*_statusInfoText, "office_lvl_bonuses_update");
        _gains[0].Show(Sprite::Find(FOOTBALLER_ICON), {}).SetText(Format("+{0}", more));
    } else if (_buildingId == Building::BASE_ID) {
        Shown(*_upgradeName, "base_lvl_title_" + ToText(level));
        Shown(*_statusInfoText, "base_lvl_bonuses_" + ToText(level)).Format(BonusAt(next, vamra::MAX_TALENT));
    }
}

void BuildingWindow::SetComplexUpgradeInfo() {
    const Complex& complex = *GetComplex();
    const ComplexPart* part = NextPart();
    const Building* required = IsInProgress() ? nullptr : RequiredBuilding();
    if (complex.Level() == 0) return SetFirstLevelInfo(complex);
    if (required)
        Shown(*_statusInfoText, "build_restriction_text").Format(Localization::Get(required->Name()).String);
    else if (part)
        SetPartInfo(*part);
    else
        Shown(*_statusInfoText, IsInProgress() ? "complex_upgrade_text" : "ready_to_upgrade");
}

// It begins with the part that it has from the start.
void BuildingWindow::SetFirstLevelInfo(const Complex& complex) {
    const auto first = std::ranges::find_if(complex.ComplexParts(), [](const auto& part) { return part->Level() > 0; });
    const auto* gift = first == complex.ComplexParts().end() ? nullptr : (*first)->GetCurrentLevelUpgrade();
    const bool isMedical = _buildingId == Building::MED_CENTRE_ID;
    Shown(*_upgradeName, isMedical ? "med_center_level_1" : "pro_center_level_1");
    Shown(*_statusInfoText, isMedical ? "med_zero_unlock_1" : "pro_zero_unlock_1");
    if (!gift) return;
    _gains[0]
        .Show(GetResourceIconBig(complex.ResourceType()), isMedical ? "med_zero_unlock_2" : "accumulation_value")
        .Format(ToStringNumber(isMedical ? gift->CapacityBonus : gift->GrowthBonus));
}

void BuildingWindow::SetPartInfo(const ComplexPart& part) {
    const tables::ComplexPartUpgrade none, *now = part.GetCurrentLevelUpgrade(), *next = part.GetNextLevelUpgrade();
    if (!next) return;
    if (!now) now = &none;
    _upgradeName->GetObject().SetActive(true);
    _upgradeName->SetTextForFormat("{0}-{1}");
    _upgradeName->Format(Localization::Get(part.UpgradeParamList().Name).String, next->Level);
    const SpriteRef icon = GetResourceIconBig(part.Complex().ResourceType());
    const std::string moreRoom = ToStringNumber(next->CapacityBonus - now->CapacityBonus);
    if (_buildingId == Building::MED_CENTRE_ID) return _gains[0].Show(icon, "first_aid_upgrade_bonus").Format(moreRoom);
    _gains[0].Show(icon, "accumulation_value").Format("+" + ToStringNumber(next->GrowthBonus - now->GrowthBonus));
    _gains[1].Show(Sprite::Find(STORE_ICON), "accumulation_limit_bonus").Format(moreRoom);
}

// A segment for each part of the complex's level.
void BuildingWindow::UpdateComplexProgress() {
    const Complex* complex = GetComplex();
    const auto* level = complex ? complex->CurrentUpgrade() : nullptr;
    const size_t all = level ? level->AllowedUpgrades.Upgrades.size() : 0;
    _progressRow->SetActive(all > 0);
    if (all == 0) return;
    const auto built = static_cast<size_t>(complex->GetBuiltUpgradesOnCurrentLevel());
    _progressValues->SetText(Format(built == 0    ? "<color=#b3b3b3DE>{0} / {1}</color>"
                                    : built < all ? "{0} <color=#b3b3b3DE>/ {1}</color>"
                                                  : "{0} / {1}",
                                    built, all));
    while (_segments->Children().size() < all) _segments->Children()[0]->CloneInto(*_segments);
    for (size_t i = 0; i < _segments->Children().size(); ++i) {
        Object& segment = *_segments->Children()[i];
        segment.SetActive(i < all);
        segment.Get<Image>()->SetColor(i < built                      ? _builtColor
                                       : i == built && IsInProgress() ? _inProgressColor
                                                                      : _openColor);
    }
}

void BuildingWindow::StartConstructionUpdate() {
    Building& building = GetBuilding();
    const bool inProgress = IsInProgress();
    const tables::UpgradeParams* step = BuildingsUtils::NextUpgrade(building);
    _imageLock->SetActive(inProgress);
    _clockAnimator->SetBool("play", inProgress);
    _progressStatus->GetObject().SetActive(building.Level() > 0);
    _progressStatus->SetAlias(inProgress ? "in_progress" : GetComplex() ? "upgrades" : "next_level");
    if (inProgress)
        ShowTime(*_buildingTimer, BuildingsUtils::NextBuildable(building).BuildTimeLeft());
    else if (step && step->ConstructionTime >= 1)
        ShowTime(*_buildingTimer, step->ConstructionTime);
    else
        _buildingTimer->SetAlias("instantly");
    UpdateButton();
}

void BuildingWindow::UpdateButton() {
    Building& building = GetBuilding();
    if (IsInProgress()) {
        const auto left = static_cast<float>(BuildingsUtils::NextBuildable(building).BuildTimeLeft());
        if (IsInTutorial()) return SetButton("free", "Gold");
        return SetButton("finish_build_price", "Gold", vamra::BOOSTERS, GameState::GetBoostCost(left));
    }
    if (const Building* required = RequiredBuilding()) return SetBuildRestrictionsButton(*required);
    const tables::UpgradeParams* step = BuildingsUtils::NextUpgrade(building);
    const int64_t price = step ? step->Price : 0;
    const std::string key = building.Level() == 0 ? "build_for_zero_level" : "build";
    SetButton(NextPart() ? "upgrade_price" : price < 1 ? key : key + "_price", "Primary", vamra::MONEY, price);
}

void BuildingWindow::SetBuildRestrictionsButton(const Building& required) {
    const auto necessary = BuildingsUtils::NextBuildable(GetBuilding()).NecessaryBuildingsToUpgrade();
    if (necessary.size() > 1) {
        SetButton("dependencies_completed", "Blue");
        _buttonText->Format(Game::State().BuildingsManager().GetCompletedRestrictionsCount(necessary),
                            necessary.size());
    } else {
        SetButton("build_restriction_action", "Blue");
        _buttonText->Format(Localization::Get(required.Name()).String, necessary.front().Level, "ui/next");
    }
}

void BuildingWindow::SetButton(const std::string& key, std::string_view style, vamra::ResourceType currency,
                               int64_t price) {
    _buttonText->SetAlias(key);
    _price->GetObject().Parent()->SetActive(price > 0);
    if (price > 0) _price->Format(GetResourceIconNormal(currency), ToStringNumber(price));
    if (const ButtonStyle* found = nullptr; FromText(style, found)) _button->Get<UIButtonStyle>()->UpdateStyle(found);
}

}  // namespace client
