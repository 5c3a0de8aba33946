#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "platform/scene/Search.h"
#include "platform/time/Changes.h"
#include "screens/base/BakedModel.h"
#include "screens/base/BuildingWorldView.h"

namespace client {
namespace {

// Shows the land, and on it each building in the stage that its level has. The ground has one light map for all: the
// land's, darkened by the patch of each.
class BuildingMeshChanger : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_land); }

    void Start() override {
        for (BuildingWorldView* view : GetAllInChildren<BuildingWorldView>(GetObject())) _plots.push_back({view, {}});
        ShowBakedModel(*_land, LAND, {});
        if (_land->GetMesh()) _land->GetMesh()->LeaveToRenderer();
        ChangeBuildingMeshes();
        Game::ServerEventSystem().Add(ServerCmd::BuildingLevelChangeEvent, this,
                                      &BuildingMeshChanger::ChangeBuildingMeshes);
    }

private:
    static constexpr const char* LAND = "base/land";
    static constexpr float RISE_SECONDS = .7f;

    struct Plot {
        Weak<BuildingWorldView> view;
        std::string model;
    };

    void ChangeBuildingMeshes() {
        bool changed = !_land->materials[1].GetShader();
        for (Plot& plot : _plots) changed |= ChangeBuildingMesh(plot);
        if (changed) LightGround();
    }

    bool ChangeBuildingMesh(Plot& plot) {
        const Building* building = plot.view->GetBuilding();
        if (!building || plot.model == "base/" + building->Prefab()) return false;
        const bool hasGrown = !std::exchange(plot.model, "base/" + building->Prefab()).empty();
        MeshRenderer& model = plot.view->Model();
        ShowBakedModel(model, plot.model, {});
        if (!hasGrown) return true;
        model.Transform().SetLocalScale({1, .4f, 1});
        StartTween(*this, ScaleTo(model.Transform(), vec3(1), RISE_SECONDS).By(Ease::OUT_BACK));
        return true;
    }

    void LightGround() {
        MeshMaterial ground("Baked");
        ground.Define("UNBAKED", 1);
        if (auto light = ReadGroundLight(LAND)) {
            for (const Plot& plot : _plots)
                if (const auto patch = plot.model.empty() ? std::nullopt : ReadGroundLight(plot.model))
                    light->Darken(*patch);
            ground = GroundMaterial(std::move(*light));
        }
        for (const Plot& plot : _plots)
            if (!plot.model.empty()) plot.view->Model().materials[1] = ground;
        _land->materials[1] = ground.SetOrder(2);
    }

    Weak<MeshRenderer> _land;
    std::vector<Plot> _plots;
};
const Registered<BuildingMeshChanger> registeredBuildingMeshChanger("BuildingMeshChanger");

}  // namespace
}  // namespace client
