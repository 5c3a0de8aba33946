#include "platform/space/Visual.h"

#include "platform/space/Space.h"

#include <glm/ext/matrix_transform.hpp>

namespace platform {

namespace {
const Components<MeshRenderer, WorldSprite, Billboards> registeredBillboards;

constexpr std::array<vec2, 4> CARD_CORNERS{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}};
constexpr float SPRITE_SHARPNESS = 2;

const MeshRef& UnitSquare() {
    static const MeshRef square = [] {
        const auto at = [](size_t i) { return Vertex{.position = {CARD_CORNERS[i], 0}}; };
        MeshData data;
        data.AddQuad(at(0), at(1), at(2), at(3));
        return std::make_shared<const Mesh>(std::move(data));
    }();
    return square;
}
}  // namespace

void Visual::OnEnable() { GetWorld().Shared<Space>()._visuals.push_back(this); }
void Visual::OnDisable() { std::erase(GetWorld().Shared<Space>()._visuals, this); }

void MeshRenderer::Describe(Description& d) { d("mesh", _meshName)("material", _givenMaterial); }

void MeshRenderer::Awake() {
    if (!_mesh && !_meshName.empty()) _mesh = Mesh::Find(_meshName);
    if (!materials.empty() && !materials[0].GetShader()) materials[0] = _givenMaterial;
}

void WorldSprite::Describe(Description& d) { d.FIELDS(sprite, color, size, pivot, order, facesCamera); }

void WorldSprite::Submit(DrawQueue& queue, const mat4& toWorld) {
    if (color.a <= 0) return;
    if (!_material.GetShader() || _shown != sprite) {
        _shown = sprite;
        _material = MeshMaterial("Sprite");
        if (sprite) _material.Set("picture", FindTexture(sprite->Name(), Texture::Edge::CLAMP, SPRITE_SHARPNESS));
    }
    _material.Set("tint", color).SetOrder(order);
    mat4 place = toWorld;
    if (facesCamera) {
        const View& view = queue.GetView();
        place[0] = vec4(view.right, 0) * glm::length(toWorld[0]);
        place[1] = vec4(view.up, 0) * glm::length(toWorld[1]);
        place[2] = vec4(view.forward, 0);
    }
    queue.Add(UnitSquare(), _material, glm::translate(glm::scale(place, vec3(size, 1)), vec3(-pivot, 0)));
}

void Billboards::Describe(Description& d) { d("material", material); }

void Billboards::SetCards(std::span<const Card> cards) {
    constexpr float CELL = 16;  // Metres.
    std::map<std::pair<float, float>, std::vector<const Card*>> cells;
    float reach = 0;
    for (const Card& card : cards) {
        cells[{std::floor(card.foot.x / CELL), std::floor(card.foot.z / CELL)}].push_back(&card);
        reach = std::max({reach, card.size.x, card.size.y});
    }
    MeshData data;
    data.vertices.reserve(cards.size() * 4);
    data.indices.reserve(cards.size() * 6);
    for (const auto& [place, cell] : cells) {
        for (const Card* card : cell) {
            const auto at = [card](size_t i) {
                const vec2 corner = CARD_CORNERS[i];
                return Vertex{card->foot, {(corner - vec2(.5f, 0)) * card->size, 0}, card->color, {corner, card->data}};
            };
            data.AddQuad(at(0), at(1), at(2), at(3));
        }
        data.EndPart(0);
    }
    const auto mesh = std::make_shared<Mesh>(std::move(data));
    mesh->SetReach(reach);
    mesh->LeaveToRenderer();
    _mesh = mesh;
}

}  // namespace platform
