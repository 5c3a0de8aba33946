#pragma once

#include "app/assets/ResourceNames.h"
#include "platform/audio/AudioSource.h"

namespace client {

// All that the game lets hear, under the two switches of the player. It has one source each for effects, music and
// background. In the main scene music and ambience exclude each other.
class SoundManager : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    bool SoundOn() const { return _soundOn; }
    void SetSoundOn(bool on);  // Both are stored at once.
    bool MusicOn() const { return _musicOn; }
    void SetMusicOn(bool on);

    void PlaySound(ResourceNames sound, const Object* caller = nullptr);
    void PlayOneShot(const AudioClipRef& clip, float volume);

    void PlayMusic();
    void StopMusic();
    void PlayBgSound(bool isMain);  // The club's ambience, or else the crowd, which ends the music.
    void StopBgSound();
    void StopMatchBgSound();
    void SetAmbientVolume(float volume);
    void ApplySoundSettings();

    bool BlockSound = false;  // No effects meanwhile.

private:
    void UpdateMutes();

    float _soundVolume = 1, _musicVolume = 1;
    ResourceNames _music = ResourceNames::NoSound;
    ResourceNames _mainBgSound = ResourceNames::NoSound, _matchBgSound = ResourceNames::NoSound;
    bool _enableDebug = false;
    Weak<AudioSource> _audioSource, _musicAudioSource, _backgroundAudioSource;
    bool _musicOn = false, _soundOn = false, _isMainScene = true;
};

// Through the game's sound manager; silent where there is none.
void PlaySound(ResourceNames sound, const Object* caller = nullptr);

}  // namespace client
