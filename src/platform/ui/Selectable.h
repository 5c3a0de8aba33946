#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/ui/Graphic.h"

namespace platform {

// Something to press: it knows its state from the pointer and from whether it may be used, and shows it. Usually by a
// tint of its graphic; derived classes can show it their own way in DoStateTransition.
class Selectable : public Component,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler {
public:
    enum class State { Normal, Highlighted, Pressed, Disabled };

    void Describe(Description& d) override;  // "interactable", "graphic", "normal", "highlighted" and so on, "fade"
    void OnEnable() override;
    void OnDisable() override;

    bool IsInteractable() const;  // Itself and all canvas groups above.
    bool InteractableFlag() const { return _interactable; }
    void SetInteractable(bool interactable);
    State GetState() const;
    virtual void DoStateTransition(State state, bool instant);

    void OnPointerEnter(PointerEventData& data) override;
    void OnPointerExit(PointerEventData& data) override;
    void OnPointerDown(PointerEventData& data) override;
    void OnPointerUp(PointerEventData& data) override;

    void RefreshState(bool instant);  // Shows another state, if it has one by now.

protected:
    Graphic* TargetGraphic() const { return _graphic.Get(); }

private:
    bool _interactable = true, _inside = false, _down = false;
    State _shown = State::Normal;
    Weak<Graphic> _graphic;  // Its own object's, if none is named.
    Color _colors[4] = {{1, 1, 1, 1}, {.96f, .96f, .96f, 1}, {.78f, .78f, .78f, 1}, {.78f, .78f, .78f, .5f}};
    float _fadeSeconds = .1f;
};

class Button : public Selectable, public PointerClickHandler {
public:
    void Describe(Description& d) override;  // "OnClick"
    void OnPointerClick(PointerEventData& data) override;
    void Press();  // As a click does: nothing if it can't be used now.

    Event<> OnClick;

private:
    bool _isClicking = false;  // A listener may do what presses the button again.
};

}  // namespace platform
