#include "app/Game.h"
#include "app/Routiner.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/shop/SponsorPacksManager.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/cards/PackRewards.h"
#include "ui/rewards/AnimationWindow.h"
#include "ui/rewards/RewardLight.h"
#include "ui/rewards/SponsorPackView.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Durations.h"

#include <pack.pb.h>

namespace client {
namespace {

// What a sponsor's pack holds, and the button that starts its timer or, for boosters, ends the wait. It closes once
// what it says is no longer true. Argument: the vamra::SponsorPack.
class SponsorPackWindow : public PopupInfoWindow, public ISponsorPackWindow {
public:
    void Describe(Description& d) override {
        PopupInfoWindow::Describe(d);
        d.FIELDS(_view, _rarLabel, _rarity, _statusLabel, _lights, _resourceRewards, _timerGO, _durationGO, _bewareGO,
                 _price, _rightClickSound);
    }

    using PopupInfoWindow::Open;
    void Open(const WindowArgs& args) override {
        PopupInfoWindow::Open(args);
        const auto* pack = FindRecord<vamra::SponsorPack>(args, 0);
        _packParameters = pack ? Game::Parameters().PacksParameters.GetSponsorPack(pack->pack_id()) : nullptr;
        if (!_packParameters) throw std::invalid_argument("Invalid arguments!");
        _sponsorPack = *pack;
        for (const auto& held : Packs().SponsorPacks())  // Back from the stack, the argument may be out of date.
            if (held->index_in_player_packs_list() == pack->index_in_player_packs_list()) _sponsorPack = *held;
        _isAnotherPackOpening = Packs().IsAnotherPackOpening(*pack);

        const Color color = SponsorColor(*pack);
        PopupHeader->SetAlias(SponsorAlias(*pack));
        _rarLabel->SetAlias(SponsorRankAlias(*pack));
        for (const auto& light : _lights) light->SetColor(color.WithAlpha(light->GetColor().a));
        _rarity->SetRarity(GetRarity(*pack));
        _view->Init(*pack);
        _resourceRewards->Init(*_packParameters, -1);
        ShowStatus();
        Game::Routiner().AddOnTimerTick(this, &SponsorPackWindow::OnTimerTick);
    }

    void Close(bool removeFromStack) override {
        Game::Routiner().RemoveOnTimerTick(this);
        OnPackBoost.Clear();
        PopupInfoWindow::Close(removeFromStack);
    }

    void OnBackReaction() override { Window::OnBackReaction(); }  // Leaving must not spend boosters.

    void RightButtonClick() override {
        if (!_packParameters) return Close(true);
        _isAnotherPackOpening = Packs().IsAnotherPackOpening(_sponsorPack);
        if (const auto price = Price())
            TryToSpendBoostersWithConfirmation(*price, Confirmation::Skip, [this](bool pays) {
                if (!pays) return;
                OnPackBoost.Raise();
                Packs().RequestPackBoost(_sponsorPack);
            });
        else if (GetPackState(_sponsorPack) == PackState::OpeningNotStarted && Packs().RequestPackOpen(_sponsorPack))
            PlaySound(_rightClickSound);
        Close(true);
    }

private:
    static SponsorPacksManager& Packs() { return Game::State().SponsorPacksManager(); }
    bool IsRunning() const { return GetPackState(_sponsorPack) == PackState::OpeningInProgress; }
    int64_t SecondsToWait() const { return IsRunning() ? GetOpenTimeLeft(_sponsorPack) : _packParameters->Timer; }

    std::optional<int64_t> Price() const {
        if (!_isAnotherPackOpening && !IsRunning()) return {};
        return GameState::GetBoostCost(static_cast<float>(SecondsToWait()));
    }

    void ShowStatus() {
        _bewareGO->SetActive(_isAnotherPackOpening);
        _timerGO->SetActive(!_isAnotherPackOpening && IsRunning());
        _durationGO->SetActive(!_isAnotherPackOpening && !IsRunning());
        _statusLabel->SetAlias(_isAnotherPackOpening ? "another_contract_sponsor"
                               : IsRunning()         ? "until_completion_time"
                                                     : "duration");
        if (!_isAnotherPackOpening) _statusLabel->Format(DurationText(SecondsToWait()));
        const auto price = Price();
        RightButtonText().SetAlias(price ? "open_now" : "open_pack");
        _price->GetObject().Parent()->SetActive(price.has_value());
        if (price) _price->Format(GetResourceIconNormal(vamra::BOOSTERS), ToStringNumber(*price));
    }

    void OnTimerTick() {
        const bool isOver = _isAnotherPackOpening ? !Packs().IsAnotherPackOpening(_sponsorPack)
                                                  : GetPackState(_sponsorPack) == PackState::OpeningComplete;
        isOver ? Close(true) : ShowStatus();
    }

    Weak<SponsorPackView> _view;
    Weak<PackRarity> _rarity;
    Weak<TovikUIText> _rarLabel, _statusLabel, _price;
    std::vector<Weak<Graphic>> _lights;
    Weak<UIResourceRewards> _resourceRewards;
    Weak<Object> _timerGO, _durationGO, _bewareGO;
    ResourceNames _rightClickSound = ResourceNames::CompleteSound;
    vamra::SponsorPack _sponsorPack;
    const tables::SponsorPack* _packParameters = nullptr;
    bool _isAnotherPackOpening = false;
};
const Registered<SponsorPackWindow> registeredSponsorWindow("SponsorPackWindow");

}  // namespace
}  // namespace client
