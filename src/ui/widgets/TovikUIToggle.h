#pragma once

#include "platform/ui/Toggle.h"

namespace client {

class UIColorStyle;
class UIToggleStyle;

// The game's toggle. A UIToggleStyle beside it shows its states. The chosen one of a group cannot be pressed again.
class TovikUIToggle : public Toggle {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void DoStateTransition(State state, bool instant) override;
    void OnPointerEnter(PointerEventData& data) override;

    bool ToggleEnabled() const { return _toggleEnabled; }
    virtual void SetToggleEnabled(bool enabled);  // Disabling switches it off.
    void UpdateState(bool instant) { DoStateTransition(GetState(), instant); }
    virtual void OnToggleChange(bool selected);

    bool OnEnterReaction = true;

private:
    bool _toggleEnabled = true;
};

// The base of tabs and menu entries: it hears the toggle of its object, unless the template names another.
class ToggleGroupItem : public Component {
public:
    void Describe(Description& d) override { d.Optional("itemToggle", _toggle); }
    void Awake() override { Toggle(); }

    TovikUIToggle& Toggle();  // Also before it wakes.
    virtual void OnToggleChange(bool) {}

private:
    Weak<TovikUIToggle> _toggle;
};

// A tab that tells its number when it is chosen.
class NumberTabButton : public ToggleGroupItem {
public:
    void Describe(Description& d) override;
    void OnToggleChange(bool selected) override;

    UIToggleStyle* ToggleStyle() const;
    UIColorStyle* LineStyle() const { return _lineStyle.Get(); }

    Event<int> OnSelected;

private:
    int _number = 0;
    Weak<UIColorStyle> _lineStyle;
};

}  // namespace client
