#pragma once

#include "match/Player.h"
#include "platform/scene/Object.h"

namespace platform {
class Animator;
}

namespace client {

class PlayerLevelItem;
class UIColorStyle;

enum class PlayerStatusGlowColor { Off, Selected, Drag, SmallProblem, BigProblem };  // Also the index of its colour.

// The widgets of a footballer's card. A card may lack all but the strength badge.
class PlayerCellData : public Component {
public:
    void Describe(Description& d) override;

    Weak<Animator> HintAnimator;
    Weak<PlayerLevelItem> LevelItem;
    Weak<UIColorStyle> StatusColor, StatusGlow, Shade;
    Weak<Object> YellowCardObj, RedCardObj, RedYellowCardObj, LightInjuryObj, HeavyInjuryObj, SubstInObj, SubstOutObj;
};

// What all cards of a footballer share: who he is, his strength and the glow. A MiniProfileHintCreator on the card
// shows him.
class PlayerCell : public Component {
public:
    virtual void Init(PlayerPtr player);
    const PlayerPtr& Player() const { return _player; }
    PlayerCellData& Data() const { return *Weak(Get<PlayerCellData>()); }

    PlayerStatusGlowColor CurrentGlowStatus() const { return _glowStatus; }
    void SetStyle(PlayerStatusGlowColor status);

private:
    PlayerPtr _player;
    PlayerStatusGlowColor _glowStatus = PlayerStatusGlowColor::Off;
};

}  // namespace client
