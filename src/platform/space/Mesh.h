#pragma once

#include "base/Namespaces.h"
#include "platform/space/MeshData.h"

#include <memory>

namespace platform {

class Mesh;
using MeshRef = std::shared_ptr<const Mesh>;

// Triangles for the renderer. Like a texture it needs no renderer to exist, and is handed over when it is first drawn.
class Mesh {
public:
    explicit Mesh(MeshData data = {}) { Set(std::move(data)); }
    Mesh(const Mesh&) = delete;

    // What the build has made: "cups/urn" is the model "urn" of content/models/cups.model, and lies in
    // content/made-models/cups/urn.mesh. All who ask at one time share it. nullptr, and logged: there is none.
    static MeshRef Find(const std::string& name);
    // One triangle from -1, -1 that covers the whole picture, for a shader that places it by itself: a sky.
    static MeshRef Everything();

    const MeshData& Data() const { return _data; }
    // For a large one that is only ever drawn: its vertices and indices go once the renderer has them.
    void LeaveToRenderer() const { _isLeftToRenderer = true; }
    void Set(MeshData data);                         // May be called in every frame.
    void SwapVertices(std::vector<Vertex>& others);  // As many as it has; the triangles stay.

    // For vertices that the shader moves: how far they may get from their positions.
    void SetReach(float metres);

    const std::vector<MeshData::Part>& Parts() const { return _data.parts; }  // None only without any triangle.
    const Bounds& BoundsOf(size_t part) const { return _partBounds[part]; }
    const Bounds& GetBounds() const { return _bounds; }
    uint64_t Stamp() const { return _stamp; }  // Another one after every change, and never that of another mesh.

private:
    friend class MeshPainter;
    struct Stored;
    void Measure();

    mutable MeshData _data;
    mutable bool _isLeftToRenderer = false;
    std::vector<Bounds> _partBounds;
    Bounds _bounds;
    float _reach = 0;
    uint64_t _stamp = 0, _indicesStamp = 0;
    mutable std::shared_ptr<Stored> _stored;
};

}  // namespace platform
