#include "viewer/stadium/PitchShadows.h"

#include "viewer/stadium/scenery/Scenery.h"

namespace client {

static const Registered<PitchShadows> registeredPitchShadows("PitchShadows");
constexpr float ABOVE_GRASS = .012f;

void PitchShadows::AddFigure(const BonePlace& place, const Pose& pose) {
    const auto add = [&](size_t bone, vec3 from, vec3 to, float radius) {
        const BonePlace at = place * pose[bone];
        _next.push_back({at.position + at.rotation * from, at.position + at.rotation * to, radius});
    };
    add(SPINE, {0, -.08f, 0}, {0, .27f, 0}, .165f);
    add(HEAD, {0, 0, 0}, {0, .16f, 0}, .08f);
    for (const BodySide side : {RIGHT_SIDE, LEFT_SIDE}) {
        add(Sided(ARM, side), vec3(0), {0, -.3f, 0}, .045f);
        add(Sided(FOREARM, side), vec3(0), {0, -.35f, 0}, .03f);
        add(Sided(THIGH, side), vec3(0), {0, -.43f, 0}, .08f);
        add(Sided(SHIN, side), vec3(0), {0, -.48f, .04f}, .05f);
    }
}

void PitchShadows::Finish(vec3 ball) {
    _ball = ball;
    _limbs.swap(_next);
    _next.clear();
    _meshedFor.reset();
}

void PitchShadows::AddStreaks(MeshData& mesh, const Limb& limb) {
    const float height = (limb.from.y + limb.to.y) / 2;
    // Slant and strength: the key light, the dark straight below, a second floodlight.
    for (const vec3 cast : {vec3(.8f, .55f, .46f), vec3(0, 0, .6f), vec3(-1, .6f, .16f)}) {
        const bool isBelow = cast.x == 0;
        const float strength = cast.z * (isBelow ? std::exp(-height * 1.8f) : 1 - height * .14f);
        if (strength < .12f) continue;
        const auto drop = [&](vec3 p) { return vec3(p.x + cast.x * p.y, ABOVE_GRASS, p.z + cast.y * p.y); };
        const float radius = limb.radius * 1.35f + .03f + height * .025f + (isBelow ? .05f + height * .2f : 0);
        const vec3 from = drop(limb.from), line = drop(limb.to) - from + vec3(1e-4f, 0, 0), middle = from + line / 2.f;
        const vec3 along = glm::normalize(line) * radius, across(-along.z, 0, along.x);
        const float half = glm::length(line) / 2 / radius, reach = half + 1;
        const auto corner = [&](float u, float v) {
            return Vertex{middle + along * u + across * v, {}, {}, {u, v, half, strength}};
        };
        mesh.AddQuad(corner(-reach, -1), corner(reach, -1), corner(reach, 1), corner(-reach, 1));
    }
}

// However high the ball flies, one spot straight below tells where it is.
void PitchShadows::AddSpot(MeshData& mesh, vec3 ball) {
    const float height = std::min(ball.y, 6.f), radius = .23f + height * .035f, strength = .6f - height * .045f;
    const auto corner = [&](float u, float v) {
        return Vertex{{ball.x + .05f + u * radius, ABOVE_GRASS, ball.z + v * radius}, {}, {}, {u, v, 0, strength}};
    };
    mesh.AddQuad(corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1));
}

void PitchShadows::Submit(DrawQueue& queue, const mat4& toWorld) {
    const View& view = queue.GetView();
    if (std::exchange(_meshedFor, view.toClip) != view.toClip) {
        MeshData streaks;
        streaks.vertices.reserve(_limbs.size() * 12);
        streaks.indices.reserve(_limbs.size() * 18);
        for (const Limb& limb : _limbs)
            if (view.Sees(limb.from, 3)) AddStreaks(streaks, limb);
        for (const auto& [from, to] : Scenery::GoalFrames())
            if (view.Sees(from, 8)) AddStreaks(streaks, {from, to, .012f});
        AddSpot(streaks, _ball);
        _mesh->Set(std::move(streaks));
    }
    queue.Add(_mesh, _gather, toWorld);
    queue.Add(_mesh, _apply, toWorld);
}

}  // namespace client
