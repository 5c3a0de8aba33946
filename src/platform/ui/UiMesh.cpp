#include "platform/ui/UiMesh.h"

namespace platform {

void UiMesh::Use(const std::shared_ptr<const Texture>& texture) {
    if (!runs.empty() && runs.back().texture == texture) return;
    if (!runs.empty() && runs.back().firstVertex == vertices.size()) runs.pop_back();
    runs.push_back({texture, vertices.size()});
}
void UiMesh::Append(const UiMesh& other) {
    for (size_t run = 0; run < other.runs.size(); ++run) {
        Use(other.runs[run].texture);
        const auto added = other.VerticesOf(run);
        vertices.insert(vertices.end(), added.begin(), added.end());
    }
}
std::span<const UiVertex> UiMesh::VerticesOf(size_t run) const {
    const size_t end = run + 1 < runs.size() ? runs[run + 1].firstVertex : vertices.size();
    return {vertices.data() + runs[run].firstVertex, vertices.data() + end};
}
Rect UiMesh::Bounds() const {
    if (vertices.empty()) return {};
    Rect all{vertices[0].position, vertices[0].position};
    for (const UiVertex& vertex : vertices)
        all = {glm::min(all.min, vertex.position), glm::max(all.max, vertex.position)};
    return all;
}
void UiMesh::AddQuad(const Rect& place, const Rect& uv, uint32_t color) {
    AddQuad({{place.min, uv.min, color},
             {{place.min.x, place.max.y}, {uv.min.x, uv.max.y}, color},
             {place.max, uv.max, color},
             {{place.max.x, place.min.y}, {uv.max.x, uv.min.y}, color}});
}
void UiMesh::Clear() {
    vertices.clear();
    runs.clear();
}

}  // namespace platform
