/*
 * Computes the light on a model's faces and stores it in two maps, one for what stands and one for
 * the ground. Each standing face first gets a rectangle in the atlas and the ground's map gets its
 * size; only then do threads start, because their samples point straight into the pixels of both
 * maps. A thread turns one tile of ground, with the faces over it, into samples, draws the depth
 * of the nearby faces from 40 directions, and counts for each sample which of them are free. The
 * mesh is put together meanwhile on the calling thread.
 */
#include "Bake.h"

#include <glm/gtc/noise.hpp>

#include <algorithm>
#include <atomic>
#include <numeric>
#include <thread>

namespace models {

using glm::ivec2;
using platform::Bounds;
using platform::LightMap;

namespace {
constexpr int SUN_VIEWS = 8, SKY_VIEWS = 32, ATLAS_WIDTH = 1024, LONGEST_CHART = 128;
constexpr int TILE_PIXELS = LightMap::GROUND_PIXELS / 4;  // The land is lit in such squares.
static_assert(LightMap::GROUND_PIXELS % TILE_PIXELS == 0);
constexpr float SHADOW_REACH = 45;   // Metres from which something may still darken a place.
constexpr float FADING_PIXELS = 24;  // At the edge of a patch.
const vec3 SUN = glm::normalize(vec3(-.55f, .66f, .56f));
constexpr vec3 SUNLIGHT{1.04f, .86f, .55f}, SKYLIGHT{.27f, .40f, .66f}, BOUNCE{.72f, .66f, .66f};

// Between the ground's map and metres. The map's rows run along the game's z, which is the file's turned over.
vec2 GroundPixel(vec3 at) {
    const vec2 metres(at.x, -at.z);
    // Squeezes endless metres into -1 to 1, so pixels are densest around the origin. The clamp
    // below keeps far places on the map and the result under GROUND_PIXELS.
    const vec2 bent = metres / glm::sqrt(metres * metres + LightMap::GROUND_BEND * LightMap::GROUND_BEND);
    return glm::clamp(bent / LightMap::GROUND_REACH * .5f + .5f, 0.f, .9999f) * float{LightMap::GROUND_PIXELS};
}
vec3 GroundPlace(ivec2 pixel) {
    const vec2 bent = ((vec2(pixel) + .5f) / float{LightMap::GROUND_PIXELS} * 2.f - 1.f) * LightMap::GROUND_REACH;
    // Undoes the bend of `GroundPixel`, for the pixel's middle: a bent .6 is .6 / .8 = .75 times
    // GROUND_BEND, and .75 / 1.25 gives .6 again.
    const vec2 metres = bent * LightMap::GROUND_BEND / glm::sqrt(1.f - bent * bent);
    return {metres.x, 0, -metres.y};
}

// Golden-angle spirals: a small one around the sun, which softens shadows, and one over the whole sky.
vec3 TowardsLight(int view) {
    const auto index = static_cast<float>(view);
    const vec3 around(std::cos(index * 2.39996f), 0, std::sin(index * 2.39996f));
    if (view < SUN_VIEWS) return glm::normalize(SUN + around * .025f * std::sqrt((index + .5f) / SUN_VIEWS));
    // Even steps in height give each view an equal share of the sky. They run from .153 to .987,
    // so no view is quite vertical, which the cross product in `DepthView` couldn't bear.
    const float height = glm::mix(.14f, 1.f, (index - SUN_VIEWS + .5f) / SKY_VIEWS);
    return around * std::sqrt(1 - height * height) + vec3(0, height, 0);
}

// How near to a light the nearest surface is, along parallel lines of sight through a box.
class DepthView {
public:
    DepthView(vec3 toLight, const Bounds& box, float pixelsPerMetre) {
        const vec3 right = glm::normalize(glm::cross(vec3(0, 1, 0), toLight));
        // Projected x and y are in pixels, but z stays in metres and grows towards the light.
        _axes = glm::transpose(glm::mat3(right * pixelsPerMetre, glm::cross(toLight, right) * pixelsPerMetre, toLight));
        Bounds seen;
        for (int i = 0; i < 8; ++i) seen.Add(_axes * glm::mix(box.min, box.max, vec3(i & 1, i >> 1 & 1, i >> 2)));
        // With this margin, a place inside the box is at least two pixels from the rim, so `Cover`
        // can round and look up without checking. It must not be asked about places outside the
        // box.
        _origin = seen.min - 2.f;
        _size = ivec2(seen.Size()) + 5;
        _depths.assign(static_cast<size_t>(_size.x * _size.y), -1e9f);
    }

    void Draw(const Face& face) {
        const Corners& c = face.corners;
        const vec3 first = Project(c[0]), opposite = Project(c[2]);
        Fill(first, Project(c[1]), opposite);
        Fill(first, opposite, Project(c[3]));
    }

    // Metres to what hides the point from the light; negative when nothing does.
    float Cover(vec3 at) const {
        const vec3 seen = Project(at);
        return _depths[static_cast<size_t>(static_cast<int>(seen.y + .5f) * _size.x + static_cast<int>(seen.x + .5f))] -
               seen.z - .1f;
    }

private:
    vec3 Project(vec3 at) const { return _axes * at - _origin; }

    void Fill(vec3 a, vec3 b, vec3 c) {
        const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        // A triangle seen edge-on covers nothing, and its area would be a divisor near zero. The
        // sign of the area doesn't matter: it cancels in `perU` and `perV`, so both windings are
        // filled.
        if (std::abs(area) < 1e-4f) return;
        const ivec2 low = glm::max(ivec2(glm::min(a, glm::min(b, c)) + 1.f), 0);
        const ivec2 high = glm::min(ivec2(glm::max(a, glm::max(b, c))), _size - 1);
        const vec2 perU = vec2(c.y - a.y, a.x - c.x) / area, perV = vec2(a.y - b.y, b.x - a.x) / area;
        for (int y = low.y; y <= high.y; ++y)
            for (int x = low.x; x <= high.x; ++x) {
                const vec2 from = vec2(x, y) - vec2(a);
                const float u = glm::dot(from, perU), v = glm::dot(from, perV);
                if (u < 0 || v < 0 || u + v > 1) continue;
                float& depth = _depths[static_cast<size_t>(y * _size.x + x)];
                // The largest z is nearest to the light, so the order in which faces are drawn
                // makes no difference.
                depth = std::max(depth, a.z + u * (b.z - a.z) + v * (c.z - a.z));
            }
    }

    glm::mat3 _axes;
    vec3 _origin;
    ivec2 _size;
    std::vector<float> _depths;
};

// One pixel of a map while its light is gathered.
struct Sample {
    vec3 at, normal;
    // Points into a map's pixels, which must not be resized while samples exist.
    uint32_t* pixel;
    bool isGround;
    float strength = 1;  // Of all shadow.
    // The sky's sums don't start from zero, so a surface that faces no view divides .4 by .5 and
    // counts as .8 open.
    float sun = 0, openSky = .4f, facedSky = .5f;

    uint32_t Light() const {
        // At strength 0 a place is lit as if nothing stood near. With 4 of 8 sun views free, full
        // strength gives .5 and half strength .75.
        const float lit = glm::mix(1.f, sun / SUN_VIEWS, strength);
        const float open = glm::mix(1.f, std::min(openSky / facedSky, 1.f), strength);
        vec3 light = SUNLIGHT * std::pow(std::max(glm::dot(normal, SUN), 0.f), .6f) * lit * glm::mix(.6f, 1.f, open) +
                     glm::mix(BOUNCE, SKYLIGHT, normal.y * .4f + .6f) * glm::mix(.2f, 1.f, open * std::sqrt(open));
        if (isGround) light *= 1.f + glm::simplex(vec2(at.x, at.z) / 45.f) * vec3(.11f, .06f, 0);
        // Divided by RANGE because light may exceed 1, and the packing would cut that off.
        return glm::packUnorm4x8(vec4(glm::pow(light, vec3(1 / 2.2f)) / LightMap::RANGE, 1));
    }
};

void Gather(std::vector<Sample>& samples, const Faces& faces, float pixelsPerMetre) {
    const float lift = 1.15f / pixelsPerMetre;  // Or a surface would shade itself.
    Bounds box;
    // Moves the samples for good and measures the box around the moved places, as `Cover` needs
    // it.
    for (Sample& sample : samples) box.Add(sample.at += sample.normal * (sample.isGround ? .2f : lift));
    if (box.IsEmpty()) return;
    std::vector<const Face*> near;
    for (const Face& face : faces) {
        // Height is left out, so a tall thing counts by its distance over the ground alone.
        const vec3 away = glm::abs(face.Middle() - box.Center()) - box.Size() * .5f;
        if (!face.IsGround() && std::max(away.x, away.z) < SHADOW_REACH) near.push_back(&face);
    }
    for (int index = 0; index < SUN_VIEWS + SKY_VIEWS; ++index) {
        const vec3 toLight = TowardsLight(index);
        DepthView view(toLight, box, index < SUN_VIEWS ? pixelsPerMetre : pixelsPerMetre * .62f);
        for (const Face* face : near) view.Draw(*face);
        for (Sample& sample : samples) {
            const float facing = glm::dot(sample.normal, toLight);
            if (facing <= 0) continue;
            const float cover = view.Cover(sample.at);
            if (index < SUN_VIEWS) {
                sample.sun += cover < 0;
            } else {
                // Distant cover blocks less of the sky than close cover: at 10 metres a fifth of
                // the light still comes through, at 40 metres half.
                sample.openSky += facing * (cover < 0 ? 1 : cover / (cover + 40));
                sample.facedSky += facing;
            }
        }
    }
    for (const Sample& sample : samples) *sample.pixel = sample.Light();
}

// A face's rectangle in the atlas. Its outer pixels lie on the face's edges, so charts need no gaps between them.
struct Chart {
    ivec2 corner{0}, size{0};

    // Folded along the diagonal like the two triangles that are drawn.
    vec3 Blend(const Corners& c, ivec2 pixel) const {
        // Needs at least two pixels each way, which `Pack` ensures for what stands. The first and
        // last pixels fall exactly on opposite edges.
        const vec2 p = vec2(pixel) / vec2(size - 1);
        return p.x > p.y ? c[0] + p.x * (c[1] - c[0]) + p.y * (c[2] - c[1])
                         : c[0] + p.y * (c[3] - c[0]) + p.x * (c[2] - c[3]);
    }
};

class Baker {
public:
    Baker(const Faces& faces, Ground ground) : _faces(faces), _isPatch(ground == Ground::PATCH) {}

    Baked Bake() {
        const std::vector<FaceUvs> uvs = Pack();
        PlaceGround();
        const ivec2 tiles = _isPatch ? ivec2(1) : _baked.ground.size / TILE_PIXELS;
        // The counter hands each tile to one thread. No lock is needed, since tiles share no
        // ground pixels and a face's chart belongs to a single tile.
        std::atomic<int> next = 0;
        std::vector<std::jthread> workers;
        for (int i = 0; i < std::min<int>(tiles.x * tiles.y, std::max(std::thread::hardware_concurrency(), 1u)); ++i)
            workers.emplace_back([&] {
                for (int tile = 0; (tile = next++) < tiles.x * tiles.y;) LightTile({tile % tiles.x, tile / tiles.x});
            });
        _baked.mesh = LitMesh(_faces, uvs);
        // Joins the threads, which still write into the maps that the next line moves away.
        workers.clear();
        return std::move(_baked);
    }

private:
    // What is seen from close by gets more pixels.
    float PixelsPerMetre(vec3 at) const { return _isPatch ? 2.6f : 1.7f / (1 + std::pow(glm::length(at) / 240, 3.f)); }

    std::vector<FaceUvs> Pack() {
        for (const Face& face : _faces) {
            const auto pixels = [&](size_t a, size_t b, size_t c, size_t d) {
                const Corners& p = face.corners;
                const float length = std::max(glm::distance(p[a], p[b]), glm::distance(p[c], p[d]));
                // One pixel more than the length asks for, as both edges have their own, and
                // rounded: 10 metres at 1.7 give 18 pixels. Longer faces than LONGEST_CHART allows
                // just get coarser light.
                return std::clamp(static_cast<int>(length * PixelsPerMetre(face.Middle()) + 1.5f), 2, LONGEST_CHART);
            };
            _charts.push_back({{0, 0}, face.IsGround() ? ivec2(0) : ivec2(pixels(0, 1, 3, 2), pixels(0, 3, 1, 2))});
        }
        std::vector<size_t> order(_charts.size());
        std::iota(order.begin(), order.end(), 0);
        // Tallest first, so charts in a row waste little height and the ground's empty ones come
        // last. Only the placing follows this order; `_charts` and the uvs keep that of the faces,
        // by which `LitMesh` finds them.
        std::ranges::stable_sort(order, {}, [&](size_t i) { return -_charts[i].size.y; });
        ivec2 pen(0);
        int bottom = 1;
        for (const size_t i : order) {
            if (pen.x + _charts[i].size.x > ATLAS_WIDTH) pen = {0, bottom};
            _charts[i].corner = pen;
            pen.x += _charts[i].size.x;
            bottom = std::max(bottom, pen.y + _charts[i].size.y);
        }
        _baked.standing = {
            {0, 0}, {ATLAS_WIDTH, bottom}, std::vector<uint32_t>(static_cast<size_t>(ATLAS_WIDTH * bottom))};
        std::vector<FaceUvs> uvs;
        for (const Chart& chart : _charts) {
            const auto at = [&](int x, int y) {
                // The uvs aim at the middles of the outer pixels, so filtering doesn't reach into
                // the neighbouring chart: a corner at 100 and a width of 18 give 100.5 and 117.5.
                return (vec2(chart.corner + ivec2(x, y) * (chart.size - 1)) + .5f) / vec2(_baked.standing.size);
            };
            uvs.push_back({at(0, 0), at(1, 0), at(1, 1), at(0, 1)});
        }
        return uvs;
    }

    void PlaceGround() {
        LightMap& ground = _baked.ground;
        ground.size = ivec2(LightMap::GROUND_PIXELS);
        if (_isPatch) {
            Bounds darkened;
            for (const Face& face : _faces)
                for (const vec3& corner : face.corners) {
                    darkened.Add(vec3(GroundPixel(corner), 0));
                    // Where the corner's shadow meets height 0. From 6.6 metres up it falls 5.5
                    // metres along x and 5.6 against z.
                    darkened.Add(vec3(GroundPixel(corner - SUN * (corner.y / SUN.y)), 0));
                }
            if (darkened.IsEmpty()) darkened.Add(vec3(0));
            ground.corner = glm::max(ivec2(darkened.min - FADING_PIXELS), 0);
            ground.size = glm::min(ivec2(darkened.max + FADING_PIXELS), ground.size) - ground.corner;
        }
        ground.pixels.resize(static_cast<size_t>(ground.size.x * ground.size.y));
    }

    void LightTile(ivec2 tile) {
        LightMap &ground = _baked.ground, &atlas = _baked.standing;
        const ivec2 first = tile * TILE_PIXELS, size = _isPatch ? ground.size : ivec2(TILE_PIXELS);
        std::vector<Sample> samples;
        for (int y = first.y; y < first.y + size.y; ++y)
            for (int x = first.x; x < first.x + size.x; ++x) {
                // Makes a patch's shadows fade out towards its border: 12 pixels inside, they have
                // half their strength.
                const auto fromEdge = static_cast<float>(std::min({x, y, size.x - 1 - x, size.y - 1 - y}));
                samples.push_back({GroundPlace(ground.corner + ivec2(x, y)), vec3(0, 1, 0),
                                   &ground.pixels[static_cast<size_t>(y * ground.size.x + x)], true,
                                   _isPatch ? std::min(fromEdge / FADING_PIXELS, 1.f) : 1});
            }
        // Measured while the list holds nothing but ground, whose first and last samples are
        // opposite corners.
        const float metres = glm::distance(samples.front().at, samples.back().at);
        for (size_t i = 0; i < _faces.size(); ++i) {
            const Face& face = _faces[i];
            const Chart& chart = _charts[i];
            if (!_isPatch && ivec2(GroundPixel(face.Middle())) / TILE_PIXELS != tile) continue;
            for (int y = 0; y < chart.size.y; ++y)
                for (int x = 0; x < chart.size.x; ++x)
                    samples.push_back(
                        {chart.Blend(face.corners, {x, y}), glm::normalize(chart.Blend(face.normals, {x, y})),
                         &atlas.pixels[static_cast<size_t>((chart.corner.y + y) * ATLAS_WIDTH + chart.corner.x + x)],
                         false});
        }
        // The wider the tile, the coarser its depth views, which bounds their memory: 250 metres
        // across gives 3 pixels per metre.
        Gather(samples, _faces, std::clamp(750 / metres, 1.5f, 4.f));
    }

    const Faces& _faces;
    const bool _isPatch;
    std::vector<Chart> _charts;
    Baked _baked;
};
}  // namespace

Baked Bake(Faces faces, Ground ground) {
    // Such faces are gone for the shadows as well as for the mesh.
    std::erase_if(faces, [](const Face& face) { return face.normals[0].y < -.9f; });  // Nobody looks from below.
    return Baker(faces, ground).Bake();
}

}  // namespace models
