#include "screens/team/builder/BuilderTactics.h"

#include "base/Random.h"
#include "engine/core/Enumerations.h"
#include "model/GameRules.h"
#include "model/TutorialController.h"
#include "platform/ui/Slider.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/TovikUIToggle.h"

#include <bit>

namespace client {

namespace {
constexpr std::array GAME_STYLES{engine::GameStyle::TECH, engine::GameStyle::COMBO, engine::GameStyle::SHOOT};
constexpr std::array PASS_STYLES{engine::PassStyle::SHORT, engine::PassStyle::MID, engine::PassStyle::LONG};

void SwitchOn(const std::vector<Weak<NumberTabButton>>& toggles, const auto& styles, int value) {
    for (size_t i = 0; i < styles.size(); ++i)
        if (static_cast<int>(styles[i]) == value) toggles.at(i)->Toggle().SetIsOn(true);
}

// Beside a slider, which tells only of its value.
class PointerUpEvent : public Component, public PointerUpHandler {
public:
    void Describe(Description& d) override { d("OnUp", _onUp); }
    void OnPointerUp(PointerEventData&) override { _onUp.Raise(); }

private:
    Event<> _onUp;
};

const Components<PointerUpEvent, BuilderTactics> registeredBuilderTactics;
}  // namespace

void BuilderTactics::Describe(Description& d) {
    d.FIELDS(_generalTacticText, _generalTacticValueText, _defenseText, _attackText, _minColor, _maxColor,
             _generalTacticSlider, _pressingToggle, _shape, _gameStyleToggles, _passTacticToggles,
             &BuilderTactics::OnGeneralTacticChange, &BuilderTactics::OnGeneralTacticPointerUp,
             &BuilderTactics::OnSelectGameStyle, &BuilderTactics::OnSelectPassStyle);
}

void BuilderTactics::Init(FormationPtr formation) {
    if (_formation) _formation->OnFormationChanged.RemoveAll(this);
    _formation = std::move(formation);
    _formation->OnFormationChanged.Add(this, &BuilderTactics::ShowShape);
    const vamra::Strategy strategy = Strategy();
    _generalTacticSlider->SetSilently(static_cast<float>(strategy.general_tactic()));
    OnGeneralTacticChange(static_cast<float>(strategy.general_tactic()));
    SwitchOn(_gameStyleToggles, GAME_STYLES, strategy.play_style());
    SwitchOn(_passTacticToggles, PASS_STYLES, strategy.pass_style());
    _pressingToggle->Initialize(strategy.pressing(), [this](bool on) { OnPressingChange(on); });
}

void BuilderTactics::OnGeneralTacticChange(float value) {
    _generalTacticValue = static_cast<int>(value);
    _generalTacticValueText->SetText(Format("{0}%", _generalTacticValue));
    _generalTacticText->SetAlias(GetGeneralTacticAlias(value));
    _defenseText->SetColor(Mix(_maxColor, _minColor, value / 100));
    _attackText->SetColor(Mix(_minColor, _maxColor, value / 100));
    if (_formation) ShowShape();
}

void BuilderTactics::ShowShape() {
    const float push = static_cast<float>(_generalTacticValue) / 100;
    const auto& dots = _shape->Children();
    size_t used = 0;
    for (const auto& entry : _formation->PlayersOnField()) {
        // After the goalkeeper's, the positions' bits run line by line from left to right.
        const int bit = std::countr_zero(static_cast<unsigned>(protocol::Primary(entry.value()))) - 1;
        if (bit < 0 || used == dots.size()) continue;
        const int sharing = (entry.value() & static_cast<int>(engine::Positions::COUNT_MASK)) >> 20;
        const float among = sharing ? protocol::PlaceOn(entry.value()) - (sharing + 1) / 2.f : 0;
        const vec2 place(.12f + .3f * push + static_cast<float>(bit / 3) * (.085f + .03f * push),
                         .5f - .36f * static_cast<float>(bit % 3 - 1) - .2f * among);
        dots[used]->SetActive(true);
        dots[used++]->transform.SetAnchors(place, place);
    }
    for (; used < dots.size(); ++used) dots[used]->SetActive(false);
}

void BuilderTactics::OnGeneralTacticPointerUp() {
    Strategy().set_general_tactic(_generalTacticValue);
    OnBuilderTacticsChange.Raise();
    if (IsInTutorial()) Tutor().OnGeneralTacticChange(_generalTacticValue);
}

void BuilderTactics::OnSelectGameStyle(int style) {
    if (!_formation) return;
    Strategy().set_play_style(style);
    OnBuilderTacticsChange.Raise();
}

void BuilderTactics::OnSelectPassStyle(int style) {
    if (!_formation) return;
    Strategy().set_pass_style(style);
    OnBuilderTacticsChange.Raise();
}

void BuilderTactics::OnPressingChange(bool on) {
    Strategy().set_pressing(on);
    OnBuilderTacticsChange.Raise();
}

void BuilderTactics::Randomize() {
    Strategy().set_general_tactic(RandomInteger(25, 75));
    Strategy().set_play_style(static_cast<int>(GAME_STYLES[RandomInteger(0, GAME_STYLES.size())]));
    Strategy().set_pass_style(static_cast<int>(PASS_STYLES[RandomInteger(0, PASS_STYLES.size())]));
    Strategy().set_pressing(RandomInteger(0, 2) == 1);
    Init(_formation);
    OnBuilderTacticsChange.Raise();
}

}  // namespace client
