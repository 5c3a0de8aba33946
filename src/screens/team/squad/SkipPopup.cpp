#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/base/BuildingsManager.h"
#include "ui/SharedFlows.h"
#include "ui/buildings/BuildingsUtils.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"

namespace client {
namespace {

// Ends a wait at once: a construction for boosters (argument: the Building*), or an injury (the PlayerPtr). It closes
// when the wait is over. Without an argument its caller fills it.
class SkipPopup : public PopupDialogWindow, public ISkipPopup {
public:
    void Describe(Description& d) override {
        PopupDialogWindow::Describe(d);
        d("TimerLbl", _timerLbl)("TimerLblStyle", _timerLblStyle)("_subject", _subject);
    }

    TovikUIText& TimerLbl() const override { return *_timerLbl; }

    void Open() override { Open({}); }

    void Open(const WindowArgs& args) override {
        PopupDialogWindow::Open(args);
        const auto* building = args.Find<const Building*>(0);
        const auto* player = args.Find<PlayerPtr>(0);
        _buildingId = building && *building ? std::optional((*building)->Id()) : std::nullopt;
        _player = player ? *player : nullptr;
        _timerLblStyle->SetCurStyleName("Light");
        _subject->GetObject().SetActive(_buildingId.has_value());
        if (!_buildingId && !_player) return;
        LeftButtonText().SetAlias("wait_button");
        _buildingId ? InitForBuilding() : InitForPlayer();
        ShowWait();
        if (TimeLeft() > 0) Game::Routiner().AddOnTimerTick(this, &SkipPopup::OnTimerTick);
    }

    void Close(bool removeFromStack) override {
        Game::Routiner().RemoveOnTimerTick(this);
        PopupDialogWindow::Close(removeFromStack);
    }

    void RightButtonClick() override {
        if (!_buildingId && !_player) return PopupDialogWindow::RightButtonClick();
        if (!(_player ? PlayerUtils::TryHealPlayer(PlayerPtr(_player)) : TryFinishConstruction())) return;
        PlaySound(ResourceNames::CompleteSound, &GetObject());
        Close(true);
    }

private:
    const Building* Construction() const {
        return _buildingId ? Game::State().BuildingsManager().GetBuildingByID(*_buildingId) : nullptr;
    }

    const ComplexPart* RunningPart() const {
        if (const auto* complex = dynamic_cast<const Complex*>(Construction()))
            for (const auto& part : complex->ComplexParts())
                if (part->BuildTimeLeft() > 0) return part.get();
        return nullptr;
    }

    int64_t TimeLeft() const {
        if (const ComplexPart* part = RunningPart()) return part->BuildTimeLeft();
        if (const Building* building = Construction()) return building->BuildTimeLeft();
        return _player && _player->IsInjured() ? static_cast<int64_t>(_player->InjuryTime()) : -1;
    }

    bool TryFinishConstruction() const {
        const ComplexPart* part = RunningPart();
        return part ? BuildingsUtils::TryComplexPartBoost(*part)
                    : BuildingsUtils::TryBoostBuildingUpgrade(*Construction());
    }

    void InitForBuilding() {
        SetHeaderImg(Game::AssetsManager().GetSprite(ResourceNames::QuestImages, "build.png"));
        PopupHeader->SetAlias("builders_busy");
        UiText().SetAlias("builder_busy_desc");
        _subject->SetAlias(Construction()->Name());
    }

    void InitForPlayer() {
        const bool heavy = _player->Injury() == vamra::HEAVY;
        SetHeaderImg(
            Game::AssetsManager().GetSprite(heavy ? ResourceNames::IconTraumaHard : ResourceNames::IconTraumaLight));
        PopupHeader->SetAlias(heavy ? "hard_injury_text" : "light_injury_text");
        _timerLblStyle->SetCurStyleName(heavy ? "Heavy" : "Light");
    }

    void OnTimerTick() { TimeLeft() > 0 ? ShowWait() : Close(true); }

    void ShowWait() {
        const int64_t seconds = std::max<int64_t>(TimeLeft(), 0);
        ShowTime(*_timerLbl, seconds, true);
        if (_buildingId)
            return ShowPrice("finish_with_currency", vamra::BOOSTERS,
                             GameState::GetBoostCost(static_cast<float>(seconds)));
        if (_player->IsMedkitsHealAvailable()) {
            UiText().SetAlias(_player->Injury() == vamra::HEAVY ? "hard_injury_info" : "light_injury_info");
            UiText().Format(Literal(_player->FullName()));
            return ShowPrice("heal_price", vamra::MEDKIT, _player->MedkitsForHeal());
        }
        UiText().SetAlias("medkits_for_healing_info");
        UiText().Format(Literal(_player->FullName()), GetResourceIconBig(vamra::MEDKIT), _player->MedkitsForHeal());
        ShowPrice("additional_price", vamra::BOOSTERS, _player->BoostersForHeal());
    }

    void ShowPrice(const char* key, vamra::ResourceType type, int64_t price) {
        RightButtonText().SetAlias(key);
        RightButtonText().Format(GetResourceIconBig(type), ToStringNumber(price));
    }

    Weak<TovikUIText> _timerLbl, _subject;
    Weak<UIColorStyle> _timerLblStyle;
    std::optional<int> _buildingId;
    PlayerPtr _player;
};

const Registered<SkipPopup> registeredSkipPopup("SkipPopup");

}  // namespace
}  // namespace client
