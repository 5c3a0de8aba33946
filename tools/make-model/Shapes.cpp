/*
 * Turns one shape of a model, written as a measure, paints and points, into coloured four-cornered
 * faces. AddShape parses the words, smooths the points and lets Sweep, Lathe, Prism or Tube lay
 * them out as a grid. Painter then takes that grid in a fixed order: Roughen moves the points and
 * finds the lowest and highest, AddGrid paints the faces between them, and AddLid closes the top
 * of a sweep. Chance hashes a position instead of keeping a state, so the same input gives the
 * same faces.
 */
#include "Shapes.h"

#include <glm/gtx/transform.hpp>

#include <algorithm>

namespace models {

namespace {
using Points = std::vector<vec3>;
using Grid = std::vector<Points>;  // Rows of as many points each; a face lies between every four.
using glm::radians;
constexpr vec3 UP{0, 1, 0}, FRONT{0, 0, 1};

// Cuts the corners off. A point that is given twice stays sharp.
Points Smoothed(Points points, int rounds, bool closed) {
    // Each round puts two points on every side, a quarter of its length from either end; an open
    // line also keeps its ends. (0,0) (4,0) (4,4) becomes (0,0) (1,0) (3,0) (4,1) (4,3) (4,4).
    // Between two equal points both mixes give that point again, so a doubled corner survives.
    for (; rounds > 0; --rounds) {
        Points next;
        if (!closed) next.push_back(points.front());
        for (size_t i = 0; i < points.size() - (closed ? 0 : 1); ++i)
            for (const float part : {.25f, .75f})
                next.push_back(glm::mix(points[i], points[(i + 1) % points.size()], part));
        if (!closed) next.push_back(points.back());
        points = next;
    }
    if (!closed) points.erase(std::unique(points.begin(), points.end()), points.end());
    return points;
}

// Zero degrees points along +z and 90 along +x, so growing angles run anticlockwise seen from
// above. Faces of a climbing profile look outwards because of this.
vec3 Around(vec2 centre, float degrees, float radius, float height) {
    return {centre.x + radius * std::sin(radians(degrees)), height, centre.y + radius * std::cos(radians(degrees))};
}

Grid Lathe(const Points& profile, int sides, const Call& call) {
    if (sides < 3) throw std::runtime_error("three sides or more expected");
    const float arc = call.Number("arc", 360);
    const vec4 flutes = call.Find("flutes").value_or(vec4(0));
    Grid rows;
    for (const vec3& step : profile) {
        Points& row = rows.emplace_back();
        for (int i = 0; i <= sides; ++i) {
            // A full turn takes its last column from angle 0 again, not 360, so that the seam
            // closes exactly.
            const float degrees = arc * static_cast<float>(arc == 360 ? i % sides : i) / static_cast<float>(sides);
            // Flutes hold a count, a depth and a twist. With 8,.1 the sine peaks every 45 degrees,
            // first at 22.5, where the radius grows by a tenth. The twist shifts the pattern by
            // that many degrees for each unit of height.
            const float groove = flutes.y * std::abs(std::sin(radians((degrees + step.y * flutes.z) * flutes.x / 2)));
            row.push_back(Around(vec2(0), degrees, step.x * (1 + groove), step.y));
        }
    }
    return rows;
}

Grid Sweep(const Points& profile, vec2 size, float radius) {
    const int steps = radius == 0 ? 0 : radius < 1 ? 1 : radius < 5 ? 3 : 6;
    Grid rows;
    for (const vec3& step : profile) {
        Points& row = rows.emplace_back();
        for (int corner = 0; corner < 4; ++corner) {
            const vec2 centre = (size / 2.f - radius) * vec2(corner < 2 ? 1 : -1, corner % 3 ? -1 : 1);
            const auto start = static_cast<float>(90 * corner);
            // A sharp corner is one point, moved diagonally by the root of two, so that both walls
            // move out by step.x.
            if (!steps) row.push_back(Around(centre, start + 45, step.x * std::sqrt(2.f), step.y));
            for (int i = 0; steps && i <= steps; ++i)
                row.push_back(Around(centre, start + static_cast<float>(90 * i / steps), radius + step.x, step.y));
        }
        row.push_back(row.front());
    }
    return rows;
}

// A path is a tube that lies flat on the ground.
Grid Tube(Points points, float width, bool isPath, const Call& call) {
    if (points.size() < 2) throw std::runtime_error("two points or more expected");
    if (isPath)
        for (vec3& point : points) point = {point.x, 0, point.y};
    const float sides = isPath ? 1 : std::max(3.f, call.Number("sides", 4)), taper = call.Number("taper");
    const size_t last = points.size() - 1;
    Grid rows;
    // A path starts from its right-hand side. A tube is crossed with a vector slightly off z,
    // since z itself would give nothing for a tube that runs along z.
    vec3 side = glm::normalize(glm::cross(points[1] - points[0], isPath ? UP : vec3(.01f, .02f, 1)));
    for (size_t i = 0; i <= last; ++i) {
        const vec3 ahead = glm::normalize(points[std::min(i + 1, last)] - points[i ? i - 1 : 0]);
        // The last ring's side is only made square to the new direction, not chosen afresh, so the
        // tube doesn't twist between rings.
        side = glm::normalize(side - ahead * glm::dot(side, ahead));
        const float along = static_cast<float>(i) / static_cast<float>(last);
        // The sixth power keeps the thinning near the end: with a taper of 1 the radius is still
        // 63/64 half way and 0 at the last point.
        const float radius = width / 2 * (1 - taper * std::pow(along, 6.f));
        Points& row = rows.emplace_back();
        for (float k = 0; k <= sides; ++k) {
            const float degrees = isPath ? 180 * (1 - k) : 360 * (k + .5f) / sides;
            row.push_back(points[i] + vec3(glm::rotate(radians(degrees), ahead) * vec4(side, 0)) * radius);
        }
    }
    return rows;
}

// The outline lies in x and y. Its caps are fans around the mean of its points, so the whole
// outline must be in plain sight from there. Depth 2 and peak 1 give rims at z = -1 and 1 and tips
// at -1.5 and 1.5; depth 0 gives a front cap alone.
Grid Prism(Points outline, float depth, float peak) {
    vec3 middle(0);
    for (const vec3& point : outline) middle += point / static_cast<float>(outline.size());
    outline.push_back(outline.front());
    const auto rim = [&](float side) {
        Points row = outline;
        for (vec3& point : row) point += FRONT * side * depth;
        return row;
    };
    const auto tip = [&](float side) { return Points(outline.size(), middle + FRONT * side * (depth + peak)); };
    return depth == 0 ? Grid{rim(.5f), tip(.5f)} : Grid{tip(-.5f), rim(-.5f), rim(.5f), tip(.5f)};
}

// Turns one shape's grid into painted faces.
class Painter {
public:
    // Normals need the inverse transpose to stay square to their faces when the place scales
    // unevenly.
    Painter(const Call& call, const mat4& place, const ModelFile& file, Faces& faces)
        : _call(call), _place(place), _turn(glm::transpose(glm::inverse(glm::mat3(place)))), _file(file),
          _faces(faces) {}

    void Roughen(Grid& rows) {
        const vec3 rough = _call.Find("rough").value_or(vec4(0));
        for (Points& row : rows)
            for (vec3& point : row) {
                // Points that coincide must move alike or seams tear, so the seed is the position
                // rounded to eighths. The .13 moves points on sixteenths off the edge where
                // rounding could go either way. The place's origin makes copies elsewhere differ.
                const vec3 seed = glm::round(point * 8.f + .13f) + vec3(_place[3]);
                if (rough != vec3(0)) point += rough * (vec3(Chance(seed, 1), Chance(seed, 2), Chance(seed, 3)) - .5f);
                // Needed without roughness too: AddFace runs its colours over these heights.
                _heights = {std::min(_heights.x, point.y), std::max(_heights.y, point.y)};
            }
    }

    // `paints`: for each row, that of the faces which end there.
    void AddGrid(const Grid& rows, const Words& paints) {
        const int height = static_cast<int>(rows.size()) - 1, width = static_cast<int>(rows[0].size()) - 1;
        const auto point = [&](int y, int x) { return rows[static_cast<size_t>(y)][static_cast<size_t>(x)]; };
        const auto facing = [&](int y, int x) {
            y = glm::clamp(y, 0, height - 1);
            x = (x + width) % width;
            const vec3 area = glm::cross(point(y + 1, x + 1) - point(y, x), point(y + 1, x) - point(y, x + 1));
            return glm::length(area) > 1e-7f ? glm::normalize(area) : vec3(0);
        };
        // With no softness the limit is just under 1, so only faces in nearly the same plane blend
        // and edges stay sharp. At 60 it is about .5, and neighbours bent by less than 60 degrees
        // blend.
        const float crease = std::cos(radians(_call.Number("soft"))) - 1e-4f;
        for (int y = 0; y < height; ++y) {
            _stripe = 0;
            for (int x = 0; x < width; ++x) {
                const vec3 own = facing(y, x);
                if (own == vec3(0)) continue;
                Corners corners, normals{};
                for (size_t i = 0; i < 4; ++i) {
                    const int row = y + (i >= 2), column = x + (i == 1 || i == 2);
                    corners[i] = point(row, column);
                    for (int k = 0; k < 4; ++k)
                        if (const vec3 other = facing(row - k / 2, column - k % 2); glm::dot(own, other) > crease)
                            normals[i] += other;
                }
                AddPattern(corners, normals, paints[static_cast<size_t>(y + 1)]);
            }
        }
    }

    void AddLid(const Points& rim, const std::string& paint) {
        // The last point repeats the first, so j starts one before it. Strips then run inwards
        // from both ends: eight points give 0 1 6 7, 1 2 5 6 and 2 3 4 5.
        for (size_t i = 0, j = rim.size() - 2; i + 2 < j; ++i, --j)
            AddFace({rim[i], rim[i + 1], rim[j - 1], rim[j]}, {UP, UP, UP, UP},
                    paint.substr(0, paint.find_first_of("+/")));
    }

private:
    // "a/b" cuts the face into stripes; "a+b" sets panes of b on a wall of a.
    void AddPattern(const Corners& c, const Corners& normals, const std::string& paint) {
        if (_call.Number("rough") > 1) return AddBent(c, paint);
        if (paint.find_first_of("+/") == paint.npos) return AddFace(c, normals, paint);
        const Words layers = Split(paint, '+'), stripes = Split(layers.back(), '/');
        const float length = glm::distance(c[0], c[1]), height = glm::distance(c[0], c[3]);
        const float count = std::max(1.f, std::round(length / _call.Number("every", 3)));
        vec2 margin(0);
        vec3 lift(0);
        const vec2 heights = _heights;
        if (layers.size() > 1) {
            AddFace(c, normals, layers[0]);
            margin = vec2(_call.Find("margin").value_or(vec4(.2f))) / vec2(length / count, height);
            lift = glm::normalize(normals[0]) * .06f;
            // Panes are coloured over their own wall's height. The wall was added with the whole
            // shape's, which is put back below for the next face.
            _heights = {std::min(c[0].y, c[3].y), std::max(c[0].y, c[3].y)};
        }
        const auto at = [&](float u, float v) {
            return glm::mix(glm::mix(c[0], c[1], u / count), glm::mix(c[3], c[2], u / count), v) + lift;
        };
        // Where the side margins take .4 or more of each pane's width the wall stays bare: .2 on a
        // wall half a unit long does.
        for (float i = 0; i < count && margin.x < .4f; ++i) {
            const float left = i + margin.x, right = i + 1 - margin.x, low = margin.y, high = 1 - margin.y;
            AddFace({at(left, low), at(right, low), at(right, high), at(left, high)}, normals,
                    stripes[_stripe++ % stripes.size()]);
        }
        _heights = heights;
    }

    // Lit as one face it would shade itself.
    void AddBent(const Corners& c, const std::string& paint) {
        for (const size_t i : {1, 2})
            if (const vec3 n = glm::cross(c[i] - c[0], c[i + 1] - c[0]); glm::length(n) > 1e-4f)
                AddFace({c[0], c[i], c[i + 1], c[i + 1]}, {n, n, n, n}, paint);
    }

    void AddFace(const Corners& corners, const Corners& normals, const std::string& paints) {
        const Words choices = Split(paints, '|');
        if (choices.empty()) throw std::runtime_error("a paint expected");
        // Without mix the draw depends on the origin alone, so one choice serves the whole shape;
        // with it, faces draw by their own corners.
        const float chance = Chance(vec3(_place[3]) + corners[0] * _call.Number("mix"), 7);
        // The remainder keeps the index in range if Chance rounds up to 1.
        const std::string& name =
            choices[static_cast<size_t>(chance * static_cast<float>(choices.size())) % choices.size()];
        const auto paint = _file.paints.find(name);
        if (paint == _file.paints.end()) throw std::runtime_error("unknown paint \"" + name + "\"");
        Face& face = _faces.emplace_back();
        face.kind = paint->second.kind;
        const bool isMirrored = glm::determinant(_turn) < 0;
        for (size_t i = 0; i < 4; ++i) {
            // A mirroring place reverses the winding, so the corners are stored backwards to stay
            // anticlockwise.
            const size_t to = isMirrored ? 3 - i : i;
            const float up = (corners[i].y - _heights.x) / std::max(_heights.y - _heights.x, 1e-3f);
            face.corners[to] = _place * vec4(corners[i], 1);
            face.normals[to] = glm::normalize(_turn * normals[i]);
            face.colours[to] = glm::mix(paint->second.foot, paint->second.top, up);
        }
    }

    const Call& _call;
    const mat4 _place;
    const glm::mat3 _turn;
    const ModelFile& _file;
    Faces& _faces;
    vec2 _heights{1e9f, -1e9f};  // Over which the colours run.
    size_t _stripe = 0;
};
}  // namespace

float Chance(vec3 place, float salt) {
    const double stirred = glm::dot(glm::dvec4(place, salt), {12.9898, 37.719, 78.233, 4.581});
    return static_cast<float>(glm::fract(std::sin(stirred) * 43758.5));
}

// AddShape builds whatever is not a sweep, lathe or prism as a tube, so a name added here needs a
// branch there.
bool IsShape(const std::string& name) {
    return name == "sweep" || name == "lathe" || name == "prism" || name == "tube" || name == "path";
}

void AddShape(const Call& shape, const mat4& place, const ModelFile& file, Faces& faces) {
    Points points;
    Words paints;
    std::string paint;
    // A paint holds for the points after it: 10,6 wall 0 0,3 roof -5,4 paints the climb to 3 as
    // wall and the slope to 4 as roof.
    for (size_t i = 1; i < shape.arguments.size(); ++i) {
        if (std::isalpha(shape.arguments[i][0])) {
            paint = shape.arguments[i];
        } else {
            points.push_back(Numbers(shape.arguments[i]));
            paints.push_back(paint);
        }
    }
    if (points.empty() || paints[0].empty()) throw std::runtime_error("a measure, a paint and points expected");
    const int rounds = std::clamp(static_cast<int>(shape.Number("smooth")), 0, 5);
    points = Smoothed(points, rounds, shape.name == "prism");

    const vec4 measure = Numbers(shape.arguments[0]);
    Grid rows = shape.name == "sweep"   ? Sweep(points, measure, shape.Number("round"))
                : shape.name == "lathe" ? Lathe(points, static_cast<int>(measure.x), shape)
                : shape.name == "prism" ? Prism(points, measure.x, shape.Number("peak"))
                                        : Tube(points, measure.x, shape.name == "path", shape);
    // Smoothing has multiplied the points, so the paints no longer match the rows and the last one
    // covers them all.
    if (rounds) paints.clear();
    paints.resize(rows.size(), paint);
    Painter painter(shape, place, file, faces);
    painter.Roughen(rows);
    painter.AddGrid(rows, paints);
    if (shape.name == "sweep" && shape.Number("lid", 1) != 0) painter.AddLid(rows.back(), paint);
}

}  // namespace models
