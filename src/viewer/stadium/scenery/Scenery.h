#pragma once

#include "platform/space/MeshData.h"
#include "platform/ui/Geometry.h"

// The stadium's meshes, built from its measures. Their light lies in their vertices' colours, so that nothing large
// needs more than a few operations for a pixel. Each kind has the shader of its name in content/shaders/stadium.
namespace client {

struct Scenery {
    enum Kind { GRASS, LINES, SOLID, BOARDS, NETS, TERRACES, FLAGS, GLOWS, KINDS };
    using vec2 = glm::vec2;
    using vec3 = glm::vec3;

    static std::vector<std::pair<vec3, vec3>> GoalFrames();  // Both ends of each post and crossbar.

    void AddPitch();  // With its goals and boards, where the match engine has them.
    void AddNearBoards();
    void AddStands(bool near);

    void AddTube(vec3 from, vec3 to, float radius, vec3 color, int sides = 8);
    void AddWall(vec3 from, vec3 to, vec3 up, vec3 lowerColor, vec3 upperColor);
    void AddBoard(vec3 left, vec3 right, float height, int row);  // A row of the picture stadium/boards.
    // It waves from its pole along `length`. side: 0 in the home colours, 1 in the guests', -1 a corner flag.
    void AddFlag(vec3 top, vec3 length, float height, float side);
    void EndParts();  // What was added since is drawn, or left out, together.

    std::array<platform::MeshData, KINDS> meshes;
};

}  // namespace client
