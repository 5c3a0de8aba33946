#pragma once

#include "app/assets/GObjectPoolManager.h"
#include "model/TeamBuilderLink.h"
#include "model/squad/Formation.h"
#include "platform/input/PointerEvents.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"

namespace client {

class AvatarDropCellBase;
class BaseShirtItem;
class PerkItem;
class PlayerHead;
class PlayerLevelItem;
class PositionItem;
class TeamBuilder;
class TeamBuilderAvatarPlayerCell;
class TovikUIText;
class UIColorStyle;

enum class AvatarStatusGlowColor { Off, Drag, SmallProblem, BigProblem };  // Also the index of its colour.

// What a footballer can be dragged from: his avatar, or his card in the list.
class IDragAndDropCell {
public:
    virtual ~IDragAndDropCell() = default;
    virtual TeamBuilderAvatarPlayerCell* GetAvatar() = 0;  // nullptr: this drag carries nobody.
    static TeamBuilderAvatarPlayerCell* DraggedIn(const PointerEventData& data);
};

// Shown before a match and in its breaks.
class StaminaBar : public Component {
public:
    void Describe(Description& d) override;
    void Show(const Player& player, const TeamBuilder* builder);

private:
    Weak<UIColorStyle> _style;
};

// A footballer on the pitch or among the takers of a set piece. He glides to the place that his cell gives him; while
// he is dragged he lies directly in the builder's window, over everything.
class TeamBuilderAvatarPlayerCell : public Component, public IPoolObject {
public:
    void Describe(Description& d) override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    PrefabNames Group() const override { return PrefabNames::TeamBuilderAvatarPlayerCell; }

    void Init(PlayerPtr player, TeamBuilder& builder);
    const PlayerPtr& Player() const { return _player; }
    void SetStyle(AvatarStatusGlowColor status);
    void SetInOutStatus(PlayerCellSubstitute value);
    void SetupPerkForBuilder(FootballerRole role);

    void Lift(PointerEventData& gesture);
    void Follow(const PointerEventData& gesture);
    bool IsLifted() const { return _isLifted; }
    void CancelDrag();
    void SetSwapTarget(bool isTarget) { _isSwapTarget = isTarget; }  // Another, held over him, will take his place.
    bool IsSwapTarget() const { return _isSwapTarget; }
    void PutInto(Object& cell);
    void PopUp();            // At his place at once, growing out of nothing.
    void RemoveFromPlace();  // Back to the list; his cell tells of it.
    void Discard();

    Weak<AvatarDropCellBase> CurrentDropCell;  // None for one who comes from the list.
    int HierarchyIndex = 0;                    // His order in the stored lineup.

private:
    void UpdateLevel();
    void DoubleClick();

    Weak<CanvasGroup> _group;
    Weak<RectTransform> _figure;
    Weak<UIColorStyle> _glow, _namePlate;
    Weak<TovikUIText> _nameText;
    Weak<Image> _rarityBg;
    Weak<PlayerLevelItem> _levelItem;
    Weak<PositionItem> _positionItem;
    Weak<Object> _lightInjuryObj, _substInObj, _substOutObj, _yellowCardObj, _benchObj;
    Weak<PlayerHead> _playerHead;
    Weak<BaseShirtItem> _playerShirt;
    Weak<PerkItem> _perkItem;
    Weak<StaminaBar> _stamina;

    PlayerPtr _player;
    Weak<TeamBuilder> _builder;
    Weak<PointerEventData> _gesture;
    bool _isLifted = false, _isSwapTarget = false;
};

}  // namespace client
