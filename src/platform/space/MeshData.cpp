#include "platform/space/MeshData.h"

#include <glm/common.hpp>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace platform {

namespace {
// Made by the build for the machine that it runs on, so lists are stored as they lie in memory.
constexpr std::string_view MESH_FILE_MARK = "mesh 1\n";

template <class T>
void AppendList(std::string& file, const std::vector<T>& list) {
    const uint64_t count = list.size();
    file.append(reinterpret_cast<const char*>(&count), sizeof count);
    if (count) file.append(reinterpret_cast<const char*>(list.data()), count * sizeof(T));
}

template <class T>
std::vector<T> TakeList(std::string_view& file) {
    uint64_t count = 0;
    if (file.size() < sizeof count) throw std::runtime_error("the mesh is cut short");
    std::memcpy(&count, file.data(), sizeof count);
    file.remove_prefix(sizeof count);
    if (count > file.size() / sizeof(T)) throw std::runtime_error("the mesh is cut short");
    std::vector<T> list(count);
    if (count) std::memcpy(static_cast<void*>(list.data()), file.data(), count * sizeof(T));
    file.remove_prefix(count * sizeof(T));
    return list;
}

bool AddsUp(const MeshData& mesh) {
    const size_t vertices = mesh.vertices.size();
    const auto fits = [&](const MeshData::Part& part) {
        return uint64_t{part.firstIndex} + part.indices <= mesh.indices.size() && part.indices % 3 == 0;
    };
    return mesh.indices.size() % 3 == 0 && (mesh.influences.empty() || mesh.influences.size() == vertices) &&
           std::ranges::all_of(mesh.indices, [&](uint32_t index) { return index < vertices; }) &&
           std::ranges::all_of(mesh.shapes, [&](const auto& shape) { return shape.size() == vertices; }) &&
           std::ranges::all_of(mesh.parts, fits);
}
}  // namespace

void Bounds::Add(glm::vec3 point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
}

void MeshData::AddTriangle(const Vertex& a, const Vertex& b, const Vertex& c) {
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), {a, b, c});
    indices.insert(indices.end(), {first, first + 1, first + 2});
}

void MeshData::AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), {a, b, c, d});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void MeshData::EndPart(uint32_t material) {
    const uint32_t first = parts.empty() ? 0 : parts.back().firstIndex + parts.back().indices;
    if (first < indices.size()) parts.push_back({first, static_cast<uint32_t>(indices.size()) - first, material});
}

std::string MeshData::Encode() const {
    std::string file(MESH_FILE_MARK);
    AppendList(file, vertices);
    AppendList(file, indices);
    AppendList(file, parts);
    AppendList(file, influences);
    for (const auto& shape : shapes) AppendList(file, shape);
    return file;
}

MeshData MeshData::Decode(std::string_view file) {
    if (!file.starts_with(MESH_FILE_MARK)) throw std::runtime_error("not a mesh");
    file.remove_prefix(MESH_FILE_MARK.size());
    MeshData mesh;
    mesh.vertices = TakeList<Vertex>(file);
    mesh.indices = TakeList<uint32_t>(file);
    mesh.parts = TakeList<Part>(file);
    mesh.influences = TakeList<Influence>(file);
    while (!file.empty()) mesh.shapes.push_back(TakeList<glm::vec3>(file));
    if (!AddsUp(mesh)) throw std::runtime_error("the lists of the mesh don't fit each other");
    return mesh;
}

}  // namespace platform
