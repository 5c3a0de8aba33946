#pragma once

#include "base/Event.h"
#include "platform/audio/AudioClip.h"
#include "platform/scene/Task.h"

#include <future>
#include <map>
#include <memory>
#include <vector>

struct Mix_Chunk;

namespace platform {

class World;

// Mixes all that the audio sources of a world play: `world.Shared<Speakers>()`. It is silent until it is opened, which
// a display with a window does. A silent voice lasts for ever if it loops, and else no time at all. A long clip
// is read from its file while it plays, and only one such plays at a time.
class Speakers : public Target {
public:
    explicit Speakers(World& world) : _world(world) {}
    ~Speakers();

    void Open();  // From a later frame on, as soon and as long as there is an output.
    bool IsOpen() const { return _isOpen; }
    void SetPaused(bool paused);  // Meanwhile only loops begin, and they wait too.

    using Voice = unsigned;  // 0: none.
    enum class Repeat { ONCE, LOOP };
    Voice Play(const AudioClip& clip, float volume, Repeat repeat);
    void SetVolume(Voice voice, float volume);
    void Stop(Voice voice);
    bool IsPlaying(Voice voice) const { return ChannelOf(voice) >= 0; }

    Event<const AudioClip&, float> OnPlay;  // With its volume; also while it is silent.

private:
    static constexpr int STREAM = 32;  // The channel of long clips, after those of the mixer.

    Task FollowOutput();
    void Resume();
    void Close();

    int ChannelFor(const AudioClip& clip) const;  // Below 0: all are busy.
    bool Start(int channel, const AudioClip& clip, int loops);
    static void SetChannelVolume(int channel, float volume);
    Mix_Chunk* Load(const AudioClip& clip);
    int ChannelOf(Voice voice) const;  // Below 0: it is over.
    bool IsBusy(int channel) const;

    struct Channel {
        Voice voice = 0;
        bool loops = false;
        AudioClip clip = {};  // With its volume, for an output that comes later.
        float volume = 0;
    };
    World& _world;
    std::future<bool> _opening;
    std::vector<Channel> _channels{STREAM + 1};
    std::shared_ptr<void> _stream;  // A Mix_Music, whose struct has another name in each version of the mixer.
    std::map<std::string, Mix_Chunk*> _loaded;
    Voice _lastVoice = 0;
    bool _isOpen = false, _isPaused = false;
};

}  // namespace platform
