// make-figure NAME.figure LIST: meshes the figure and its hair styles in every level of detail, into the folder that is
// called like the list without its extension, and writes their names into that list.
#include "Surface.h"
#include "platform/space/MeshData.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <map>
#include <sstream>

using namespace figures;

namespace {
using Levels = std::array<MeshData, LEVELS.size()>;

// Starts from 1 and looks outwards at four reaches. A probe takes away up to .25, the more the
// nearer the closest skin is to it: at half the reach that is .25 * (.85 - .5), or .0875. Over a
// flat, free wall the distance is the reach itself, and nothing is lost.
float OpennessAt(const Sculpture& figure, const Piece& piece, vec3 point, vec3 normal) {
    float openness = 1;
    for (const float reach : {.012f, .025f, .05f, .1f}) {
        // Tilted upwards: chins and hems cast shade.
        const vec3 probe = point + (normal + vec3(0, .7f, 0) * (1 - std::abs(normal.y))) * reach;
        // The piece's own distance is taken first because the loop below leaves hair out: hair
        // shades itself, but never the body or another hair style.
        float distance = piece.Distance(probe);
        for (const Piece& other : figure.pieces)
            if (!other.isHair) distance = std::min(distance, other.Distance(probe));
        openness -= .25f * std::clamp(.85f - distance / reach, 0.f, 1.f);
    }
    return openness;
}

// A bone is as near as its nearest shape, dents aside. The weight falls exponentially from the
// nearest bone's 1, so the sum can't be zero: a bone that is one softness further away gets .37,
// and the two end as .73 and .27. Beyond about 5.5 softnesses a bone is dropped.
MeshData::Influence InfluenceAt(const Piece& piece, vec3 point) {
    std::array<std::pair<float, uint8_t>, BONE_COUNT> nearest;
    for (uint8_t bone = 0; bone < BONE_COUNT; ++bone) nearest[bone] = {1000, bone};
    for (const Shape& shape : piece.shapes)
        if (shape.kind != Shape::Kind::Dent)
            nearest[shape.bone].first = std::min(nearest[shape.bone].first, shape.Distance(point));
    std::ranges::sort(nearest);
    MeshData::Influence influence;
    for (int i = 0; i < 4; ++i) {
        const float weight = std::exp((nearest[0].first - nearest[i].first) / piece.softness);
        influence.bones[i] = nearest[i].second;
        influence.weights[i] = weight > .004f ? weight : 0;
    }
    influence.weights /= glm::dot(influence.weights, glm::vec4(1));
    return influence;
}

// Swells along the normal by the mix of the bones, then adds the pushes, whose centres lie at
// positive x and count for both sides. Their sideways part turns over gradually at the middle, so
// the skin doesn't tear there: at x = .005 it counts .3, at -.1 it counts -1. A push is full at
// its centre, half at half its radius and gone at the radius.
vec3 MoveBy(const BodyShape& shape, vec3 point, vec3 normal, const MeshData::Influence& influence) {
    vec3 move(0);
    for (int i = 0; i < 4; ++i) move += normal * shape.swellings[influence.bones[i]] * influence.weights[i];
    const vec3 side(std::clamp(point.x * 60, -1.f, 1.f), 1, 1), right(std::abs(point.x), point.y, point.z);
    for (const BodyShape::Push& push : shape.pushes)
        move += push.move * side * (1 - glm::smoothstep(0.f, push.radius, glm::distance(right, push.centre)));
    return move;
}

// The shader paints by the place at rest, which it finds in `color` beside the openness; uv.x is the piece's number.
void AddVertex(MeshData& mesh, const Sculpture& figure, const Piece& piece, vec3 point, bool isFar) {
    const vec3 normal = piece.Normal(point, isFar ? .012f : piece.cell * .8f);
    const float openness = OpennessAt(figure, piece, point, normal);
    // `piece` has to be an element of `figure.pieces` itself and not a copy, or this difference of
    // addresses means nothing.
    const float number = piece.isHair ? -1 : static_cast<float>(&piece - figure.pieces.data());
    // Thinning shrinks a mesh, and distant limbs read better a little thick.
    mesh.vertices.push_back({isFar ? point + normal * .007f : point, normal,
                             glm::vec4(point, isFar ? openness * .7f + .38f : openness), glm::vec4(number, 0, 0, 0)});
    mesh.influences.push_back(InfluenceAt(piece, point));
    mesh.shapes.resize(piece.isHair || isFar ? 0 : figure.bodyShapes.size());
    for (size_t i = 0; i < mesh.shapes.size(); ++i)
        mesh.shapes[i].push_back(
            MoveBy(figure.bodyShapes[i], point, piece.Normal(point, .02f), mesh.influences.back()));
}

Levels MeshesOf(const Sculpture& figure, const Piece& piece) {
    Levels levels;
    Surface surface(piece);
    // Each level thins what the one before it left, so the numbers of triangles have to go from
    // fine to coarse. The last level is the one that counts as far.
    for (size_t level = 0; level < levels.size(); ++level) {
        surface.ThinTo(piece.triangles[level]);
        MeshData& mesh = levels[level];
        // Points without a face never get a vertex, and the others are numbered by first use: a
        // first face of 7, 3, 9 becomes 0, 1, 2.
        std::map<int, uint32_t> vertexOfPoint;
        for (const glm::ivec3 face : surface.faces)
            for (const int point : {face.x, face.y, face.z}) {
                const auto [entry, isNew] = vertexOfPoint.emplace(point, mesh.vertices.size());
                if (isNew) AddVertex(mesh, figure, piece, surface.points[point], level + 1 == levels.size());
                mesh.indices.push_back(entry->second);
            }
    }
    return levels;
}

void Append(MeshData& whole, const MeshData& piece, uint32_t material) {
    const auto append = [](auto& to, const auto& more) { to.insert(to.end(), more.begin(), more.end()); };
    if (whole.parts.empty() || whole.parts.back().material != material)
        whole.parts.push_back({static_cast<uint32_t>(whole.indices.size()), 0, material});
    whole.parts.back().indices += static_cast<uint32_t>(piece.indices.size());
    // Has to run before the vertices are appended: with 100 of them in `whole`, the piece's index
    // 5 becomes 105.
    for (const uint32_t index : piece.indices)
        whole.indices.push_back(index + static_cast<uint32_t>(whole.vertices.size()));
    append(whole.vertices, piece.vertices);
    append(whole.influences, piece.influences);
    // Pieces that share a mesh need the same number of body shapes, or these lists fall out of
    // step with the vertices.
    whole.shapes.resize(piece.shapes.size());
    for (size_t i = 0; i < piece.shapes.size(); ++i) append(whole.shapes[i], piece.shapes[i]);
}

void Write(const std::filesystem::path& file, const std::string& bytes) {
    std::filesystem::create_directories(file.parent_path());
    if (!(std::ofstream(file, std::ios::binary) << bytes << std::flush))
        throw std::runtime_error(file.string() + ": not written");
}

void Make(const std::string& source, const std::filesystem::path& list) {
    std::stringstream text;
    // An empty file fails here too, since inserting no characters sets the stream's fail bit.
    if (!(text << std::ifstream(source).rdbuf())) throw std::runtime_error(source + ": not read");
    const Sculpture figure(WordLine::AllOf(source, text.str()));
    // The threads hold references to `figure`. Futures from std::async wait when they are
    // destroyed, and these go before it does, so it outlives the work even if a `get` throws.
    std::vector<std::future<Levels>> work;
    for (const Piece& piece : figure.pieces)
        work.push_back(std::async(std::launch::async, MeshesOf, std::cref(figure), std::cref(piece)));

    std::map<std::string, MeshData> meshes;
    for (size_t i = 0; i < work.size(); ++i) {
        const Piece& piece = figure.pieces[i];
        const Levels levels = work[i].get();
        for (size_t level = 0; level < levels.size(); ++level)
            Append(meshes[(piece.isHair ? piece.name : "body") + "-" + LEVELS[level]], levels[level], piece.material);
    }
    std::string names;
    for (const auto& [name, mesh] : meshes) {
        Write(list.parent_path() / list.stem() / (name + ".mesh"), mesh.Encode());
        names += name + ": " + std::to_string(mesh.indices.size() / 3) + " triangles\n";
    }
    // Comes last, so a mesh that can't be written leaves the old list as it was.
    Write(list, names);
}
}  // namespace

int main(int count, char** words) try {
    if (count != 3) throw std::runtime_error("make-figure NAME.figure LIST");
    Make(words[1], words[2]);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
