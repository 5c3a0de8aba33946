#include "platform/render/Gpu.h"

#include <stdexcept>

namespace platform {

struct Texture::Stored {
    ~Stored() {
        if (owner.expired()) return;  // Its context took all along.
        glDeleteFramebuffers(1, &frame);
        glDeleteRenderbuffers(1, &depth);
        glDeleteTextures(1, &name);
    }
    std::weak_ptr<const bool> owner;
    GLuint name = 0, frame = 0, depth = 0;
};

namespace {
GLuint Compile(GLenum kind, const std::string& source) {
    const char* lines[] = {epoxy_is_desktop_gl() ? "#version 330 core\n" : "#version 300 es\nprecision highp float;\n",
                           source.c_str()};
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 2, lines, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;
    char reason[1024] = "";
    glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    throw std::runtime_error(std::string("a shader does not compile: ") + reason);
}
}  // namespace

GLuint Gpu::MakeProgram(const std::string& vertexSource, const std::string& fragmentSource) {
    const GLuint program = glCreateProgram();
    for (const GLuint shader : {Compile(GL_VERTEX_SHADER, vertexSource), Compile(GL_FRAGMENT_SHADER, fragmentSource)}) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return program;
    char reason[1024] = "";
    glGetProgramInfoLog(program, sizeof reason, nullptr, reason);
    throw std::runtime_error(std::string("shaders do not link: ") + reason);
}

Texture::Stored& Gpu::Store(const Texture& texture) {
    if (texture._stored && !texture._stored->owner.expired()) return *texture._stored;
    Texture::Stored& stored = *(texture._stored = std::make_shared<Texture::Stored>());
    stored.owner = _lives;
    glGenTextures(1, &stored.name);
    glBindTexture(GL_TEXTURE_2D, stored.name);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture._size.x, texture._size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    const GLint edge = texture._edge == Texture::Edge::REPEAT ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, axis, edge);
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    return stored;
}

void Gpu::Bind(const Texture& texture) {
    glBindTexture(GL_TEXTURE_2D, Store(texture).name);
    for (const auto& [at, part] : std::exchange(texture._waiting, {}))
        glTexSubImage2D(GL_TEXTURE_2D, 0, at.x, at.y, part.size.x, part.size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                        part.pixels.data());
}

void Gpu::DrawInto(const Texture& target, Depth depth) {
    Texture::Stored& stored = Store(target);
    glViewport(0, 0, target._size.x, target._size.y);
    if (stored.frame && (stored.depth || depth == Depth::WITHOUT))
        return glBindFramebuffer(GL_FRAMEBUFFER, stored.frame);
    if (!stored.frame) glGenFramebuffers(1, &stored.frame);
    glBindFramebuffer(GL_FRAMEBUFFER, stored.frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, stored.name, 0);
    if (depth == Depth::WITH) {
        glGenRenderbuffers(1, &stored.depth);
        glBindRenderbuffer(GL_RENDERBUFFER, stored.depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, target._size.x, target._size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, stored.depth);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("the driver can't draw into a texture of this size");
}
void Gpu::DrawOntoScreen(ivec2 size) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, size.x, size.y);
}

Picture Gpu::Read(const Texture& target) {
    DrawInto(target);
    Picture picture(target.Size());
    glReadPixels(0, 0, picture.size.x, picture.size.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}

}  // namespace platform
