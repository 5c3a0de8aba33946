#pragma once

#include <glm/glm.hpp>

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace models {

using glm::mat4, glm::vec2, glm::vec3, glm::vec4;
using Words = std::vector<std::string>;

Words Split(const std::string& text, char mark);

// "1,2*3+1" gives 1, 7, 0, 0: sums run from left to right. Throws std::runtime_error.
vec4 Numbers(const std::string& word);

// One line of a piece: a shape, or the use of another piece.
struct Line {
    std::string place;  // "base.model:12"
    int firstStage = 0, lastStage = 9;
    Words words;
};

// A line with its piece's arguments filled in.
struct Call {
    Call(const Line& line, const Words& parameters, const Words& arguments);  // Throws std::runtime_error.

    std::optional<vec4> Find(const std::string& option) const;
    float Number(const std::string& option, float otherwise = 0) const {
        return Find(option).value_or(vec4(otherwise)).x;
    }

    std::string name;
    Words arguments;
    std::vector<std::pair<std::string, vec4>> options;  // In the order written.
};

struct Piece {
    Words parameters;
    std::vector<Line> lines;
};

struct Paint {
    enum class Kind { COLOUR, METAL, SCREEN };
    vec3 foot, top;
    Kind kind;
};

// What a .model file says; content/models/README.md describes the language.
struct ModelFile {
    explicit ModelFile(const std::filesystem::path& path);  // Throws std::runtime_error "file:line: what was expected".

    std::map<std::string, Paint> paints;
    std::map<std::string, Piece> pieces;
    std::map<std::string, Piece> models, baked, lands, plots;

private:
    void Read(const std::filesystem::path& path, int depth);
    Piece* Begin(std::map<std::string, Piece>& among, const Line& line);
    void AddPaints(const Words& words, Paint::Kind kind);
};

}  // namespace models
