#pragma once

#include "platform/space/Visual.h"
#include "screens/base/CameraShifter.h"

namespace client {

class Building;
class Complex;
class ResourceBubble;
class TutorialElement;

// One building of the base in the scene. A tap on it opens its window; it keeps its sign, its bubble and its crane in
// step with what the server tells.
class BuildingWorldView : public Component, public PointerClickHandler {
public:
    // The camera flies there, unless it is there. The window opens, or changes to this building.
    enum class WithWindow { NO, YES };
    static void Focus(int buildingId, WithWindow withWindow);

    void Describe(Description& d) override;
    void Start() override;
    void OnPointerClick(PointerEventData& data) override;

    int BuildingId() const { return _buildingId; }
    Building* GetBuilding() const;  // nullptr: the tables have none such, or nobody is logged in.
    MeshRenderer& Model() const { return *_model; }
    vec3 BuildingPanelPosition() const;  // It rises with the building.
    CameraShifter::Pose Framing() const;
    const TutorialElement* Lesson() const;  // nullptr unless the tutorial points at this building.

private:
    Complex* Producer() const;
    size_t Stage() const;
    void UpdateBuildingData();
    template <class News>
    void OnBuildingNews(const News& news);
    void UpdateFocus();
    void TrySetupBubble();
    void UpdateBubble();

    int _buildingId = 1;
    Weak<MeshRenderer> _model;
    Weak<Object> _crane;
    vec3 CameraPoint{0};
    float CameraRotation = 0, CameraShiftRotation = 20;
    std::vector<float> CameraZoom, _panelHeights;  // For each stage.

    Weak<ResourceBubble> _bubble;
};

}  // namespace client
