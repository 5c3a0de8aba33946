// Decorations that templates carry and no code calls. Their delays are times on the game's clock, not their own age.
#include "app/Game.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/render/Renderer.h"
#include "platform/render/Texture.h"
#include "platform/scene/Search.h"
#include "platform/time/Tween.h"
#include "platform/ui/Canvas.h"
#include "ui/widgets/TapEffect.h"
#include "ui/widgets/UIParticles.h"

namespace client {
namespace {

// Beside a RawImage: it shows the screen as it was when this was enabled, blurred.
class BlurSprite : public Component {
public:
    void Describe(Description& d) override {
        d("_disableForBlur", _disableForBlur)("_blurIterations", _blurIterations)("_blurSize", _blurSize);
    }
    void OnEnable() override {
        Weak(Get<RawImage>())->SetEnabled(false);
        _needsToRender = !_startedRendering;
    }
    void LateUpdate() override {
        Renderer* renderer = Renderer::Of(GetWorld());
        if (!std::exchange(_needsToRender, false) || !renderer) return;
        RawImage& image = *Get<RawImage>();
        // Written, as it can't be drawn once more: drivers may lose what is only drawn.
        const auto blurred = renderer->Blurred(*Capture(*renderer), _blurSize, _blurIterations);
        image.SetTexture(std::make_shared<Texture>(renderer->Read(*blurred)));
        image.SetEnabled(true);
    }

private:
    std::shared_ptr<Texture> Capture(Renderer& renderer) {
        std::vector<Weak<Object>> hidden = _disableForBlur;
        if (Game::TapEffectSpawner) hidden.emplace_back(&Game::TapEffectSpawner->GetObject());
        std::erase_if(hidden, [](const Weak<Object>& object) { return !object || !object->IsActive(); });

        _startedRendering = true;  // Its own object may be among those that are switched off and on again.
        for (const auto& object : hidden) object->SetActive(false);
        Canvases& canvases = GetWorld().Shared<Canvases>();
        canvases.UpdateLayout();
        auto screen = renderer.Capture(ivec2(canvases.ScreenSize()));
        for (const auto& object : hidden) object->SetActive(true);
        _startedRendering = false;
        return screen;
    }

    std::vector<Weak<Object>> _disableForBlur;
    int _blurIterations = 1;
    float _blurSize = 2;
    bool _startedRendering = false, _needsToRender = false;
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
    void Describe(Description& d) override {
        d("_bannersMesh", _bannersMesh)("_strip", _strip);
        d("_yOffset", _yOffset)("_duration", _duration)("_delay", _delay);
    }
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

const Registered<BannersScroller> registeredBannersScroller("BannersScroller");
const Registered<BlurSprite> registeredBlurSprite("BlurSprite");
const Registered<AnimationTheEnd> registeredAnimationTheEnd("AnimationTheEnd");
const Registered<AnimationDelay> registeredAnimationDelay("AnimationDelay");
const Registered<ParticleTimer> registeredParticleTimer("ParticleTimer");
const Registered<LightningPause> registeredLightningPause("LightningPause");

}  // namespace
}  // namespace client
