/*
 * Brings textures to the graphics driver when they are needed and directs drawing into them or
 * onto the screen. What is written to a texture waits in it until Bind, which has Store make the
 * GL texture, uploads the waiting parts and then brings the mipmaps up to date. DrawInto adds a
 * framebuffer to the same stored record and raises the texture's version, by which Bind later
 * knows that the mipmaps are stale. Each record watches the life of its Gpu, so that its names are
 * neither used nor deleted after it.
 */
#include "platform/render/Gpu.h"

#include "base/Log.h"
#include "platform/render/KeptProgram.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

namespace platform {

struct Texture::Stored {
    ~Stored() {
        if (owner.expired()) return;  // Its context took all along.
        // Names that were never made are 0, which GL ignores here.
        glDeleteFramebuffers(1, &frame);
        glDeleteRenderbuffers(1, &depth);
        glDeleteTextures(1, &name);
    }
    std::weak_ptr<const bool> owner;
    GLuint name = 0, frame = 0, depth = 0;
    GLenum order = GL_RGBA;
    unsigned mipmappedVersion = 0, lossesBefore = 0;
    // Empty until the first UpdateMipmaps, which therefore always sets the parameters.
    std::optional<Gpu::Filtering> filtering;
};

namespace {
Picture Halved(const Picture& picture) {
    // Adds up two bytes of each pixel at once, 16 bits apart. Four times 255 plus 2 is 1022, so no
    // sum runs into the next. Bytes 1, 2, 2, 2 give 7, with rounding 9, and shifted by two 2. The
    // mask removes the bits that the shift brings down from the upper sum.
    constexpr uint32_t TWO_BYTES = 0x00ff00ff, ROUNDING = 0x00020002;
    // A picture of 5 by 3 becomes 2 by 1, and no side falls below 1.
    if (picture.size.x % 2 || picture.size.y % 2) return picture.Resized(glm::max(picture.size / 2, 1));
    Picture half(picture.size / 2);
    for (int y = 0; y < half.size.y; ++y)
        for (int x = 0; x < half.size.x; ++x) {
            uint32_t even = ROUNDING, odd = ROUNDING;
            for (int i = 0; i < 4; ++i) {
                const uint32_t pixel = picture.At(2 * x + i % 2, 2 * y + i / 2);
                even += pixel & TWO_BYTES;
                odd += pixel >> 8 & TWO_BYTES;
            }
            half.At(x, y) = (even >> 2 & TWO_BYTES) | (odd >> 2 & TWO_BYTES) << 8;
        }
    return half;
}

GLuint Compile(GLenum kind, const std::string& source) {
    // The version has to be the first line, so it goes ahead as a string of its own. In OpenGL ES
    // fragment shaders have no default precision for floats.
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

void SwapRedAndBlue(Picture& picture) {
    // Alpha and green stay in place while the lowest byte and the third change places.
    for (uint32_t& pixel : picture.pixels) pixel = (pixel & 0xff00ff00) | (pixel >> 16 & 255) | (pixel & 255) << 16;
}
}  // namespace

GLuint Gpu::MakeProgram(const std::string& vertexSource, const std::string& fragmentSource) {
    const GLuint program = glCreateProgram();
    const KeptProgram kept(vertexSource + fragmentSource);
    if (kept.LoadInto(program)) return program;
    for (const GLuint shader : {Compile(GL_VERTEX_SHADER, vertexSource), Compile(GL_FRAGMENT_SHADER, fragmentSource)}) {
        glAttachShader(program, shader);
        // Once attached, a shader is only marked for deletion and lives as long as the program
        // holds it.
        glDeleteShader(shader);
    }
    kept.AnnounceSaving(program);
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) {
        kept.Save(program);
        return program;
    }
    char reason[1024] = "";
    glGetProgramInfoLog(program, sizeof reason, nullptr, reason);
    throw std::runtime_error(std::string("shaders do not link: ") + reason);
}

Texture::Stored& Gpu::Store(const Texture& texture) {
    // A record whose Gpu is gone is replaced by a new one. Its names meant something only in the
    // old context, and its destructor leaves them alone.
    if (texture._stored && !texture._stored->owner.expired()) return *texture._stored;
    Texture::Stored& stored = *(texture._stored = std::make_shared<Texture::Stored>());
    stored.owner = _lives;
    glGenTextures(1, &stored.name);
    glBindTexture(GL_TEXTURE_2D, stored.name);
    // So the driver makes room for all levels at once, and need not move them later.
    if (texture._hasMipmaps) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    if (_hasScreenOrder && texture._wantsScreenOrder) stored.order = GL_BGRA_EXT;
    // Only makes room; Bind fills it. For BGRA the extension wants the same format inside as for
    // the pixels handed over.
    glTexImage2D(GL_TEXTURE_2D, 0, stored.order == GL_RGBA ? GL_RGBA8 : GL_BGRA_EXT, texture._size.x, texture._size.y,
                 0, stored.order, GL_UNSIGNED_BYTE, nullptr);
    const GLint edge = texture._edge == Texture::Edge::REPEAT ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, axis, edge);
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    return stored;
}

// A software driver would first compile shaders for this, and take ten times as long.
void Gpu::StoreMipmaps(const Texture& texture, const Picture& whole) {
    Texture::Stored& stored = Store(texture);
    glBindTexture(GL_TEXTURE_2D, stored.name);
    Picture smaller;
    // Each level is made from the one before: 8 by 4 gives 4 by 2, 2 by 1 and 1 by 1.
    for (GLint level = 1; smaller.size != ivec2(1); ++level) {
        smaller = Halved(level == 1 ? whole : smaller);
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, smaller.size.x, smaller.size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     smaller.pixels.data());
    }
    // Now UpdateMipmaps finds the version it expects and does not call glGenerateMipmap.
    stored.mipmappedVersion = texture._version;
}

void Gpu::Bind(const Texture& texture) {
    // A single waiting part as large as the texture is its whole content, so the levels can be
    // made from it here. This has to happen before the loop below takes the parts away and may
    // swap their colours.
    if (texture._hasMipmaps && texture._waiting.size() == 1 && texture._waiting[0].second.size == texture._size)
        StoreMipmaps(texture, texture._waiting[0].second);
    // A graphics card hands out its memory as others have left it.
    if (texture._version == 0 && !texture._stored) texture._waiting.emplace_back(ivec2(0), Picture(texture._size));
    Texture::Stored& stored = Store(texture);
    glBindTexture(GL_TEXTURE_2D, stored.name);
    // Uploaded in the order of writing, so that a later part covers an earlier one.
    for (auto& [at, part] : std::exchange(texture._waiting, {})) {
        if (stored.order != GL_RGBA) SwapRedAndBlue(part);
        glTexSubImage2D(GL_TEXTURE_2D, 0, at.x, at.y, part.size.x, part.size.y, stored.order, GL_UNSIGNED_BYTE,
                        part.pixels.data());
    }
    if (texture._hasMipmaps) UpdateMipmaps(texture, stored);
}

void Gpu::UpdateMipmaps(const Texture& texture, Texture::Stored& stored) const {
    constexpr int SMALLEST_TO_SHRINK = 256;
    constexpr float ANISOTROPY = 8;
    // Expects the texture to be bound, as all calls below act on the bound one.
    if (stored.mipmappedVersion == texture._version && stored.filtering == _filtering) return;
    stored.filtering = _filtering;
    // glGenerateMipmap starts from the base level, which an earlier call may have moved to a
    // coarser one.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
    if (std::exchange(stored.mipmappedVersion, texture._version) != texture._version) glGenerateMipmap(GL_TEXTURE_2D);
    // One that is drawn into can't do without its finest level.
    if (!stored.frame && std::max(texture._size.x, texture._size.y) >= SMALLEST_TO_SHRINK)
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, std::clamp(_filtering.droppedLevels, 0, 4));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    _filtering.anisotropic ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST);
    if (!epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) return;
    float most = 1;
    glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &most);
    glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT,
                    _filtering.anisotropic ? std::min(ANISOTROPY, most) : 1);
}

void Gpu::DrawInto(const Texture& target, Depth depth) {
    Texture::Stored& stored = Store(target);
    ++target._version;
    stored.lossesBefore = _losses;
    glViewport(0, 0, target._size.x, target._size.y);
    // A framebuffer made without depth is kept, and gets its depth buffer below when it is first
    // asked for.
    if (stored.frame && (stored.depth || depth == Depth::WITHOUT))
        return glBindFramebuffer(GL_FRAMEBUFFER, stored.frame);
    if (!stored.frame) glGenFramebuffers(1, &stored.frame);
    glBindTexture(GL_TEXTURE_2D, stored.name);
    // Finest levels may have been dropped before the texture was first drawn into. From now on
    // stored.frame keeps UpdateMipmaps from dropping them again.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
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
bool Gpu::HasLost(const Texture& drawnInto) const {
    const auto& stored = drawnInto._stored;
    // Only for textures that were drawn into: DrawInto alone sets lossesBefore, so one that was
    // merely written would count as lost after any LoseDrawn. One that was never stored has lost
    // nothing.
    return stored && (stored->owner.expired() || stored->lossesBefore != _losses);
}
void Gpu::DrawOntoScreen(ivec2 size) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, size.x, size.y);
}

Picture Gpu::Read(const Texture& target) {
    // This binds the framebuffer to read from, but also counts as drawing: HasLost has to be asked
    // before, as afterwards it answers false. The target stays bound, so drawing onto the screen
    // needs DrawOntoScreen again.
    DrawInto(target);
    Picture picture(target.Size());
    glReadPixels(0, 0, picture.size.x, picture.size.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}

// Needs an earlier DrawInto; without one the frame is 0, which stands for the screen.
void Gpu::ReadFrom(const Texture& drawnInto) { glBindFramebuffer(GL_READ_FRAMEBUFFER, Store(drawnInto).frame); }

bool Gpu::IsSoftware() {
    const auto* given = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // glGetString can return null, from which no string_view may be made.
    const std::string_view name = given ? given : "";
    return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "SwiftShader", "Software Rasterizer"},
                               [name](const char* word) { return name.find(word) != name.npos; });
}

void Gpu::LogDriverFaults() {
    if (!epoxy_has_gl_extension("GL_KHR_debug")) return;
    const auto log = [](GLenum, GLenum type, GLuint, GLenum severity, GLsizei, const GLchar* text, const void*) {
        if (severity != GL_DEBUG_SEVERITY_NOTIFICATION && type != GL_DEBUG_TYPE_PERFORMANCE)
            Log(LogLevel::Warning, std::string("graphics driver: ") + text);
    };
    glDebugMessageCallback(log, nullptr);
    glEnable(GL_DEBUG_OUTPUT);
    // Messages then arrive within the very call that caused them, on its thread, so a breakpoint
    // in the callback shows the caller.
    glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS);
}

}  // namespace platform
