/*
 * Checks the flight of the ball and its collisions with goal, nets and boards. The tests share one
 * small stadium and mostly go through calcTrajectory, which takes a start, a speed and a number of
 * frames and returns one waypoint per frame. A waypoint also holds the points passed within its
 * frame, and the collision tests look at those where a ball could slip through between two frames.
 * One test drives a Ball through a shot and a parry instead.
 */
#include "engine/ball/Ball.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

using namespace engine;

namespace {

// A pitch with the right goal and its board, and the board behind the upper touch line.
BallPhysics makePhysics() {
    using enum CollisionType;
    // Only these obstacles exist: nothing stands on the left or along the lower touch line, and
    // the last case of StopsTheBallAtItsObstacles relies on that.
    BallPhysics ball;
    const auto addRight = [&](CollisionType type, const std::vector<Coords3d>& points) {
        ball.stadium.add(StadiumGeometry::Part::RIGHT, type, points);
    };
    // The goal mouth lies at x = 45 between y = -3.66 and 3.66, is 2.44 high, and its net reaches
    // back to x = 47.
    for (const double y : {3.66, -3.66}) {
        // Surfaces take four corners in order around the rectangle, posts and bars just their two
        // ends.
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

// The trajectory must not be empty, so callers ask for at least one frame.
Coords3d lastPoint(const BallTrajectory& trajectory) { return trajectory.back().Point(); }

}  // namespace

TEST(BallPhysics, ArrivesWhereItIsSent) {
    const BallPhysics ball = makePhysics();
    for (const int frames : {2, 9, 20}) {
        const Coords3d start{-10, 5, 0.5}, target{8, -9, 1.5};
        // getSpeedByAir is the inverse of calcTrajectory: the speed it finds must bring the ball
        // to the target in exactly this many frames.
        const auto flight = ball.calcTrajectory(start, ball.getSpeedByAir(start, target, frames), frames);
        // Asserted, because lastPoint may not be called on an empty flight.
        ASSERT_EQ(int(flight.size()), frames);
        EXPECT_TRUE(lastPoint(flight) == target) << frames;

        const auto roll = ball.calcTrajectory({0, 0, 0}, ball.getSpeedByGround({0, 0}, {8, 3}, frames), frames);
        EXPECT_TRUE((lastPoint(roll) == Coords3d{8, 3, 0})) << frames;
    }
    EXPECT_TRUE(ball.calcTrajectory({1, 1, 0}, {}, 0).empty());
    EXPECT_TRUE((lastPoint(ball.calcTrajectory({1, 1, 0}, {}, 3)) == Coords3d{1, 1, 0}));
    // With true as the last argument the flight goes on after the 4 frames to its target, 12
    // waypoints in all.
    EXPECT_EQ(ball.getTrajectoryByAir({0, 0, 0}, {9, 0, 0}, 4, true).size(), 12u);
    EXPECT_GT(ball.getTrajectoryByGround({0, 0, 0}, {9, 0, 0}, 4)[1].Z, 0.1);
}

TEST(BallPhysics, BouncesLowerEachTimeAndComesToRest) {
    const BallPhysics ball = makePhysics();
    std::vector<double> heights, peaks;
    for (const BallWaypoint& waypoint : ball.calcTrajectory({0, 0, 2}, {0.1, 0, 0}, 60))
        for (const Coords3d& point : waypoint.Points) heights.push_back(point.Z);
    // A peak is higher than the point before it and no lower than the one after. The starting
    // height of 2 is not counted, as the loop begins at 1.
    for (size_t i = 1; i + 1 < heights.size(); ++i)
        if (heights[i] > heights[i - 1] && heights[i] >= heights[i + 1]) peaks.push_back(heights[i]);
    ASSERT_GE(peaks.size(), 2u);
    EXPECT_NEAR(peaks[0], 0.4, 0.1);
    // Read from the back the peaks must never fall, so in order of time they never rise.
    EXPECT_TRUE(std::is_sorted(peaks.rbegin(), peaks.rend()));
    EXPECT_EQ(heights.back(), 0);
}

TEST(StadiumGeometry, StopsTheBallAtItsObstacles) {
    const BallPhysics ball = makePhysics();
    struct Case {
        const char* what;
        Coords3d start, speed;
        double nearest, farthest;  // How far it may come, along the axis in which it mainly flies.
    };
    // Each case has a lower bound as well, so a ball that stops short of its obstacle fails just
    // like one that passes through. The last ball meets no board and must come to exactly 35.
    for (const Case& test : {Case{"back of the net", {40, 0, 0}, {1.5, 0, 0}, 46, 47},
                             {"side of the net", {44.5, 2, 0}, {0.4, 0.5, 0}, 3, 3.66},
                             {"post", {40, 3.66, 1}, {1.5, 0, 0.1}, 44, 45},
                             {"crossbar", {40, 0, 2.44}, {1.5, 0, 0.04}, 44, 45},
                             {"board behind the goal", {44, 10, 0}, {1, 0, 0.1}, 49, 50},
                             {"upper board", {0, 29, 0}, {0, 1, 0}, 32, 33},
                             {"lower side, which has none", {0, -33, 0}, {0, -3, 0}, 35, 35}}) {
        double farthest = 0;
        // The larger speed component picks the axis: 0.4 against 0.5 measures the side net along
        // Y. The absolute value lets the lower side at -35 count as 35.
        for (const BallWaypoint& waypoint : ball.calcTrajectory(test.start, test.speed, 12))
            for (const Coords3d& point : waypoint.Points)
                farthest = std::max(farthest, std::abs(test.speed.X > std::abs(test.speed.Y) ? point.X : point.Y));
        EXPECT_GE(farthest, test.nearest) << test.what;
        EXPECT_LE(farthest, test.farthest) << test.what;
    }
}

// A ball that comes back from the boards flies past the edge of one net and meets the next from within its own radius.
TEST(StadiumGeometry, LetsNothingIntoTheGoalThroughItsNets) {
    const BallPhysics ball = makePhysics();
    // The first ball starts behind the goal, 0.07 outside the side net, and drifts inwards; the
    // second flies 0.06 above the top net.
    for (const auto& [start, speed] :
         {std::pair{Coords3d{47.96, 3.73, 1.28}, Coords3d{-0.6, -0.05, 0}}, {{47.6, 1, 2.5}, {-0.5, 0, 0}}})
        for (const BallWaypoint& waypoint : ball.calcTrajectory(start, speed, 6))
            for (const Coords3d& point : waypoint.Points)
                EXPECT_FALSE(point.X > 45 && point.X < 47 && point.Y < 3.66 && point.Z < 2.44) << point.X;
}

TEST(StadiumGeometry, LetsNoBallFallThroughTheCrossbar) {
    const BallPhysics ball = makePhysics();
    for (int i = 0; i < 200; ++i) {
        // Starts lie within 0.08 of the bar on either side, from 44.92 to 45.08. The periods 9, 5
        // and 7 share no factor, so all 200 combinations differ.
        const Coords3d start{45 + (i % 9 - 4) * 0.02, i % 5 - 2.0, 4}, speed{0, i % 7 * 0.05 - 0.15, -0.3};
        for (const BallWaypoint& waypoint : ball.calcTrajectory(start, speed, 4))
            ASSERT_GT(waypoint.Point().Z, 2.44) << i;
    }
}

TEST(Ball, TakesItsTimeUpwardsTooWhenItIsParried) {
    const BallPhysics physics = makePhysics();
    Ball ball(physics);
    ball.setCoords({39.7, 0, 0.3});
    ball.sendByAirTo(nullptr, {43.7, 0, 0.3}, Frames{1}, CurveType::DIRECT, true, BallSendType::Shot);
    ball.move();
    // From the shot's target this is 1.5 forward and 3.9 up, about 4.2 in all. The limit of 3
    // below fails if the climb is left out of the time and the ball arrives in one move.
    ball.reflectTo(nullptr, {45.2, 0, 4.2}, 1.6);
    ball.move();
    EXPECT_LT((ball.Coords() - ball.OldCoords()).Length(), 3);
}

// Wherever it flies at whatever speed, the ball stays above the ground and in reach of the stadium.
TEST(StadiumGeometry, NeverLosesTheBall) {
    const BallPhysics ball = makePhysics();
    for (int i = 0; i < 5000; ++i) {
        const Coords3d speed{1 + i % 17 * 0.15, (i % 13 - 6) * 0.2, i % 7 * 0.1};
        for (const BallWaypoint& waypoint : ball.calcTrajectory({42, i % 11 - 5.0, i % 3 * 0.5}, speed, 15)) {
            for (const Coords3d& point : waypoint.Points) {
                // One infinite or NaN coordinate makes the whole sum not finite, so a single test
                // covers all three.
                ASSERT_TRUE(std::isfinite(point.X + point.Y + point.Z)) << i;
                ASSERT_GE(point.Z, 0) << i;
            }
        }
    }
    // Three points, all at the origin, are refused for a net that makePhysics builds from four.
    // The copy is needed because add changes the stadium and ball is const.
    EXPECT_THROW(
        BallPhysics(ball).stadium.add(StadiumGeometry::Part::LEFT, CollisionType::GATES_MESH_TOP, {{}, {}, {}}),
        std::runtime_error);
}
