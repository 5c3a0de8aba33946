/*
 * Plays one clip of a set at a time and remembers a speed and a time for the set's clips.
 * CrossFade points _playing at a state and starts the playback there; Advance moves the playback
 * and copies its time back into the state. A time written into the playing state from outside
 * therefore shows as a difference, and the playback starts again from it.
 */
#include "platform/animation/ClipPlayer.h"

namespace platform {

static const Registered<ClipPlayer> registeredClipPlayer("ClipPlayer");

void ClipPlayer::Describe(Description& d) {
    Animated::Describe(d);
    d("clips", _clips)("playsByItself", _playsByItself);
}
void ClipPlayer::OnEnable() {
    Animated::OnEnable();
    if (_playsByItself && !_playing) Play();
}
void ClipPlayer::SetClips(ClipSetRef clips) {
    // Comes first: _playing points into _states, and the playback into the old clips.
    Stop();
    _states.clear();
    _clips = std::move(clips);
}

std::vector<ClipPlayer::State>& ClipPlayer::States() {
    if (_states.empty() && _clips)
        for (const Clip& clip : _clips->clips) _states.push_back({&clip, clip.speed, 0});
    return _states;
}
ClipPlayer::State* ClipPlayer::FindState(std::string_view name) {
    for (State& state : States())
        if (name.empty() || state.clip->name == name) return &state;
    return nullptr;
}

bool ClipPlayer::CrossFade(std::string_view name, float seconds) {
    State* state = FindState(name);
    if (!state) return false;
    if (state == _playing) return true;
    Stop();
    _playing = state;
    _playback.Start(*state->clip, GetObject(), state->time, seconds);
    _playback.Pose();
    return true;
}
void ClipPlayer::Stop() {
    if (State* state = std::exchange(_playing, nullptr)) state->time = 0;
    _playback.Stop();
}

void ClipPlayer::Advance(float seconds) {
    if (!_playing) return;
    const ClipSetRef playing = _clips;  // An event may give it others.
    if (_playing->time != _playback.Time()) _playback.Start(*_playing->clip, GetObject(), _playing->time);
    _playback.Advance(seconds * _playing->speed);
    // An event may have stopped it; if one started another clip, the lines below serve that one.
    if (!_playing) return;
    _playing->time = _playback.Time();
    if (seconds != 0 && _playback.HasEnded(_playing->speed < 0)) Stop();
}

}  // namespace platform
