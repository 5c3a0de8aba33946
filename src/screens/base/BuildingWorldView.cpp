#include "screens/base/BuildingWorldView.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/base/BuildingsManager.h"
#include "platform/scene/Search.h"
#include "screens/base/BuildingWindow.h"
#include "screens/base/ResourceBubble.h"
#include "screens/base/UIBuildingPanelsHolder.h"
#include "ui/widgets/TutorialElement.h"
#include "ui/windows/WindowsManager.h"

#include <vamra.pb.h>

namespace client {

namespace {
const Registered<BuildingWorldView> registeredBuildingWorldView("BuildingWorldView");

// The window takes the right of the screen: the building is to stand in the middle of the rest.
constexpr float OFFSET_FOR_EACH_METRE = -.185f;

float OfStage(const std::vector<float>& values, size_t stage) {
    return values.empty() ? 0 : values[std::min(stage, values.size() - 1)];
}
}  // namespace

void BuildingWorldView::Focus(int buildingId, WithWindow withWindow) {
    CameraShifter* camera = CameraShifter::Current();
    if (!camera) return;
    const auto views = GetAllInChildren<BuildingWorldView>(camera->GetObject());
    const auto view = std::ranges::find(views, buildingId, &BuildingWorldView::BuildingId);
    if (view == views.end() || !(*view)->GetBuilding()) return;
    if (camera->FocusTarget() != *view || camera->IsUnfocusing()) camera->FocusOn(**view);
    if (withWindow == WithWindow::NO) return;
    WindowsManager& windows = Game::WindowsManager();
    if (const auto window = windows.GetActiveWindow<BuildingWindow>(PrefabNames::BuildingWindow))
        window->ChangeWindow(buildingId);
    else
        windows.OpenWindow(PrefabNames::BuildingWindow, buildingId);
}

void BuildingWorldView::Describe(Description& d) {
    d.FIELDS(_buildingId, _model, _crane, _panelHeights, CameraPoint, CameraRotation, CameraShiftRotation, CameraZoom);
}

void BuildingWorldView::Start() {
    if (!GetBuilding()) return;
    using Self = BuildingWorldView;
    constexpr auto LOW = ServerEventPriority::Low;
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add({ServerCmd::BuildComplex, ServerCmd::ComplexLevelChangeEvent}, this, &Self::UpdateBuildingData, LOW);
    server.Add(ServerCmd::BuildBuilding, this, &Self::OnBuildingNews<vamra::UpgradeBuildingResponse>, LOW);
    server.Add(ServerCmd::BuildingLevelChangeEvent, this, &Self::OnBuildingNews<vamra::BuildingLevelChange>, LOW);
    TrySetupBubble();
    UpdateBuildingData();
}

void BuildingWorldView::TrySetupBubble() {
    const Complex* producer = Producer();
    if (!producer || !Game::BuildingPanelsHolder) return;
    _bubble = &Game::BuildingPanelsHolder->GetResourceBubble(*producer);
    EventManager::AddEventListener({InGameEvent::ComplexShowBubbleStateChanged, InGameEvent::MainScreenShown}, this,
                                   &BuildingWorldView::UpdateBubble);
}

Building* BuildingWorldView::GetBuilding() const {
    return Game::Inited() ? Game::State().BuildingsManager().GetBuildingByID(_buildingId) : nullptr;
}

Complex* BuildingWorldView::Producer() const {
    auto* complex = dynamic_cast<Complex*>(GetBuilding());
    const vamra::ResourceType type = complex ? complex->ResourceType() : vamra::UNDEFINED_RESOURCE_TYPE;
    return type == vamra::UNDEFINED_RESOURCE_TYPE || type == vamra::MEDKIT ? nullptr : complex;
}

size_t BuildingWorldView::Stage() const {
    const Building* building = GetBuilding();
    return building ? static_cast<size_t>(building->PrefabId()) : 0;
}

vec3 BuildingWorldView::BuildingPanelPosition() const {
    return {CameraPoint.x, OfStage(_panelHeights, Stage()), CameraPoint.z};
}

CameraShifter::Pose BuildingWorldView::Framing() const {
    const float distance = OfStage(CameraZoom, Stage());
    return {.point = CameraPoint,
            .yaw = CameraRotation,
            .distance = distance,
            .pitch = CameraShiftRotation,
            .offset = distance * OFFSET_FOR_EACH_METRE};
}

const TutorialElement* BuildingWorldView::Lesson() const {
    const auto* element = Get<TutorialElement>();
    return element && element->IsEnabled() ? element : nullptr;
}

void BuildingWorldView::OnPointerClick(PointerEventData& data) {
    if (data.button != PointerButton::LEFT || data.dragging) return;
    if (!IsInTutorial() || Lesson()) Focus(_buildingId, WithWindow::YES);
}

void BuildingWorldView::UpdateBuildingData() {
    const Building* building = GetBuilding();
    if (!building) return;
    _crane->SetActive(BuildingsManager::IsInProgress(*building));
    if (Game::BuildingPanelsHolder)
        Game::BuildingPanelsHolder->GetBuildingProgressPanel(_buildingId).Setup(BuildingPanelPosition(), _buildingId);
    UpdateBubble();
}

// The building is framed anew, also where the player has turned his view.
template <class News>
void BuildingWorldView::OnBuildingNews(const News& news) {
    if (news.id() == _buildingId) UpdateFocus();
    UpdateBuildingData();
}

void BuildingWorldView::UpdateFocus() {
    CameraShifter* camera = CameraShifter::Current();
    if (camera && camera->FocusTarget() == this && !camera->IsUnfocusing()) camera->FocusOn(*this);
}

void BuildingWorldView::UpdateBubble() {
    if (const Complex* producer = Producer(); producer && _bubble) _bubble->SetShowState(producer->ShowBubble());
}

}  // namespace client
