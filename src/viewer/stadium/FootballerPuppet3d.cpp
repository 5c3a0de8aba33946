#include "viewer/stadium/FootballerPuppet3d.h"

#include "model/squad/Player.h"
#include "ui/figures/PlayerRenderer.h"

namespace client {

static const Registered<FootballerPuppet3d> registeredFootballerPuppet3d("FootballerPuppet3d");

void FootballerPuppet3d::Describe(Description& d) {
    FootballerPuppet::Describe(d);
    d.FIELDS(_renderer, _plateHeight);
}

void FootballerPuppet3d::SetPlayer(const Player* player) {
    FootballerPuppet::SetPlayer(player);
    if (player) _renderer->UpdateAppearanceInMatch(player->Kicker());
    _renderer->UpdateTshirt(GetTShirt(player));
}

void FootballerPuppet3d::Move(const Playhead& at, const engine::Footballer* footballer) {
    constexpr float OVER_HIS_NECK = .42f;
    _mover.Update(at, footballer);
    const vec3 place = _mover.Place().position, body = _mover.InScene(PELVIS).position - place;
    Transform().SetLocalPosition(place);
    const float plate = std::max(_plateHeight, _mover.InScene(HEAD).position.y + OVER_HIS_NECK);  // When he leaps.
    _footballerInfo->SetLocalPosition({body.x, plate, body.z});
    _renderer->Transform().SetLocalRotation(_mover.Place().rotation);
    _renderer->SetPose(_mover.GetPose());
    _renderer->SetFace(_mover.OpenMouth(), 0);
}

}  // namespace client
