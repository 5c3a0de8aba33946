#pragma once

#include "base/Weak.h"
#include "platform/render/Texture.h"

#include <memory>

namespace platform {

class CameraPainter;
class World;

// Draws a world with OpenGL: what its cameras see, and the screen's canvases over it. A display makes it;
// a world without one has none, and everything but pixels works all the same.
class Renderer : public Target {
public:
    explicit Renderer(World& world);  // In a context that is current.
    ~Renderer();
    static Renderer* Of(World& world);  // nullptr: nothing is drawn.

    // What the screen would show now, at any size.
    std::shared_ptr<Texture> Capture(ivec2 size);
    // As it was drawn, whatever has changed since. Nothing if none was drawn lately.
    std::shared_ptr<Texture> CopyLastFrame(ivec2 size);
    // Half as large, and blurred `iterations` times: first by `radius` of its pixels, then by one more each time.
    std::shared_ptr<Texture> Blurred(const Texture& source, float radius, int iterations);
    Picture Read(const Texture& texture) const;

    bool IsSoftware() const { return _isSoftware; }  // The processor draws, and pays for every pixel.
    CameraPainter& Cameras();

    // For the display. false: the last picture still holds, and nothing was drawn.
    bool DrawFrame();
    void Invalidate() { _isValid = false; }  // The next frame is drawn in any case, as after a change to a texture.
    bool IsLost() const;                     // The driver has failed: a new context needs a new renderer.
    void LosePictures();                     // What was drawn into textures may be gone, and is made anew.
    void Refresh();                          // Makes the quads and the cameras' pictures for what is shown now.
    void Settle();  // The same, until pictures that get smoother from frame to frame are finished.

    struct Figures {
        size_t quads;
        bool movedSpace;  // A camera took a new picture.
    };
    Figures LastFrame() const;

private:
    struct Painter;
    struct Surface {
        ivec2 size;
        float upwards;  // What y is to be multiplied by: -1 in a texture.
    };
    void Paint(const Surface& surface);

    World& _world;
    std::unique_ptr<Painter> _painter;
    bool _isValid = false, _isSoftware, _movedSpace = false;
    int64_t _refreshed = 0;  // In which frame.
};

}  // namespace platform
