#include "engine/ball/BallPhysics.h"

#include "engine/math/Geometry3d.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace {

// A pitch with the right goal and its board, and the board behind the upper touch line.
BallPhysics makePhysics() {
    using enum CollisionType;
    BallPhysics ball;
    const auto addRight = [&](CollisionType type, const std::vector<Coords3d>& points) {
        ball.stadium.add(StadiumGeometry::Part::RIGHT, type, points);
    };
    for (const double y : {3.66, -3.66}) {
        addRight(GATES_MESH_SIDE, {{45, y, 0}, {47, y, 0}, {47, y, 2.44}, {45, y, 2.44}});
        addRight(POST, {{45, y, 0}, {45, y, 2.44}});
    }
    addRight(GATES_MESH_BACK, {{47, -3.66, 0}, {47, 3.66, 0}, {47, 3.66, 2.44}, {47, -3.66, 2.44}});
    addRight(GATES_MESH_TOP, {{45, -3.66, 2.44}, {45, 3.66, 2.44}, {47, 3.66, 2.44}, {47, -3.66, 2.44}});
    addRight(CROSS_BAR, {{45, -3.66, 2.44}, {45, 3.66, 2.44}});
    addRight(BILLBOARD_RIGHT, {{50, -30, 0}, {50, 30, 0}, {50, 30, 1}, {50, -30, 1}});
    ball.stadium.add(StadiumGeometry::Part::UPPER, BILLBOARD_UPPER,
                     {{-45, 33, 0}, {45, 33, 0}, {45, 33, 1}, {-45, 33, 1}});
    return ball;
}

Coords3d lastPoint(const BallTrajectory& trajectory) { return trajectory.back().Point(); }

}  // namespace

TEST(BallPhysics, ArrivesWhereItIsSent) {
    const BallPhysics ball = makePhysics();
    for (const int frames : {2, 9, 20}) {
        const Coords3d start{-10, 5, 0.5}, target{8, -9, 1.5};
        const auto flight = ball.calcTrajectory(start, ball.getSpeedByAir(start, target, frames), frames);
        ASSERT_EQ(int(flight.size()), frames);
        EXPECT_TRUE(lastPoint(flight) == target) << frames;

        const auto roll = ball.calcTrajectory({0, 0, 0}, ball.getSpeedByGround({0, 0}, {8, 3}, frames), frames);
        EXPECT_TRUE((lastPoint(roll) == Coords3d{8, 3, 0})) << frames;
    }
    EXPECT_TRUE(ball.calcTrajectory({1, 1, 0}, {}, 0).empty());
    EXPECT_TRUE((lastPoint(ball.calcTrajectory({1, 1, 0}, {}, 3)) == Coords3d{1, 1, 0}));
    EXPECT_EQ(ball.getTrajectoryByAir({0, 0, 0}, {9, 0, 0}, 4, true).size(), 12u);
    EXPECT_GT(ball.getTrajectoryByGround({0, 0, 0}, {9, 0, 0}, 4)[1].Z, 0.1);
}

TEST(BallPhysics, BouncesLowerEachTimeAndComesToRest) {
    const BallPhysics ball = makePhysics();
    const auto fall = ball.calcTrajectory({0, 0, 2}, {0.1, 0, 0}, 60);
    double highest = 2;
    int bounces = 0;
    for (size_t i = 1; i + 1 < fall.size(); ++i) {
        EXPECT_GE(fall[i].Point().Z, 0);
        const double before = fall[i - 1].Point().Z, here = fall[i].Point().Z, after = fall[i + 1].Point().Z;
        if (here <= before || here < after || here < 0.1) continue;
        EXPECT_LT(here, highest * 0.6);
        highest = here;
        ++bounces;
    }
    EXPECT_GE(bounces, 2);
    EXPECT_EQ(lastPoint(fall).Z, 0);
    EXPECT_LT(lastPoint(fall).X - fall[58].Point().X, 0.1);
}

TEST(StadiumGeometry, StopsTheBallAtItsObstacles) {
    const BallPhysics ball = makePhysics();
    struct Case {
        const char* what;
        Coords3d start, speed;
        double minX, maxX, minY, maxY;
    };
    for (const Case& test : {Case{"into the goal", {40, 0, 0}, {1.5, 0, 0}, 45, 47, -3.66, 3.66},
                             {"against the side net from inside", {44, 2, 0}, {0.7, 0.7, 0}, 45, 47, -3.66, 3.66},
                             {"back from the post", {40, 3.66, 1}, {1.5, 0, 0.1}, 30, 45, 3, 5},
                             {"back from the crossbar", {40, 0, 2.44}, {1.5, 0, 0.04}, 30, 45, -1, 1},
                             {"over the bar, against the board", {40, 0, 4}, {0.9, 0, 0}, 45, 50, -1, 1},
                             {"back from the upper board", {0, 29, 0}, {0, 1, 0}, -1, 1, 25, 33},
                             {"held on the lower side", {0, -33, 0}, {0, -3, 0}, -1, 1, -35, -35}}) {
        const Coords3d end = lastPoint(ball.calcTrajectory(test.start, test.speed, 12));
        EXPECT_TRUE(end.X >= test.minX && end.X <= test.maxX && end.Y >= test.minY && end.Y <= test.maxY)
            << test.what << ": " << end.X << ", " << end.Y << ", " << end.Z;
    }
}

// Wherever it flies at whatever speed, the ball stays above the ground and in reach of the stadium.
TEST(StadiumGeometry, NeverLosesTheBall) {
    const BallPhysics ball = makePhysics();
    for (int i = 0; i < 5000; ++i) {
        const Coords3d speed{1 + i % 17 * 0.15, (i % 13 - 6) * 0.2, i % 7 * 0.1};
        for (const BallWaypoint& waypoint : ball.calcTrajectory({42, i % 11 - 5.0, i % 3 * 0.5}, speed, 15)) {
            for (const Coords3d& point : waypoint.Points) {
                ASSERT_TRUE(std::isfinite(point.X + point.Y + point.Z)) << i;
                ASSERT_GE(point.Z, 0) << i;
            }
        }
    }
    EXPECT_THROW(
        BallPhysics(ball).stadium.add(StadiumGeometry::Part::LEFT, CollisionType::GATES_MESH_TOP, {{}, {}, {}}),
        std::runtime_error);
}
