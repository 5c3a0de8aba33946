#pragma once

#include "platform/render/Texture.h"

#include <epoxy/gl.h>

#include <memory>
#include <string>

namespace platform {

// What all drawing needs of OpenGL ES 3 or OpenGL 3.3: programs, textures and drawing into textures. The context must
// be current for as long as it lives; textures may outlive it.
class Gpu {
public:
    // Sources without their version line. Throws std::runtime_error with the compiler's words.
    static GLuint MakeProgram(const std::string& vertexSource, const std::string& fragmentSource);

    void Bind(const Texture& texture);  // With all that was written to it.

    // What is drawn from now on goes there. As a texture's top row is its first, and the
    // screen's its last, whoever draws into one turns y over.
    enum class Depth { WITHOUT, WITH };
    void DrawInto(const Texture& target, Depth depth = Depth::WITHOUT);
    void DrawOntoScreen(ivec2 size);

    // Some drivers lose what was drawn into textures while the machine sleeps or another program has the whole screen.
    // They keep what was written.
    void LoseDrawn() { ++_losses; }
    bool HasLost(const Texture& drawnInto) const;
    bool IsLost() const { return _tellsFaults && glGetGraphicsResetStatusKHR() != GL_NO_ERROR; }  // With all it has.

    Picture Read(const Texture& target);
    void ReadFrom(const Texture& drawnInto);  // For the next glBlitFramebuffer.

    // Of textures with mipmaps.
    struct Filtering {
        bool anisotropic = false;
        int droppedLevels = 0;
        bool operator==(const Filtering&) const = default;
    };
    void SetFiltering(const Filtering& filtering) { _filtering = filtering; }

    std::weak_ptr<const bool> Life() const { return _lives; }  // Once expired, no name is to be deleted any more.

    static bool IsSoftware();       // The processor draws.
    static void LogDriverFaults();  // From now on, what the driver finds wrong is logged, if it can tell.

private:
    Texture::Stored& Store(const Texture& texture);
    void StoreMipmaps(const Texture& texture, const Picture& whole);
    void UpdateMipmaps(const Texture& texture, Texture::Stored& stored) const;

    Filtering _filtering;
    unsigned _losses = 0;
    const bool _tellsFaults = epoxy_has_gl_extension("GL_KHR_robustness");
    const bool _hasScreenOrder = IsSoftware() && epoxy_has_gl_extension("GL_EXT_texture_format_BGRA8888");
    std::shared_ptr<const bool> _lives = std::make_shared<bool>();
};

}  // namespace platform
