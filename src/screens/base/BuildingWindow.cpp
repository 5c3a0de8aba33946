#include "screens/base/BuildingWindow.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/base/BuildingsManager.h"
#include "platform/time/Changes.h"
#include "screens/base/BuildingPicture.h"
#include "screens/base/BuildingWorldView.h"
#include "screens/base/UIBuildingPanelsHolder.h"
#include "ui/buildings/BuildingsUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/windows/WindowsManager.h"

// How the window comes and goes, and what its button does. What it shows: BuildingWindowInfo.cpp.
namespace client {

namespace {
const Registered<BuildingWindow> registeredBuildingWindow("BuildingWindow");

constexpr float CHANGE_SECONDS = .15f;
}  // namespace

void BuildingWindow::Describe(Description& d) {
    Window::Describe(d);
    d.FIELDS(_body, _buildingName, _buildingLevel, _description, _closeButton, _bonusesObj, _progressObj, _maxLevelObj,
             _imageLock, _progressRow, _bonuses, _gains, _progressStatus, _progressValues, _upgradeName,
             _statusInfoText, _buildingTimer, _buttonText, _segments, _buildingImage, _finishedImage, _clockAnimator,
             _button, _price, _builtColor, _inProgressColor, _openColor, _conditionSound,
             &BuildingWindow::OnButtonClick);
}

Building& BuildingWindow::GetBuilding() const {
    Building* building = Game::State().BuildingsManager().GetBuildingByID(_buildingId);
    if (!building) throw std::runtime_error(Format("there is no building {0}", _buildingId));
    return *building;
}

ComplexPart* BuildingWindow::NextPart() const { return GetComplex() ? GetComplex()->GetNextComplexPart() : nullptr; }

Building* BuildingWindow::RequiredBuilding() const {
    const BuildingsManager& buildings = Game::State().BuildingsManager();
    return NextPart() ? buildings.GetRequiredBuildingForUpgrades(GetBuilding())
                      : buildings.GetRequiredBuilding(GetBuilding().GetNextLevelUpgrade());
}

bool BuildingWindow::IsInProgress() const { return BuildingsManager::IsInProgress(GetBuilding()); }

void BuildingWindow::Open(const WindowArgs& args) {
    Window::Open(args);
    _body->SetAlpha(1);
    InitWindow(args.Get<int>(0));
    const WindowsManager& windows = Game::WindowsManager();
    if (windows.BottomMenu) windows.BottomMenu->HideWithAnimation();
    if (windows.HUD) windows.HUD->FadeOutItems();
    Game::ServerEventSystem().Add({ServerCmd::BuildBuilding, ServerCmd::BuildComplex,
                                   ServerCmd::BuildingLevelChangeEvent, ServerCmd::ComplexLevelChangeEvent},
                                  this, &BuildingWindow::OnServerNews);
    EventManager::AddEventListener(InGameEvent::MoneyCountChange, this, &BuildingWindow::UpdateButton);
    EventManager::AddEventListener(InGameEvent::MedKitChange, this, &BuildingWindow::UpdateMedKits);
    Game::Routiner().AddOnTimerTick(this, &BuildingWindow::OnTick);
}

// Under another window the camera stays where it is, since this one will come back.
void BuildingWindow::Close(bool removeFromStack) {
    if (!IsActive()) return;
    Log(LogLevel::Info, "[BuildingWindow] Close!");
    Game::ServerEventSystem().Remove(this);
    EventManager::RemoveEventListeners(this);
    Game::Routiner().RemoveOnTimerTick(this);
    StopTweens(*this);
    const WindowsManager& windows = Game::WindowsManager();
    if (windows.BottomMenu) windows.BottomMenu->ShowWithAnimation();
    if (Game::BuildingPanelsHolder) Game::BuildingPanelsHolder->FadeInProgressPanels();
    if (removeFromStack && windows.HUD) windows.HUD->FadeInItems();
    if (removeFromStack && windows.BaseCamera) windows.BaseCamera->UnFocus();
    Window::Close(removeFromStack);
}

void BuildingWindow::ChangeWindow(int buildingId) {
    if (buildingId == _buildingId) return;
    StopTweens(*this);
    const TweenId change = StartTween(*this, Tween());
    change->Append(FadeTo(*_body, 0, CHANGE_SECONDS)).Call([this, buildingId] { InitWindow(buildingId); });
    change->Append(FadeTo(*_body, 1, CHANGE_SECONDS));
}

void BuildingWindow::InitWindow(int buildingId) {
    _buildingId = buildingId;
    _closeButton->SetActive(!IsInTutorial() || Game::State().TutorData().IsHelpStateNow);
    _button->SetButtonEnabled(true);
    BuildingWorldView::Focus(buildingId, BuildingWorldView::WithWindow::NO);
    if (Game::BuildingPanelsHolder) Game::BuildingPanelsHolder->FadeOutProgressPanels(buildingId);
    UpdateBuildingInfo();
}

// News of other buildings counts too: it may be what this one has been waiting for.
void BuildingWindow::OnServerNews() {
    _button->SetButtonEnabled(true);
    UpdateBuildingInfo();
}

void BuildingWindow::OnTick() {
    UpdateMedKits();
    if (IsInProgress()) StartConstructionUpdate();
}

void BuildingWindow::OnButtonClick() {
    ComplexPart* part = NextPart();
    bool sent = false;
    if (IsInProgress())
        sent =
            part ? BuildingsUtils::TryComplexPartBoost(*part) : BuildingsUtils::TryBoostBuildingUpgrade(GetBuilding());
    else if (const Building* required = RequiredBuilding())
        RequiredBuildingAction(*required);
    else
        sent = part ? BuildingsUtils::TryBuildComplexPart(*part) : BuildingsUtils::TryUpgradeBuilding(GetBuilding());
    _button->SetButtonEnabled(!sent);
}

void BuildingWindow::RequiredBuildingAction(const Building& required) {
    PlaySound(_conditionSound, &GetObject());
    if (BuildingsUtils::NextBuildable(GetBuilding()).NecessaryBuildingsToUpgrade().size() < 2)
        InitWindow(required.Id());
    else
        Game::WindowsManager().OpenWindow(PrefabNames::BuildDependenciesWindow, _buildingId);
}

}  // namespace client
