/*
 * Draws the stadium, registered as the visual "Stadium". Awake builds two sceneries, one of the
 * pitch with the far stands and one of the near boards with the near stands, and moves their
 * meshes into arrays indexed by Scenery::Kind, beside one material for each kind. Submit queues
 * both sets with the same materials, but the near one only when bowl::SeesNearStand agrees for the
 * camera's eye.
 */
#include "platform/space/Visual.h"
#include "viewer/stadium/scenery/Bowl.h"
#include "viewer/stadium/scenery/Scenery.h"

#include <random>

namespace client {
namespace {

// Red: blades of grass. Green: clumps. Blue: clouds. All three tile.
std::shared_ptr<Texture> MakeGrain() {
    constexpr int SIZE = 256;
    // Left at its default seed, the generator gives the same numbers on each run, and so the same
    // grain.
    std::minstd_rand dice;
    std::vector<float> chance(SIZE * SIZE);
    // Values run from -.5 to just under .5, so noise swings around zero and the .5 in each channel
    // below is its middle.
    for (float& value : chance) value = static_cast<float>(dice() % 1024) / 1024 - .5f;
    // Blends the random values at the four corners of the cell around a pixel. The right and lower
    // corners wrap, which makes the picture tile: with cells of 64 there are 4 in a row, and x =
    // 255 lies between columns 3 and 0. `cell` has to divide SIZE for that.
    const auto noise = [lattice = chance.data()](int x, int y, int cell) {
        const int cells = SIZE / cell, left = x / cell, top = y / cell, right = (left + 1) % cells,
                  bottom = (top + 1) % cells;
        float u = static_cast<float>(x % cell) / static_cast<float>(cell),
              v = static_cast<float>(y % cell) / static_cast<float>(cell);
        // Eases the blend so that no creases show at the cells' borders: .25 becomes about .16,
        // while 0, .5 and 1 stay.
        u *= u * (3 - 2 * u), v *= v * (3 - 2 * v);
        const float *upper = lattice + top * SIZE, *lower = lattice + bottom * SIZE;
        return (upper[left] * (1 - u) + upper[right] * u) * (1 - v) + (lower[left] * (1 - u) + lower[right] * u) * v;
    };
    Picture picture({SIZE, SIZE});
    for (int y = 0; y < SIZE; ++y)
        for (int x = 0; x < SIZE; ++x) {
            const float fine = chance[static_cast<size_t>(y * SIZE + x)], small = noise(x, y, 4),
                        middling = noise(x, y, 16);
            const float large = noise(x, y, 32);
            // Red stays between .03 and .97. Green reads its small noise with x and y exchanged,
            // so that its clumps do not repeat the pattern in red.
            picture.At(x, y) = Packed({.5f + fine * .5f + small * .36f + middling * .08f,
                                       .5f + fine * .24f + noise(y, x, 4) * .15f + large * .1f,
                                       .5f + noise(x, y, 64) * .6f + large * .36f + middling * .2f + small * .06f, 1});
        }
    auto grain = std::make_shared<Texture>(std::move(picture), Texture::Edge::REPEAT);
    grain->UseMipmaps();
    return grain;
}

// Pitch, goals, boards, stands and the evening sky.
class Stadium : public Visual {
public:
    void Awake() override {
        // Both tables follow the order of Scenery::Kind. A kind added there needs its entry here
        // too, or its name is a null pointer.
        constexpr const char* SHADERS[Scenery::KINDS] = {"Grass", "Lines",    "Solid", "Boards",
                                                         "Nets",  "Terraces", "Flags", "Glows"};
        constexpr float REACHES[Scenery::KINDS] = {0, 0, 0, 0, .5f, 0, .5f, 5};
        Scenery ground, nearSide;
        ground.AddPitch();
        ground.AddStands(false);
        nearSide.AddNearBoards();
        nearSide.AddStands(true);
        for (size_t kind = 0; kind < Scenery::KINDS; ++kind) {
            const auto meshOf = [&](Scenery& scenery) {
                // The mesh is moved out of the scenery, so each kind can be taken from it just
                // once.
                const auto mesh = std::make_shared<Mesh>(std::move(scenery.meshes[kind]));
                mesh->SetReach(REACHES[kind]);
                return mesh;
            };
            _meshes[kind] = meshOf(ground);
            _nearMeshes[kind] = meshOf(nearSide);
            _materials[kind] = MeshMaterial(std::string("stadium/") + SHADERS[kind]);
        }
        const auto grain = MakeGrain();
        for (MeshMaterial* material : {&_materials[Scenery::GRASS], &_materials[Scenery::LINES], &_sky})
            material->Set("grain", grain);
        _materials[Scenery::BOARDS].Set("boards", FindTexture("stadium/boards", Texture::Edge::REPEAT));
    }

    void Submit(DrawQueue& queue, const mat4& toWorld) override {
        for (size_t kind = 0; kind < Scenery::KINDS; ++kind) {
            queue.Add(_meshes[kind], _materials[kind], toWorld);
            if (bowl::SeesNearStand(queue.GetView().eye)) queue.Add(_nearMeshes[kind], _materials[kind], toWorld);
        }
        // Even hidden pixels cost a depth test, so a camera that looks down leaves out the sky.
        const View& view = queue.GetView();
        // The ray through the middle of the edge at full height decides: unless it rises, the sky
        // is not queued.
        if (!view.isForeground && view.RayThrough(vec2(view.size) * vec2(.5f, 1)).direction.y > 0)
            queue.Add(Mesh::Everything(), _sky);
    }

private:
    std::array<MeshRef, Scenery::KINDS> _meshes, _nearMeshes;
    std::array<MeshMaterial, Scenery::KINDS> _materials;
    MeshMaterial _sky{"stadium/Sky"};
};
const Registered<Stadium> registeredStadium("Stadium");

}  // namespace
}  // namespace client
