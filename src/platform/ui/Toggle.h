#pragma once

#include "platform/ui/Selectable.h"

namespace platform {

class ToggleGroup;

// On or off. Setting the value by code is heard like a click, and only if it really changes.
class Toggle : public Selectable, public PointerClickHandler {
public:
    void Describe(Description& d) override;  // "isOn", "check", "group", "OnValueChanged"
    void OnEnable() override;
    void OnPointerClick(PointerEventData& data) override;

    bool IsOn() const { return _isOn; }
    void SetIsOn(bool on);
    void SetSilently(bool on);  // Nobody hears it, the others of the group stay as they are.
    ToggleGroup* Group() const { return _group.Get(); }
    void SetGroup(ToggleGroup* group);

    Event<bool> OnValueChanged;

private:
    void Press();
    void ShowCheck(bool instant);
    bool _isOn = false;
    Weak<Graphic> _check;  // Visible while it is on.
    Weak<ToggleGroup> _group;
};

// At most one of its toggles is on. A click cannot switch that one off.
// Hidden toggles stay members, so a window may choose its tab before it shows.
class ToggleGroup : public Component {
    friend class Toggle;
    void Join(Toggle& one);  // If it is on, the others go off.
    std::vector<Weak<Toggle>> Members() const { return _toggles; }
    std::vector<Weak<Toggle>> _toggles;
};

}  // namespace platform
