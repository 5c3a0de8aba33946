#include "app/Game.h"
#include "app/text/Localization.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "screens/base/BuildingPicture.h"
#include "screens/base/BuildingWorldView.h"
#include "ui/buildings/BuildingsUtils.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// One required building. Only one that is still too low can be pressed.
class BuildDependency : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_buildingImage, _buildingName, _buildingLevel, _complete, _incomplete, _metColor, _unmetColor);
    }

    void Init(const Building& building, int level) {
        const bool isMet = building.Level() >= level;
        _buildingImage->Show(building, level);
        _buildingName->SetAlias(building.Name());
        _buildingLevel->Format(level, building.Level());
        _buildingLevel->SetColor(isMet ? _metColor : _unmetColor);
        _complete->SetActive(isMet);
        _incomplete->SetActive(!isMet);
        Get<TovikUIButton>()->SetButtonEnabled(!isMet);
    }

private:
    Weak<BuildingPicture> _buildingImage;
    Weak<TovikUIText> _buildingName, _buildingLevel;
    Weak<Object> _complete, _incomplete;
    Color _metColor, _unmetColor;
};

// Lists what a building's next step requires, those first that are missing. Opened with that building's id.
class BuildDependenciesWindow : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d("_text", _text)("PopupHeader", _header)("_dependencyList", _dependencyList)("_row", _row);
    }
    void ReOpen(const WindowArgs& args) override { Open(args); }

    void Open(const WindowArgs& args) override {
        BasePopupWindow::Open(args);
        const BuildingsManager& buildings = Game::State().BuildingsManager();
        Building* building = buildings.GetBuildingByID(args.Get<int>(0));
        if (!building) return Log(LogLevel::Error, "building null!!!");
        auto given = BuildingsUtils::NextBuildable(*building).NecessaryBuildingsToUpgrade();
        if (given.size() < 2) given = building->NecessaryBuildingsToUpgrade();
        std::vector necessary(given.begin(), given.end());
        std::ranges::sort(necessary, {}, [&](const auto& pair) { return std::pair(buildings.IsMet(pair), pair.Id); });

        _header->Format(Localization::Get(building->Name()).String, building->Level());
        const int met = buildings.GetCompletedRestrictionsCount(necessary);
        _text->Format(met > 0 ? Format("<color=accent>{0}</color>", met) : ToText(met), necessary.size());
        for (const auto& row : std::exchange(_rows, {})) row->GetObject().Destroy();
        for (const tables::IdLevelPair& pair : necessary)
            if (const Building* required = buildings.GetBuildingByID(pair.Id)) AddRow(*required, pair.Level);
    }

private:
    void AddRow(const Building& required, int level) {
        Object& row = _row->CloneInto(*_dependencyList);
        row.SetActive(true);
        _rows.emplace_back(row.Get<BuildDependency>())->Init(required, level);
        row.Get<TovikUIButton>()->OnClick.Do(this, [this, id = required.Id()] { OnBuildingClick(id); });
    }

    void OnBuildingClick(int buildingId) {
        Close(true);
        BuildingWorldView::Focus(buildingId, BuildingWorldView::WithWindow::YES);
    }

    Weak<TovikUIText> _text, _header;
    Weak<Object> _dependencyList, _row;
    std::vector<Weak<BuildDependency>> _rows;
};
const Components<BuildDependency, BuildDependenciesWindow> registeredBuildDependenciesWindow;

}  // namespace
}  // namespace client
