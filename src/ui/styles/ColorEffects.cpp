// Colours and transparency that move by themselves. Their delays are times on the game's clock, not their own age.
#include "base/Random.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/ui/Image.h"
#include "ui/widgets/UIParticles.h"

#include <numbers>

namespace client {
namespace {

void SetColorAlpha(Graphic& graphic, float alpha) { graphic.SetColor(graphic.GetColor().WithAlpha(alpha)); }

// Leads graphics through their colours for ever, there and back or round and round. Their alpha stays.
class RainbowEffect : public Component {
public:
    struct RecolorData {
        Weak<Graphic> image;
        std::vector<Color> colors;
        void Describe(Description& d) { d("_image", image)("_colors", colors); }
    };

    void Describe(Description& d) override { d.FIELDS(_recolorData, _colorsNumber, _time, _bounceCycle); }
    void OnEnable() override { RainbowStart(); }
    void RainbowStart() {
        StopAllTasks();
        if (_colorsNumber > 0 && _time > 0) StartTask(Rainbow());
    }

private:
    Task Rainbow() {
        for (;;) {
            for (int index = 0; index < _colorsNumber; ++index) co_await ChangeTo(static_cast<size_t>(index));
            for (int index = _bounceCycle ? _colorsNumber : 0; index > 0; --index)
                co_await ChangeTo(static_cast<size_t>(index - 1));
        }
    }
    Task ChangeTo(size_t index) {
        std::vector<Color> from;
        for (const RecolorData& one : _recolorData) from.push_back(one.image->GetColor());
        for (float passed = 0; passed <= _time; passed += GetWorld().clock.Delta()) {
            for (size_t i = 0; i < from.size(); ++i) {
                Graphic& image = *_recolorData[i].image;
                const Color color = Mix(from[i], _recolorData[i].colors.at(index), passed / _time);
                image.SetColor(color.WithAlpha(image.GetColor().a));
            }
            co_await NextFrame();
        }
    }

    std::vector<RecolorData> _recolorData;
    int _colorsNumber = 1;
    float _time = 1;  // Of one change.
    bool _bounceCycle = true;
};

// The alpha of the graphic beside it wanders between two limits. One that is invisible stays so.
class RandomAnimationAlphaGradient : public Component {
public:
    void Describe(Description& d) override {
        d("maxAlpha", _maxAlpha)("minAlpha", _minAlpha)("speed", _speed)("delay", _delay);
    }
    void Update() override {
        Graphic& image = *Weak(Get<Graphic>());
        const Clock& clock = GetWorld().clock;
        if (clock.Now() < _delay || image.GetColor().a == 0) return;
        if (_sinceTurn >= TURN_SECONDS) {
            _sinceTurn = 0;
            _direction = RandomUnit() < .5 ? 1 : -1;
            return;
        }
        const float alpha = image.GetColor().a + _speed * clock.Delta() * _direction;
        if (_minAlpha < alpha && alpha < _maxAlpha) SetColorAlpha(image, alpha);
        _sinceTurn += clock.Delta();
    }

private:
    static constexpr float TURN_SECONDS = .2f;
    float _maxAlpha = .35f, _minAlpha = .01f, _speed = .1f, _delay = 0;
    float _sinceTurn = 0, _direction = 1;
};

// The text beside it is as transparent as another graphic.
class InheritanceAlpha : public Component {
public:
    void Describe(Description& d) override { d("gmo", _source); }
    void Update() override {
        SetColorAlpha(*Weak(Get<Graphic>()), _source->GetColor().a);
        Transform().SetLocalScale(vec3(1));
    }

private:
    Weak<Graphic> _source;
};

// The image beside it appears once, swinging or along curves, among particles and sparks.
class AlphaScaleV2 : public Component {
public:
    void Describe(Description& d) override {
        d.Optional("ParticleSystem", _particles).Optional("CubesSystem", _cubes)("Sparks", _sparks)("a", _amplitude);
        d("animationDelay", _delay)("animationTime", _seconds)("useCurves", _useCurves);
        d("scaleStart", _scaleStart)("scaleEnd", _scaleEnd)("alphaStart", _alphaStart)("alphaEnd", _alphaEnd);
        d("alphaCurve", _alphaCurve)("scaleCurve", _scaleCurve)("positionCurve", _positionCurve);
    }
    void Start() override {
        for (const auto& system : {_particles, _cubes})
            if (system) system->Pause();
        _image = Get<Image>();
        if (!_image) return Log(LogLevel::Info, "Null Image");
        _startPosition = Transform().LocalPosition();
        Transform().SetLocalScale(Transform().LocalScale() * _scaleStart);
        SetColorAlpha(*_image, _alphaStart);
    }
    void Update() override {
        const auto passed = static_cast<float>(GetWorld().clock.Now() - _delay);
        if (_image && passed >= 0 && passed <= _seconds && _seconds > 0) Show(passed);
        if (_particles && _particles->IsEmitting() && passed >= _seconds - .4f) _particles->Stop();
        if (_cubes && _cubes->IsEmitting() && passed >= _seconds - .2f) _cubes->Stop();
    }

private:
    void Show(float passed) {
        for (const auto& spark : _sparks)
            if (!spark->IsPlaying()) spark->Play();
        for (const auto& system : {_particles, _cubes})
            if (system && system->IsPaused()) system->Play();

        const float part = passed / _seconds;
        const float scale = _useCurves ? std::lerp(_scaleStart, _scaleEnd, _scaleCurve.At(part)) : Elastic(passed);
        const float lift = std::lerp(_alphaStart, _alphaEnd, _positionCurve.At(part));
        Transform().SetLocalScale(vec3(scale));
        if (!_useCurves) Transform().SetLocalPosition(_startPosition + vec3(0, lift, 0));
        SetColorAlpha(*_image, std::lerp(_alphaStart, _alphaEnd, _alphaCurve.At(part)));
    }
    float Elastic(float seconds) const {
        constexpr float PERIOD = .4f;
        const float phase = (seconds / PERIOD - .25f) * 2 * std::numbers::pi_v<float>;
        return 1 + _amplitude * std::exp2(-10 * seconds) * std::sin(phase);
    }

    Weak<Image> _image;
    Weak<UIParticles> _particles, _cubes;
    std::vector<Weak<ClipPlayer>> _sparks;
    float _amplitude = 1, _delay = 0, _seconds = 1;
    float _scaleStart = 0, _scaleEnd = 1, _alphaStart = 0, _alphaEnd = 1;
    bool _useCurves = false;
    Ease _alphaCurve, _scaleCurve, _positionCurve;
    vec3 _startPosition{0};
};

const Components<RainbowEffect, RandomAnimationAlphaGradient, InheritanceAlpha, AlphaScaleV2> registeredAlphaScaleV2;

}  // namespace
}  // namespace client
