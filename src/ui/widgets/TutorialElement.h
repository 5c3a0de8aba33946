#pragma once

#include "base/Event.h"
#include "platform/input/PointerEvents.h"
#include "platform/ui/Graphic.h"

namespace client {

// Marks its object as something that a lesson can point at and wait for a tap on; the lesson finds it by the object's
// tag. Outside the tutorial it does nothing. It takes clicks, so put it beside the button, not on a part of one.
//
//   <use name="play" template="Button" tag="TutorialPlayBtn"><TutorialButtonElement/></use>
class TutorialElement : public Component, public PointerUpHandler, public PointerClickHandler {
public:
    void Describe(Description& d) override { d.FIELDS(_baseLayerName); }
    void Awake() override;
    void OnPointerUp(PointerEventData& data) override;
    void OnPointerClick(PointerEventData&) override {}

    Event<> OnClick;

    virtual Rect PlaceOnScreen() const = 0;  // Pixels.

private:
    std::string _baseLayerName = "UI";  // Where the object lies while no lesson waits for it.
};

class TutorialUIElement : public TutorialElement {
public:
    void Describe(Description& d) override;  // "_curGraphic": what is lit up, if not the whole object.
    void SetCurGraphic(Graphic* graphic) { _curGraphic = graphic; }
    Rect PlaceOnScreen() const override;

private:
    Weak<Graphic> _curGraphic;
};

class TutorialButtonElement : public TutorialUIElement {};

Rect RectOnScreen(const Object& object);  // Pixels, also on a canvas in the world; empty outside any.

}  // namespace client
