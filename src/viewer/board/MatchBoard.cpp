#include "app/Game.h"
#include "app/assets/Styles.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/space/Visual.h"
#include "viewer/playback/ViewerController.h"

namespace client {
namespace {

// The ground of the 2D view: pitch, track and stands are one sheet, with a crowd in the colours of the two clubs.
class MatchBoard : public Visual {
public:
    void Describe(Description& d) override { d("material", _material)("size", _size); }

    void Start() override {
        const auto corner = [this](float x, float z) {
            return Vertex{.position = vec3(x * _size.x, 0, z * _size.y) / 2.f};
        };
        MeshData sheet;
        sheet.AddQuad(corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1));
        _sheet = std::make_shared<Mesh>(std::move(sheet));
        if (ViewerController* viewer = ViewerController::Current())
            viewer->OnWatchersSpeed.Add(this, &MatchBoard::Stir);
        if (!Game::Inited() || !Game::Match().OpponentTeam()) return;
        const Match& match = Game::Match();
        const ColorStyle& cloth = *Styles::All().Colors("Shirt");
        _material.Set("ownFans", cloth.GetColorByIndex(match.PlayerTeam().GetTshirt().primary_color()));
        _material.Set("otherFans", cloth.GetColorByIndex(match.OpponentTeam()->GetTshirt().primary_color()));
    }

    void Submit(DrawQueue& queue, const mat4& toWorld) override {
        if (_sheet) queue.Add(_sheet, _material, toWorld);
    }

private:
    void Stir(float speed) {
        _sway += GetWorld().clock.Delta() * speed;
        _material.Set("sway", _sway).Set("excitement", std::clamp(speed - 1, 0.f, 1.f));
    }

    MeshMaterial _material;
    vec2 _size{100};
    MeshRef _sheet;
    float _sway = 0;
};
const Registered<MatchBoard> registeredMatchBoard("MatchBoard");

}  // namespace
}  // namespace client
