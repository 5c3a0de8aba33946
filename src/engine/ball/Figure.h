#pragma once

#include "engine/math/Coordinates.h"

namespace engine {

class Random;

// A zone of the pitch: where scripts send people, pick them out and aim shots, and the fixed areas of the
// configuration. Written in the script frame, in which the attacking team attacks towards +x; a figure itself mirrors
// nothing.
class Figure {
public:
    virtual ~Figure() = default;

    // The number of draws depends on the figure, and so belongs to the match.
    virtual Coords3d getRandomCoords(Random& random) const = 0;
    virtual Coords getNearestPoint(const Coords& coords) const = 0;
    virtual bool isCoordsIn(const Coords& coords) const = 0;  // The border is outside.
    // Where a unit leaves the figure that heads for the second point.
    virtual Coords pushOut(const Coords& unitCoords, const Coords& directionCoords) const = 0;
    virtual Coords3d getCenter() const = 0;
    virtual void moveByCoords(const Coords& coords) = 0;

protected:
    Figure() = default;
    Figure(const Figure&) = default;
    Figure& operator=(const Figure&) = default;
};

class Circle : public Figure {
public:
    double x = 0;
    double y = 0;
    double r = 0;

    Circle() = default;
    Circle(double x_, double y_, double r_) : x(x_), y(y_), r(r_) {}

    Coords3d getRandomCoords(Random& random) const override;      // Two draws; denser towards the middle.
    Coords getNearestPoint(const Coords& coords) const override;  // On the rim, also for points inside.
    bool isCoordsIn(const Coords& coords) const override;
    Coords pushOut(const Coords& unitCoords, const Coords& directionCoords) const override;
    Coords3d getCenter() const override { return {x, y, 0}; }
    void moveByCoords(const Coords& coords) override;
};

// A segment.
class Line : public Figure {
public:
    double x1 = 0;
    double y1 = 0;
    double x2 = 0;
    double y2 = 0;

    Line() = default;
    Line(double x1_, double y1_, double x2_, double y2_) : x1(x1_), y1(y1_), x2(x2_), y2(y2_) {}

    static constexpr double WALL_DISTANCE = 9.15;  // From a free kick, like every defender.
    // Where a wall hides the goal best from a free kick, no longer than six men stand.
    static Line createWallLine(const Coords& ballCoords);

    Coords3d getRandomCoords(Random& random) const override;  // One draw.
    Coords getNearestPoint(const Coords& coords) const override;
    bool isCoordsIn(const Coords& coords) const override;  // Anywhere in the box around it, border included.
    Coords pushOut(const Coords& unitCoords, const Coords&) const override { return unitCoords; }
    Coords3d getCenter() const override { return {(x1 + x2) * 0.5, (y1 + y2) * 0.5, 0}; }
    void moveByCoords(const Coords& coords) override;
};

// Given by two opposite corners.
class Rectangle : public Figure {
public:
    double x1 = 0;
    double y1 = 0;
    double x2 = 0;
    double y2 = 0;

    Rectangle() = default;
    Rectangle(double x1_, double y1_, double x2_, double y2_) : x1(x1_), y1(y1_), x2(x2_), y2(y2_) {}

    Coords3d getRandomCoords(Random& random) const override;  // Two draws.
    Coords getNearestPoint(const Coords& coords) const override;
    bool isCoordsIn(const Coords& coords) const override;
    Coords pushOut(const Coords& unitCoords, const Coords& directionCoords) const override;
    Coords3d getCenter() const override { return {(x1 + x2) * 0.5, (y1 + y2) * 0.5, 0}; }
    void moveByCoords(const Coords& coords) override;
};

// The dynamic figures are placed at a point: moveByCoords puts them there, each time anew, instead of shifting them.

class DynamicCircle : public Circle {
public:
    double shiftX;
    double shiftY;

    DynamicCircle(double r_, double shiftX_, double shiftY_) : Circle(0, 0, r_), shiftX(shiftX_), shiftY(shiftY_) {}
    void moveByCoords(const Coords& coords) override;
};

class DynamicLine : public Line {
public:
    double sizeX;  // Half of its extent.
    double sizeY;
    double shiftX;
    double shiftY;

    DynamicLine(double sizeX_, double sizeY_, double shiftX_, double shiftY_)
        : Line(-sizeX_, -sizeY_, sizeX_, sizeY_), sizeX(sizeX_), sizeY(sizeY_), shiftX(shiftX_), shiftY(shiftY_) {}
    void moveByCoords(const Coords& coords) override;
};

class DynamicRectangle : public Rectangle {
public:
    double sizeX;
    double sizeY;
    double shiftX;
    double shiftY;

    DynamicRectangle(double sizeX_, double sizeY_, double shiftX_, double shiftY_)
        : Rectangle(-sizeX_, -sizeY_, sizeX_, sizeY_), sizeX(sizeX_), sizeY(sizeY_), shiftX(shiftX_), shiftY(shiftY_) {}
    void moveByCoords(const Coords& coords) override;
};

// Targets in the air. They are only drawn from: nobody is inside, and no point of theirs is nearest.
class AirFigure : public Figure {
public:
    Coords getNearestPoint(const Coords&) const override { return {}; }
    bool isCoordsIn(const Coords&) const override { return false; }
    Coords pushOut(const Coords& unitCoords, const Coords&) const override { return unitCoords; }
    Coords3d getCenter() const override { return {(x1 + x2) * 0.5, (y1 + y2) * 0.5, (z1 + z2) * 0.5}; }
    void moveByCoords(const Coords& coords) override;

    double x1 = 0;
    double y1 = 0;
    double z1 = 0;
    double x2 = 0;
    double y2 = 0;
    double z2 = 0;

protected:
    AirFigure() = default;
    AirFigure(double x1_, double y1_, double z1_, double x2_, double y2_, double z2_)
        : x1(x1_), y1(y1_), z1(z1_), x2(x2_), y2(y2_), z2(z2_) {}
};

// A segment in space.
class Line3d : public AirFigure {
public:
    Line3d(double x1_, double y1_, double z1_, double x2_, double y2_, double z2_)
        : AirFigure(x1_, y1_, z1_, x2_, y2_, z2_) {}
    Coords3d getRandomCoords(Random& random) const override;  // One draw, two when it runs across the pitch.
};

// A wall that stands on a segment of the ground, from height z1 to z2.
class VerticalRectangle : public AirFigure {
public:
    VerticalRectangle() = default;
    VerticalRectangle(double x1_, double y1_, double x2_, double y2_, double z1_, double z2_)
        : AirFigure(x1_, y1_, z1_, x2_, y2_, z2_) {}
    Coords3d getRandomCoords(Random& random) const override;  // Two draws.
};

}  // namespace engine
