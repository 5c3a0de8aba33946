#include "platform/ui/Image.h"

#include "platform/render/Atlas.h"

#include <algorithm>

namespace platform {

static const Components<Image, RawImage> registeredRawImage;

void Image::Describe(Description& d) {
    Graphic::Describe(d);
    d("sprite", _sprite)("borderScale", _borderScale)("keepAspect", _keepAspect)("fill", _fill)("fillFrom", _fillFrom);
}

void Image::SetSprite(SpriteRef sprite) {
    if (_sprite == sprite) return;
    _sprite = std::move(sprite);
    SetLayoutDirty();
}
void Image::SetFillAmount(float amount) {
    amount = amount > 0 ? std::min(amount, 1.f) : 0;
    if (std::exchange(_fill, amount) != amount) SetDirty();
}
void Image::SetNativeSize() {
    if (!_sprite) return;
    Transform().SetAnchors(Transform().AnchorMin(), Transform().AnchorMin());
    Transform().SetSizeDelta(_sprite->Size());
}

LayoutSizes Image::Sizes(Axis axis) const {
    if (!_sprite) return {};
    if (!_sprite->HasBorder()) return {0, _sprite->Size()[static_cast<int>(axis)]};
    const Sprite::Border& border = _sprite->GetBorder();
    return {0, (axis == Axis::HORIZONTAL ? border.left + border.right : border.top + border.bottom) * _borderScale};
}

void Image::Draw(UiMesh& mesh) {
    const Rect place = Transform().LocalRect();
    if (place.IsEmpty()) return;
    if (_sprite) return _sprite->HasBorder() ? DrawSlices(mesh, place) : DrawWhole(mesh, place);
    // A thin line is at least one pixel wide, and equally wide wherever it lies.
    const vec2 pixels = place.Size() * PixelScale();
    const vec2 size =
        glm::mix(pixels, glm::max(glm::round(pixels), 1.f), glm::lessThan(pixels, vec2(4))) / PixelScale();
    const Rect line{place.Center() - size * .5f, place.Center() + size * .5f};
    mesh.Use(nullptr);
    AddFilled(mesh, line, line, {});
}

vec2 Image::WholeSize(vec2 room) const {
    const vec2 own = _sprite->Size();
    return _keepAspect ? own * std::min(room.x / own.x, room.y / own.y) : room;
}
float Image::CornerScale(vec2 room) const {
    const Sprite::Border& border = _sprite->GetBorder();
    const vec2 most = room / glm::max(vec2(border.left + border.right, border.bottom + border.top), 1e-3f);
    return std::min({_borderScale, most.x, most.y});
}

bool Image::Covers(vec2 local) const {
    const Rect place = Transform().LocalRect();
    if (!_sprite || place.IsEmpty() || !place.Contains(local)) return Graphic::Covers(local);
    if (!_sprite->HasBorder()) return _sprite->IsSolidAt((local - place.Center()) / WholeSize(place.Size()) + .5f);

    const Sprite::Border& border = _sprite->GetBorder();
    const vec2 own = _sprite->Size(), before(border.left, border.bottom), after(border.right, border.top);
    const float scale = CornerScale(place.Size());
    // Whatever lies between the corners counts as the middle of the sprite.
    const vec2 middle = (before + own - after) * .5f;
    const vec2 inSprite = glm::max(glm::min((local - place.min) / scale, middle), own - (place.max - local) / scale);
    return _sprite->IsSolidAt(inSprite / own);
}

void Image::DrawWhole(UiMesh& mesh, Rect place) {
    const vec2 pixels = glm::max(glm::round(WholeSize(place.Size()) * PixelScale()), 1.f);
    const vec2 size = pixels / PixelScale();
    place = {place.Center() - size * .5f, place.Center() + size * .5f};
    // What is stretched far beyond its own size is a soft shape, which the renderer can stretch as well.
    const vec2 sharpest = glm::ceil(glm::max(_sprite->Size() * 2.f, vec2(500)));
    const Atlas::Region& region = GetWorld().Shared<Atlas>().Of(_sprite, ivec2(glm::min(pixels, sharpest)));
    mesh.Use(region.texture);
    AddFilled(mesh, place, place, region.uv);
}

void Image::DrawSlices(UiMesh& mesh, const Rect& place) {
    const Sprite::Border& border = _sprite->GetBorder();
    const vec2 before(border.left, border.bottom), after(border.right, border.top);
    const float scale = CornerScale(place.Size()) * PixelScale();
    const vec2 pixels = glm::max(glm::round(_sprite->Size() * scale), 1.f);
    const Atlas::Region& region = GetWorld().Shared<Atlas>().Of(_sprite, ivec2(pixels));
    mesh.Use(region.texture);

    // Corners are whole pixels, so that they are copied and not filtered.
    const vec2 first =
        glm::min(glm::round(before * scale), glm::floor(pixels * before / glm::max(before + after, 1e-3f)));
    const vec2 last = glm::min(glm::round(after * scale), pixels - first);
    const vec2 inner = place.min + first / PixelScale();
    const vec2 edges[] = {place.min, inner, glm::max(inner, place.max - last / PixelScale()), place.max};
    const auto uvAt = [&](vec2 pixel) { return glm::mix(region.uv.min, region.uv.max, pixel / pixels); };
    // What is stretched keeps half a pixel away from the corners, which would else be smeared into it.
    const vec2 inset = glm::min(vec2(.5f), (pixels - first - last) * .5f);
    const Rect uvs[] = {{uvAt(vec2(0)), uvAt(first)},
                        {uvAt(first + inset), uvAt(pixels - last - inset)},
                        {uvAt(pixels - last), uvAt(pixels)}};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x)
            AddFilled(mesh, place, {{edges[x].x, edges[y].y}, {edges[x + 1].x, edges[y + 1].y}},
                      {{uvs[x].min.x, uvs[y].min.y}, {uvs[x].max.x, uvs[y].max.y}});
}

void Image::AddFilled(UiMesh& mesh, const Rect& whole, const Rect& place, const Rect& uv) const {
    Rect filled = whole;
    const int axis = _fillFrom == Side::Left || _fillFrom == Side::Right ? 0 : 1;
    const float empty = whole.Size()[axis] * (1 - _fill);
    _fillFrom == Side::Left || _fillFrom == Side::Bottom ? filled.max[axis] -= empty : filled.min[axis] += empty;
    const Rect shown = Intersection(place, filled);
    if (shown.IsEmpty() || _fill <= 0) return;
    const auto uvAt = [&](vec2 point) { return glm::mix(uv.min, uv.max, (point - place.min) / place.Size()); };
    mesh.AddQuad(shown, {uvAt(shown.min), uvAt(shown.max)}, Packed(GetColor()));
}

void RawImage::SetTexture(std::shared_ptr<const Texture> texture) {
    _texture = std::move(texture);
    SetDirty();
}
void RawImage::SetUvRect(const Rect& uv) {
    if (std::exchange(_uv, uv) != uv) SetDirty();
}
void RawImage::Draw(UiMesh& mesh) {
    mesh.Use(_texture);
    mesh.AddQuad(Transform().LocalRect(), {{_uv.min.x, 1 - _uv.min.y}, {_uv.max.x, 1 - _uv.max.y}}, Packed(GetColor()));
}

}  // namespace platform
