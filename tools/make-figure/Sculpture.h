#pragma once

#include "platform/animation/figure/Skeleton.h"

// A figure as content/figures describes it: garments and limbs, each the smooth union of a few simple shapes.
namespace figures {

using glm::vec3;
using namespace platform;

struct Shape {
    // A dent is an egg taken away; a tube is a limb with flat ends, and a plank a tube with flat sides.
    enum class Kind { Egg, Dent, Limb, Tube, Plank };

    Kind kind = Kind::Egg;
    size_t bone = 0;
    BonePlace fromFigure;
    vec3 a{0}, b{0};  // Centre and radii, or both ends.
    float radiusA = 0, radiusB = 0, depth = 1, blend = 0;
    bool mirrored = false;

    float Distance(vec3 point) const;
};

constexpr std::array<const char*, 3> LEVELS = {"portrait", "near", "far"};

struct Piece {
    std::string name;
    bool isHair = false;
    uint32_t material = 0;
    std::array<size_t, LEVELS.size()> triangles{};
    float cell = 0, softness = 0, ripple = 0;
    vec3 rippleScale{0};
    std::vector<Shape> shapes;

    float Distance(vec3 point) const;  // Negative inside.
    vec3 Normal(vec3 point, float step) const;
};

// One way in which men differ: limbs swell along their normals, and places are pushed.
struct BodyShape {
    struct Push {
        vec3 centre, move;
        float radius;
    };
    std::array<float, BONE_COUNT> swellings{};
    std::vector<Push> pushes;
};

struct Sculpture {
    explicit Sculpture(std::vector<WordLine> lines);

    Skeleton skeleton;
    std::vector<Piece> pieces;
    std::vector<BodyShape> bodyShapes;

private:
    void ReadPiece(WordLine& line, bool isHair);
    void ReadShape(WordLine& line, Shape::Kind kind);
    void ReadChange(WordLine& line, bool swells);
    std::array<float, BONE_COUNT> _scales;
};

}  // namespace figures
