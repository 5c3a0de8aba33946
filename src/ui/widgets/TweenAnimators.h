#pragma once

#include "platform/time/Tween.h"
#include "platform/ui/Graphic.h"

// Small loops and flourishes that draw the eye to a button or an arrow.
namespace client {

// Owns one sequence at a time, which ends when it is switched off.
class TweenAnimator : public Component {
public:
    void OnDisable() override { Kill(false); }
    void Kill(bool complete);

protected:
    Tween& Initialize();  // A new sequence in place of the last.

    TweenId _sequence;
};

// An arrow that nudges sideways for as long as it is shown.
class ArrowAnimator : public TweenAnimator {
public:
    void Describe(Description& d) override;
    void OnEnable() override { Idle(); }
    void Idle();

private:
    Weak<Graphic> _arrow;
    float _arrowXstart = 0, _arrowX = 12, _arrowXend = 0, _idleTime = .67f;
};

// A streak of light that crosses a button now and then: put the template ButtonGlow into the button.
class ButtonGlowAnimator : public TweenAnimator {
public:
    void Describe(Description& d) override;
    void OnEnable() override;
    void OnDisable() override { Stop(); }

    void Play(bool first) { first ? PlayFirst() : PlayIdle(); }  // The first time its label pops up before.
    void Stop();

private:
    void PlayFirst();
    void PlayIdle();
    void ResetState();

    Weak<Graphic> _glow;
    Weak<Object> _mask;
    Weak<RectTransform> _btnLbl;
    float _pause = 8;
    bool _playsByItself = false;
};

// A label that floats up from a button and fades.
class FakeButtonAnimator : public TweenAnimator {
public:
    void Describe(Description& d) override;
    void Animate();

private:
    Weak<Graphic> _lblBoost;
    float _startY = 45;
};

}  // namespace client
