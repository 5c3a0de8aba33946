#include "app/Game.h"
#include "app/assets/Styles.h"
#include "app/text/Localization.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/Search.h"
#include "screens/team/classes/MCPanel.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/hints/TextHint.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/Popups.h"

namespace client {
namespace {

// One position on the window's pitch.
class PositionEmblem : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(Position, _chosen, _button, _disc, _label, _check, _lock, _hintCreator, &PositionEmblem::OnClick);
    }

    void Init(bool enabled, engine::Positions primaryPos, const BuildingStep& step) {
        const std::string name = base::ToText(Position);
        const bool isMain = Position == primaryPos;
        _label->SetAlias("position_" + name);
        _label->GetObject().SetActive(!isMain);
        _check->SetActive(isMain);
        _lock->SetActive(!enabled);
        _disc->SetColor(GameColorPalette::GetColor(isMain ? "text" : enabled ? name : "faint").value_or(Color{}));
        _button->SetEnabled(enabled && !isMain);
        _hintCreator->HintEnabled = !enabled;
        _hintCreator->Data.Replacement = {Localization::Get("hint_" + name).String, step.name, step.level};
    }

    void SetChosen(bool chosen) { _chosen->SetActive(chosen); }

    engine::Positions Position{};
    Event<engine::Positions> OnChosen;

private:
    void OnClick() { OnChosen.Raise(Position); }

    Weak<Object> _chosen, _check, _lock;
    Weak<Button> _button;
    Weak<Image> _disc;
    Weak<TovikUIText> _label;
    Weak<TextHintCreator> _hintCreator;
};

// After a position master class: the second positions that are open to him, and those of the next building level.
// Argument: the PlayerPtr.
class ChoosePositionWindow : public PopupDialogWindow {
public:
    void Describe(Description& d) override {
        PopupDialogWindow::Describe(d);
        d.FIELDS(_currentPosition, _secondPosition, _chosenName, _choosePositionSound);
    }

    void Awake() override {
        PopupDialogWindow::Awake();
        for (PositionEmblem* emblem : GetAllInChildren<PositionEmblem>(GetObject(), Inactive::INCLUDED)) {
            _positionEmblems.emplace_back(emblem);
            emblem->OnChosen.Add(this, &ChoosePositionWindow::PositionEmblemOnChosen);
        }
    }

    using PopupDialogWindow::Open;
    void Open(const WindowArgs& args) override {
        PopupDialogWindow::Open(args);
        _player = args.Get<PlayerPtr>(0);
        const tables::PlayersProgress& progress = Game::Parameters().PlayersProgress;
        const int step = Game::State().BuildingsManager().GetBuildingCurrentBonusValue(vamra::COMBINATION_STEP);
        const auto& open = progress.GetPossibleCombinations(_player->Kicker().position(), step);
        const auto& next = progress.GetPossibleCombinations(_player->Kicker().position(), step + 1);
        const BuildingStep needed = NextStepOf(vamra::COMBINATION_STEP);
        for (const auto& emblem : _positionEmblems) {
            const auto position = static_cast<vamra::Position>(emblem->Position);
            const bool enabled = emblem->Position == _player->Position() || std::ranges::count(open, position);
            emblem->GetObject().SetActive(enabled || std::ranges::count(next, position));
            emblem->Init(enabled, _player->Position(), needed);
        }
        _currentPosition->SetPosition(_player->Position());
        RightButton().SetButtonEnabled(!open.empty());
        if (!open.empty()) Choose(static_cast<engine::Positions>(open.front()));
    }

    void ReOpen(const WindowArgs& args) override { Open(args); }

    void RightButtonClick() override {
        if (!PlayerUtils::CompleteTrainingCheck(*_player)) return;
        RightButton().SetButtonEnabled(false);
        Game::State().Team().CompleteMasterClassPlayer(*_player, {engine::Perk::NONE, 0},
                                                       static_cast<vamra::Position>(_secondPosition->Position()));
        PlaySound(ResourceNames::CompleteSound, &GetObject());
        PopupDialogWindow::RightButtonClick();
    }

private:
    void PositionEmblemOnChosen(engine::Positions position) {
        if (position == _secondPosition->Position()) return;
        PlaySound(_choosePositionSound, &GetObject());
        Choose(position);
    }

    void Choose(engine::Positions position) {
        _secondPosition->SetPosition(position);
        _chosenName->SetAlias("hint_" + base::ToText(position));
        for (const auto& emblem : _positionEmblems) emblem->SetChosen(emblem->Position == position);
    }

    std::vector<Weak<PositionEmblem>> _positionEmblems;
    Weak<PositionItem> _currentPosition, _secondPosition;
    Weak<TovikUIText> _chosenName;
    ResourceNames _choosePositionSound = ResourceNames::TapCountrySound;
    PlayerPtr _player;
};

const Components<PositionEmblem, ChoosePositionWindow> registeredChoosePosition;

}  // namespace
}  // namespace client
