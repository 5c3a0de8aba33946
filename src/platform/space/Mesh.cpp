#include "platform/space/Mesh.h"

#include "base/Log.h"
#include "platform/assets/Assets.h"

#include <cassert>
#include <map>

namespace platform {

MeshRef Mesh::Find(const std::string& name) {
    static std::map<std::string, std::weak_ptr<const Mesh>> inUse;
    if (MeshRef known = inUse[name].lock()) return known;
    try {
        const auto file = IsPlainAssetName(name) ? ReadAsset("made-models/" + name + ".mesh") : std::nullopt;
        if (!file) throw std::runtime_error("there is no such model");
        auto mesh = std::make_shared<const Mesh>(MeshData::Decode(*file));
        inUse[name] = mesh;
        return mesh;
    } catch (const std::runtime_error& error) {
        Log(LogLevel::Error, "model \"" + name + "\": " + error.what());
        return nullptr;
    }
}

MeshRef Mesh::Everything() {
    static const MeshRef everything = [] {
        MeshData data;
        data.AddTriangle({.position = {-1, -1, 0}}, {.position = {-1, 3, 0}}, {.position = {3, -1, 0}});
        auto mesh = std::make_shared<Mesh>(std::move(data));
        mesh->SetReach(1e9f);
        return mesh;
    }();
    return everything;
}

void Mesh::Set(MeshData data) {
    _data = std::move(data);
    if (_data.parts.empty()) _data.EndPart(0);
    Measure();
    _indicesStamp = _stamp;
}

void Mesh::SwapVertices(std::vector<Vertex>& others) {
    assert(others.size() == _data.vertices.size());
    _data.vertices.swap(others);
    Measure();
}

void Mesh::SetReach(float metres) {
    _reach = metres;
    Measure();
}

void Mesh::Measure() {
    static uint64_t stamps = 0;
    _stamp = ++stamps;
    _bounds = {};
    _partBounds.clear();
    for (const MeshData::Part& part : _data.parts) {
        Bounds& bounds = _partBounds.emplace_back();
        if (_data.parts.size() == 1) {
            for (const Vertex& vertex : _data.vertices) bounds.Add(vertex.position);
        } else {
            for (uint32_t i = 0; i < part.indices; ++i)
                bounds.Add(_data.vertices[_data.indices[part.firstIndex + i]].position);
        }
        if (bounds.IsEmpty()) continue;
        _bounds.Add(bounds.min -= _reach);
        _bounds.Add(bounds.max += _reach);
    }
}

}  // namespace platform
