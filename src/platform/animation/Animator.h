#pragma once

#include "platform/animation/ClipSet.h"

#include <map>

namespace platform {

// A machine whose states are clips: <Animator clips="Hint" speed="1"/> plays content/clips/Hint.xml (see ClipSet).
// Each time its object becomes active it starts anew in the first state, with all parameters cleared. Switched off by
// SetEnabled it only pauses. What a state does not animate stays as it was left. Several layers are several animators.
class Animator : public Animated {
public:
    void Describe(Description& d) override;
    void OnEnable() override;
    void OnDisable() override;
    void SetClips(ClipSetRef clips);

    // Enters the state at once; it is seen by the end of the frame, or after Advance(0). An unknown one is logged.
    void Play(std::string_view state, float normalizedTime = 0);
    bool HasState(std::string_view state) const { return _clips && _clips->FindClip(state); }
    void Rebind();  // As after activation.
    void Advance(float seconds) override;

    std::string_view StateName() const;
    float NormalizedTime() const { return _playback.NormalizedTime(); }  // 1 at the clip's end, and on from there.

    float Speed() const { return _speed; }
    void SetSpeed(float speed) { _speed = speed; }

    void SetTrigger(const std::string& name) { _parameters[name] = {1, true}; }  // Until a transition takes it.
    void SetBool(const std::string& name, bool value) { SetFloat(name, value ? 1 : 0); }
    void SetFloat(const std::string& name, float value) { _parameters[name] = {value, false}; }
    float GetFloat(const std::string& name) const;

private:
    struct Parameter {
        float value;
        bool isTrigger;
    };
    bool IsOpen(const ClipSet::Transition& transition) const;
    void TakeTransition();

    ClipSetRef _clips;
    float _speed = 1;
    Playback _playback;
    std::map<std::string, Parameter> _parameters;
};

}  // namespace platform
