#include "platform/ui/Graphic.h"

#include "platform/ui/Canvas.h"

namespace platform {

void Graphic::Describe(Description& d) { d("color", _color)("hits", _hits); }
void Graphic::OnEnable() {
    Transform().parts.graphic = this;
    _dirty = true;
    SetLayoutDirty();
}
void Graphic::OnDisable() {
    Transform().parts.graphic = nullptr;
    SetLayoutDirty();
}

void Graphic::SetColor(const Color& color) {
    if (_color == color) return;
    _color = color;
    SetDirty();
}
void Graphic::SetTint(const Color& tint) {
    if (_tint == tint) return;
    _tint = tint;
    Transform().SetDirty();
}
void Graphic::SetTakesHits(bool hits) {
    if (_hits == hits) return;
    _hits = hits;
    Transform().SetDirty();
}

Canvas* Graphic::GetCanvas() const { return Transform().RootCanvas(); }
void Graphic::SetDirty() {
    _dirty = true;
    Transform().SetDirty();
}
void Graphic::SetLayoutDirty() {
    _dirty = true;
    if (Canvas* canvas = GetCanvas()) {
        canvas->SetDirty();
        canvas->SetLayoutDirty(GetObject());
    }
}

const UiMesh& Graphic::Mesh() {
    const vec2 size = Transform().Size();
    const Canvas* canvas = GetCanvas();
    const float scale = canvas ? canvas->Scale() : 1;
    if (!_dirty && size == _drawnSize && scale == _drawnScale) return _mesh;
    _dirty = false;
    _drawnSize = size;
    _drawnScale = scale;
    _mesh.Clear();
    Draw(_mesh);
    for (const auto& c : GetObject().Components())
        if (c->IsEnabled())
            if (auto* effect = dynamic_cast<MeshEffect*>(c.get())) effect->Modify(_mesh, *this);
    return _mesh;
}

void MeshEffect::Changed() {
    if (Graphic* graphic = Transform().parts.graphic) graphic->SetDirty();
}

}  // namespace platform
