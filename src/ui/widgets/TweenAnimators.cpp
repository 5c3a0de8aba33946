#include "ui/widgets/TweenAnimators.h"

#include "platform/time/Changes.h"

namespace client {

static const Components<ArrowAnimator, ButtonGlowAnimator, FakeButtonAnimator> registeredFakeButton;

void TweenAnimator::Kill(bool complete) {
    if (_sequence) complete ? _sequence->Complete() : _sequence->Stop();
}

Tween& TweenAnimator::Initialize() {
    Kill(false);
    _sequence = StartTween(*this, Tween());
    return *_sequence;
}

void ArrowAnimator::Describe(Description& d) { d.FIELDS(_arrow, _arrowXstart, _arrowX, _arrowXend, _idleTime); }

void ArrowAnimator::Idle() {
    RectTransform& place = _arrow->Transform();
    place.SetAnchoredPosition({_arrowXstart, place.AnchoredPosition().y});
    _arrow->SetColor(_arrow->GetColor().WithAlpha(1));
    Tween& loop = Initialize().SetLoop(Tween::FOREVER);
    loop.Append(FadeTo(*_arrow, .4f, _idleTime)).Join(MoveXTo(place, _arrowX, _idleTime));
    loop.Append(FadeTo(*_arrow, 1, _idleTime)).Join(MoveXTo(place, _arrowXend, _idleTime));
}

void ButtonGlowAnimator::Describe(Description& d) {
    d("_glow", _glow)("_mask", _mask).Optional("_btnLbl", _btnLbl)("_pause", _pause)("playsByItself", _playsByItself);
}

void ButtonGlowAnimator::OnEnable() {
    if (_playsByItself) PlayIdle();
}

void ButtonGlowAnimator::Stop() {
    Kill(false);
    ResetState();
}

void ButtonGlowAnimator::ResetState() {
    _mask->SetActive(false);
    if (_btnLbl) _btnLbl->SetLocalScale(vec3(1));
}

void ButtonGlowAnimator::PlayFirst() {
    Tween& pop = Initialize().AddComplete([this] { PlayIdle(); });
    ResetState();
    if (_btnLbl) pop.Append(ScaleTo(*_btnLbl, vec3(1.18f), .22)).Append(ScaleTo(*_btnLbl, vec3(1), .22));
}

void ButtonGlowAnimator::PlayIdle() {
    constexpr double SWEEP_SECONDS = .92;
    Tween& loop = Initialize().SetLoop(Tween::FOREVER);
    ResetState();
    loop.Append(Change(0.f, 1.f, SWEEP_SECONDS, [this](float part) {
        _mask->SetActive(part < 1);
        _glow->Transform().SetAnchoredPosition({(part - .5f) * (Transform().Size().x + 120), 0});
        _glow->SetTint(Color().WithAlpha(1 - part * part));
    }));
    loop.Pause(_pause);
}

void FakeButtonAnimator::Describe(Description& d) { d.FIELDS(_lblBoost, _startY); }

void FakeButtonAnimator::Animate() {
    const auto hide = [this] { _lblBoost->GetObject().SetActive(false); };
    Tween& rise = Initialize().AddComplete(hide).AddStop(hide);
    RectTransform& place = _lblBoost->Transform();
    place.GetObject().SetActive(true);
    place.SetAnchoredPosition({place.AnchoredPosition().x, _startY});
    place.SetLocalScale(vec3(.8f));
    _lblBoost->SetColor(_lblBoost->GetColor().WithAlpha(1));
    rise.Append(MoveYTo(place, _startY + 200, 1))
        .Join(ScaleTo(place, vec3(1), .3))
        .Insert(.6, FadeTo(*_lblBoost, 0, .6));
}

}  // namespace client
