/*
 * Checks the shapes that stand for places on the pitch: whether a point lies inside, which point
 * of the shape is nearest, and where a point is pushed out to. It also pins down how shapes move,
 * how many random draws each one costs and where the wall stands at a free kick. Points are
 * compared with the tolerant == of Coords.
 */
#include "engine/ball/Figure.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

#include <memory>

using namespace engine;

TEST(Figure, KnowsInsideAndNearestPoint) {
    // The border counts as outside, and so does a point within the tolerance of it: 28.000004 is
    // still 28.
    const Rectangle area(45, 20, 28, -20);  // Corners in any order.
    EXPECT_TRUE(area.isCoordsIn({30, 0}));
    EXPECT_FALSE(area.isCoordsIn({28, 0}));
    EXPECT_FALSE(area.isCoordsIn({28.000004, 0}));
    EXPECT_TRUE((area.getNearestPoint({20, 25}) == Coords{28, 20}));
    EXPECT_TRUE((area.getNearestPoint({30, 5}) == Coords{30, 5}));
    EXPECT_TRUE((area.pushOut({30, 0}, {0, 0}) == Coords{28, 0}));
    EXPECT_TRUE((area.pushOut({10, 0}, {0, 0}) == Coords{10, 0}));

    const Circle circle(1, 1, 2);
    // The centre has no direction of its own, so the point towards +x is given: 1 + 2 = 3.
    EXPECT_TRUE((circle.getNearestPoint({1, 1}) == Coords{3, 1}));
    EXPECT_TRUE((circle.getNearestPoint({1, 2}) == Coords{1, 3}));
    EXPECT_TRUE((circle.pushOut({10, 1}, {20, 1}) == Coords{3, 1}));

    const Line diagonal(0, 0, 10, 10);
    EXPECT_TRUE(diagonal.isCoordsIn({9, 1}));
    EXPECT_TRUE((diagonal.getNearestPoint({0, 4}) == Coords{2, 2}));
}

TEST(Figure, DynamicFiguresArePlacedNotShifted) {
    Circle circle(0, 0, 1);
    DynamicCircle dynamicCircle(1, 2, 0);
    DynamicRectangle rectangle(1, 2, 3, 0);
    // The second round tells the two kinds apart: the circle adds up to 0 + 5 + 5 = 10, while the
    // dynamic ones stay at 2 + 5 = 7.
    for (int i = 0; i < 2; ++i) {
        circle.moveByCoords({5, 5});
        dynamicCircle.moveByCoords({5, 5});
        rectangle.moveByCoords({5, 5});
    }
    EXPECT_EQ(circle.x, 10);
    EXPECT_EQ(dynamicCircle.x, 7);
    EXPECT_EQ(rectangle.x1, 7);
    EXPECT_EQ(rectangle.y2, 7);
}

// A draw more or less changes all that follows in the match.
TEST(Figure, DrawsAFixedNumberOfTimes) {
    struct Case {
        std::shared_ptr<Figure> figure;
        int draws;
    };
    for (const auto& [figure, draws] : {Case{std::make_shared<Circle>(0, 0, 5), 2},
                                        {std::make_shared<Rectangle>(0, 0, 5, 5), 2},
                                        {std::make_shared<Line>(0, 0, 5, 5), 1},
                                        {std::make_shared<Line3d>(0, 0, 0, 5, 5, 2), 1},
                                        {std::make_shared<Line3d>(45, -3, 0, 45, 3, 2), 2},
                                        {std::make_shared<VerticalRectangle>(45, -3, 45, 3, 0, 2), 2},
                                        {std::make_shared<VerticalRectangle>(0, 0, 5, 5, 0, 2), 2}}) {
        // Equal seeds give equal sequences, so once the other generator has made the stated number
        // of draws, both must give the same next number.
        Random random(5), other(5);
        figure->getRandomCoords(random);
        for (int i = 0; i < draws; ++i) other.NextDouble();
        EXPECT_EQ(random.getRandom(), other.getRandom());
    }
}

TEST(Figure, WallHidesTheGoalFromAFreeKick) {
    // The wall stands 9.15 from the ball towards the goal: 25 + 9.15 = 34.15.
    const Line straight = Line::createWallLine({25, 0});
    EXPECT_DOUBLE_EQ(straight.x1, 34.15);
    EXPECT_EQ(straight.y1, 1.5);
    EXPECT_EQ(straight.y2, -1.5);

    const Line aside = Line::createWallLine({25, 10}), mirrored = Line::createWallLine({-25, -10});
    EXPECT_EQ(aside.x1, mirrored.x1);
    EXPECT_EQ(aside.y2, mirrored.y2);
    const Coords length{aside.x2 - aside.x1, aside.y2 - aside.y1};
    EXPECT_LE(length.Length(), 3.000001);
}
