#pragma once

#include "Shapes.h"

#include <functional>
#include <utility>

namespace models {

// The ground on which something stands, in squares of a few metres.
class Footprint {
public:
    void Add(const Face& face);
    void Add(const Footprint& other);
    bool Covers(vec3 at) const { return _taken[Cell(at)]; }

private:
    static constexpr int CELLS = 512;
    static size_t Cell(vec3 at);
    std::vector<bool> _taken = std::vector<bool>(CELLS * CELLS);
};

// Follows a piece's lines down to its shapes. What is scattered keeps off what was built before it.
class Builder {
public:
    explicit Builder(const ModelFile& file) : _file(file) {}

    void Add(const Piece& piece, int stage = 0);  // Throws std::runtime_error with the lines that led to the mistake.

    std::function<bool(vec3)> mayScatterAt = [](vec3) { return true; };
    Footprint footprint;
    Faces faces;

private:
    void Add(const Piece& piece, const Words& arguments, const mat4& place, int stage, int depth);
    void Add(const Call& call, const mat4& place, int stage, int depth);
    bool HasRoom(const Call& call, vec3 at) const;

    const ModelFile& _file;
};

}  // namespace models
