#pragma once

#include "screens/base/UIBuildingStatusPanel.h"

namespace client {

class Complex;
class ResourceBubble;

// Keeps what floats over the buildings, made when first asked for. Game::BuildingPanelsHolder.
class UIBuildingPanelsHolder : public Component {
public:
    void Awake() override;

    UIBuildingStatusPanel& GetBuildingProgressPanel(int id);
    ResourceBubble& GetResourceBubble(const Complex& complex);

    // While the window of a building is open.
    void FadeOutProgressPanels(int buildingId);
    void FadeInProgressPanels();

private:
    std::map<int, Weak<UIBuildingStatusPanel>> _buildingPanel;
    std::map<int, Weak<ResourceBubble>> _buildingBubble;
    int _shownInWindow = -1;
};

}  // namespace client
