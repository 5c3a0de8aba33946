#include "Sculpture.h"

#include <glm/gtc/noise.hpp>

#include <algorithm>

namespace figures {

namespace {
float SmoothMin(float a, float b, float width) {
    const float overlap = std::max(width - std::abs(a - b), 0.f) / width;
    return std::min(a, b) - overlap * overlap * width / 4;
}
}  // namespace

float Shape::Distance(vec3 point) const {
    if (mirrored) point.x = -point.x;
    const vec3 p = fromFigure.position + fromFigure.rotation * point - a;
    if (kind == Kind::Egg || kind == Kind::Dent) {
        const float radii = glm::length(p / b);
        return radii * (radii - 1) / (glm::length(p / (b * b)) + 1e-6f);
    }
    const vec3 axis = b - a, squash(1, 1, 1 / depth);
    const float along = glm::dot(p, axis) / glm::dot(axis, axis), within = std::clamp(along, 0.f, 1.f);
    const float radius = glm::mix(radiusA, radiusB, within);
    if (kind == Kind::Limb) return glm::length((p - axis * within) * squash) - radius;
    const float toEnd = std::min(along, 1 - along) * glm::length(axis);
    if (kind == Kind::Plank) {
        const vec3 across = glm::normalize(glm::cross(axis, vec3(0, 0, 1))),
                   front = glm::normalize(glm::cross(across, axis));
        const float inOutline = SmoothMin(radius - std::abs(glm::dot(p, across)), toEnd, .02f);
        return -SmoothMin(inOutline, radius * depth - std::abs(glm::dot(p, front)), .004f);
    }
    return -SmoothMin(radius - glm::length((p - axis * along) * squash), toEnd, .008f);
}

float Piece::Distance(vec3 point) const {
    float distance = 1;
    for (const Shape& shape : shapes)
        distance = shape.kind == Shape::Kind::Dent ? -SmoothMin(-distance, shape.Distance(point), shape.blend)
                                                   : SmoothMin(distance, shape.Distance(point), shape.blend);
    if (ripple == 0 || distance > .03f) return distance;
    return distance + ripple * glm::perlin((point - vec3(0, std::abs(point.x) * .7f, 0)) * rippleScale);
}

vec3 Piece::Normal(vec3 point, float step) const {
    vec3 sum(0);
    for (const vec3 corner : {vec3(1, -1, -1), vec3(-1, -1, 1), vec3(-1, 1, -1), vec3(1)})
        sum += corner * Distance(point + corner * step);
    return glm::normalize(sum + 1e-9f);
}

Sculpture::Sculpture(std::vector<WordLine> lines) : skeleton(lines) {
    _scales.fill(1);
    for (WordLine& line : lines) {
        if (line.AtEnd()) continue;
        const std::string word = line.Word();
        if (word == "scale") {
            const Bone bone = Skeleton::ReadBone(line);
            _scales[bone] = line.Number();
        } else if (word == "piece" || word == "hair") {
            ReadPiece(line, word == "hair");
        } else if (word == "egg" || word == "dent") {
            ReadShape(line, word == "egg" ? Shape::Kind::Egg : Shape::Kind::Dent);
        } else if (word == "limb" || word == "tube") {
            ReadShape(line, word == "limb" ? Shape::Kind::Limb : Shape::Kind::Tube);
        } else if (word == "plank") {
            ReadShape(line, Shape::Kind::Plank);
        } else if (word == "shape") {
            line.Word();
            bodyShapes.emplace_back();
        } else if (word == "swell" || word == "push") {
            ReadChange(line, word == "swell");
        } else {
            line.Fail("bone, scale, piece, hair, egg, dent, limb, tube, plank, shape, swell or push");
        }
        line.ExpectEnd();
    }
}

void Sculpture::ReadPiece(WordLine& line, bool isHair) {
    Piece& piece = pieces.emplace_back();
    piece.name = line.Word();
    piece.isHair = isHair;
    piece.material = static_cast<uint32_t>(std::max(line.Number(), 0.f));
    for (size_t& triangles : piece.triangles) triangles = static_cast<size_t>(std::max(line.Number(), 4.f));
    piece.cell = line.Number();
    piece.softness = line.Number();
    if (piece.cell < .002f || piece.softness <= 0) line.Fail("a grid of 0.002 or more and a softness above 0");
    if (!line.Take("ripple")) return;
    piece.ripple = line.Number();
    piece.rippleScale = line.Vector();
}

void Sculpture::ReadShape(WordLine& line, Shape::Kind kind) {
    if (pieces.empty()) line.Fail("a piece above");
    const Bone bone = Skeleton::ReadBone(line);
    const float scale = _scales[bone];
    const bool hasEnds = kind != Shape::Kind::Egg && kind != Shape::Kind::Dent;
    Shape shape{kind, bone, skeleton.rest[bone].Inverse(), line.Vector() * scale};
    if (hasEnds) shape.radiusA = line.Number() * scale;
    shape.b = line.Vector() * scale;
    if (hasEnds) shape.radiusB = line.Number() * scale, shape.depth = line.Number();
    shape.blend = line.Number();
    if (shape.blend <= 0 || shape.depth <= 0) line.Fail("a blend and a depth above 0");
    pieces.back().shapes.push_back(shape);
    if (line.Take("single") || (bone < COLLAR && shape.a.x == 0)) return;
    shape.mirrored = true;
    if (bone >= COLLAR) shape.bone = Sided(bone, LEFT_SIDE);
    pieces.back().shapes.push_back(shape);
}

void Sculpture::ReadChange(WordLine& line, bool swells) {
    if (bodyShapes.empty()) line.Fail("a shape above");
    BodyShape& shape = bodyShapes.back();
    do {
        const Bone bone = Skeleton::ReadBone(line);
        if (swells) {
            shape.swellings[bone] = line.Number();
            if (bone >= COLLAR) shape.swellings[Sided(bone, LEFT_SIDE)] = shape.swellings[bone];
        } else {
            const vec3 centre = (skeleton.rest[bone] * BonePlace{line.Vector() * _scales[bone]}).position;
            const float radius = line.Number();
            shape.pushes.push_back({centre, line.Vector(), radius});
        }
    } while (!line.AtEnd());
}

}  // namespace figures
