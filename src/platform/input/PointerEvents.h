#pragma once

#include "platform/input/Input.h"
#include "platform/scene/Object.h"

#include <vector>

namespace platform {

class InputModule;

// Something under the pointer.
struct PointerHit {
    Weak<Object> object;
    vec3 worldPosition{0};
    float distance = 0;    // From the camera; 0 for what is laid over the screen.
    int sortingOrder = 0;  // The canvas's; lower: further back.
    size_t drawOrder = 0;  // Among all canvases, then
    size_t item = 0;       // within its canvas.
};

// One button's gesture from press to release. The same record serves all gestures of that button, so whoever remembers
// one (as a Weak) reads the present state from it.
class PointerEventData : public Target {
public:
    PointerButton button = PointerButton::LEFT;
    vec2 position{0}, pressPosition{0}, delta{0}, scrollDelta{0};  // Pixels; `delta` is this frame's.
    bool dragging = false, used = false;
    bool usesThreshold = true;  // Cleared during OnInitializePotentialDrag: the drag begins with the first movement.
    bool eligibleForClick = false;
    int clickCount = 0;  // 2 for the second click in short succession on the same object.
    double clickTime = 0;
    Weak<Object> pressed;  // Will get the click.
    Weak<Object> lastPressed;
    Weak<Object> dragged;          // Clear it to end the gesture.
    std::vector<PointerHit> hits;  // Front first.

    Object* Hit() const { return hits.empty() ? nullptr : hits[0].object.Get(); }
    // The pointer in the world: on the plane of what was hit, else in pixels like everything on the screen.
    vec3 WorldPosition() const { return hits.empty() ? vec3(position, 0) : hits[0].worldPosition; }
};

// What a component can react to. An event goes to the nearest object at or above the hit that has a handler for it, and
// there to all enabled handlers in component order.
struct PointerEnterHandler {
    virtual void OnPointerEnter(PointerEventData& data) = 0;
};
struct PointerExitHandler {
    virtual void OnPointerExit(PointerEventData& data) = 0;
};
struct PointerDownHandler {
    virtual void OnPointerDown(PointerEventData& data) = 0;
};
struct PointerUpHandler {
    virtual void OnPointerUp(PointerEventData& data) = 0;
};
struct PointerClickHandler {
    virtual void OnPointerClick(PointerEventData& data) = 0;
};
struct PotentialDragHandler {
    virtual void OnInitializePotentialDrag(PointerEventData& data) = 0;
};
struct BeginDragHandler {
    virtual void OnBeginDrag(PointerEventData& data) = 0;
};
struct DragHandler {
    virtual void OnDrag(PointerEventData& data) = 0;
};
struct EndDragHandler {
    virtual void OnEndDrag(PointerEventData& data) = 0;
};
struct DropHandler {
    virtual void OnDrop(PointerEventData& data) = 0;
};
struct ScrollHandler {
    virtual void OnScroll(PointerEventData& data) = 0;
};

// For the selected object: the one that gets what is typed.
struct SelectEventData {};
struct SelectHandler {
    virtual void OnSelect(SelectEventData& data) = 0;
};
struct DeselectHandler {
    virtual void OnDeselect(SelectEventData& data) = 0;
};
struct UpdateSelectedHandler {
    virtual void OnUpdateSelected(SelectEventData& data) = 0;
};

// Execute(object, &DragHandler::OnDrag, data): also for those who pass an event on to somebody else.
// false: the object has no handler for it.
template <class Handler, class Data>
bool Execute(Object& object, void (Handler::*method)(Data&), Data& data) {
    bool any = false;
    for (size_t i = 0; i < object.Components().size(); ++i) {  // Handlers may add components.
        Component& c = *object.Components()[i];
        auto* handler = c.IsEnabled() ? dynamic_cast<Handler*>(&c) : nullptr;
        if (!handler) continue;
        any = true;
        try {
            (handler->*method)(data);
        } catch (...) { LogException("pointer event"); }
    }
    return any;
}
// The nearest at or above, or nullptr.
template <class Handler>
Object* FindHandler(Object* from) {
    for (; from; from = from->Parent())
        for (const auto& c : from->Components())
            if (c->IsEnabled() && dynamic_cast<Handler*>(c.get())) return from;
    return nullptr;
}
template <class Handler, class Data>
Object* ExecuteUpwards(Object* from, void (Handler::*method)(Data&), Data& data) {
    Object* receiver = FindHandler<Handler>(from);
    if (receiver) Execute(*receiver, method, data);
    return receiver;
}

// Finds what the pointer is over.
class Raycaster : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
    // Appends its hits; it may also take away what others found before.
    virtual void Raycast(const PointerEventData& data, std::vector<PointerHit>& hits) = 0;
};

// Lets the canvas of its object take hits.
class GraphicRaycaster : public Raycaster {
public:
    void Raycast(const PointerEventData& data, std::vector<PointerHit>& hits) override;
};

// Who is selected and who can be hit: `world.Shared<EventSystem>()`.
class EventSystem {
public:
    explicit EventSystem(World& world);

    Object* Selected() const { return _selected.Get(); }
    void Select(Object* object);  // nullptr: nobody.

    // All that lies under a position, front first.
    void Raycast(PointerEventData& data) const;

private:
    friend class InputModule;
    friend class Raycaster;
    Weak<InputModule> _module;
    Weak<Object> _selected;
    std::vector<Raycaster*> _raycasters;
};

// Turns what the pointer does into events, once a frame. A scene has one.
class InputModule : public Component {
public:
    void OnEnable() override;

    // Derived classes may leave steps out or add their own.
    virtual void Process();

protected:
    enum class Drags { ALLOWED, IGNORED };
    void ProcessSelected();
    bool RefreshPointer();  // false: nothing was pressed, released, moved or scrolled in this frame.
    void ProcessButton(PointerButton button, Drags drags = Drags::ALLOWED);
    void ProcessWheel();
    virtual void Press(PointerEventData& data);  // All but the start of a drag, which every press may become.
    PointerEventData& Data(PointerButton button) { return _data[static_cast<int>(button)]; }

private:
    void Release(PointerEventData& data);
    void Hover(PointerEventData& data);
    void Drag(PointerEventData& data);

    PointerEventData _data[POINTER_BUTTONS];
    std::vector<Weak<Object>> _hovered;  // From the hit upwards.
};

}  // namespace platform
