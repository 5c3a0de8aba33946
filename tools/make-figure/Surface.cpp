#include "Surface.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>

namespace figures {

namespace {
using glm::ivec3;

// A point in each cell that the surface crosses, and a quad around each crossed edge of the grid.
class Tracer {
public:
    Tracer(const Piece& piece, Surface& surface) : _piece(piece), _surface(surface) { Visit(ivec3(0), 1024); }

private:
    vec3 Place(vec3 cell) const { return vec3(-.7f, -.05f, -.3f) + cell * _piece.cell; }

    int PointIn(ivec3 cell) {
        const auto [entry, isNew] = _points.try_emplace(cell.x | cell.y << 10 | cell.z << 20, _surface.points.size());
        if (!isNew) return entry->second;
        vec3 point = Place(vec3(cell) + .5f);
        for (int i = 0; i < 2; ++i) point -= _piece.Normal(point, _piece.cell * .3f) * _piece.Distance(point);
        _surface.points.push_back(point);
        return entry->second;
    }

    void Visit(ivec3 cell, int size) {
        const float distance = _piece.Distance(Place(vec3(cell) + static_cast<float>(size - 1) * .5f));
        if (std::abs(distance) > static_cast<float>(size + 1) * _piece.cell * 1.4f) return;
        if (size > 1) {
            for (int i = 0; i < 8; ++i) Visit(cell + ivec3(i & 1, i >> 1 & 1, i >> 2) * (size / 2), size / 2);
            return;
        }
        for (int axis = 0; axis < 3; ++axis) {
            ivec3 edge(0), u(0), v(0);
            edge[axis] = u[(axis + 1) % 3] = v[(axis + 2) % 3] = 1;
            if ((distance < 0) == (_piece.Distance(Place(cell + edge)) < 0)) continue;
            if (distance >= 0) std::swap(u, v);
            const int quad[] = {PointIn(cell), PointIn(cell - u), PointIn(cell - u - v), PointIn(cell - v)};
            _surface.faces.insert(_surface.faces.end(), {{quad[0], quad[1], quad[2]}, {quad[0], quad[2], quad[3]}});
        }
    }

    const Piece& _piece;
    Surface& _surface;
    std::unordered_map<int, int> _points;
};

// Collapses the edges that change the form least, pass by pass.
class Thinner {
public:
    explicit Thinner(Surface& surface)
        : _points(surface.points), _faces(surface.faces), _errors(_points.size(), glm::dmat4(0)) {
        for (const ivec3 face : _faces) {
            const glm::dvec3 normal = glm::normalize(glm::dvec3(Normal(face)) + 1e-14);
            const glm::dvec4 plane(normal, -glm::dot(normal, glm::dvec3(_points[face.x])));
            for (int i = 0; i < 3; ++i)
                _errors[face[i]] += glm::outerProduct(plane, plane) * double{glm::length(Normal(face))};
        }
    }

    bool Pass(size_t wanted) {
        const size_t before = _faces.size();
        std::vector<std::vector<size_t>> around(_points.size());
        std::vector<std::tuple<double, int, int>> edges;
        for (size_t face = 0; face < before; ++face)
            for (int i = 0; i < 3; ++i) {
                const int from = _faces[face][i], to = _faces[face][(i + 1) % 3];
                around[from].push_back(face);
                edges.emplace_back(Cost(from, to), from, to);
            }
        std::ranges::sort(edges);
        std::vector<bool> touched(_points.size());
        size_t left = before;
        for (const auto& [cost, from, to] : edges) {
            if (left <= wanted || (left < before && cost > std::get<0>(edges[edges.size() / 4]))) break;
            if (touched[from] || touched[to] || !Collapse(from, to, around[from])) continue;
            touched[from] = touched[to] = true;
            left -= 2;
        }
        std::erase_if(_faces, [](ivec3 f) { return f.x == f.y || f.y == f.z || f.z == f.x; });
        return _faces.size() < before;
    }

private:
    vec3 Normal(ivec3 f) const { return glm::cross(_points[f.y] - _points[f.x], _points[f.z] - _points[f.x]); }

    // Long edges cost extra, or a knee would have no points to bend at.
    double Cost(int from, int to) const {
        const glm::dvec4 at(_points[to], 1);
        return glm::dot(at, (_errors[from] + _errors[to]) * at) +
               .002 * std::pow(glm::distance(_points[from], _points[to]), 4);
    }

    bool Collapse(int from, int to, const std::vector<size_t>& around) {
        const auto moved = [&](ivec3 face) { return glm::mix(face, ivec3(to), glm::equal(face, ivec3(from))); };
        const auto flips = [&](size_t face) {
            const vec3 was = Normal(_faces[face]), becomes = Normal(moved(_faces[face]));
            return glm::dot(was, becomes) < .2f * glm::length(was) * glm::length(becomes);
        };
        if (std::ranges::any_of(around, flips)) return false;
        for (const size_t face : around) _faces[face] = moved(_faces[face]);
        _errors[to] += _errors[from];
        return true;
    }

    const std::vector<vec3>& _points;
    std::vector<ivec3>& _faces;
    std::vector<glm::dmat4> _errors;
};
}  // namespace

Surface::Surface(const Piece& piece) { Tracer(piece, *this); }

void Surface::ThinTo(size_t triangles) {
    for (Thinner thinner(*this); faces.size() > triangles && thinner.Pass(triangles);) {}
}

}  // namespace figures
