#pragma once

#include "screens/team/builder/Avatar.h"

namespace client {

// A frame that marks a cell or a slot.
class FieldIndicatorObject : public Component {
public:
    void Describe(Description& d) override;
    void Update() override;

    void ShowOn(const RectTransform& target, bool suitsHim = true);
    void Hide() { GetObject().SetActive(false); }

private:
    Weak<Graphic> _indicatorImage;
    Color _indicatorWhite, _indicatorRed;
    float _pulse = 0;  // How much it fades in and out.
};

// Holds avatars in an order and decides on what is dropped on it. It knows no lineup: its owner follows its events.
// An avatar that is being dragged keeps its place here until it is dropped, but does not count.
class AvatarDropCellBase : public Component, public DropHandler, public PointerEnterHandler, public PointerExitHandler {
public:
    using Avatar = TeamBuilderAvatarPlayerCell;

    void Describe(Description& d) override { d.FIELDS(MaxPlayerCount); }
    void OnDrop(PointerEventData& data) override;
    void OnPointerEnter(PointerEventData& data) override;
    void OnPointerExit(PointerEventData&) override { HideIndicator(); }

    std::vector<Avatar*> GetAvatars() const;
    std::vector<int> PlayerIds() const;
    int AvatarsCount() const;
    virtual bool CheckAvatarLimit() const { return AvatarsCount() < MaxPlayerCount; }
    virtual bool PositionCheck(const Player& player) const { return !player.IsGoalkeeper(); }
    vec2 PlaceOf(const Avatar& avatar) const;  // In the cell's space.
    // Of what is held over the cell now: an avatar's beneath it, the first free one, or his own.
    int LandingSlot() const;

    void Add(Avatar& avatar, int index);        // Out of the cell that it was in.
    void AddStored(Avatar& avatar, int order);  // Nobody hears of it.
    bool TryToSwap(Avatar& current, Avatar& dropped);
    void ReturnAvatarToCell(Avatar& avatar);
    void HandleAvatarRemove(Avatar& avatar);
    void RemoveAvatar(int playerId);
    void Clear();  // Nor of this.

    virtual void ShowIndicator(const Player& player) = 0;
    void HideIndicator();

    Event<Avatar&> OnAdd, OnRemove;
    Event<> OnSwap;
    Event<const Player&> OnDropProblem;
    std::function<bool(Avatar& dragged, const Avatar* target)> additionalCheck;
    int MaxPlayerCount = 1;
    Weak<FieldIndicatorObject> Indicator;

protected:
    virtual vec2 PlaceAt(int index, int count) const = 0;
    virtual int SlotAt(vec2 /*screenPosition*/) const { return AvatarsCount(); }
    virtual void ProcessPlayerData(Avatar& avatar) const = 0;
    virtual void CheckDropProblem(const Player&) {}
    virtual void CallEventForSound() const = 0;

private:
    void Take(Avatar& avatar);

    std::vector<Weak<Avatar>> _avatars;
};

// One position of the pitch; the central ones hold up to three side by side.
class AvatarDropCellField : public AvatarDropCellBase {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void Update() override;

    bool PositionCheck(const Player& player) const override;
    bool IsGoodPosition(const Player& player) const { return player.IsNaturalOn(static_cast<int>(CellPosition)); }
    void ShowIndicator(const Player& player) override;
    void SetOpenFor(const Player* dragged);  // Shows whether he may be dropped here.

    engine::Positions CellPosition = engine::Positions::UNDEFINED;

private:
    vec2 PlaceAt(int index, int count) const override;
    int SlotAt(vec2 screenPosition) const override;
    void ProcessPlayerData(Avatar& avatar) const override;
    void CheckDropProblem(const Player& player) override;
    void CallEventForSound() const override;

    Weak<CanvasGroup> _spot;  // Names the position while nobody stands there.
    Weak<TovikUIText> _code;
    Weak<Object> _room;
};

// The takers of one set piece, the first choice first.
class AvatarDropCellRoles : public AvatarDropCellBase {
public:
    void Describe(Description& d) override;
    // A full list takes no drop, not even of its own: he keeps his place.
    bool CheckAvatarLimit() const override { return std::ssize(PlayerIds()) < MaxPlayerCount; }
    void ShowIndicator(const Player& player) override;

private:
    vec2 PlaceAt(int index, int count) const override;
    void ProcessPlayerData(Avatar& avatar) const override;
    void CallEventForSound() const override;

    std::vector<Weak<RectTransform>> _roleCells;
};

}  // namespace client
