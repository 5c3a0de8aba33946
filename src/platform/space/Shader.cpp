/*
 * Turns a shader file into the complete sources of its two stages and the states to draw with.
 * Find keeps one result for each name; on the first request a ShaderReader walks through the file
 * line by line, descending into includes. Lines that are directives change the reader's state, and
 * the others are appended to the section that `_stage` points to. Only after the last line are the
 * defaults chosen and the sections joined with the declarations that shaders may rely on.
 */
#include "platform/space/Shader.h"

#include "platform/assets/Assets.h"

#include <map>
#include <sstream>

namespace platform {

namespace {
constexpr int BLENDED_ORDER = 100, DEEPEST_INCLUDE = 8;

constexpr const char* GIVEN_TO_BOTH = R"(precision highp int;
precision highp sampler2D;
uniform mat4 toWorld, toClip, fromClip;
uniform vec3 eye, viewRight, viewUp;
uniform vec2 pictureSize;
uniform float time;
)";
constexpr const char* GIVEN_TO_VERTEX = R"(#define VERTEX
#define VARYING out
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 uv;
)";
// With `alphaIsDepth` at 0 SOLID is 1, and with 1 it is the depth of the fragment.
constexpr const char* GIVEN_TO_PIXEL = R"(#define VARYING in
#define SOLID mix(1.0, gl_FragCoord.z, alphaIsDepth)
uniform float alphaIsDepth;
out vec4 result;
)";
// Off the centre of a pixel that a face covers in part, metal would mirror what it doesn't face: edges would glitter.
constexpr const char* USUAL_VARYINGS =
    "centroid VARYING vec3 vPosition, vNormal;\ncentroid VARYING vec4 vColor;\nVARYING vec4 vUv;\n";
constexpr const char* USUAL_VERTEX_STAGE = R"(void main() {
    vPosition = (toWorld * vec4(position, 1.0)).xyz;
    vNormal = mat3(toWorld) * normal;
    vColor = color;
    vUv = uv;
    gl_Position = toClip * vec4(vPosition, 1.0);
})";

class ShaderReader {
public:
    Shader Read(const std::string& name) {
        _shader.name = name;
        Include(name, 0);
        if (_pixel.empty()) throw std::runtime_error("shaders/" + name + ".glsl: \"--- pixel\" expected");
        const bool isOpaque = _shader.blend == Shader::Blend::Opaque;
        _shader.depth = _depth.value_or(isOpaque ? Shader::Depth::Write : Shader::Depth::Test);
        _shader.order = _order.value_or(isOpaque ? 0 : BLENDED_ORDER);
        // The usual varyings come only with the usual vertex stage, so a file with its own must
        // declare whatever it hands on.
        const std::string both = GIVEN_TO_BOTH + std::string(_vertex.empty() ? USUAL_VARYINGS : "") + _both;
        // The part for one stage goes first, since it defines VARYING, which the text for both
        // already uses.
        _shader.vertexSource = GIVEN_TO_VERTEX + both + (_vertex.empty() ? USUAL_VERTEX_STAGE : _vertex);
        _shader.pixelSource = GIVEN_TO_PIXEL + both + _pixel;
        return _shader;
    }

private:
    // "#line" lets the driver count as the file does; its second number is 0 for the shader's own file.
    void Include(const std::string& name, int depth) {
        const std::string path = "shaders/" + name + ".glsl";
        const auto text = IsPlainAssetName(name) ? ReadAsset(path) : std::nullopt;
        if (!text) throw std::runtime_error(path + ": there is no such file");
        // Writes to the section that is current at the time of the call, so after "--- pixel" the
        // count begins in the pixel section.
        const auto countFrom = [&](int line) {
            *_stage += "#line " + std::to_string(line) + " " + std::to_string(depth) + "\n";
        };
        countFrom(1);
        std::istringstream lines(*text);
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            ++number;
            try {
                if (TakeDirective(line, depth))
                    countFrom(number + 1);
                else
                    *_stage += line + "\n";
            } catch (const std::runtime_error& error) {
                // Each level of includes puts its own place in front, so an error in an included
                // file also tells which line included it.
                throw std::runtime_error(path + ":" + std::to_string(number) + ": " + error.what());
            }
        }
    }

    bool TakeDirective(const std::string& line, int depth) {
        std::string first, second, third;
        std::istringstream(line) >> first >> second >> third;
        if (first == "---") {
            // Stays in force after an included file ends, because all levels share `_stage`.
            _stage = Choose<std::string*>(second, {{"vertex", &_vertex}, {"pixel", &_pixel}});
        } else if (first == "#include") {
            // Cuts one character off each end, so the name needs at least one between its quotes.
            // The limit of depth also ends a file that includes itself.
            if (second.size() < 3 || depth == DEEPEST_INCLUDE) throw std::runtime_error("another file's name expected");
            Include(second.substr(1, second.size() - 2), depth + 1);
        } else if (first == "#pragma") {
            TakePragma(second, third);
        } else {
            return false;
        }
        return true;
    }

    void TakePragma(const std::string& what, const std::string& value) {
        using Blend = Shader::Blend;
        using Cull = Shader::Cull;
        using Depth = Shader::Depth;
        if (what == "blend")
            _shader.blend = Choose<Blend>(value, {{"Opaque", Blend::Opaque},
                                                  {"Over", Blend::Over},
                                                  {"Add", Blend::Add},
                                                  {"Darkest", Blend::Darkest},
                                                  {"ByTargetAlpha", Blend::ByTargetAlpha}});
        else if (what == "cull")
            _shader.cull = Choose<Cull>(value, {{"Back", Cull::Back}, {"Front", Cull::Front}, {"None", Cull::None}});
        else if (what == "depth")
            _depth = Choose<Depth>(value, {{"Write", Depth::Write}, {"Test", Depth::Test}, {"Off", Depth::Off}});
        else if (what != "order" || !base::FromText(value, _order.emplace()))
            throw std::runtime_error("blend, cull, depth, or order with a number expected");
    }

    template <class T>
    static T Choose(const std::string& word, std::initializer_list<std::pair<std::string, T>> choices) {
        std::string all;
        for (const auto& [name, value] : choices) {
            if (name == word) return value;
            all += (all.empty() ? "" : ", ") + name;
        }
        throw std::runtime_error("one of " + all + " expected");
    }

    Shader _shader;
    std::string _both, _vertex, _pixel;
    std::string* _stage = &_both;
    std::optional<Shader::Depth> _depth;
    std::optional<int> _order;
};
}  // namespace

std::shared_ptr<const Shader> Shader::Find(const std::string& name) {
    // If reading throws, the entry stays null and the next request reads the file again.
    static std::map<std::string, std::shared_ptr<const Shader>> read;
    auto& shader = read[name];
    // A reader serves for one shader only, as its sections and settings gather up while it reads.
    if (!shader) shader = std::make_shared<const Shader>(ShaderReader().Read(name));
    return shader;
}

}  // namespace platform
