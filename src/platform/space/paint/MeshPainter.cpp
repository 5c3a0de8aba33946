#include "platform/space/paint/MeshPainter.h"

#include "base/Log.h"

#include <glm/ext/matrix_transform.hpp>

#include <algorithm>

namespace platform {

struct Mesh::Stored {
    ~Stored() {
        if (owner.expired()) return;  // Its context took all along.
        glDeleteVertexArrays(1, &layout);
        glDeleteBuffers(2, buffers);
    }
    std::weak_ptr<const bool> owner;
    GLuint layout = 0, buffers[2]{};
    uint64_t verticesStamp = 0, indicesStamp = 0;
};

namespace {
size_t FloatsOf(GLenum type) {
    switch (type) {
        case GL_FLOAT:
            return 1;
        case GL_FLOAT_VEC2:
            return 2;
        case GL_FLOAT_VEC3:
            return 3;
        case GL_FLOAT_VEC4:
            return 4;
        case GL_FLOAT_MAT4:
            return 16;
        default:
            return 0;
    }
}

void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

template <class T>
void Upload(GLenum kind, const std::vector<T>& list, bool isFirstTime) {
    glBufferData(kind, static_cast<GLsizeiptr>(list.size() * sizeof(T)), list.data(),
                 isFirstTime ? GL_STATIC_DRAW : GL_STREAM_DRAW);
}
}  // namespace

void MeshPainter::Begin(const View& view, float time, vec2 shift, bool alphaIsDepth) {
    const mat4 topRowFirst = glm::scale(mat4(1), vec3(1, -1, 1));
    const mat4 toClip = glm::translate(topRowFirst, vec3(shift * 2.f / vec2(view.size), 0)) * view.toClip;
    _ofView.Set("toClip", toClip).Set("fromClip", glm::inverse(toClip)).Set("pictureSize", vec2(view.size));
    _ofView.Set("eye", view.eye).Set("viewRight", view.right).Set("viewUp", view.up).Set("time", time);
    _ofView.Set("alphaIsDepth", alphaIsDepth ? 1.f : 0.f);
    _alphaIsDepth = alphaIsDepth;
    _lastShader = nullptr;
}

void MeshPainter::End() {
    for (const GLenum state : {GL_DEPTH_TEST, GL_CULL_FACE, GL_BLEND}) glDisable(state);
    glDepthMask(GL_TRUE);
    glBlendEquation(GL_FUNC_ADD);
    glActiveTexture(GL_TEXTURE0);
    glBindVertexArray(0);
}

void MeshPainter::Draw(const DrawQueue::Item& item) {
    Program& program = ProgramOf(*item.material);
    if (!program.name) return;
    glUseProgram(program.name);
    SendUniforms(program, *item.material, item.toWorld);
    SetState(*item.material->GetShader(), glm::determinant(glm::mat3(item.toWorld)) < 0);
    Bind(*item.mesh);
    const MeshData::Part& part = item.mesh->Parts()[item.part];
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(part.indices), GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(part.firstIndex * sizeof(uint32_t)));
}

void MeshPainter::Fill(const MeshMaterial& material) { Draw({Mesh::Everything(), 0, &material, mat4(1), 0}); }

bool MeshPainter::ReadsTime(const MeshMaterial& material) { return ProgramOf(material).readsTime; }

MeshPainter::Program& MeshPainter::ProgramOf(const MeshMaterial& material) {
    const Shader& shader = *material.GetShader();
    const auto [known, isNew] = _programs[&shader].try_emplace(material.Defines());
    Program& program = known->second;
    if (!isNew) return program;
    try {
        program.name =
            Gpu::MakeProgram(material.Defines() + shader.vertexSource, material.Defines() + shader.pixelSource);
        ListUniforms(program);
    } catch (const std::runtime_error& error) {
        Log(LogLevel::Error, "shaders/" + shader.name + ".glsl: " + error.what());
        program = {};
    }
    return program;
}

void MeshPainter::ListUniforms(Program& program) {
    GLint count = 0, units = 0;
    glGetProgramiv(program.name, GL_ACTIVE_UNIFORMS, &count);
    glUseProgram(program.name);
    for (GLuint i = 0; i < static_cast<GLuint>(count); ++i) {
        char name[128] = "";
        Uniform uniform;
        glGetActiveUniform(program.name, i, sizeof name, nullptr, &uniform.count, &uniform.type, name);
        uniform.location = glGetUniformLocation(program.name, name);
        uniform.name = std::string(name).substr(0, std::string_view(name).find('['));
        if (uniform.type == GL_SAMPLER_2D)
            glUniform1i(uniform.location, uniform.unit = units++);
        else if (!FloatsOf(uniform.type))
            throw std::runtime_error("no material can set the type of \"" + uniform.name + "\"");
        program.readsTime |= uniform.name == "time";
        program.uniforms.push_back(std::move(uniform));
    }
}

void MeshPainter::SendUniforms(Program& program, const MeshMaterial& material, const mat4& toWorld) {
    for (Uniform& uniform : program.uniforms) {
        if (uniform.unit >= 0) {
            const Texture* texture = material.GetTexture(uniform.name);
            if (!texture) texture = _globals.GetTexture(uniform.name);
            glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(uniform.unit));
            _gpu.Bind(texture ? *texture : _white);
            continue;
        }
        auto values = uniform.name == "toWorld" ? std::span(&toWorld[0].x, 16) : _ofView.Values(uniform.name);
        if (values.empty()) values = material.Values(uniform.name);
        Send(uniform, values.empty() ? _globals.Values(uniform.name) : values);
    }
}

void MeshPainter::Send(Uniform& uniform, std::span<const float> values) {
    static std::vector<float> filled;
    filled.assign(values.begin(), values.end());
    filled.resize(FloatsOf(uniform.type) * static_cast<size_t>(uniform.count));
    if (filled == uniform.sent) return;
    uniform.sent = filled;
    switch (uniform.type) {
        case GL_FLOAT:
            return glUniform1fv(uniform.location, uniform.count, filled.data());
        case GL_FLOAT_VEC2:
            return glUniform2fv(uniform.location, uniform.count, filled.data());
        case GL_FLOAT_VEC3:
            return glUniform3fv(uniform.location, uniform.count, filled.data());
        case GL_FLOAT_VEC4:
            return glUniform4fv(uniform.location, uniform.count, filled.data());
        default:
            return glUniformMatrix4fv(uniform.location, uniform.count, GL_FALSE, filled.data());
    }
}

void MeshPainter::SetState(const Shader& shader, bool isMirrored) {
    if (_lastShader == &shader && _wasMirrored == isMirrored) return;
    _lastShader = &shader;
    _wasMirrored = isMirrored;
    Switch(GL_DEPTH_TEST, shader.depth != Shader::Depth::Off);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(shader.depth == Shader::Depth::Write);
    Switch(GL_CULL_FACE, shader.cull != Shader::Cull::None);
    glCullFace(shader.cull == Shader::Cull::Front ? GL_FRONT : GL_BACK);
    glFrontFace(isMirrored ? GL_CW : GL_CCW);  // Clockwise, in a picture that lies top row first.

    using enum Shader::Blend;
    Switch(GL_BLEND, shader.blend != Opaque);
    glBlendEquation(shader.blend == Darkest ? GL_MIN : GL_FUNC_ADD);
    if (shader.blend == ByTargetAlpha)
        glBlendFuncSeparate(GL_ZERO, GL_DST_ALPHA, GL_ONE, GL_ZERO);
    else if (shader.blend == Add)
        glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    else if (_alphaIsDepth)
        glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    else
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void MeshPainter::Bind(const Mesh& mesh) {
    const bool isNew = !mesh._stored || mesh._stored->owner.expired();
    if (isNew) {
        mesh._stored = std::make_shared<Mesh::Stored>();
        mesh._stored->owner = _gpu.Life();
        glGenVertexArrays(1, &mesh._stored->layout);
        glGenBuffers(2, mesh._stored->buffers);
    }
    Mesh::Stored& stored = *mesh._stored;
    glBindVertexArray(stored.layout);
    if (std::exchange(stored.verticesStamp, mesh._stamp) != mesh._stamp) {
        glBindBuffer(GL_ARRAY_BUFFER, stored.buffers[0]);
        Upload(GL_ARRAY_BUFFER, mesh.Data().vertices, isNew);
    }
    if (std::exchange(stored.indicesStamp, mesh._indicesStamp) != mesh._indicesStamp) {
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, stored.buffers[1]);
        Upload(GL_ELEMENT_ARRAY_BUFFER, mesh.Data().indices, isNew);
    }
    if (!isNew) return;
    if (mesh._isLeftToRenderer) {
        mesh._data.vertices = std::vector<Vertex>();
        mesh._data.indices = std::vector<uint32_t>();
    }
    GLuint index = 0;
    for (const size_t offset :
         {offsetof(Vertex, position), offsetof(Vertex, normal), offsetof(Vertex, color), offsetof(Vertex, uv)}) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, index < 2 ? 3 : 4, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                              reinterpret_cast<void*>(offset));
        ++index;
    }
}

}  // namespace platform
