/*
 * Builds the stands sector by sector into a Scenery. SectorBuilder describes a stand by its
 * profile, in points of depth and height, and the sector turns each point, with a share from 0 to
 * 1 of its width, into a place in the world. AddStands closes the tiers and flags as one part and
 * the roof as the next, so that the roof can be left out while the seats stay.
 */
#include "base/Random.h"
#include "viewer/stadium/scenery/Bowl.h"
#include "viewer/stadium/scenery/Scenery.h"

namespace client {

namespace {
constexpr vec3 NAVY(.05f, .08f, .16f), STEEL(.42f, .47f, .56f);
// Band compares each corner with this height by itself, so both ends of a band should lie on the
// same side of it. The lowest band of the roof starts at 17, the highest below it ends at 11.35.
constexpr float ROOF_FROM = 15;  // What is higher comes down with the roof.
constexpr int RIBBON_ROW = 7;

class SectorBuilder {
public:
    SectorBuilder(Scenery& scenery, const bowl::Sector& sector) : _scenery(scenery), _sector(sector) {}

    void AddTiers() {
        for (const bowl::Tier& tier : _sector.Tiers()) {
            // One quad covers a whole tier. Its texture coordinates count real width and rows
            // instead of running from 0 to 1, so the pattern keeps its scale: on a tier of 20 rows
            // the back edge has row 20.
            const auto corner = [&](float along, float row, float light) {
                const vec2 point = tier.front + tier.step * row;
                return Vertex{
                    _sector.At(along, point), {}, glm::vec4(1), {along * _sector.Width(point), row, light, 0}};
            };
            const auto rows = static_cast<float>(tier.rows);
            _scenery.meshes[Scenery::TERRACES].AddQuad(corner(0, 0, tier.frontLight), corner(0, rows, tier.backLight),
                                                       corner(1, rows, tier.backLight), corner(1, 0, tier.frontLight));
        }
        Band({-3.8f, .02f}, {0, .02f}, {.36f, .41f, .47f}, {.22f, .26f, .33f});
        Band({0, 0}, {0, 1.25f}, NAVY, NAVY * 2.2f);
        Band({0, 1.25f}, {.2f, 1.36f}, STEEL * 1.4f, STEEL);
        Band({13.2f, 7.6f}, {13.2f, 9.9f}, NAVY, NAVY * .4f);
        Band({12.4f, 11.1f}, {12.6f, 11.35f}, STEEL, STEEL);
        // Four boxes start at .03, .28, .53 and .78. Each is .2 wide, which leaves gaps of .05.
        for (float along = .03f; along < 1; along += .25f)  // Lit boxes between the tiers.
            _scenery.AddWall(_sector.At(along, {13.1f, 8.4f}), _sector.At(along + .2f, {13.1f, 8.4f}), {0, 1.3f, 0},
                             {.2f, .17f, .17f}, vec3(1, .8f, .5f) * RandomNumber(.45f, .95f));
        // The ribbon is 1.3 high and ends at 11.1, just where the steel band above it begins.
        _scenery.AddBoard(_sector.At(0, {12.4f, 9.8f}), _sector.At(1, {12.4f, 9.8f}), 1.3f, RIBBON_ROW);
    }

    void AddRoof() {
        Band({24.4f, 17}, {24.4f, 22}, NAVY * 2.4f, NAVY);
        Band({24.4f, 22}, {19, 23}, NAVY * 1.2f, STEEL * .4f);
        Band({19, 23}, {14, 23.8f}, STEEL * .6f, STEEL * 1.1f);
        Band({14, 23.8f}, {13.8f, 24.5f}, STEEL * 1.3f, STEEL * 1.7f);
        const auto beam = [&](float fromAlong, vec2 from, float toAlong, vec2 to) {
            _scenery.AddTube(_sector.OnRoof(fromAlong, from), _sector.OnRoof(toAlong, to), .11f, STEEL, 3);
        };
        // Each pass builds half of the roof's frame. In the second, the braces rise from .5 and 1
        // and meet at .75, on the upper beam.
        for (const float along : {0.f, .5f}) {
            beam(along, {24.3f, 20}, along, {14, 23.6f});
            beam(along, {19, 21.8f}, along + .5f, {19, 21.8f});
            beam(along, {19, 22.9f}, along, {19, 21.8f});
            beam(along, {14, 26}, along + .5f, {14, 26});
            for (const float foot : {along, along + .5f}) beam(foot, {14, 24.4f}, along + .25f, {14, 26});
        }
        // Four small lamps at full power; the single glow after them is five times as wide but
        // faint, a haze around them all.
        for (const float along : {.35f, .45f, .55f, .65f}) Glow(_sector.OnRoof(along, {13, 24}), 1.1f, 1);
        Glow(_sector.OnRoof(.5f, {12, 24}), 5.5f, .2f);
    }

    void AddFlags() {
        const bowl::Tier tier = _sector.Tiers().back();
        const vec3 along = glm::normalize(_sector.feet[1] - _sector.feet[0]);
        // One flag is held in the front rows and one further back, so the two never share a row.
        // Both are in the last tier of the sector.
        for (const float row : {RandomNumber(0, 4), RandomNumber(6, 12)}) {
            // Keeps the hands off the sector's ends, and one unit above the row.
            const vec3 hand = _sector.At(RandomNumber(.15f, .85f), tier.front + tier.step * row + vec2(0, 1));
            const vec3 top = hand + vec3(0, 2, 0);
            _scenery.AddTube(hand, top, .022f, vec3(.7f), 3);
            _scenery.AddFlag(top, along * 1.6f, 1.05f, bowl::IsGuestEnd(hand));
        }
    }

private:
    void Band(vec2 from, vec2 to, vec3 fromColor, vec3 toColor) {
        const auto corner = [&](float along, vec2 point, vec3 color) {
            return Vertex{
                point.y > ROOF_FROM ? _sector.OnRoof(along, point) : _sector.At(along, point), {}, {color, 1}};
        };
        _scenery.meshes[Scenery::SOLID].AddQuad(corner(0, from, fromColor), corner(0, to, toColor),
                                                corner(1, to, toColor), corner(1, from, fromColor));
    }

    // All four corners share one point; the shader spreads them to face the camera.
    void Glow(vec3 place, float size, float power) {
        const auto corner = [&](float x, float y) { return Vertex{place, {}, glm::vec4(1), {x, y, size, power}}; };
        _scenery.meshes[Scenery::GLOWS].AddQuad(corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1));
    }

    // Only references are kept, so the scenery and the sector must outlive the builder.
    Scenery& _scenery;
    const bowl::Sector& _sector;
};
}  // namespace

void Scenery::AddStands(bool near) {
    for (const bowl::Sector& sector : bowl::Sectors()) {
        // Stadium calls this once with false and once with true, and each sector goes into the
        // scenery of its own side.
        if (sector.IsNear() != near) continue;
        SectorBuilder builder(*this, sector);
        builder.AddTiers();
        builder.AddFlags();
        EndParts();
        builder.AddRoof();
        EndParts();
    }
}

}  // namespace client
