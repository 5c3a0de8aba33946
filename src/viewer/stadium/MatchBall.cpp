#include "platform/space/Visual.h"
#include "viewer/stadium/FootballerMover.h"

namespace client {
namespace {

// A distant ball is drawn larger than life, or nobody could follow it.
class MatchBall : public Visual {
public:
    void Awake() override {
        constexpr int AROUND = 20, DOWN = 12;
        const auto corner = [](int around, int down) {
            const vec3 normal = Turned(vec3(down * 180.f / DOWN - 90, around * 360.f / AROUND, 0)) * vec3(0, 0, 1);
            return Vertex{normal, normal};
        };
        MeshData sphere;
        for (int i = 0; i < AROUND; ++i)
            for (int j = 0; j < DOWN; ++j)
                sphere.AddQuad(corner(i, j), corner(i, j + 1), corner(i + 1, j + 1), corner(i + 1, j));
        _mesh = std::make_shared<Mesh>(std::move(sphere));
    }

    void Submit(DrawQueue& queue, const mat4& toWorld) override {
        constexpr float NEAR_RADIUS = .12f, FAR_RADIUS = .17f, GROWS_FROM = 22;
        const float distance = glm::distance(vec3(toWorld[3]), queue.GetView().eye);
        const float radius = std::clamp(NEAR_RADIUS * distance / GROWS_FROM, NEAR_RADIUS, FAR_RADIUS);
        mat4 place = toWorld * glm::mat4(glm::mat3(radius));
        place[3].y += radius - BALL_HEIGHT;
        queue.Add(_mesh, _material, place);
    }

private:
    MeshRef _mesh;
    MeshMaterial _material{"stadium/Ball"};
};
const Registered<MatchBall> registeredMatchBall("MatchBall");

}  // namespace
}  // namespace client
