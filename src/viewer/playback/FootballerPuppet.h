#pragma once

#include "platform/scene/Object.h"
#include "protocol/Fwd.h"
#include "viewer/frames/Frame2d.h"

namespace platform {
class CanvasGroup;
class Image;
}  // namespace platform

namespace client {

class CameraManager;
class PerkInMatch;
class Player;
class TovikUIText;

// A figure in either view, and its plate: number, cards and injuries, perks at work, and while he has the ball his name
// and stamina. The plate is the template FootballerPlate, used as "footballerInfo"; it keeps its size on the screen.
class FootballerPuppet : public Component {
public:
    void Describe(Description& d) override;
    void LateUpdate() override;

    const Player* GetPlayer() const { return _player; }
    virtual void SetPlayer(const Player* player);  // Derived figures dress after this.
    bool IsReferee() const;
    // What he wears in the running match; nullptr: the referee. Its colours are those of the list "Shirt".
    static vamra::Tshirt GetTShirt(const Player* player);
    void SetCameraManager(CameraManager& camera);

    void SetShowInfo(bool show);  // It comes at once, and fades when it goes.
    void UpdateStamina(float stamina);
    void UpdateStatuses(const std::vector<const engine::GameEvent*>& events, int currentFrame);
    void UpdatePerks(const GameFrameEvents* from, const GameFrameEvents* to, float bias);  // nullptr: none.

protected:
    virtual void OnLateUpdate();  // Only with a camera.

    Weak<RectTransform> _footballerInfo;

private:
    PerkInMatch& PerkIcon(size_t index);

    Weak<TovikUIText> _number, _name;
    Weak<Object> _lightInjury, _heavyInjury, _yellowCard, _redCard, _redYellowCard, _perks;
    Weak<CanvasGroup> _holder;
    Weak<Image> _staminaSlider;
    float _infoFadingTime = .5f, _perkWidth = 60;
    float _perkDrop = 0;  // How much lower they are while his name isn't shown.

    std::vector<Weak<PerkInMatch>> _perkIcons;
    Weak<CameraManager> _cameraManager;
    const Player* _player = nullptr;  // The viewer keeps him alive with his time.
    bool _showsInfo = false;
};

}  // namespace client
