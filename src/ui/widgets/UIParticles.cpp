#include "ui/widgets/UIParticles.h"

#include "base/Random.h"

#include <numbers>

namespace client {

static const Registered<UIParticles> registeredUIParticles("UIParticles");

void UIParticles::Describe(Description& d) {
    d("particle", _particle)("rate", _rate)("lifeTime", _lifeTime)("speed", _speed);
}

void UIParticles::Play() {
    _isEmitting = true;
    _isPaused = false;
}
void UIParticles::Stop() { _isEmitting = _isPaused = false; }

int UIParticles::ParticleCount() const {
    return static_cast<int>(std::ranges::count_if(_particles, [](const Particle& one) { return one.left > 0; }));
}

void UIParticles::Update() {
    if (_isPaused) return;
    const float seconds = std::min(GetWorld().clock.Delta(), _lifeTime);
    for (Particle& one : _particles) {
        one.left = std::max(0.f, one.left - seconds);
        one.image->GetObject().SetActive(one.left > 0);
        if (one.left == 0) continue;
        one.image->Transform().SetAnchoredPosition(one.velocity * (_lifeTime - one.left));
        one.image->SetTint(Color().WithAlpha(one.left / _lifeTime));
    }
    if (_isEmitting)
        for (_due += _rate * seconds; _due >= 1; --_due) Emit();
}

void UIParticles::Emit() {
    auto idle = std::ranges::find(_particles, 0.f, &Particle::left);
    if (idle == _particles.end())
        idle = _particles.insert(idle, {_particle->GetObject().CloneInto(GetObject()).Get<Image>()});
    const float angle = RandomNumber(0, 2 * std::numbers::pi_v<float>);
    idle->velocity = vec2(std::cos(angle), std::sin(angle)) * _speed * RandomNumber(.5f, 1);
    idle->left = _lifeTime;
}

}  // namespace client
