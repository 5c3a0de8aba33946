#pragma once

#include "platform/audio/Speakers.h"
#include "platform/scene/Object.h"

namespace platform {

// Plays its clip, and any number of one-shots over it. Volume and mute count for all of them, also while they sound;
// all end when it is disabled. <AudioSource clip="music" loop="true" volume="1" mute="false"/>
class AudioSource : public Component {
public:
    void Describe(Description& d) override;
    void OnDisable() override { Stop(); }

    const AudioClipRef& GetClip() const { return _clip; }
    void SetClip(AudioClipRef clip) { _clip = std::move(clip); }  // This and the loop count from the next Play.
    void SetLoops(bool loops) { _loop = loops; }
    float Volume() const { return _volume; }
    void SetVolume(float volume);
    bool IsMuted() const { return _mute; }
    void SetMuted(bool muted);

    void Play();  // From its start.
    void PlayOneShot(const AudioClipRef& clip, float volume = 1);
    void Stop();
    bool IsPlaying() const;  // Its own clip.

private:
    float Loudness() const { return _mute ? 0 : _volume; }
    void ApplyLoudness();

    struct OneShot {
        Speakers::Voice voice;
        float volume;
    };
    AudioClipRef _clip;
    float _volume = 1;
    bool _loop = false, _mute = false;
    Speakers::Voice _voice = 0;
    std::vector<OneShot> _oneShots;
};

}  // namespace platform
