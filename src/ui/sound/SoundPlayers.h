#pragma once

#include "app/assets/ResourceNames.h"
#include "platform/input/PointerEvents.h"

// Components that play a sound at the right moment without code: <ButtonSoundPlayer _soundName="Click2Sound"/>.
// Those that hear clicks stand BEFORE their button or toggle, so that they find it as it was clicked.
namespace client {

class Window;

class SoundPlayer : public Component {
public:
    void Describe(Description& d) override;

    ResourceNames Sound() const { return _soundName; }
    void SetSound(ResourceNames sound) { _soundName = sound; }
    void PlaySound() { PlaySound(_soundName); }
    void PlaySound(ResourceNames sound);

private:
    ResourceNames _soundName = ResourceNames::NoSound;
};

class ButtonSoundPlayer : public SoundPlayer, public PointerClickHandler {
public:
    void Describe(Description& d) override;
    void OnPointerClick(PointerEventData& data) override;
    void SetDisabledSound(ResourceNames sound) { _disabledSound = sound; }

private:
    ResourceNames _disabledSound = ResourceNames::NoSound;
};

// For a click that does not end a drag.
class ClickSoundPlayer : public SoundPlayer, public PointerClickHandler {
public:
    void Describe(Description& d) override;
    void OnPointerClick(PointerEventData& data) override;
    void PointerClick() { PlaySound(); }
};

// For a click that finds the toggle off.
class ToggleSoundPlayer : public SoundPlayer, public PointerClickHandler {
public:
    void OnPointerClick(PointerEventData& data) override;
};

// For the closing of the window beside it.
class DialogSoundPlayer : public SoundPlayer {
public:
    void Describe(Description& d) override;
    void OnEnable() override;

    void SetWindow(Window* window);
    bool SoundOnBackOnly() const { return _soundOnBackOnly; }

private:
    void OnWindowEvent() { PlaySound(); }

    bool _animatedClose = false, _soundOnBackOnly = false;
    Weak<Window> _window;
};

// A frame after it is enabled, so that whoever opens its window can still choose the sound.
class SoundOnEnablePlayer : public SoundPlayer {
public:
    void OnEnable() override { StartTask(PlayNextFrame()); }

private:
    Task PlayNextFrame();
};

// For the events of a clip.
class SoundListAnimationPlayer : public SoundPlayer {
public:
    void Describe(Description& d) override;
    void PlaySoundNum(ResourceNames index);  // Only one of its list.

private:
    std::vector<ResourceNames> _soundList;
};

}  // namespace client
