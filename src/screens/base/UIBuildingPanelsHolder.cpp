#include "screens/base/UIBuildingPanelsHolder.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "model/base/Complex.h"
#include "screens/base/ResourceBubble.h"

namespace client {

static const Registered<UIBuildingPanelsHolder> registeredUIBuildingPanelsHolder("UIBuildingPanelsHolder");

void UIBuildingPanelsHolder::Awake() { Game::BuildingPanelsHolder = this; }

UIBuildingStatusPanel& UIBuildingPanelsHolder::GetBuildingProgressPanel(int id) {
    Weak<UIBuildingStatusPanel>& panel = _buildingPanel[id];
    if (panel) return *panel;
    panel = Game::AssetsManager().AddObject<UIBuildingStatusPanel>(PrefabNames::BuildingProgressPanel, GetObject());
    if (_shownInWindow > 0) panel->BuildingWindowOpen(_shownInWindow);
    return *panel;
}

ResourceBubble& UIBuildingPanelsHolder::GetResourceBubble(const Complex& complex) {
    Weak<ResourceBubble>& bubble = _buildingBubble[complex.Id()];
    if (!bubble) bubble = Game::AssetsManager().AddObject<ResourceBubble>(PrefabNames::ResourceBubble, GetObject());
    bubble->SetComplex(complex, GetBuildingProgressPanel(complex.Id()));
    return *bubble;
}

void UIBuildingPanelsHolder::FadeOutProgressPanels(int buildingId) {
    _shownInWindow = buildingId;
    for (const auto& [id, panel] : _buildingPanel) panel->BuildingWindowOpen(buildingId);
}

void UIBuildingPanelsHolder::FadeInProgressPanels() {
    _shownInWindow = -1;
    for (const auto& [id, panel] : _buildingPanel) panel->BuildingWindowClose();
}

}  // namespace client
