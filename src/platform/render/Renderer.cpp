/*
 * Draws what the cameras see and the canvases' quads above it, to the screen or into a texture.
 * Refresh brings the draw list, the vertex buffer, the camera pictures and the sheets of mask
 * shapes up to date; Paint then puts them on a surface without changing them, so several targets
 * can be painted from one Refresh. Painter holds the GL objects and draws the list batch by batch,
 * with a shader chosen by what the batch needs.
 */
#include "platform/render/Renderer.h"

#include "platform/render/DrawList.h"
#include "platform/render/Gpu.h"
#include "platform/space/paint/CameraPainter.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace platform {

namespace {
constexpr Color BACKGROUND{.03f, .05f, .09f, 1};
// Rounding up to this step saves making a new texture whenever the shapes need a few pixels more.
constexpr int SHEET_STEP = 128;  // Pixels by which a sheet of shapes grows.

constexpr const char* QUADS = R"(
    uniform vec4 toClip, toSheet;
    layout(location = 0) in vec2 place;
    layout(location = 1) in vec2 placeInTexture;
    layout(location = 2) in vec4 cornerColor;
    out vec2 uv, onSheet;
    out vec4 color;
    void main() {
        uv = placeInTexture;
        onSheet = place * toSheet.xy + toSheet.zw;
        color = cornerColor;
        gl_Position = vec4(place * toClip.xy + toClip.zw, 0.0, 1.0);
    })";
// One triangle that covers the target.
constexpr const char* EVERYTHING = R"(
    out vec2 uv;
    void main() {
        uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
        gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
    })";
// The weights add up to 1, .25 + 2 * (.205 + .12 + .05), so the brightness stays. With a stride of
// 0 all seven samples fall on one place and the shader just copies.
constexpr const char* BLUR = R"(
    uniform sampler2D picture;
    uniform vec2 stride;
    in vec2 uv;
    out vec4 result;
    vec4 pair(float steps) { return texture(picture, uv + stride * steps) + texture(picture, uv - stride * steps); }
    void main() { result = texture(picture, uv) * 0.25 + pair(1.0) * 0.205 + pair(2.0) * 0.12 + pair(3.0) * 0.05; })";

// A software driver pays for every step with every pixel, so each kind of batch has a shader with just its own.
enum Step { TEXTURED = 1, GREY = 2, MASKED = 4, TINTED = 8, ALL_STEPS = 15 };
// The order counts: the tint comes before the grey, so that its colour is lost too. The mask
// scales all four channels, as colours that are multiplied by their alpha require.
std::string QuadColors(int steps) {
    std::string source =
        "uniform sampler2D picture, sheet; in vec2 uv, onSheet; in vec4 color; out vec4 result; void main() {";
    source += steps & TEXTURED ? "result = texture(picture, uv);" : "result = color;";
    if (steps & TINTED) source += "result *= color;";
    if (steps & GREY) source += "result.rgb = vec3(dot(result.rgb, vec3(0.3, 0.59, 0.11)));";
    if (steps & MASKED) source += "result *= texture(sheet, onSheet).a;";
    return source + "}";
}

struct Uniform {
    void Set(const glm::vec4& to) {
        // The value is stored with its program, where GL keeps it too, and both start at zero, so
        // an unchanged one needs no call. GL sets it in the program in use, hence Use has to come
        // before Set.
        if (std::exchange(value, to) != to) glUniform4fv(location, 1, &to.x);
    }
    GLint location = -1;
    glm::vec4 value{0};
};
struct Program {
    GLuint name = 0;
    Uniform toClip, toSheet;
};

// The place in the world where Renderer::Of looks; each new renderer enters itself there.
struct Current {
    explicit Current(World&) {}
    Weak<Renderer> renderer;
};
}  // namespace

// Its objects end with the context.
struct Renderer::Painter {
    explicit Painter(World& world) : cameras(world, gpu) {
        glGenVertexArrays(1, &noVertices);
        glGenVertexArrays(1, &layout);
        glGenBuffers(1, &vertices);
        glGenBuffers(1, &indices);
        glBindVertexArray(layout);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        // The vertex array remembers this binding but not that of GL_ARRAY_BUFFER, which is why
        // Upload binds the latter again.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        const auto field = [](GLuint index, GLint count, GLenum type, size_t offset) {
            glEnableVertexAttribArray(index);
            // Anything but floats is normalised: colour bytes from 0 to 255 reach the shader as 0
            // to 1.
            glVertexAttribPointer(index, count, type, type != GL_FLOAT, sizeof(UiVertex),
                                  reinterpret_cast<void*>(offset));
        };
        field(0, 2, GL_FLOAT, offsetof(UiVertex, position));
        field(1, 2, GL_FLOAT, offsetof(UiVertex, uv));
        field(2, 4, GL_UNSIGNED_BYTE, offsetof(UiVertex, color));
    }

    void Upload() {
        const auto& all = list.Vertices();
        glBindVertexArray(layout);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        glBufferData(GL_ARRAY_BUFFER, std::ssize(all) * GLsizeiptr{sizeof(UiVertex)}, all.data(), GL_STREAM_DRAW);
        // The indices follow the same pattern for every quad, so they are rewritten only when
        // there are more vertices than they reach.
        if (all.size() <= indexedVertices) return;
        // Doubled, so a slowly growing list seldom gets here: 400 vertices bring indices for 800,
        // which are 200 quads.
        indexedVertices = all.size() * 2;
        std::vector<GLuint> corners;
        for (GLuint first = 0; first < indexedVertices; first += 4)
            for (const GLuint corner : {0, 1, 2, 2, 3, 0}) corners.push_back(first + corner);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::ssize(corners) * 4, corners.data(), GL_STATIC_DRAW);
    }

    void BeginBatches() const {
        glBindVertexArray(layout);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        glEnable(GL_SCISSOR_TEST);
        // For colours already multiplied by their alpha: the source is added as it is.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    // Both must be off before the next target is cleared, since glClear keeps to the scissor
    // rectangle.
    static void EndBatches() {
        glDisable(GL_SCISSOR_TEST);
        glDisable(GL_BLEND);
    }

    void DrawShapes() {
        if (sheets.size() < list.Sheets().size()) sheets.resize(list.Sheets().size());
        for (size_t i = 0; i < list.Sheets().size(); ++i) {
            // Goes to the next step even from an exact multiple: 100 gives 128, and 128 gives 256.
            ivec2 size = (ivec2(list.Sheets()[i].size) / SHEET_STEP + 1) * SHEET_STEP;
            // A sheet does not shrink, so shapes that vary in size don't replace the texture again
            // and again.
            if (sheets[i]) size = glm::max(size, sheets[i]->Size());
            if (!sheets[i] || sheets[i]->Size() != size) sheets[i] = std::make_unique<Texture>(size);
            gpu.DrawInto(*sheets[i]);
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
            BeginBatches();
            for (const DrawList::Batch& batch : list.Batches())
                if (batch.into != DrawList::NONE && list.ShapeAt(batch.into).sheet == i)
                    Draw(batch, size, vec2(1), list.ShapeAt(batch.into).offset);
            EndBatches();
        }
    }

    void DrawCanvases(const Surface& surface, vec2 screen) {
        // With `upwards` at -1 y is turned over, and the offset below brings it back into the
        // target: on a surface of 200 pixels for a screen of 100, place 25 lands at 25 * -2 + 200
        // = 150.
        const vec2 scale = vec2(surface.size) / screen * vec2(1, surface.upwards);
        BeginBatches();
        for (const DrawList::Batch& batch : list.Batches()) {
            if (batch.into != DrawList::NONE) continue;
            // Nothing can show through a first quad that covers the screen, so it is written
            // without blending, which would have to read the target.
            const bool isCover = list.IsCovered() && &batch == list.Batches().data() && batch.quads == 1;
            if (isCover) glDisable(GL_BLEND);
            Draw(batch, surface.size, scale, vec2(0, surface.upwards < 0 ? surface.size.y : 0));
            if (isCover) glEnable(GL_BLEND);
        }
        EndBatches();
    }

    // A place on the screen lies at place * scale + offset among the target's pixels.
    void Draw(const DrawList::Batch& batch, vec2 targetSize, vec2 scale, vec2 offset) {
        // Adding a half before the cut to whole numbers rounds to the nearest pixel.
        const ivec2 a(batch.clip.min * scale + offset + .5f), b(batch.clip.max * scale + offset + .5f);
        // When y is turned over, max lies below min, but a scissor rectangle needs its lower
        // corner and a positive height.
        glScissor(a.x, std::min(a.y, b.y), b.x - a.x, std::abs(b.y - a.y));
        const bool masked = batch.through != DrawList::NONE;
        const bool isCopied = batch.isWhite && !batch.grey && !masked;
        // A batch without a texture takes the vertex colour as its source, so there is nothing to
        // tint.
        Program& program = Use((batch.texture ? TEXTURED | (isCopied ? 0 : TINTED) : 0) | (batch.grey ? GREY : 0) |
                               (masked ? MASKED : 0));
        // From pixels to the range of -1 to 1: in a target 200 wide, pixel 50 becomes 2 * 50 / 200
        // - 1 = -.5.
        program.toClip.Set({2.f * scale / targetSize, 2.f * offset / targetSize - 1.f});
        if (masked) {
            const DrawList::Shape& shape = list.ShapeAt(batch.through);
            const Texture& sheet = *sheets[shape.sheet];
            program.toSheet.Set({1.f / vec2(sheet.Size()), shape.offset / vec2(sheet.Size())});
            // The sheet belongs in unit 1, which Use has assigned to its sampler. Unit 0 must be
            // active again before the batch's own texture is bound.
            glActiveTexture(GL_TEXTURE1);
            gpu.Bind(sheet);
            glActiveTexture(GL_TEXTURE0);
        }
        if (batch.texture) gpu.Bind(*batch.texture);
        // The start is given in bytes, with 6 indices of 4 bytes to a quad: quad 10 begins at 240.
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.quads * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(batch.firstQuad * 6 * sizeof(GLuint)));
    }

    // Makes a program when its combination of steps is first needed, and leaves it in use for the
    // uniforms and the draw call that follow.
    Program& Use(int steps) {
        Program& program = programs[static_cast<size_t>(steps)];
        if (!program.name) {
            glUseProgram(program.name = Gpu::MakeProgram(QUADS, QuadColors(steps)));
            // Sampler "picture" keeps its initial unit 0. A uniform that a shader doesn't use has
            // location -1, and GL ignores what is set there.
            glUniform1i(glGetUniformLocation(program.name, "sheet"), 1);
            program.toClip.location = glGetUniformLocation(program.name, "toClip");
            program.toSheet.location = glGetUniformLocation(program.name, "toSheet");
        }
        glUseProgram(program.name);
        return program;
    }

    // Fills the whole of `to` from `from`, which have to be different textures, as GL can't
    // reliably read the one it draws into.
    void Blur(const Texture& from, const Texture& to, vec2 stride) {
        if (!blur) blur = Gpu::MakeProgram(EVERYTHING, BLUR);
        gpu.DrawInto(to);
        gpu.Bind(from);
        glUseProgram(blur);
        glUniform2fv(glGetUniformLocation(blur, "stride"), 1, &stride.x);
        // The shader makes its corners from the vertex number, but a core context still demands a
        // bound vertex array.
        glBindVertexArray(noVertices);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }

    // Declared before the cameras, whose constructor takes it.
    Gpu gpu;
    CameraPainter cameras;
    DrawList list;
    // Indexed by the sum of a batch's steps, so there is room for every combination.
    std::array<Program, ALL_STEPS + 1> programs;
    std::vector<std::unique_ptr<Texture>> sheets;
    GLuint blur = 0, noVertices = 0, layout = 0, vertices = 0, indices = 0;
    size_t indexedVertices = 0;
    bool hasShapes = true;  // As the list has them.
};

Renderer::Renderer(World& world)
    : _world(world), _painter(std::make_unique<Painter>(world)), _isSoftware(Gpu::IsSoftware()) {
    world.Shared<Current>().renderer = this;
}
Renderer::~Renderer() = default;
Renderer* Renderer::Of(World& world) { return world.Shared<Current>().renderer.Get(); }

bool Renderer::IsLost() const { return _painter->gpu.IsLost(); }
void Renderer::LosePictures() {
    _painter->gpu.LoseDrawn();
    // Makes the next Refresh draw the sheets again even if the list hasn't changed.
    _painter->hasShapes = false;
    Invalidate();
}

// The order is needed: the cameras ask which textures the new batches show, and the shapes are
// drawn from vertices that must be uploaded first.
void Renderer::Refresh() {
    _refreshed = _world.clock.Frame();
    const bool hasNewQuads = _painter->list.Update(_world.Shared<Canvases>());
    const auto isShown = [this](const Texture& texture) {
        return std::ranges::any_of(_painter->list.Batches(),
                                   [&](const DrawList::Batch& batch) { return batch.texture.get() == &texture; });
    };
    _movedSpace = _painter->cameras.Update(isShown, _painter->list.IsCovered());
    if (_movedSpace || hasNewQuads) Invalidate();
    if (hasNewQuads) _painter->Upload();
    // The exchange comes first so that the flag is set in either case.
    if (!std::exchange(_painter->hasShapes, true) || hasNewQuads) _painter->DrawShapes();
}

// Refreshes until the cameras have settled, but at most 33 times, so one that doesn't settle can't
// hold up the caller for good.
void Renderer::Settle() {
    constexpr int MOST_PICTURES = 32;
    Refresh();
    for (int i = 0; i < MOST_PICTURES && _painter->cameras.IsSettling(); ++i) Refresh();
}

CameraPainter& Renderer::Cameras() { return _painter->cameras; }

void Renderer::Paint(const Surface& surface) {
    glClearColor(BACKGROUND.r, BACKGROUND.g, BACKGROUND.b, BACKGROUND.a);
    // Clearing would be wasted where the cameras fill every pixel anyway.
    if (!_painter->cameras.CoversScreen()) glClear(GL_COLOR_BUFFER_BIT);
    _painter->cameras.Show(surface.size, surface.upwards);
    _painter->DrawCanvases(surface, _world.Shared<Canvases>().ScreenSize());
}

bool Renderer::DrawFrame() {
    Refresh();
    // Asked after Refresh, which invalidates the frame if something has changed. Returning false
    // leaves the screen untouched.
    if (std::exchange(_isValid, true)) return false;
    const ivec2 size(_world.Shared<Canvases>().ScreenSize());
    _painter->gpu.DrawOntoScreen(size);
    Paint({size, 1});
    return true;
}

// Lays the canvases out first, so that the picture shows their present state and not that of the
// last frame.
std::shared_ptr<Texture> Renderer::Capture(ivec2 size) {
    _world.Shared<Canvases>().UpdateLayout();
    Refresh();
    return CopyLastFrame(size);
}

// Paints again from what the last Refresh left, without updating anything. The result is null if
// that is too long ago.
std::shared_ptr<Texture> Renderer::CopyLastFrame(ivec2 size) {
    constexpr int MOST_FRAMES = 8;  // Not each is drawn while little moves.
    if (_world.clock.Frame() - _refreshed > MOST_FRAMES) return nullptr;
    auto target = std::make_shared<Texture>(glm::max(size, 1));
    target->UseScreenOrder();  // So the driver takes the same ways as for the screen.
    _painter->gpu.DrawInto(*target);
    Paint({target->Size(), -1});
    return target;
}

// Works at half the size, which makes each pass cheaper and the blur wider. Without iterations the
// result is simply the halved picture.
std::shared_ptr<Texture> Renderer::Blurred(const Texture& source, float radius, int iterations) {
    auto result = std::make_shared<Texture>(glm::max(source.Size() / 2, 1));
    const Texture between(result->Size());
    const vec2 pixel = 1.f / vec2(result->Size());
    _painter->Blur(source, *result, vec2(0));
    for (int i = 0; i < iterations; ++i) {
        // Each round reaches a pixel further, which fills the gaps between the samples of the one
        // before: a radius of 1.5 gives 1.5, 2.5 and 3.5.
        const float stride = radius + static_cast<float>(i);
        // Down the columns into `between`, then along the rows back, so every round ends in
        // `result`. Two passes of 7 samples stand for one of 49.
        _painter->Blur(*result, between, {0, stride * pixel.y});
        _painter->Blur(between, *result, {stride * pixel.x, 0});
    }
    return result;
}

Picture Renderer::Read(const Texture& texture) const { return _painter->gpu.Read(texture); }

// Four vertices make a quad.
Renderer::Figures Renderer::LastFrame() const { return {_painter->list.Vertices().size() / 4, _movedSpace}; }

}  // namespace platform
