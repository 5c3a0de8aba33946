#include "screens/team/builder/BuilderFieldFormation.h"

namespace client {

namespace {
const Registered<BuilderFieldFormation> registeredBuilderFieldFormation("BuilderFieldFormation");
}

void BuilderFieldFormation::Describe(Description& d) {
    d.FIELDS(_indicator, _indicatorMainPosition, _indicatorCombinePosition, _cells);
}

void BuilderFieldFormation::Awake() {
    for (const auto& cell : _cells) cell->Indicator = _indicator;
}

AvatarDropCellField* BuilderFieldFormation::GetCell(engine::Positions position) const {
    for (const auto& cell : _cells)
        if (cell->CellPosition == position) return cell.Get();
    return nullptr;
}

void BuilderFieldFormation::RemoveAvatar(int playerId) {
    for (const auto& cell : _cells) cell->RemoveAvatar(playerId);
}

void BuilderFieldFormation::ClearAllCells() {
    for (const auto& cell : _cells) cell->Clear();
    HideAllIndicators();
}

void BuilderFieldFormation::ShowIndicatorsByPlayerPosition(const Player& player) {
    for (const auto& cell : _cells) cell->SetOpenFor(&player);
    if (const auto* cell = GetCell(player.Position())) _indicatorMainPosition->ShowOn(cell->Transform());
    if (const auto* cell = GetCell(player.CombinationPosition())) _indicatorCombinePosition->ShowOn(cell->Transform());
}

void BuilderFieldFormation::HideAllIndicators() {
    for (const auto& cell : _cells) cell->SetOpenFor(nullptr);
    for (const auto& indicator : {_indicator, _indicatorMainPosition, _indicatorCombinePosition}) indicator->Hide();
}

}  // namespace client
