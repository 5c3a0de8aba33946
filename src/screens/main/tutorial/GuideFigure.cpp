#include "screens/main/tutorial/GuideFigure.h"

#include "platform/scene/World.h"
#include "ui/figures/FootballerBody.h"

namespace client {

namespace {
const Registered<GuideFigure> registeredGuideFigure("GuideFigure");

constexpr std::array GUIDE_MOTIONS{"Guide Idle", "Guide Talk", "Guide Hello", "Guide FixHair"};
}  // namespace

GuideFigure::GuideFigure() : _animator(FootballerBody::Get().motions, FigureHash(GUIDE_MOTIONS[0])) {
    const Skeleton& skeleton = FootballerBody::Get().skeleton;
    _skin.SetRestPose(skeleton.rest);
    _skin.SetPose(Stance().Solve(skeleton));
    for (size_t i = 0; i < _materials.size(); ++i)
        _materials[i] = MeshMaterial("Guide").Define("MATERIAL", static_cast<int>(i));
}

void GuideFigure::Perform(int girlAnimationState) {
    _animator.CrossFade(FigureHash(GUIDE_MOTIONS.at(static_cast<size_t>(girlAnimationState))), .3f);
}

void GuideFigure::Update() {
    constexpr double BLINK_SECONDS = .16, BETWEEN_BLINKS = 3.7;
    _animator.Update(GetWorld().clock.RealDelta());
    const Stance stance = _animator.GetStance();
    _skin.SetPose(stance.Solve(FootballerBody::Get().skeleton));
    const double blink = std::min(std::fmod(GetWorld().clock.RealNow(), BETWEEN_BLINKS) / BLINK_SECONDS, 1.);
    _materials[1].Set("face", vec2(stance[Stance::MOUTH].x, std::sin(blink * glm::pi<double>())));
}

void GuideFigure::Submit(DrawQueue& queue, const mat4& toWorld) {
    if (!_body) _body = Mesh::Find("guide/body-portrait");
    if (!_hair) _hair = Mesh::Find("guide/ponytail-portrait");
    queue.Add(_skin.Bent(_body), _materials, toWorld);
    queue.Add(_skin.Bent(_hair), _materials, toWorld);
}

}  // namespace client
