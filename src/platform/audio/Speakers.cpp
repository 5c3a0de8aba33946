#include "platform/audio/Speakers.h"

#include "base/Content.h"
#include "platform/assets/Assets.h"
#include "platform/scene/World.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <pulse/error.h>
#include <pulse/simple.h>

#include <algorithm>
#include <cmath>
#include <thread>

namespace platform {

namespace {
constexpr SDL_AudioDeviceID MIXER_DEVICE = 2;  // SDL numbers them from here.
constexpr int SAMPLE_RATE = 44100, MONO = 1, BUFFERED_SAMPLES = 1024;
constexpr uintmax_t MOST_BYTES_IN_MEMORY = 2'000'000;
constexpr std::chrono::milliseconds LONGEST_WAIT{500};

int MixerVolume(float volume) {
    return volume > 0 ? static_cast<int>(std::lround(std::min(volume, 1.f) * MIX_MAX_VOLUME)) : 0;
}

// A sound server that hangs holds up whoever asks it for anything, for a minute or for ever.
std::future<bool> InBackground(std::function<bool()> work) {
    std::packaged_task<bool()> task([work = std::move(work)] {
        const bool result = work();
        SDL_TLSCleanup();  // SDL does it only for threads of its own.
        return result;
    });
    std::future<bool> done = task.get_future();
    std::thread(std::move(task)).detach();
    return done;
}

int FaultOfPulseAudio() {
    constexpr pa_sample_spec FORM{PA_SAMPLE_S16NE, SAMPLE_RATE, MONO};
    int fault = PA_OK;
    pa_simple* output =
        pa_simple_new(nullptr, "Tovik", PA_STREAM_PLAYBACK, nullptr, "Tovik", &FORM, nullptr, nullptr, &fault);
    if (output) pa_simple_free(output);
    return fault;
}

bool OpenOutput(bool isAgain) {
    // SDL crashes where PulseAudio has no output. Without PulseAudio it finds another, if there is any.
    const int fault = FaultOfPulseAudio();
    if (fault == PA_ERR_NOENTITY || (fault != PA_OK && isAgain)) return false;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    // Mixed in the form that the sounds have, whatever the device likes: converted, they take four times the memory.
    if (Mix_OpenAudioDevice(SAMPLE_RATE, AUDIO_S16SYS, MONO, BUFFERED_SAMPLES, nullptr, 0) == 0) return true;
    Log(LogLevel::Info, std::string("no sound: ") + SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
}
}  // namespace

Speakers::~Speakers() {
    if (_opening.valid()) _opening.wait_for(LONGEST_WAIT);
    Close();
}

void Speakers::Open() { _world.tasks.Start(this, FollowOutput()); }

Task Speakers::FollowOutput() {
    for (bool isAgain = false;; isAgain = true) {
        _opening = InBackground([isAgain] { return OpenOutput(isAgain); });
        while (_opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_await NextFrame();
        if (_opening.get()) {
            Resume();
            while (SDL_GetAudioDeviceStatus(MIXER_DEVICE) != SDL_AUDIO_STOPPED) co_await NextFrame();
            Close();
        }
        co_await RealSeconds(5);
    }
}

void Speakers::Resume() {
    _isOpen = true;
    Mix_AllocateChannels(STREAM);
    for (int channel = 0; channel <= STREAM; ++channel) {
        const Channel& waiting = _channels[static_cast<size_t>(channel)];
        if (!waiting.loops) continue;
        SetChannelVolume(channel, waiting.volume);
        Start(channel, waiting.clip, -1);
    }
    if (_isPaused) SetPaused(true);
}
void Speakers::Close() {
    if (!std::exchange(_isOpen, false)) return;
    Mix_HaltChannel(-1);
    _stream.reset();
    for (const auto& [path, chunk] : std::exchange(_loaded, {})) Mix_FreeChunk(chunk);
    const auto close = [] {
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return true;
    };
    InBackground(close).wait_for(LONGEST_WAIT);
}

void Speakers::SetPaused(bool paused) {
    _isPaused = paused;
    if (!_isOpen) return;
    paused ? Mix_Pause(-1) : Mix_Resume(-1);
    paused ? Mix_PauseMusic() : Mix_ResumeMusic();
}

Mix_Chunk* Speakers::Load(const AudioClip& clip) {
    const auto [known, isNew] = _loaded.try_emplace(clip.path);
    if (!isNew) return known->second;
    try {
        const std::string file = ReadAsset(clip.path).value_or("");
        known->second = Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
        if (!known->second) Log(LogLevel::Error, "sound " + clip.name + ": " + SDL_GetError());
    } catch (const std::runtime_error& error) { Log(LogLevel::Error, error.what()); }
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
    const int channel = _isPaused && repeat == Repeat::ONCE ? -1 : ChannelFor(clip);
    if (channel < 0) return 0;  // Among so many one more would not be heard.
    if (_isOpen) {
        SetChannelVolume(channel, volume);
        if (!Start(channel, clip, repeat == Repeat::LOOP ? -1 : 0)) return 0;
        if (_isPaused) SetPaused(true);
    }
    _channels[static_cast<size_t>(channel)] = {++_lastVoice, repeat == Repeat::LOOP, clip, volume};
    return _lastVoice;
}
void Speakers::SetVolume(Voice voice, float volume) {
    const int channel = ChannelOf(voice);
    if (channel < 0) return;
    _channels[static_cast<size_t>(channel)].volume = volume;
    if (_isOpen) SetChannelVolume(channel, volume);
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
