#include "screens/base/UIBuildingStatusPanel.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/base/BuildingsManager.h"
#include "platform/time/Changes.h"
#include "screens/base/BuildingWorldView.h"
#include "ui/buildings/BuildingsUtils.h"
#include "ui/text/Durations.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
const Registered<UIBuildingStatusPanel> registeredUIBuildingStatusPanel("UIBuildingStatusPanel");

constexpr float MARK_SECONDS = .4f;

ShopProblems ProblemsOfNextStep(Building& building) {
    const auto* part = dynamic_cast<ComplexPart*>(&BuildingsUtils::NextBuildable(building));
    return part ? Game::State().CheckUpgradeComplexPart(*part) : Game::State().CheckUpgradeBuilding(building);
}
}  // namespace

void UIBuildingStatusPanel::Describe(Description& d) {
    d.FIELDS(_canvasGroup, _nameLabel, _levelLabel, _timeLabel, _priceLabel, _progressSlider, _level, _construction,
             _checkMark, _buildIcon, _fadeTime, _affordableColor, _unaffordableColor, &UIBuildingStatusPanel::OnClick);
}

void UIBuildingStatusPanel::Awake() {
    Game::Routiner().AddOnTimerTick(this, &UIBuildingStatusPanel::UpdateState);
    EventManager::AddEventListener(InGameEvent::MoneyCountChange, this, &UIBuildingStatusPanel::UpdateState);
}

Building* UIBuildingStatusPanel::GetBuilding() const {
    return Game::Inited() ? Game::State().BuildingsManager().GetBuildingByID(_buildingId) : nullptr;
}

void UIBuildingStatusPanel::Setup(vec3 position, int buildingId) {
    _buildingId = buildingId;
    Transform().SetLocalPosition(position);
    if (const Building* building = GetBuilding()) {
        _nameLabel->SetAlias(building->Name());
        _levelLabel->SetText(ToText(building->Level()));
        _level->SetActive(building->Level() > 0);
    }
    UpdateState();
}

// The mark is stored when a construction begins, so that it is there also if that ends while the game is off.
void UIBuildingStatusPanel::UpdateState() {
    Building* building = GetBuilding();
    if (!building) return;
    const bool inProgress = BuildingsManager::IsInProgress(*building);
    const bool hadMark = BuildingsManager::HasFinishMark(_buildingId);
    const bool hasMark = inProgress || (hadMark && _shownInWindow != _buildingId);
    if (hasMark != hadMark) {
        BuildingsManager::SetFinishMark(_buildingId, hasMark);
        if (const auto menu = Game::WindowsManager().BottomMenu) menu->UpdateHomeNotification();
    }

    _construction->SetActive(inProgress);
    if (inProgress) SetupBuilding(*building);
    ShowMark(*_checkMark, hasMark && !inProgress);
    const ShopProblems problems = ProblemsOfNextStep(*building);
    const bool isAffordable = problems == ShopProblems::None;
    ShowMark(_buildIcon->GetObject(), !hasMark && Game::State().BuildingsManager().GetBuildingInProgress() < 0 &&
                                          (isAffordable || problems == ShopProblems::NotEnoughResourcesMoney));
    _buildIcon->SetColor(isAffordable ? _affordableColor : _unaffordableColor);
}

void UIBuildingStatusPanel::SetupBuilding(Building& building) {
    const int64_t left = std::max<int64_t>(BuildingsUtils::NextBuildable(building).BuildTimeLeft(), 0);
    const tables::UpgradeParams* step = BuildingsUtils::NextUpgrade(building);
    const int64_t whole = step ? step->ConstructionTime : 0;
    ShowTime(*_timeLabel, left);
    _priceLabel->Format(GetResourceIconNormal(vamra::BOOSTERS),
                        ToStringNumber(GameState::GetBoostCost(static_cast<float>(left))));
    _progressSlider->SetValue(whole > 0 ? 1 - static_cast<float>(left) / static_cast<float>(whole) : 0);
}

void UIBuildingStatusPanel::ShowMark(Object& mark, bool shown) {
    if (mark.IsActive() == shown) return;
    mark.SetActive(shown);
    if (!shown) return;
    mark.transform.SetLocalScale(vec3(.2f));
    StartTween(*this, ScaleTo(mark.transform, vec3(1), MARK_SECONDS).By(Ease::OUT_BACK));
}

void UIBuildingStatusPanel::BuildingWindowOpen(int buildingId) {
    _shownInWindow = buildingId;
    Fade(0);
    UpdateState();
}

void UIBuildingStatusPanel::BuildingWindowClose() {
    _shownInWindow = -1;
    Fade(1);
}

void UIBuildingStatusPanel::Fade(float alpha) {
    if (_fade) _fade->Stop();
    _canvasGroup->SetBlocksHits(alpha > 0);
    _fade = StartTween(*this, FadeTo(*_canvasGroup, alpha, _fadeTime));
}

void UIBuildingStatusPanel::OnClick() { BuildingWorldView::Focus(_buildingId, BuildingWorldView::WithWindow::YES); }

}  // namespace client
