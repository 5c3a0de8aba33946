#pragma once

#include "engine/ball/Collision.h"

#include <array>
#include <optional>
#include <vector>

namespace engine {

class BallPhysics;

enum class CollisionType {
    GROUND,
    CROSS_BAR,
    POST,
    GATES_MESH_TOP,
    GATES_MESH_BACK,
    GATES_MESH_SIDE,
    BILLBOARD_LEFT,
    BILLBOARD_RIGHT,
    BILLBOARD_UPPER,
    NONE,
};

// What the ball can hit: the ground, the two goals with their nets, and the boards.
class StadiumGeometry {
public:
    enum class Part { LEFT, RIGHT, UPPER };

    // A post is given foot first, then top; a crossbar by its two ends; a net or board by its four corners in order.
    // Of obstacles hit at equal distance the one added first counts. Throws when there are too few points.
    void add(Part part, CollisionType type, const std::vector<Coords3d>& points);

    // A step that ends here hits nothing, like almost all.
    static bool isInOpenSpace(const Coords3d& end) {
        return end.Z >= 0 && end.X > -NEAR_END && end.X < NEAR_END && end.Y < NEAR_SIDE && end.Y > -NEAR_SIDE;
    }

    // Where the ball really is after a physics step from start to end, followed through up to eleven bounces.
    // speed becomes that of the next step.
    Coords3d getNextPointCheckCollision(const BallPhysics& ball, const Coords3d& start, const Coords3d& end,
                                        Coords3d& speed, bool rollingOnGround) const;

private:
    static constexpr double NEAR_END = 44.7, NEAR_SIDE = 29.7;  // From here on there may be obstacles.

    // Seen from above.
    struct Box {
        Coords min;
        Coords max;
    };
    struct Obstacle {
        CollisionType type;
        Box reach;                            // A step that stays out of it needs no closer look.
        std::array<Coords3d, 2> axis;         // Of a post or crossbar.
        std::array<Triangle3d, 2> triangles;  // Of a net or board.
    };

    // The nearest one from the start of the step.
    std::optional<Collision> calcCollisions(const BallPhysics& ball, const Coords3d& start, const Coords3d& end,
                                            const Coords3d& speed, bool rollingOnGround) const;

    std::array<std::vector<Obstacle>, 3> _parts;  // By Part; the ground comes before them all.
};

}  // namespace engine
