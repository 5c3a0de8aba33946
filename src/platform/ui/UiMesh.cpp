#include "platform/ui/UiMesh.h"

namespace platform {

void UiMesh::Use(std::shared_ptr<const Texture> texture, std::shared_ptr<const Material> material) {
    if (!runs.empty() && runs.back().texture == texture && runs.back().material == material) return;
    if (!runs.empty() && runs.back().firstVertex == vertices.size()) runs.pop_back();
    runs.push_back({std::move(texture), std::move(material), vertices.size()});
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
