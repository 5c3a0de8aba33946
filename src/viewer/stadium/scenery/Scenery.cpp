/*
 * Turns simple shapes into quads in the stadium's meshes: tubes and walls go to SOLID, boards to
 * BOARDS, flags to FLAGS. Light is worked into the vertex colours as a shape is added. EndParts
 * closes what has been added so far as one part in each mesh, so a caller adds a whole group first
 * and calls it afterwards.
 */
#include "viewer/stadium/scenery/Scenery.h"

#include "base/Random.h"

namespace client {

void Scenery::AddTube(vec3 from, vec3 to, float radius, vec3 color, int sides) {
    // Carries the z axis onto the tube's direction, so that a circle in the xy plane becomes its
    // rim. The two ends must differ, or there is no direction to normalise.
    const quat turn(vec3(0, 0, 1), glm::normalize(to - from));
    const auto rim = [&](vec3 end, int i) {
        const float angle = glm::two_pi<float>() * static_cast<float>(i) / static_cast<float>(sides);
        const vec3 normal = turn * vec3(std::cos(angle), std::sin(angle), 0);
        // The light's direction is about one unit long, so the factor runs from about .62 on the
        // side turned away to 1.02 on the lit side.
        return Vertex{
            end + normal * radius, normal, {color * (.82f + .2f * glm::dot(normal, vec3(-.5f, .7f, -.5f))), 1}};
    };
    for (int i = 0; i < sides; ++i) meshes[SOLID].AddQuad(rim(from, i), rim(from, i + 1), rim(to, i + 1), rim(to, i));
}

void Scenery::AddWall(vec3 from, vec3 to, vec3 up, vec3 lowerColor, vec3 upperColor) {
    meshes[SOLID].AddQuad({from, {}, {lowerColor, 1}}, {from + up, {}, {upperColor, 1}}, {to + up, {}, {upperColor, 1}},
                          {to, {}, {lowerColor, 1}});
}

void Scenery::AddBoard(vec3 left, vec3 right, float height, int row) {
    constexpr float ROWS = 8;
    const auto corner = [&](float u, float v) {
        // v runs against the picture's rows and stops .04 of a row short of each edge, which keeps
        // the neighbouring rows out: row 7 spans .88 to .995.
        return Vertex{glm::mix(left, right, u) + vec3(0, height * v, 0),
                      {},
                      glm::vec4(1),
                      {u, (static_cast<float>(row) + .96f - v * .92f) / ROWS, 0, 0}};
    };
    meshes[BOARDS].AddQuad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
}

void Scenery::AddFlag(vec3 top, vec3 length, float height, float side) {
    constexpr float STRIPS = 8;
    const float chance = RandomNumber(0, 1);
    const auto corner = [&](float u, float v) {
        // `length` travels in the field that holds a tube's normal. The flag's one random number
        // goes to all its strips, so they agree where they meet.
        return Vertex{top + length * u - vec3(0, height * v, 0), length, glm::vec4(1), {u, v, side, chance}};
    };
    for (float i = 0; i < STRIPS; ++i)
        meshes[FLAGS].AddQuad(corner(i / STRIPS, 0), corner((i + 1) / STRIPS, 0), corner((i + 1) / STRIPS, 1),
                              corner(i / STRIPS, 1));
}

void Scenery::EndParts() {
    for (MeshData& mesh : meshes) mesh.EndPart(0);
}

}  // namespace client
