#pragma once

#include "engine/math/Coordinates.h"

#include <span>
#include <vector>

namespace engine {

// A segment between two sites, equally far from both and farther from all others.
struct GraphEdge {
    double x1;
    double y1;
    double x2;
    double y2;
    int site1;  // Their numbers in the list of sites.
    int site2;
};

// The gaps in a team: puts into edges the Voronoi diagram of two or more sites, as far as it lies in the box.
// Sites less than 3 m apart have no edge between them. An edge that nothing bounds on either side is there twice.
void generateVoronoi(std::span<const Coords> sites, double minX, double maxX, double minY, double maxY,
                     std::vector<GraphEdge>& edges);

}  // namespace engine
