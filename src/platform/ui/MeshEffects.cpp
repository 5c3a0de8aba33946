#include "platform/ui/MeshEffects.h"

#include <algorithm>

namespace platform {

static const Components<Shadow, Outline, Gradient> registeredGradient;

void Shadow::Describe(Description& d) {
    d("color", _color)("distance", _distance)("useGraphicAlpha", _useGraphicAlpha);
}
void Shadow::SetEffectColor(const Color& color) {
    if (std::exchange(_color, color) != color) Changed();
}
void Shadow::SetEffectDistance(vec2 distance) {
    if (std::exchange(_distance, distance) != distance) Changed();
}
void Shadow::SetUsesGraphicAlpha(bool uses) {
    if (std::exchange(_useGraphicAlpha, uses) != uses) Changed();
}
void Shadow::Modify(UiMesh& mesh, const Graphic& graphic) { AddCopies(mesh, graphic, {{1, 1}}); }
void Outline::Modify(UiMesh& mesh, const Graphic& graphic) {
    AddCopies(mesh, graphic, {{1, 1}, {1, -1}, {-1, 1}, {-1, -1}});
}

void Shadow::AddCopies(UiMesh& mesh, const Graphic& graphic, std::initializer_list<vec2> directions) const {
    // Whole pixels, and at least one: else it would be blurred, or gone in a small window.
    const float scale = graphic.PixelScale();
    const vec2 distance = glm::sign(_distance) * glm::max(glm::round(glm::abs(_distance) * scale), 1.f) / scale;
    const UiMesh front = std::exchange(mesh, {});
    for (const vec2 direction : directions) {
        const size_t first = mesh.vertices.size();
        mesh.Append(front);
        for (UiVertex& vertex : std::span(mesh.vertices).subspan(first)) {
            vertex.position += distance * direction;
            vertex.color = Packed(_color.WithAlpha(_color.a * (_useGraphicAlpha ? Unpacked(vertex.color).a : 1)));
        }
    }
    mesh.Append(front);
}

Color ColorGradient::At(float position) const {
    if (keys.empty()) return {};
    const auto next = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.position > position; });
    if (next == keys.begin()) return next->color;
    const Key& last = next[-1];
    if (next == keys.end()) return last.color;
    return Mix(last.color, next->color, (position - last.position) / (next->position - last.position));
}

bool FromText(std::string_view text, ColorGradient& gradient) {
    auto parts = Split(text, ' ');
    std::erase(parts, "");
    if (parts.size() < 2) return false;
    gradient.keys.clear();
    for (const std::string_view part : parts) {
        ColorGradient::Key key{static_cast<float>(gradient.keys.size()) / static_cast<float>(parts.size() - 1), {}};
        const size_t at = part.find('@');
        if (!FromText(part.substr(0, at), key.color)) return false;
        if (at != part.npos && !base::FromText(part.substr(at + 1), key.position)) return false;
        if (!gradient.keys.empty() && key.position < gradient.keys.back().position) return false;
        gradient.keys.push_back(key);
    }
    return true;
}

void Gradient::Describe(Description& d) { d("type", _shape)("blend", _blend)("offset", _offset)("colors", _colors); }
void Gradient::Set(Shape shape, Blend blend, float offset, ColorGradient colors) {
    _shape = shape;
    _blend = blend;
    _offset = offset;
    _colors = std::move(colors);
    Changed();
}

// Colours run straight from vertex to vertex, so quads are cut wherever the gradient bends. From 0 to 1, rising.
std::vector<float> Gradient::Cuts(int axis) const {
    constexpr int ROUND_CUTS = 16;
    std::vector<float> cuts;
    if (_shape == Shape::Radial || _shape == Shape::Diamond)
        for (int i = 1; i < ROUND_CUTS; ++i) cuts.push_back(static_cast<float>(i) / ROUND_CUTS);
    else if (axis == (_shape == Shape::Horizontal ? 0 : 1))
        for (const ColorGradient::Key& key : _colors.keys) cuts.push_back(key.position + _offset);
    return cuts;
}

uint32_t Gradient::Colored(uint32_t color, vec2 part) const {
    const vec2 fromMiddle = glm::abs(part * 2.f - 1.f);
    const float positions[] = {part.x, part.y, glm::length(fromMiddle), fromMiddle.x + fromMiddle.y};
    const Color own = Unpacked(color), laid = _colors.At(positions[static_cast<int>(_shape)] - _offset);
    if (_blend == Blend::Add) return Packed({own.r + laid.r, own.g + laid.g, own.b + laid.b, own.a + laid.a});
    return Packed(_blend == Blend::Multiply ? own * laid : laid);
}

void Gradient::Modify(UiMesh& mesh, const Graphic&) {
    if (mesh.vertices.empty()) return;
    const Rect all = mesh.Bounds();
    if (all.IsEmpty()) return;
    const std::vector<float> cuts[] = {Cuts(0), Cuts(1)};
    const auto edgesOf = [&](const Rect& quad, int axis) {
        std::vector<float> edges{quad.min[axis]};
        for (const float cut : cuts[axis])
            if (const float at = std::lerp(all.min[axis], all.max[axis], cut); at > edges.back() && at < quad.max[axis])
                edges.push_back(at);
        edges.push_back(quad.max[axis]);
        return edges;
    };
    const UiMesh whole = std::exchange(mesh, {});
    for (size_t run = 0; run < whole.runs.size(); ++run) {
        mesh.Use(whole.runs[run].texture);
        const auto vertices = whole.VerticesOf(run);
        for (size_t i = 0; i < vertices.size(); i += 4) {
            const UiVertex &low = vertices[i], &high = vertices[i + 2];
            const Rect quad{low.position, high.position};
            const auto uvAt = [&](vec2 point) { return glm::mix(low.uv, high.uv, (point - quad.min) / quad.Size()); };
            const std::vector<float> xs = edgesOf(quad, 0), ys = edgesOf(quad, 1);
            for (size_t y = 1; y < ys.size(); ++y)
                for (size_t x = 1; x < xs.size(); ++x) {
                    const Rect piece{{xs[x - 1], ys[y - 1]}, {xs[x], ys[y]}};
                    mesh.AddQuad(piece, {uvAt(piece.min), uvAt(piece.max)}, low.color);
                }
        }
    }
    for (UiVertex& vertex : mesh.vertices)
        vertex.color = Colored(vertex.color, (vertex.position - all.min) / all.Size());
}

}  // namespace platform
