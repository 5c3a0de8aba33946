/*
 * Turns a piece into faces by walking down its lines. A line becomes a call, its options become a
 * list of places, and at each place either a shape is added or another piece is walked in the same
 * way. Shapes also mark the ground they cover, and scattered copies are tested against those
 * marks, so the order of lines in a file decides what gives way to what.
 */
#include "Builder.h"

#include <glm/gtc/noise.hpp>
#include <glm/gtx/transform.hpp>

namespace models {

namespace {
constexpr float CELL_METRES = 3, GROVE_METRES = 75;
constexpr int DEEPEST_PIECE = 32;
constexpr size_t MOST_COPIES = 100000;
constexpr vec3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1};

// The places that one option makes of one.
std::vector<mat4> Moves(const std::string& option, vec4 v) {
    if (option == "at") return {glm::translate(vec3(v))};
    // A lone number scales evenly: size=2 is 2, 2, 2.
    if (option == "size") return {glm::scale(v.y != 0 ? vec3(v) : vec3(v.x))};
    if (option == "turn") return {glm::rotate(glm::radians(v.x), Y)};
    if (option == "tilt") return {glm::rotate(glm::radians(v.x), X)};
    if (option == "roll") return {glm::rotate(glm::radians(v.x), Z)};
    // Keeps the original beside one reflection; mirror=1,0,1 flips x and z together and still
    // makes two, not four.
    if (option == "mirror") return {mat4(1), glm::scale(1.f - 2.f * vec3(v))};
    if (option != "row" && option != "ring" && option != "scatter") return {mat4(1)};
    std::vector<mat4> moves;
    // Runs one past the limit at most, which is enough for `Copies` to see that there are too
    // many. A count of 2.5 makes three.
    for (float i = 0; i < v.x && moves.size() <= MOST_COPIES; ++i) {
        const vec3 spot(Chance(v, i) - .5f, 0, Chance(v, i + .5f) - .5f);
        moves.push_back(option == "row"    ? glm::translate(vec3(v.y, v.z, v.w) * i)
                        : option == "ring" ? glm::rotate(glm::radians(v.y != 0 ? v.y * i : 360 * i / v.x), Y)
                                           : glm::translate(spot * vec3(v.y, 0, v.z)));
    }
    return moves;
}

std::vector<mat4> Copies(const Call& call, const mat4& place) {
    std::vector<mat4> copies{mat4(1)};
    for (const auto& [option, value] : call.options) {
        const std::vector<mat4> before = std::exchange(copies, {}), moves = Moves(option, value);
        if (before.size() * moves.size() > MOST_COPIES) throw std::runtime_error("too many copies");
        // Options work in the order in which they are written, each on the outcome of those
        // before: "at=5 ring=8" sets eight copies in a circle, while "ring=8 at=5" turns them on
        // the spot and then shifts them all.
        for (const mat4& move : moves)
            for (const mat4& copy : before) copies.push_back(move * copy);
    }
    const float vary = call.Number("vary");
    for (mat4& copy : copies) {
        copy = place * copy;
        // Multiplied from the right, so a copy turns and grows about its own origin and stays
        // where it is.
        if (vary != 0)
            copy *= glm::rotate(Chance(copy[3], 1) * 6.28f, Y) * glm::scale(vec3(1 + vary * Chance(copy[3], 2)));
    }
    return copies;
}
}  // namespace

size_t Footprint::Cell(vec3 at) {
    // Height is ignored, and x = 0 falls into cell 256. Whatever lies beyond 768 metres is counted
    // in the cells at the rim.
    const glm::ivec3 cell = glm::clamp(glm::ivec3(at / CELL_METRES + CELLS / 2.f), 0, CELLS - 1);
    return static_cast<size_t>(cell.x * CELLS + cell.z);
}

void Footprint::Add(const Face& face) {
    const Corners& c = face.corners;
    const auto step = [&](size_t a, size_t b) {
        // Measures between the middles of two opposite edges and steps by less than a metre, so no
        // cell on the way is jumped over: 7.5 metres make 8 steps. The .1 avoids a division by
        // zero.
        return 1 / std::ceil(glm::distance(c[0] + c[a], c[2] + c[b]) / 2 + .1f);
    };
    const float across = step(3, 1), along = step(1, 3);
    for (float u = 0; u < 1.001f; u += across)
        for (float v = 0; v < 1.001f; v += along)
            _taken[Cell(glm::mix(glm::mix(c[0], c[1], u), glm::mix(c[3], c[2], u), v))] = true;
}

void Footprint::Add(const Footprint& other) {
    for (size_t i = 0; i < _taken.size(); ++i)
        if (other._taken[i]) _taken[i] = true;
}

void Builder::Add(const Piece& piece, int stage) { Add(piece, {}, mat4(1), stage, 0); }

void Builder::Add(const Piece& piece, const Words& arguments, const mat4& place, int stage, int depth) {
    for (const Line& line : piece.lines) {
        if (stage < line.firstStage || stage > line.lastStage) continue;
        try {
            const Call call(line, piece.parameters, arguments);
            const bool isScattered = call.Find("scatter") || call.Find("clear");
            const int ownStage = static_cast<int>(call.Number("stage", static_cast<float>(stage)));
            for (const mat4& copy : Copies(call, place)) {
                // Tested just before each copy is built, so the copies of one line also keep off
                // each other, unless they are wild.
                if (isScattered && !HasRoom(call, copy[3])) continue;
                const size_t first = faces.size();
                Add(call, copy, ownStage, depth);
                // Set after everything inside is built, so the outermost scattered line decides,
                // and all faces of one copy share a root.
                for (size_t i = first; isScattered && i < faces.size(); ++i) faces[i].root = copy[3];
            }
        } catch (const std::runtime_error& error) { throw std::runtime_error(line.place + ": " + error.what()); }
    }
}

void Builder::Add(const Call& call, const mat4& place, int stage, int depth) {
    if (IsShape(call.name)) {
        const size_t first = faces.size();
        AddShape(call, place, _file, faces);
        for (size_t i = first; i < faces.size() && call.Number("wild") == 0; ++i) footprint.Add(faces[i]);
        return;
    }
    const auto piece = _file.pieces.find(call.name);
    if (piece == _file.pieces.end()) throw std::runtime_error("unknown piece \"" + call.name + "\"");
    if (depth == DEEPEST_PIECE) throw std::runtime_error("\"" + call.name + "\" is made of itself");
    // `Filled` looks arguments up by the place of their parameter without checking, so the counts
    // must agree before going on.
    if (piece->second.parameters.size() != call.arguments.size())
        throw std::runtime_error(std::to_string(piece->second.parameters.size()) + " arguments expected");
    Add(piece->second, call.arguments, place, stage, depth + 1);
}

// The noise gathers scattered things into groves.
bool Builder::HasRoom(const Call& call, vec3 at) const {
    for (const vec3 side : {X, -X, Z, -Z, vec3(0)})
        if (footprint.Covers(at + side * call.Number("clear"))) return false;
    // The fourth number of "scatter" is the threshold: left out it is 0, and about half the land
    // is bare. With "clear" alone it is -1, which thins out next to nothing.
    const float thinning = call.Find("scatter").value_or(vec4(-1)).w;
    return mayScatterAt(at) && glm::simplex(vec2(at.x, at.z) / GROVE_METRES) > thinning;
}

}  // namespace models
