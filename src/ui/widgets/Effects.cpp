// Decorations that templates carry and no code calls. Their delays are times on the game's clock, not their own age.
#include "app/Game.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/render/Renderer.h"
#include "platform/render/Texture.h"
#include "platform/scene/Search.h"
#include "platform/time/Tween.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/widgets/TapEffect.h"
#include "ui/widgets/UIParticles.h"

namespace client {
namespace {

// What stood behind the last popup.
struct LastBlur {
    explicit LastBlur(World&) {}
    std::shared_ptr<const Texture> picture;
    int64_t frame = -1;  // In which it was shown.
};

// Beside a RawImage: it shows the screen as it was before this could be seen, blurred. Nothing where the machine is too
// slow for that.
class BlurSprite : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_blurIterations, _blurSize, _withPopups); }
    void OnEnable() override {
        const Renderer* renderer = Renderer::Of(GetWorld());
        _needsToRender = renderer && !renderer->IsSoftware();
        Weak(Get<RawImage>())->SetEnabled(false);
    }
    void LateUpdate() override {
        RawImage& image = *Weak(Get<RawImage>());
        const auto* group = GetInParents<CanvasGroup>(GetObject());
        if (_needsToRender && (!group || group->Alpha() > 0)) {
            _needsToRender = false;
            image.SetTexture(TakePicture());
            image.SetEnabled(image.GetTexture() != nullptr);
        }
        if (_withPopups || !image.IsEnabled()) return;
        LastBlur& last = GetWorld().Shared<LastBlur>();
        last.picture = image.GetTexture();
        last.frame = GetWorld().clock.Frame();
    }

private:
    std::shared_ptr<const Texture> TakePicture() const {
        constexpr int REDUCTION = 3;
        // A popup that is still fading would stay behind the next one as a ghost.
        const LastBlur& last = GetWorld().Shared<LastBlur>();
        if (!_withPopups && last.frame >= GetWorld().clock.Frame() - 1) return last.picture;
        Renderer& renderer = *Renderer::Of(GetWorld());
        const ivec2 size(GetWorld().Shared<Canvases>().ScreenSize());
        const auto screen = renderer.CopyLastFrame(size / REDUCTION);
        if (!screen) return nullptr;
        const auto blurred = renderer.Blurred(*screen, _blurSize, _blurIterations);
        // Written, as it can't be drawn once more: drivers may lose what is only drawn.
        return std::make_shared<Texture>(renderer.Read(*blurred));
    }

    int _blurIterations = 2;
    float _blurSize = 2;
    bool _withPopups = false, _needsToRender = false;
};

// Beside a ClipPlayer: some seconds after its start the last clip plays backwards, or, with a speed above 0, the last
// one that is not the default plays forwards.
class AnimationTheEnd : public Component {
public:
    void Describe(Description& d) override { d("delay", _delay)("speed", _speed); }
    void Start() override { StartTask(End()); }

private:
    Task End() {
        co_await Seconds(_delay);
        ClipPlayer& player = *Weak(Get<ClipPlayer>());
        auto& states = player.States();
        if (_speed == 0 || states.size() < (_speed < 0 ? 1u : 2u)) co_return;
        for (ClipPlayer::State& state : states) {
            state.speed = _speed;
            state.time = _speed < 0 ? state.Length() : 0;
        }
        player.CrossFade(states.back().clip->name);
    }

    float _delay = 0, _speed = -1;
};

// Beside a ClipPlayer: plays it once.
class AnimationDelay : public Component {
public:
    void Describe(Description& d) override { d("delay", _delay); }
    void Update() override {
        if (GetWorld().clock.Now() >= _delay && !std::exchange(_hasPlayed, true)) Weak(Get<ClipPlayer>())->Play();
    }

private:
    float _delay = 0;
    bool _hasPlayed = false;
};

// Beside particles: ends them some seconds after the first has come.
class ParticleTimer : public Component {
public:
    void Describe(Description& d) override { d("timer", _timer); }
    void Update() override {
        if (!_isDelaying) return;
        UIParticles& particles = *Weak(Get<UIParticles>());
        const double now = GetWorld().clock.Now();
        if (particles.ParticleCount() == 0) _lastEmpty = now;
        if (particles.ParticleCount() < 2 || now - _lastEmpty < _timer) return;
        particles.Stop();
        _isDelaying = false;
    }

private:
    float _timer = 0;
    double _lastEmpty = 0;
    bool _isDelaying = true;
};

// Beside particles: they are there only in the game's first seconds.
class LightningPause : public Component {
public:
    void Update() override {
        if (GetWorld().clock.Now() > SECONDS) Weak(Get<UIParticles>())->Stop();
    }

private:
    static constexpr double SECONDS = 3;
};

// Moves an endless strip of banners through a RawImage: it rests, moves on by a part of the strip, and rests again.
class BannersScroller : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_bannersMesh, _strip, _yOffset, _duration, _delay); }
    void Start() override {
        if (_strip)
            _bannersMesh->SetTexture(
                std::make_shared<Texture>(_strip->Pixels(ivec2(_strip->Size())), Texture::Edge::REPEAT));
        Show(0);
        StartCycle();
    }

private:
    void StartCycle() {
        const float from = glm::fract(_offset);  // The strip repeats, and small numbers stay exact.
        StartTween(*this, Change(from, from + _yOffset, _duration, [this](float offset) { Show(offset); })
                              .Delay(_delay)
                              .OnComplete([this] { StartCycle(); }));
    }
    void Show(float offset) {
        _offset = offset;
        if (_bannersMesh) _bannersMesh->SetUvRect({{0, offset}, {1, offset + Shown()}});
    }
    float Shown() const { return _yOffset == 0 ? 1 : std::abs(_yOffset); }

    Weak<RawImage> _bannersMesh;
    SpriteRef _strip;    // The banners one above the other. Without it the image keeps its texture.
    float _yOffset = 1;  // One banner's part of the strip; as much is seen.
    float _duration = 1, _delay = 0;
    float _offset = 0;
};

const Components<BannersScroller, BlurSprite, AnimationTheEnd, AnimationDelay, ParticleTimer, LightningPause>
    registeredLightningPause;

}  // namespace
}  // namespace client
