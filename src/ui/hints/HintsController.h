#pragma once

#include "platform/input/PointerEvents.h"
#include "ui/hints/BaseHint.h"

namespace client {

// Shows one hint at a time beside its target, within its own rectangle, which is stretched over the screen. The hint
// closes after its time, at the next press, with the back key and with the scene.
class HintsController : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_hintScreenPadding); }
    void Awake() override;

    void ShowHint(const RectTransform& target, const HintData& data);
    void CloseHint();
    void SetAutoCloseTime(float seconds);
    void OnCloseHint() { _lastHint = nullptr; }
    BaseHint* LastHint() const { return _lastHint.Get(); }

private:
    void DropHint();
    void Place(BaseHint& hint, const RectTransform& target, const HintData& data) const;

    float _hintScreenPadding = 0;
    Weak<BaseHint> _lastHint;
};

// Opens a hint when its object is clicked. Templates give the fields of the data as its own:
//   <TextHintCreator Alias="hint_talent" Replacement="3" HintLayout="Horizontal"/>
class HintCreator : public Component, public PointerClickHandler {
public:
    void Describe(Description& d) override { d("HintEnabled", HintEnabled).Optional("Target", Target); }

    bool HintEnabled = true;
    Weak<RectTransform> Target;  // None: its own.

protected:
    void Show(const HintData& data) const;
};

template <class T>
class HintCreatorOf : public HintCreator {
public:
    void Describe(Description& d) override {
        HintCreator::Describe(d);
        Data.Describe(d);
    }

    void OnPointerClick(PointerEventData&) override { Show(Data); }

    T Data;
};

}  // namespace client
