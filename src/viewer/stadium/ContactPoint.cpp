#include "viewer/stadium/ContactPoint.h"

namespace client {

glm::vec3 ContactPoint(const FigureState& state, const Stance& stance, const Pose& pose) {
    const BodySide side = state.mirrored ? LEFT_SIDE : RIGHT_SIDE;
    const auto on = [&](size_t bone, glm::vec3 offset) { return (pose[bone] * BonePlace{offset}).position; };
    const std::string_view bone = state.Note("bone");
    if (bone == "foot") return on(Sided(FOOT, side), {0, -.03f, .08f}) + glm::vec3(0, 0, .12f);
    if (bone == "knee") return on(Sided(THIGH, side), {0, -.33f, .2f});
    if (bone == "chest") return on(CHEST, {0, .1f, .25f});
    if (bone == "head") return on(HEAD, {0, .25f, .17f});
    return bone == "ball" ? stance.PropPosition(pose) : pose[PELVIS].position;
}

}  // namespace client
