#pragma once

#include "platform/render/Gpu.h"
#include "platform/space/View.h"

#include <map>

namespace platform {

// Draws meshes with OpenGL into whatever is bound. Its programs and buffers end with the context.
class MeshPainter {
public:
    MeshPainter(Gpu& gpu, const MeshMaterial& globals) : _gpu(gpu), _globals(globals) {}

    // `shift`: by that many pixels. `time` is what shaders get.
    void Begin(const View& view, float time, vec2 shift = vec2(0), bool alphaIsDepth = false);
    void Draw(const DrawQueue::Item& item);
    void Fill(const MeshMaterial& material);  // Draws Mesh::Everything.
    static void End();                        // Leaves the state as the canvases expect it.

    bool ReadsTime(const MeshMaterial& material);

private:
    struct Uniform {
        std::string name;
        GLint location, count;
        GLenum type;
        GLint unit = -1;          // Of a sampler.
        std::vector<float> sent;  // A software driver does much anew for every value that it is sent.
    };
    struct Program {
        GLuint name = 0;  // 0: it does not compile.
        std::vector<Uniform> uniforms;
        bool readsTime = false;
    };
    Program& ProgramOf(const MeshMaterial& material);
    static void ListUniforms(Program& program);
    void SendUniforms(Program& program, const MeshMaterial& material, const mat4& toWorld);
    static void Send(Uniform& uniform, std::span<const float> values);
    void SetState(const Shader& shader, bool isMirrored);
    void Bind(const Mesh& mesh);

    Gpu& _gpu;
    const MeshMaterial& _globals;
    MeshMaterial _ofView;
    const Texture _white{Picture({1, 1}, ~0u)};
    std::map<const Shader*, std::map<std::string, Program>> _programs;  // By their defines.
    const Shader* _lastShader = nullptr;
    bool _wasMirrored = false, _alphaIsDepth = false;
};

}  // namespace platform
