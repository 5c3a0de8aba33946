#include "platform/audio/AudioSource.h"

namespace platform {

static const Registered<AudioSource> registeredAudioSource("AudioSource");

void AudioSource::Describe(Description& d) { d("clip", _clip)("loop", _loop)("volume", _volume)("mute", _mute); }

void AudioSource::SetVolume(float volume) {
    if (std::exchange(_volume, volume) != volume) ApplyLoudness();
}
void AudioSource::SetMuted(bool muted) {
    if (std::exchange(_mute, muted) != muted) ApplyLoudness();
}
void AudioSource::ApplyLoudness() {
    if (!IsEnabled()) return;
    Speakers& speakers = GetWorld().Shared<Speakers>();
    speakers.SetVolume(_voice, Loudness());
    for (const OneShot& shot : _oneShots) speakers.SetVolume(shot.voice, Loudness() * shot.volume);
}

void AudioSource::Play() {
    if (!IsEnabled()) return;
    Speakers& speakers = GetWorld().Shared<Speakers>();
    speakers.Stop(_voice);
    if (_clip) _voice = speakers.Play(*_clip, Loudness(), _loop ? Speakers::Repeat::LOOP : Speakers::Repeat::ONCE);
}
void AudioSource::PlayOneShot(const AudioClipRef& clip, float volume) {
    if (!IsEnabled() || !clip) return;
    Speakers& speakers = GetWorld().Shared<Speakers>();
    std::erase_if(_oneShots, [&](const OneShot& shot) { return !speakers.IsPlaying(shot.voice); });
    _oneShots.push_back({speakers.Play(*clip, Loudness() * volume, Speakers::Repeat::ONCE), volume});
}
void AudioSource::Stop() {
    if (_voice) GetWorld().Shared<Speakers>().Stop(std::exchange(_voice, 0));
    for (const OneShot& shot : std::exchange(_oneShots, {})) GetWorld().Shared<Speakers>().Stop(shot.voice);
}
bool AudioSource::IsPlaying() const { return _voice && GetWorld().Shared<Speakers>().IsPlaying(_voice); }

}  // namespace platform
