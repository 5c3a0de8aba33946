#include "ui/sound/SoundPlayers.h"

#include "ui/sound/SoundManager.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/Window.h"

namespace client {

namespace {
const Components<SoundPlayer, ButtonSoundPlayer, ClickSoundPlayer, ToggleSoundPlayer, DialogSoundPlayer,
                 SoundOnEnablePlayer, SoundListAnimationPlayer>
    registeredSoundListAnimationPlayer;
}  // namespace

void SoundPlayer::Describe(Description& d) {
    d("_soundName", _soundName)("PlaySound", static_cast<void (SoundPlayer::*)()>(&SoundPlayer::PlaySound));
}
void SoundPlayer::PlaySound(ResourceNames sound) { client::PlaySound(sound, &GetObject()); }

void ButtonSoundPlayer::Describe(Description& d) {
    SoundPlayer::Describe(d);
    d.FIELDS(_disabledSound);
}
void ButtonSoundPlayer::OnPointerClick(PointerEventData& data) {
    if (data.button == PointerButton::LEFT)
        PlaySound(!Get<TovikUIButton>() || Get<TovikUIButton>()->ButtonEnabled() ? Sound() : _disabledSound);
}

void ClickSoundPlayer::Describe(Description& d) {
    SoundPlayer::Describe(d);
    d.FIELDS(&ClickSoundPlayer::PointerClick);
}
void ClickSoundPlayer::OnPointerClick(PointerEventData& data) {
    Log(LogLevel::Info, "ClickSoundPlayer OnPointerClick");
    if (!data.dragging) PlaySound();
}

void ToggleSoundPlayer::OnPointerClick(PointerEventData& data) {
    const Weak own = Get<TovikUIToggle>();
    if (data.button == PointerButton::LEFT && own->IsEnabled() && own->ToggleEnabled() && !own->IsOn()) PlaySound();
}

void DialogSoundPlayer::Describe(Description& d) {
    SoundPlayer::Describe(d);
    d.FIELDS(_animatedClose, _soundOnBackOnly);
}
void DialogSoundPlayer::OnEnable() { SetWindow(Get<Window>()); }

void DialogSoundPlayer::SetWindow(Window* window) {
    if (_window) {
        _window->OnBack.RemoveAll(this);
        _window->OnBeginClosing.RemoveAll(this);
        _window->OnClose.RemoveAll(this);
    }
    _window = window;
    if (!window) return;
    if (_soundOnBackOnly)
        window->OnBack.Add(this, &DialogSoundPlayer::OnWindowEvent);
    else if (_animatedClose)
        window->OnBeginClosing.Add(this, &DialogSoundPlayer::OnWindowEvent);
    else
        window->OnClose.Add(this, &DialogSoundPlayer::OnWindowEvent);
}

Task SoundOnEnablePlayer::PlayNextFrame() {
    co_await NextFrame();
    PlaySound();
}

void SoundListAnimationPlayer::Describe(Description& d) {
    SoundPlayer::Describe(d);
    d.FIELDS(_soundList, &SoundListAnimationPlayer::PlaySoundNum);
}
void SoundListAnimationPlayer::PlaySoundNum(ResourceNames index) {
    if (std::ranges::find(_soundList, index) != _soundList.end()) PlaySound(index);
}

}  // namespace client
