#include "ui/figures/FootballerAtEase.h"

#include "base/Random.h"
#include "ui/figures/FootballerBody.h"
#include "ui/figures/PlayerRenderer.h"

namespace client {

namespace {
const Registered<FootballerAtEase> registeredFootballerAtEase("FootballerAtEase");
constexpr float BLINK_SECONDS = .16f, EASY_FADE = .4f;
}  // namespace

void FootballerAtEase::Describe(Description& d) { d("state", _state)("pastimes", _pastimes); }

void FootballerAtEase::OnEnable() {
    _animator.emplace(FootballerBody::Get().motions, FigureHash(_state));
    _untilPastime = RandomNumber(6, 9);
    _untilBlink = RandomNumber(1, 2);
}

void FootballerAtEase::Perform(std::string_view state) {
    if (_animator) _animator->CrossFade(FigureHash(state), EASY_FADE);
    _untilPastime = RandomNumber(9, 14);
}

void FootballerAtEase::Update() {
    const float seconds = GetWorld().clock.Delta();
    if ((_untilPastime -= seconds) < 0 && !_pastimes.empty())
        Perform(_pastimes[static_cast<size_t>(RandomInteger(0, static_cast<int>(_pastimes.size())))]);
    if ((_untilBlink -= seconds) < -BLINK_SECONDS) _untilBlink = RandomNumber(1.5f, 4.5f);
    _animator->Update(seconds);

    const Stance stance = _animator->GetStance();
    PlayerRenderer& figure = *Get<PlayerRenderer>();
    figure.SetPose(stance.Solve(FootballerBody::Get().skeleton));
    figure.SetFace(stance[Stance::MOUTH].x, std::sin(std::max(-_untilBlink, 0.f) / BLINK_SECONDS * glm::pi<float>()));
}

}  // namespace client
