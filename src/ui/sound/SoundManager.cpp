#include "ui/sound/SoundManager.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "model/Settings.h"

namespace client {

namespace {
const Registered<SoundManager> registeredSoundManager("SoundManager");

void PlayOn(AudioSource& source, ResourceNames sound) {
    source.SetClip(Game::AssetsManager().GetSound(sound));
    source.Play();
}
}  // namespace

void SoundManager::Describe(Description& d) {
    d.FIELDS(_soundVolume, _musicVolume, _enableDebug, _music, _mainBgSound, _matchBgSound);
    d("_audioSource", _audioSource).Optional("_musicAudioSource", _musicAudioSource);
    d.Optional("_backgroundAudioSource", _backgroundAudioSource);
}

void SoundManager::Awake() {
    Game::SoundManager = this;
    if (!_musicAudioSource) return;
    _musicAudioSource->SetLoops(true);
    if (_backgroundAudioSource) _backgroundAudioSource->SetLoops(true);
    _soundOn = Game::Settings().SoundOn();
    _musicOn = Game::Settings().MusicOn();
    ApplySoundSettings();
}

void SoundManager::SetSoundOn(bool on) {
    Game::Settings().SetSoundOn(_soundOn = on);
    UpdateMutes();
}
void SoundManager::SetMusicOn(bool on) {
    Game::Settings().SetMusicOn(_musicOn = on);
    UpdateMutes();
}

void SoundManager::UpdateMutes() {
    const bool isMusicHeard = _musicOn && _isMainScene;
    _audioSource->SetMuted(!_soundOn);
    if (_musicAudioSource) _musicAudioSource->SetMuted(!isMusicHeard);
    if (_backgroundAudioSource) _backgroundAudioSource->SetMuted(!_soundOn || isMusicHeard);
}

void SoundManager::ApplySoundSettings() {
    _audioSource->SetVolume(_soundVolume);
    if (_musicAudioSource) _musicAudioSource->SetVolume(_musicVolume);
    SetAmbientVolume(_soundVolume);
    UpdateMutes();
}

void SoundManager::PlaySound(ResourceNames sound, const Object* caller) {
    if (sound == ResourceNames::NoSound) return;
    if (_enableDebug)
        Log(LogLevel::Error, Format("Playing sound {0} for object {1}", ToText(sound), caller ? caller->name : ""));
    PlayOneShot(Game::AssetsManager().GetSound(sound), _soundVolume);
}

void SoundManager::PlayOneShot(const AudioClipRef& clip, float volume) {
    if (clip && _soundOn && !BlockSound) _audioSource->PlayOneShot(clip, volume);
}

void SoundManager::PlayMusic() {
    UpdateMutes();
    if (_musicAudioSource && !_musicAudioSource->IsPlaying()) PlayOn(*_musicAudioSource, _music);
}
void SoundManager::StopMusic() {
    if (_musicAudioSource) _musicAudioSource->Stop();
}

void SoundManager::PlayBgSound(bool isMain) {
    if (!_backgroundAudioSource) return;
    _isMainScene = isMain;
    if (!isMain) StopMusic();
    UpdateMutes();
    PlayOn(*_backgroundAudioSource, isMain ? _mainBgSound : _matchBgSound);
}
void SoundManager::StopBgSound() {
    if (_backgroundAudioSource) _backgroundAudioSource->Stop();
}
void SoundManager::StopMatchBgSound() {
    if (!_isMainScene) StopBgSound();
}
void SoundManager::SetAmbientVolume(float volume) {
    if (_backgroundAudioSource) _backgroundAudioSource->SetVolume(volume);
}

void PlaySound(ResourceNames sound, const Object* caller) {
    if (Game::SoundManager) Game::SoundManager->PlaySound(sound, caller);
}

}  // namespace client
