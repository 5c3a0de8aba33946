#include "platform/audio/Speakers.h"

#include "base/Content.h"
#include "platform/assets/Assets.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>

namespace platform {

namespace {
constexpr int SAMPLE_RATE = 44100, MONO = 1, BUFFERED_SAMPLES = 1024;
constexpr uintmax_t MOST_BYTES_IN_MEMORY = 2'000'000;

int MixerVolume(float volume) {
    return volume > 0 ? static_cast<int>(std::lround(std::min(volume, 1.f) * MIX_MAX_VOLUME)) : 0;
}
}  // namespace

Speakers::~Speakers() {
    if (!_isOpen) return;
    Mix_HaltChannel(-1);
    _stream.reset();
    for (const auto& [path, chunk] : _loaded) Mix_FreeChunk(chunk);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool Speakers::Open() {
    if (_isOpen) return true;
    const bool started = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    // Mixed in the form that the sounds have, whatever the device likes: converted, they take four times the memory.
    _isOpen = started && Mix_OpenAudioDevice(SAMPLE_RATE, AUDIO_S16SYS, MONO, BUFFERED_SAMPLES, nullptr, 0) == 0;
    if (_isOpen) {
        Mix_AllocateChannels(STREAM);
        return true;
    }
    Log(LogLevel::Info, std::string("no sound: ") + SDL_GetError());
    if (started) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
}
void Speakers::SetPaused(bool paused) {
    if (!_isOpen) return;
    paused ? Mix_Pause(-1) : Mix_Resume(-1);
    paused ? Mix_PauseMusic() : Mix_ResumeMusic();
}

Mix_Chunk* Speakers::Load(const AudioClip& clip) {
    const auto [known, isNew] = _loaded.try_emplace(clip.path);
    if (!isNew) return known->second;
    const std::string file = ReadAsset(clip.path).value_or("");
    known->second = Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
    if (!known->second) Log(LogLevel::Error, "sound " + clip.name + ": " + SDL_GetError());
    return known->second;
}

int Speakers::ChannelFor(const AudioClip& clip) const {
    std::error_code inBundle;
    if (std::filesystem::file_size(ContentPath(clip.path), inBundle) > MOST_BYTES_IN_MEMORY && !inBundle) return STREAM;
    for (int channel = 0; channel < STREAM; ++channel)
        if (!IsBusy(channel)) return channel;
    return -1;
}

bool Speakers::Start(int channel, const AudioClip& clip, int loops) {
    if (channel != STREAM) {
        Mix_Chunk* chunk = Load(clip);
        return chunk && Mix_PlayChannel(channel, chunk, loops) >= 0;
    }
    Mix_Music* music = Mix_LoadMUS(ContentPath(clip.path).c_str());
    _stream.reset(music, Mix_FreeMusic);
    if (!music) Log(LogLevel::Error, "sound " + clip.name + ": " + SDL_GetError());
    return music && Mix_PlayMusic(music, loops) == 0;
}

Speakers::Voice Speakers::Play(const AudioClip& clip, float volume, Repeat repeat) {
    OnPlay.Raise(clip, volume);
    const int channel = ChannelFor(clip);
    if (channel < 0) return 0;  // Among so many one more would not be heard.
    if (_isOpen) {
        SetChannelVolume(channel, volume);
        if (!Start(channel, clip, repeat == Repeat::LOOP ? -1 : 0)) return 0;
    }
    _channels[static_cast<size_t>(channel)] = {++_lastVoice, repeat == Repeat::LOOP};
    return _lastVoice;
}
void Speakers::SetVolume(Voice voice, float volume) {
    if (const int channel = ChannelOf(voice); channel >= 0 && _isOpen) SetChannelVolume(channel, volume);
}
void Speakers::SetChannelVolume(int channel, float volume) {
    channel == STREAM ? Mix_VolumeMusic(MixerVolume(volume)) : Mix_Volume(channel, MixerVolume(volume));
}
void Speakers::Stop(Voice voice) {
    const int channel = ChannelOf(voice);
    if (channel < 0) return;
    if (_isOpen) channel == STREAM ? Mix_HaltMusic() : Mix_HaltChannel(channel);
    _channels[static_cast<size_t>(channel)] = {};
}

bool Speakers::IsBusy(int channel) const {
    if (_channels[static_cast<size_t>(channel)].loops) return true;
    return _isOpen && (channel == STREAM ? Mix_PlayingMusic() : Mix_Playing(channel));
}
int Speakers::ChannelOf(Voice voice) const {
    for (int channel = 0; voice != 0 && channel < std::ssize(_channels); ++channel)
        if (_channels[static_cast<size_t>(channel)].voice == voice && IsBusy(channel)) return channel;
    return -1;
}

}  // namespace platform
