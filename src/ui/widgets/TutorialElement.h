#pragma once

#include "base/Event.h"
#include "platform/input/PointerEvents.h"
#include "platform/ui/Graphic.h"

namespace client {

// Marks its object as something that a lesson can point at and wait for a tap on; the lesson finds it by the object's
// tag. Outside the tutorial it does nothing. It takes clicks, so put it beside the button, not on a part of one.
//
//   <use name="play" template="Button" tag="TutorialPlayBtn"><TutorialButtonElement/></use>
class TutorialElement : public Component, public PointerClickHandler {
public:
    void Describe(Description& d) override { d("_baseLayerName", _baseLayerName); }
    void Awake() override;
    void OnPointerClick(PointerEventData& data) override;

    Event<> OnClick;

    virtual Object& TargetObject() { return GetObject(); }
    virtual vec2 PositionInCanvas() = 0;
    virtual void SetHoleMaterial() = 0;     // It shows through the dimmed screen,
    virtual void SetDefaultMaterial() = 0;  // and no longer.
    void SetBaseLayerName(std::string name) { _baseLayerName = std::move(name); }

protected:
    void MoveToLayer(std::string_view name);
    std::string _baseLayerName = "UI";  // Where the object lies while no lesson waits for it.
};

class TutorialUIElement : public TutorialElement {
public:
    void Describe(Description& d) override;  // "_curGraphic"; without it the object's own.
    void Awake() override { MoveToLayer(_baseLayerName); }

    Graphic* CurGraphic();
    void SetCurGraphic(Graphic* graphic) { _curGraphic = graphic; }

    Object& TargetObject() override;
    vec2 PositionInCanvas() override { return vec2(Transform().Position()); }
    void SetHoleMaterial() override;
    void SetDefaultMaterial() override;

private:
    Weak<Graphic> _curGraphic;
};

class TutorialButtonElement : public TutorialUIElement {
public:
    void SetHoleMaterial() override;
    void OnPointerClick(PointerEventData& data) override;
};

}  // namespace client
