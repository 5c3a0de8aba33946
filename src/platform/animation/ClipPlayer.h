#pragma once

#include "platform/animation/ClipSet.h"

namespace platform {

// Plays clips by name, without a machine: <ClipPlayer clips="Glow" playsByItself="true"/>. The file's first clip is
// the default one. Each clip has its own speed and its own time to start from; a speed below 0 plays it backwards.
class ClipPlayer : public Animated {
public:
    struct State {
        const Clip* clip;
        float speed, time;  // A clip that ends or is stopped goes back to time 0.
        float Length() const { return clip->length; }
    };

    void Describe(Description& d) override;
    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void SetClips(ClipSetRef clips);

    std::vector<State>& States();             // In the file's order.
    State* FindState(std::string_view name);  // No name: the default. nullptr: there is none.

    bool Play(std::string_view name = {}) { return CrossFade(name, 0); }  // false: there is no such clip.
    bool CrossFade(std::string_view name, float seconds = .3f);
    void Stop();
    bool IsPlaying() const { return _playing; }

    void Advance(float seconds) override;

private:
    ClipSetRef _clips;
    bool _playsByItself = true;
    std::vector<State> _states;
    State* _playing = nullptr;
    Playback _playback;
};

}  // namespace platform
