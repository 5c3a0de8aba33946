/*
 * Checks the geometry of the engine in three layers: points, lines and circles on the plane, then
 * triangles and planes in space, then goals, pitch limits and meeting runners. The cases are small
 * enough to be worked out by hand, and many sit on a border: parallel lines, points without a
 * direction, shapes that just touch. Most points are compared with the tolerant == of the
 * coordinates, so small rounding errors don't matter there.
 */
#include "engine/core/Random.h"
#include "engine/math/Geometry.h"
#include "engine/math/Geometry3d.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/TeamOnField.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace engine::Geometry;
using testing::ElementsAre;

namespace engine {
// GoogleTest finds these by the namespace of their argument, so they must stand in engine; they
// make a failed comparison print coordinates instead of raw bytes.
static void PrintTo(const Coords& point, std::ostream* out) { *out << point.X << ", " << point.Y; }
static void PrintTo(const Coords3d& point, std::ostream* out) { *out << point.X << ", " << point.Y << ", " << point.Z; }
}  // namespace engine

TEST(Geometry, MeasuresAndMovesPoints) {
    EXPECT_EQ(calcDistanceToCompare(Coords{0, 0}, {0.000003, 0}), 0);
    // This is the squared distance: 0.001 * 0.001 = 0.000001. It is good for comparing, but must
    // not be mixed with true lengths. The true distance below is 0, because that square is within
    // the tolerance of zero.
    EXPECT_EQ(calcDistanceToCompare(Coords{0, 0}, {0.001, 0}), 0.000001);
    EXPECT_EQ(calcDistance(Coords{0, 0}, {0.001, 0}), 0);
    EXPECT_EQ(vectorNormalize({0.001, 0.001}), Coords());
    EXPECT_EQ(vectorNormalize({3, 4}), (Coords{0.6, 0.8}));
    // A vector without length has no angle, so a right angle stands in for it.
    EXPECT_EQ(angleBetweenVectors({2, 0}, {0, 0}), GMath::PI / 2);
    // The point stands beside the end of the segment, not its start: (2, 1) + (-1, 2) = (1, 3),
    // and to the right (2, 1) + (1, -2) = (3, -1).
    EXPECT_EQ(getLeftPerpendicularPoint(0, 0, 2, 1), (Coords{1, 3}));
    EXPECT_EQ(getRightPerpendicularPoint(0, 0, 2, 1), (Coords{3, -1}));
    EXPECT_EQ(setSegmentLength({1, 1}, {1, 1}, 5), (Coords{1, 1}));
    EXPECT_EQ(setSegmentLength({0, 0}, {3, 4}, 10), (Coords{6, 8}));
    // A negative length shortens: 5 - 5 leaves nothing, so the end falls on the start.
    EXPECT_EQ(extendSegmentOnLength(Coords{0, 0}, {3, 4}, -5), Coords());
    EXPECT_EQ(perpendicularToLine({0, 0}, {10, 10}, {0, 4}), (Coords{2, 2}));
    // The third point is the one that bends the curve. Halfway, y is 0.25 * 2 + 0.5 * 8 + 0.25 * 2
    // = 5.
    EXPECT_EQ(beziersInterpolation({1, 2}, {5, 2}, {3, 8}, 0.5), (Coords{3, 5}));
}

TEST(Geometry, FindsTheNearestPointOfASegment) {
    struct Case {
        Coords point, nearest;
    };
    for (const auto& [point, nearest] : {Case{{-3, 4}, {0, 0}}, {{13, 4}, {10, 0}}, {{4, 4}, {4, 0}}})
        EXPECT_EQ(getPointOnSegmentNearestToThis(Coords{0, 0}, {10, 0}, point), nearest);

    const auto crossing = getNearestPointsBetweenSegments({-1, 0}, {1, 0}, {0, -1}, {0, 1});
    EXPECT_EQ(crossing.First, Coords());
    // The segments don't cross, so an end decides: (4, 2) is the lowest point of the second, and
    // (4, 0) lies right below it.
    const auto apart = getNearestPointsBetweenSegments({0, 0}, {10, 0}, {12, 5}, {4, 2});
    EXPECT_EQ(apart.First, (Coords{4, 0}));
    EXPECT_EQ(apart.Second, (Coords{4, 2}));
}

TEST(Geometry, CrossesLinesAndCircles) {
    EXPECT_EQ(getIntersectionBetweenLines({0, 0}, {1, 0}, {0, 1}, {1, 1}), std::nullopt);
    EXPECT_EQ(getIntersectionBetweenLines({0, 0}, {1, 0}, {0, 0}, {0, 1}), Coords());
    // The lines would cross at (2, 0), past the end of the first segment.
    EXPECT_EQ(segmentsIntersection({0, 0}, {1, 0}, {2, -1}, {2, 1}), std::nullopt);
    EXPECT_FALSE(isLinePointInSegment({5, 0}, {5, 10}, {5, 20}));
    // This check takes for granted that the point is on the line and looks only at its range, so
    // (9, 5) passes; isPointInSegment below also asks whether it is on the line.
    EXPECT_TRUE(isLinePointInSegment({5, 0}, {5, 10}, {9, 5}));
    EXPECT_FALSE(isPointInSegment(Coords{5, 0}, {5, 10}, {9, 5}));

    // The order is part of the result: the crossing nearer to the second point comes first.
    EXPECT_THAT(getIntersectionsLineAndCircle({-10, 0}, {10, 0}, {0, 0}, 2), ElementsAre(Coords{2, 0}, Coords{-2, 0}));
    EXPECT_THAT(getIntersectionsLineAndCircle({-10, 0}, {10, 0}, {0, 0}, 0), ElementsAre(Coords{0, 0}));
    EXPECT_THAT(getIntersectionsLineAndCircle({-10, 5}, {10, 5}, {0, 0}, 2), ElementsAre());
    EXPECT_THAT(getCircleAndSegmentIntersection({0, 0}, {10, 0}, {0, 0}, 2), ElementsAre(Coords{2, 0}));
    EXPECT_FALSE(isCoordsInCircle({2, 0}, {0, 0}, 2));
    EXPECT_TRUE(isCoordsInCircle({1.9, 0}, {0, 0}, 2));
    // The line has no ends here: the ray meets x = 45 at y = 45, far beyond the two points that
    // define it.
    EXPECT_EQ(getIntersectionVectorAndLine({0, 0}, GMath::PI / 4, {45, -3.66}, {45, 3.66}), (Coords{45, 45}));
    EXPECT_EQ(getIntersectionVectorAndLine({0, 0}, GMath::PI / 4, {0, 2}, {2, 0}), (Coords{1, 1}));
    // The roots are 1 and 2, and the larger one comes first.
    EXPECT_EQ(solveQuadraticEquation(1, -3, 2).First, 2);
}

TEST(Geometry, KnowsWhatLiesInATriangle) {
    struct Case {
        Coords point;
        bool isInClockwise, isInOther;
    };
    // The last point lies on an edge, where the order of the corners decides: it is inside when
    // they run clockwise and outside otherwise.
    for (const auto& [point, isInClockwise, isInOther] :
         {Case{{0.2, 0.2}, true, true}, {{5, 5}, false, false}, {{0, 0.5}, true, false}}) {
        EXPECT_EQ(isPointInTriangle(point, {0, 0}, {0, 1}, {1, 0}), isInClockwise);
        EXPECT_EQ(isPointInTriangle(point, {0, 0}, {1, 0}, {0, 1}), isInOther);
    }
}

TEST(Geometry3d, HitsTriangles) {
    const Triangle3d triangle{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
    const Coords3d above{0.2, 0.2, 1}, hit{0.2, 0.2, 0};
    EXPECT_EQ(rayCastTriangleIntersect(triangle, above, {0.2, 0.2, 0.5}), hit);
    // A ray goes on past its second point, a segment doesn't, apart from a short reach: ending 0.5
    // above the triangle misses it, ending 0.1 above still hits.
    EXPECT_EQ(segmentTriangleIntersection(triangle, above, {0.2, 0.2, 0.5}), std::nullopt);
    EXPECT_EQ(segmentTriangleIntersection(triangle, above, {0.2, 0.2, 0.1}), hit);
    EXPECT_EQ(segmentTriangleIntersection(triangle, above, {0.2, 0.2, -0.5}), hit);
    // A ray within the plane of the triangle meets no single point, so there is no hit.
    EXPECT_EQ(rayCastTriangleIntersect(triangle, {-1, 0.2, 0}, {1, 0.2, 0}), std::nullopt);

    // At the top of its flight.
    const Triangle3d board{{0, -5, 0}, {0, 5, 0}, {0, 0, 5}};
    // The step is almost level, sinking by 1.5 tolerances in all, and must still hit the upright
    // board at x = 0, where the height is about 2.
    EXPECT_TRUE(segmentTriangleIntersection(board, {-0.7, 0, 2 + 1.5 * GMath::EPSILON}, {0.3, 0, 2}));

    // The ball stops a little more than its radius before the surface, on the side it came from.
    for (const double side : {1.0, -1.0})
        EXPECT_EQ(getCapsuleTrianglesCollision({&triangle, 1}, {0.2, 0.2, side}, {0.2, 0.2, -side}),
                  (Coords3d{0.2, 0.2, side * 0.1515}));
}

TEST(Geometry3d, CrossesPlanesAndLines) {
    const Plane goalLine{{45, 30, 0}, {45, -30, 0}, {45, 30, 1}};
    const PlaneMeeting crossing = getIntersectionSegmentAndPlane({44, 0, 0.5}, {46, 2, 0.5}, goalLine);
    EXPECT_TRUE(crossing.withinSegment);
    EXPECT_EQ(crossing.point, (Coords3d{45, 1, 0.5}));
    EXPECT_FALSE(getIntersectionSegmentAndPlane({40, 0, 0}, {44, 0, 0}, goalLine).withinSegment);
    // A path parallel to the plane yields a point very far away, not an empty result, so callers
    // have to look at withinSegment. The distance compared here is squared.
    const PlaneMeeting never = getIntersectionSegmentAndPlane({44, 0, 0}, {44, 5, 0}, goalLine);
    EXPECT_FALSE(never.withinSegment);
    EXPECT_GT(calcDistanceToCompare({44, 0, 0}, never.point), 1e9);

    // The lines have no ends: the second one is met at y = 0, although its two points lie at y = 1
    // and y = 2.
    const auto lines = CalculateLineLineIntersection({0, 0, 0}, {1, 0, 0}, {0, 1, 1}, {0, 2, 1});
    EXPECT_EQ(lines.First, Coords3d());
    EXPECT_EQ(lines.Second, (Coords3d{0, 0, 1}));
    // Here the ends count: the first segment stops at x = 1, short of the nearest place at x = 5.
    const auto segments = CalculateSegmentSegmentIntersection({0, 0, 0}, {1, 0, 0}, {5, -1, 1}, {5, 1, 1});
    EXPECT_EQ(segments.First, (Coords3d{1, 0, 0}));
    EXPECT_EQ(segments.Second, (Coords3d{5, 0, 1}));
    // Parallel lines are equally near everywhere, so the start of the first, (1, 0, 0), is carried
    // over to the second.
    const auto parallel = CalculateLineLineIntersection({1, 0, 0}, {2, 0, 0}, {0, 1, 0}, {5, 1, 0});
    EXPECT_EQ(parallel.Second, (Coords3d{1, 1, 0}));
}

TEST(PitchGeometry, SeesTheGoal) {
    const Gates& goal = GOAL_IN_SCRIPT_FRAME;
    EXPECT_EQ(getNearestPointInGates({30, 10}, goal), (Coords{45, 3.66}));
    EXPECT_EQ(getNearestPointInGates({30, -2}, goal), (Coords{45, -2}));
    EXPECT_EQ(getAngleToGates({35, 0}, goal), 0);
    EXPECT_EQ(getAngleToGates({45, 10}, goal), -GMath::PI / 2);

    const Coords shooter{30, 0}, posts = getGatesPostAngles(shooter, goal);
    // A blocker 5 away that covers 0.5 to each side hides this angle on either side of the middle.
    const double half = GMath::Atan2(0.5, 5);
    EXPECT_EQ(getBlockingAngles(posts.X, posts.Y, shooter, {35, 0}, 0.5), (Coords{half, -half}));
    // The blocker reaches past the post, about 19 degrees against 14, so its angle is cut to that
    // of the post.
    EXPECT_EQ(getBlockingAngles(posts.X, posts.Y, shooter, {35, 1.2}, 0.5).X, posts.X);
    // No angle is blocked when the shooter stands at the blocker's very edge, nor, below, when the
    // blocker is behind the shooter.
    EXPECT_EQ(getBlockingAngles(posts.X, posts.Y, shooter, {35, 0}, 5), Coords());
    EXPECT_EQ(getBlockingAngles(posts.X, posts.Y, shooter, {25, 0}, 0.5), Coords());
}

TEST(PitchGeometry, KeepsToTheLimits) {
    EXPECT_FALSE(isCoordsOutOfField({45.000004, 0}));
    EXPECT_TRUE(isCoordsOutOfField({45.00001, 0}));
    Coords corner{44, -30};
    putCoordsToFieldLimits(corner);
    // The point is put 1.5 inside the lines: 45 - 1.5 = 43.5 and -30 + 1.5 = -28.5.
    EXPECT_EQ(corner, (Coords{43.5, -28.5}));
    EXPECT_EQ(clamp(-0.000004, 0, 1), -0.000004);
}

TEST(PitchGeometry, FindsOutWhenRunnersMeet) {
    struct Case {
        double targetSpeed, interceptorSpeed;
        Coords interceptor;
        double time;
    };
    // Running towards each other, the speeds add up: 10 / (1 + 3) = 2.5. In the last case the
    // slower one starts behind and never catches up.
    for (const auto& [targetSpeed, interceptorSpeed, interceptor, time] : {Case{1, 1, {0, 0}, 0},
                                                                           {1, 1, {10, 0}, 5},
                                                                           {1, 3, {10, 0}, 2.5},
                                                                           {3, 1, {10, 0}, 2.5},
                                                                           {2, 1, {-10, 0}, NEVER}})
        EXPECT_DOUBLE_EQ(getInterceptTime({0, 0}, {20, 0}, targetSpeed, interceptor, interceptorSpeed), time);
    EXPECT_EQ(getMeetingPoint({0, 0}, 1, {10, 0}, 3), (Coords{2.5, 0}));

    // The ball passes between the two places of the footballer.
    EXPECT_EQ(canCaptureBall({0, 0}, {0, 4}, {-2, 2}, {2, 2}, 0.5), (Coords{0, 2}));
    EXPECT_EQ(canCaptureBall({0, 0}, {0, 0.2}, {5, 0}, {0.3, 0}, 0.5), (Coords{0.3, 0}));
    // Side by side they stay 2 apart, more than the reach of 0.5.
    EXPECT_EQ(canCaptureBall({0, 0}, {1, 0}, {0, 2}, {1, 2}, 0.5), std::nullopt);
}
