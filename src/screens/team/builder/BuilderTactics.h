#pragma once

#include "model/squad/Formation.h"
#include "platform/input/PointerEvents.h"

namespace platform {
class Slider;
}

namespace client {

class NumberTabButton;
class ToggleManipulator;
class TovikUIText;

// The tactics tab. Each change goes into the lineup's strategy at once, the slider's when it is let go.
class BuilderTactics : public Component {
public:
    void Describe(Description& d) override;

    void Init(FormationPtr formation);
    void Randomize();

    Event<> OnBuilderTacticsChange;

private:
    vamra::Strategy& Strategy() const { return *_formation->FormationData().mutable_strategy(); }
    void OnGeneralTacticChange(float value);
    void OnGeneralTacticPointerUp();
    void OnSelectGameStyle(int style);
    void OnSelectPassStyle(int style);
    void OnPressingChange(bool on);
    void ShowShape();

    Weak<TovikUIText> _generalTacticText, _generalTacticValueText, _defenseText, _attackText;
    Weak<Slider> _generalTacticSlider;
    std::vector<Weak<NumberTabButton>> _gameStyleToggles, _passTacticToggles;  // In the order of their values.
    Weak<ToggleManipulator> _pressingToggle;
    Weak<Object> _shape;  // Ten dots on a small pitch, which move up and back with the slider.
    Color _minColor, _maxColor;
    FormationPtr _formation;
    int _generalTacticValue = 0;
};

}  // namespace client
