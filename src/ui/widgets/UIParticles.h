#pragma once

#include "platform/ui/Image.h"

namespace client {

// Sparks on a canvas: copies of a picture that fly outwards from its object and fade. It emits from the moment that it
// is enabled. <UIParticles particle="spark" rate="20" lifeTime="0.8" speed="200"/>
class UIParticles : public Component {
public:
    void Describe(Description& d) override;
    void OnEnable() override { Play(); }
    void Update() override;

    void Play();
    void Pause() { _isPaused = true; }  // All stands still.
    void Stop();                        // Those that fly end by themselves.
    bool IsPaused() const { return _isPaused; }
    bool IsEmitting() const { return _isEmitting && !_isPaused; }
    int ParticleCount() const;

private:
    struct Particle {
        Weak<Image> image;
        vec2 velocity{0};
        float left = 0;  // Seconds.
    };
    void Emit();

    Weak<Image> _particle;  // Switched off, to be cloned.
    float _rate = 20, _lifeTime = .8f, _speed = 200;
    std::vector<Particle> _particles;
    float _due = 0;
    bool _isEmitting = false, _isPaused = false;
};

}  // namespace client
