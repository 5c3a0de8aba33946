#include "platform/space/paint/CameraPainter.h"

#include "base/Background.h"

#include <glm/ext/matrix_transform.hpp>

#include <algorithm>
#include <bit>
#include <cmath>

namespace platform {

namespace {
constexpr GLint SAMPLES = 2;
constexpr double UNUSED_SECONDS = 2;     // After which buffers for multisampling are given back.
constexpr size_t MOST_MULTISAMPLED = 4;  // While a window opens, its models come in a new size with every frame.
constexpr int MOST_MULTISAMPLED_PIXELS = 12'000'000;  // Each takes 16 bytes; a window that is being resized asks anew.
constexpr int SETTLING_PICTURES = 12;
constexpr int BLURRED_SHRINK = 3;
constexpr float BLURRED_OVERLAP = 5;  // Metres that are both sharp and blurred: there the one melts into the other.
constexpr std::chrono::milliseconds REHEARSAL_TIME{12};
constexpr ivec2 REHEARSAL_SIZE(24, 18);

Texture& Keep(std::shared_ptr<Texture>& texture, ivec2 size) {
    if (!texture || texture->Size() != size) texture = std::make_shared<Texture>(size);
    return *texture;
}

void Clear(const Color& color) {
    glDepthMask(GL_TRUE);
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void CopyToBound(ivec2 size, ivec2 to) {
    glBlitFramebuffer(0, 0, size.x, size.y, to.x, to.y, to.x + size.x, to.y + size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}
}  // namespace

struct Camera::Film {
    std::shared_ptr<Texture> picture;           // Of a camera of the screen.
    std::shared_ptr<Texture> distant, blurred;  // Of a close-up.
    bool isMultisampled = false;

    // For edges that are smoothed over time.
    std::shared_ptr<Texture> fresh, past;
    mat4 lastToClip{1};
    int taken = 0, rested = 0;
};

struct CameraPainter::Multisampled {
    explicit Multisampled(ivec2 size) : size(size) {
        GLint most = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        glGenFramebuffers(1, &frame);
        glGenRenderbuffers(2, buffers);
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        const auto attach = [&](GLuint buffer, GLenum format, GLenum role) {
            glBindRenderbuffer(GL_RENDERBUFFER, buffer);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(SAMPLES, most), format, size.x, size.y);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, role, GL_RENDERBUFFER, buffer);
        };
        attach(buffers[0], GL_RGBA8, GL_COLOR_ATTACHMENT0);
        attach(buffers[1], GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    }
    Multisampled(const Multisampled&) = delete;
    ~Multisampled() {
        glDeleteFramebuffers(1, &frame);
        glDeleteRenderbuffers(2, buffers);
    }

    ivec2 size;
    GLuint frame = 0, buffers[2]{};
    double lastUsed = 0;
};

CameraPainter::CameraPainter(World& world, Gpu& gpu)
    : _world(world), _space(world.Shared<Space>()), _gpu(gpu), _meshes(gpu, _space.globals) {}
CameraPainter::~CameraPainter() = default;

bool CameraPainter::Update(const std::function<bool(const Texture&)>& isShown, bool isScreenCovered) {
    const double now = _world.clock.RealNow();
    _multisampled.remove_if([now](const Multisampled& buffers) { return now - buffers.lastUsed > UNUSED_SECONDS; });
    if (std::exchange(_quality, _space.quality) != _quality) {
        _gpu.SetFiltering({_quality.anisotropicFiltering, _quality.droppedMipmaps});
        for (Camera* camera : _space.Cameras()) camera->Redraw();
    }

    _isSettling = false;
    bool changed = false;
    std::vector<Camera*> ofScreen;
    for (Camera* camera : _space.Cameras()) {
        if (camera->DrawsOntoScreen()) {
            if (camera->background.a >= 1) ofScreen.clear();
            if (!isScreenCovered) ofScreen.push_back(camera);
        } else if (camera->_target && (!_space.StageOf(camera->GetObject()) || isShown(*camera->_target))) {
            changed |= Update(*camera, false);
        }
    }
    const auto before = std::exchange(_onScreen, {});
    for (Camera* camera : ofScreen) {
        changed |= Update(*camera, true);
        const bool needsSoftening = camera->edges == Camera::Edges::Preset && !IsMultisampled(*camera);
        _onScreen.push_back(
            {camera->_film->picture, camera->background.a >= 1, needsSoftening, camera->_film->taken > 0});
    }
    return changed || !std::ranges::equal(before, _onScreen, {}, &Shown::picture, &Shown::picture);
}

bool CameraPainter::IsMultisampled(const Camera& camera) const {
    return camera.edges == Camera::Edges::Smooth || (camera.edges != Camera::Edges::Raw && _quality.multisampling);
}

bool CameraPainter::Update(Camera& camera, bool isOnScreen) {
    if (!camera._film) camera._film = std::make_shared<Camera::Film>();
    Camera::Film& film = *camera._film;
    const View view = camera.GetView();
    const bool isMultisampled = IsMultisampled(camera);
    if (const Texture* last = isOnScreen ? film.picture.get() : camera._target.get(); last && _gpu.HasLost(*last)) {
        film = {};
        camera.Redraw();
    }
    if (isOnScreen && (!film.picture || film.picture->Size() != view.size || film.isMultisampled != isMultisampled)) {
        film = {};
        film.isMultisampled = isMultisampled;
        Keep(film.picture, view.size);
        if (camera.edges == Camera::Edges::OverTime && !isMultisampled) film.picture->UseScreenOrder();
        camera.Redraw();
    }
    if (camera._isFrozen && camera._signature) return false;

    DrawQueue queue = _space.Collect(camera, view);
    const uint64_t signature = SignatureOf(queue, camera);
    const bool rests = std::exchange(camera._signature, signature) == signature;
    const Shot shot{camera.background, isMultisampled};
    if (isOnScreen && camera.edges == Camera::Edges::OverTime && !shot.multisampled) {
        if (rests && film.rested >= SETTLING_PICTURES) return false;
        TakeOverTime(camera, queue, rests);
        return true;
    }
    if (rests) return false;
    const Texture& target = isOnScreen ? *film.picture : *camera._target;
    if (camera.sharpTo > view.lens.nearPlane + BLURRED_OVERLAP && camera.sharpTo < view.lens.farPlane)
        TakeCloseUp(camera, target, shot);
    else
        Take(queue, target, shot);
    return true;
}

uint64_t CameraPainter::SignatureOf(DrawQueue& queue, const Camera& camera) {
    const bool moves = std::ranges::any_of(queue.InDrawOrder(),
                                           [this](const auto& item) { return _meshes.ReadsTime(*item.material); });
    const uint64_t ofTime = moves ? std::bit_cast<uint64_t>(_world.clock.Now()) : 0;
    const uint64_t ofCamera =
        std::bit_cast<uint64_t>(std::array{Packed(camera.background), std::bit_cast<uint32_t>(camera.sharpTo)});
    return (queue.Signature() + ofTime * 31 + ofCamera * 37 + _space.globals.Stamp() * 41) << 1 | 1;
}

void CameraPainter::TakeCloseUp(Camera& camera, const Texture& target, Shot shot) {
    Camera::Film& film = *camera._film;
    const mat4 place = _space.PlaceOf(camera.GetObject());
    Lens distantLens = camera.lens, sharpLens = camera.lens;
    distantLens.nearPlane = camera.sharpTo - BLURRED_OVERLAP;
    sharpLens.farPlane = camera.sharpTo;

    const View distantView(place, distantLens, target.Size() / BLURRED_SHRINK);
    Keep(film.distant, distantView.size);
    Keep(film.blurred, distantView.size);
    DrawQueue distant = _space.Collect(camera, distantView);
    Take(distant, *film.distant, {shot.background, true});
    Fill(*film.blurred, MeshMaterial("camera/Blur").Set("picture", film.distant));

    View sharpView(place, sharpLens, target.Size());
    sharpView.isForeground = true;
    DrawQueue sharp = _space.Collect(camera, sharpView);
    MeshMaterial backdrop("camera/Backdrop"), melt("camera/Melt");
    melt.Set("picture", film.blurred).Set("range", vec2(distantLens.nearPlane, sharpLens.farPlane));
    sharp.Add(Mesh::Everything(), melt);
    shot.backdrop = &backdrop.Set("picture", film.blurred);
    Take(sharp, target, shot);
}

// Each picture is shifted by a part of a pixel, and blended with where its pixels were in the last.
void CameraPainter::TakeOverTime(Camera& camera, DrawQueue& queue, bool rests) {
    constexpr vec2 EVEN_STEPS{.7549f, .5698f};  // They cover the pixel evenly after any number of them.
    constexpr float KEPT_WHILE_MOVING = .75f, FAST_PIXELS = 12;
    Camera::Film& film = *camera._film;
    const View& view = queue.GetView();
    Keep(film.fresh, view.size);
    Keep(film.past, view.size).UseScreenOrder();
    const vec2 shift = glm::fract(static_cast<float>(film.taken % 1024) * EVEN_STEPS + .5f) - .5f;
    Take(queue, *film.fresh, {camera.background, false, shift, nullptr, true});

    const mat4 topRowFirst = glm::scale(mat4(1), vec3(1, -1, 1)), toClip = topRowFirst * view.toClip;
    const bool isFirst = film.taken++ == 0;
    const mat4 back = isFirst || film.lastToClip == toClip
                          ? mat4(1)
                          : mat4(glm::dmat4(film.lastToClip) * glm::inverse(glm::dmat4(toClip)));
    film.lastToClip = toClip;
    // Fast movement would leave trails, and hides the crawling of edges anyway.
    const vec4 middle = back * vec4(0, 0, .5f, 1);
    const float moved = glm::length(vec2(middle) / middle.w * vec2(view.size) * .5f);
    film.rested = rests ? film.rested + 1 : 1;
    // What drives through the scene leaves a trail too, which is to be no longer on a slow machine.
    const float fading = std::pow(KEPT_WHILE_MOVING, std::max(1.f, _world.clock.RealDelta() * 60));
    const float kept = rests ? 1 - 1 / static_cast<float>(film.rested) : fading / (1 + moved / FAST_PIXELS);
    _isSettling |= film.rested < SETTLING_PICTURES;

    std::swap(film.past, film.picture);
    MeshMaterial blend("camera/OverTime");
    blend.Set("fresh", film.fresh).Set("past", isFirst ? film.fresh : film.past).Set("back", back);
    blend.Set("kept", kept).Set("moves", rests ? 0.f : 1.f);
    Fill(*film.picture, blend);
}

void CameraPainter::Take(DrawQueue& queue, const Texture& target, const Shot& shot) {
    const GLuint multisampled = shot.multisampled ? MultisampledOf(target.Size()).frame : 0;
    _gpu.DrawInto(target, multisampled ? Gpu::Depth::WITHOUT : Gpu::Depth::WITH);
    if (multisampled) glBindFramebuffer(GL_FRAMEBUFFER, multisampled);
    Clear(shot.background);
    _meshes.Begin(queue.GetView(), static_cast<float>(_world.clock.Now()), shot.shift, shot.alphaIsDepth);
    const MeshMaterial* backdrop = shot.backdrop;
    for (const DrawQueue::Item& item : queue.InDrawOrder()) {
        if (backdrop && item.material->GetShader()->blend != Shader::Blend::Opaque)
            _meshes.Fill(*std::exchange(backdrop, nullptr));
        _meshes.Draw(item);
    }
    if (backdrop) _meshes.Fill(*backdrop);
    MeshPainter::End();
    if (!multisampled) return;
    _gpu.DrawInto(target);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, multisampled);
    CopyToBound(target.Size(), ivec2(0));
}

void CameraPainter::Fill(const Texture& target, const MeshMaterial& material) {
    _gpu.DrawInto(target);
    _meshes.Begin(View(mat4(1), {}, target.Size()), 0);
    _meshes.Fill(material);
    MeshPainter::End();
}

CameraPainter::Multisampled& CameraPainter::MultisampledOf(ivec2 size) {
    auto found = std::ranges::find(_multisampled, size, &Multisampled::size);
    if (found == _multisampled.end()) {
        const auto isFull = [&] {
            int pixels = size.x * size.y;
            for (const Multisampled& kept : _multisampled) pixels += kept.size.x * kept.size.y;
            return _multisampled.size() == MOST_MULTISAMPLED || pixels > MOST_MULTISAMPLED_PIXELS;
        };
        while (!_multisampled.empty() && isFull())
            _multisampled.erase(std::ranges::min_element(_multisampled, {}, &Multisampled::lastUsed));
        found = _multisampled.emplace(_multisampled.end(), size);
    }
    found->lastUsed = _world.clock.RealNow();
    return *found;
}

void CameraPainter::Show(ivec2 size, float upwards) {
    for (const Shown& shown : _onScreen) {
        if (shown.isFinished && shown.isSolid && shown.picture->Size() == size) {
            const int top = upwards > 0 ? size.y : 0;
            _gpu.ReadFrom(*shown.picture);
            glBlitFramebuffer(0, 0, size.x, size.y, 0, top, size.x, size.y - top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
            continue;
        }
        MeshMaterial copy(shown.isSolid ? "camera/Show" : "camera/ShowOver");
        copy.Define("SAME_SIZE", shown.picture->Size() == size).Define("SOFTENED", shown.needsSoftening);
        _meshes.Begin(View(mat4(1), {}, size), 0);
        _meshes.Fill(copy.Set("picture", shown.picture).Set("upwards", upwards));
        MeshPainter::End();
    }
}

bool CameraPainter::Rehearse(DrawQueue& queue, Space::Shown shown) {
    using Clock = std::chrono::steady_clock;
    const auto until = framesWaitForThreads ? Clock::time_point::max() : Clock::now() + REHEARSAL_TIME;
    const Texture unseen(REHEARSAL_SIZE);
    const auto standIn = std::make_shared<Texture>(REHEARSAL_SIZE);
    MeshMaterial blur("camera/Blur"), backdrop("camera/Backdrop"), melt("camera/Melt");
    const bool isOnScreen = shown == Space::Shown::ON_SCREEN;
    if (isOnScreen) {
        if (_rehearsed.emplace(blur.GetShader(), "", false).second) Fill(unseen, blur.Set("picture", standIn));
        for (MeshMaterial* material : {&backdrop, &melt})
            queue.Add(Mesh::Everything(), material->Set("picture", standIn));
    }

    // Models in windows and the distance of a close-up are always multisampled.
    for (const bool multisampled : {_space.quality.multisampling || !isOnScreen, true})
        for (const DrawQueue::Item& item : queue.InDrawOrder()) {
            const std::tuple way(item.material->GetShader(), item.material->Defines(), multisampled);
            if (_rehearsed.contains(way)) continue;
            if (Clock::now() > until) return false;
            _rehearsed.insert(way);
            DrawQueue alone(queue.GetView());
            alone.Add(item.mesh, *item.material, item.toWorld);
            Take(alone, unseen, {Color(), multisampled});
        }
    return true;
}

}  // namespace platform
