#pragma once

#include "Sculpture.h"

namespace figures {

// The skin of a piece as triangles: found on its grid, and then thinned out.
struct Surface {
    explicit Surface(const Piece& piece);
    void ThinTo(size_t triangles);  // Points that are no longer used stay in the list.

    std::vector<vec3> points;
    std::vector<glm::ivec3> faces;
};

}  // namespace figures
