#include "platform/ui/Graphic.h"

#include "platform/ui/Canvas.h"

namespace platform {

static const Registered<NonDrawingGraphic> registeredNonDrawingGraphic("NonDrawingGraphic");

namespace {
// The tints that are on their way.
class TintFades {
public:
    explicit TintFades(World& world) : _clock(world.clock) {
        world.At(World::Step::TWEENS, [this] { Advance(); });
    }
    void Stop(const Graphic& graphic) {
        std::erase_if(_fades, [&](const Fade& f) { return f.graphic.Get() == &graphic; });
    }
    void Start(Graphic& graphic, const Color& to, float seconds) {
        _fades.push_back({&graphic, graphic.Tint(), to, _clock.RealNow(), seconds});
    }

private:
    struct Fade {
        Weak<Graphic> graphic;
        Color from, to;
        double start;
        float seconds;
    };
    void Advance() {
        std::erase_if(_fades, [this](const Fade& f) {
            if (!f.graphic) return true;
            // One that is switched off meanwhile ends as it was meant to.
            const double part = f.graphic->IsEnabled() ? (_clock.RealNow() - f.start) / f.seconds : 1;
            f.graphic->SetTint(part < 1 ? Mix(f.from, f.to, static_cast<float>(part)) : f.to);
            return part >= 1;
        });
    }
    const Clock& _clock;
    std::vector<Fade> _fades;
};
}  // namespace

void Graphic::Describe(Description& d) { d("color", _color)("hits", _hits)("material", _material); }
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
void Graphic::CrossFade(const Color& tint, float seconds) {
    TintFades& fades = GetWorld().Shared<TintFades>();
    fades.Stop(*this);
    if (seconds <= 0 || _tint == tint)
        SetTint(tint);
    else
        fades.Start(*this, tint, seconds);
}
void Graphic::SetMaterial(Material material) {
    if (std::exchange(_material, material) != material) Transform().SetDirty();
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

const UiMesh& Graphic::Mesh(float pixelScale) {
    const auto same = [](float a, float b) { return std::abs(a - b) <= a * 1e-4f; };
    const bool rests = same(std::exchange(_lastScale, pixelScale), pixelScale);
    float scale = pixelScale;
    if (const Canvas* canvas = GetCanvas(); canvas && !rests && !same(canvas->Scale(), pixelScale))
        scale = _drawnScale > 0 ? _drawnScale : canvas->Scale();
    const vec2 size = Transform().Size(), pivot = Transform().Pivot();
    if (!_dirty && size == _drawnSize && pivot == _drawnPivot && same(scale, _drawnScale)) return _mesh;
    _dirty = false;
    _drawnSize = size;
    _drawnPivot = pivot;
    _drawnScale = scale;
    _mesh.Clear();
    Draw(_mesh);
    for (const auto& c : GetObject().Components())
        if (c->IsEnabled())
            if (auto* effect = dynamic_cast<MeshEffect*>(c.get())) effect->Modify(_mesh, *this);
    _meshBounds = _mesh.Bounds();
    return _mesh;
}

void MeshEffect::Changed() {
    if (Graphic* graphic = Transform().parts.graphic) graphic->SetDirty();
}

}  // namespace platform
