#include "screens/competitions/league/UISponsorPack.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/SponsorPacks.h"
#include "model/Tutorial.h"
#include "platform/animation/Animator.h"
#include "platform/ui/Slider.h"
#include "tables/Parameters.h"
#include "ui/rewards/SponsorPackView.h"
#include "ui/styles/StateStyles.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
constexpr const char* BTN_OPEN_STATE_TRIGGER = "OpenState";
const Registered<UISponsorPack> registeredUISponsorPack("UISponsorPack");
}  // namespace

void UISponsorPack::Describe(Description& d) {
    d.FIELDS(_packName, _leagueName, _status, _signButtonText, _skipPrice, _leftTime, _leagueStyle, _rarityBg,
             _packImage, _skip, _freeSkip, _progress, _sign, _packRarity, _btnStyle, _btnOpenStyle, _btnSignStyle,
             _btnAnimator, &UISponsorPack::SignOnClick, &UISponsorPack::SkipOnClick, &UISponsorPack::InfoOnClick);
}

void UISponsorPack::OnDisable() { Game::Routiner().RemoveOnTimerTick(this); }

void UISponsorPack::Init(PackPtr pack) {
    _pack = std::move(pack);
    _leagueName->SetAlias("league_" + ToText(_pack->league_id()));
    _leagueStyle->UpdateStyle(_pack->league_id());
    _packName->SetAlias(SponsorAlias(*_pack));
    _packRarity->SetRarity(GetRarity(*_pack));
    _rarityBg->UpdateStyle(GetRarity(*_pack));
    _packImage->Init(*_pack);

    const PackState state = GetPackState(*_pack);
    InOpen = state == PackState::OpeningInProgress;
    _sign->GetObject().SetActive(!InOpen);
    _skip->SetActive(InOpen);
    _leftTime->GetObject().SetActive(InOpen);
    _progress->GetObject().SetActive(InOpen);
    _btnAnimator->SetBool(BTN_OPEN_STATE_TRIGGER, state == PackState::OpeningComplete && IsTutorialComplete());
    Game::Routiner().RemoveOnTimerTick(this);

    if (InOpen) {
        _status->SetAlias("active");
        Game::Routiner().AddOnTimerTick(this, &UISponsorPack::OnTimerTick);
        OnTimerTick();
    } else if (state == PackState::OpeningNotStarted) {
        _status->SetAlias("duration");
        _status->Format(DurationText(Duration()));
        ShowButton("sign", _btnSignStyle);
    } else {
        _status->SetAlias("finished");
        ShowButton("open", _btnOpenStyle);
    }
}

void UISponsorPack::ShowButton(const char* alias, const ButtonStyle* style) {
    _signButtonText->SetAlias(alias);
    _btnStyle->UpdateStyle(style);
}

void UISponsorPack::OnTimerTick() {
    if (GetPackState(*_pack) != PackState::OpeningInProgress) return Init(_pack);
    const int64_t left = GetOpenTimeLeft(*_pack);
    _leftTime->SetText(DurationText(left));
    _progress->SetValue(1 - static_cast<float>(left) / static_cast<float>(std::max<int64_t>(Duration(), 1)));
    FormatSkipButton();
}

void UISponsorPack::FormatSkipButton() {
    _freeSkip->SetActive(!IsTutorialComplete());
    _skipPrice->GetObject().SetActive(IsTutorialComplete());
    _skipPrice->Format("resources/Boosters", ToStringNumber(SkipPrice()));
}

int64_t UISponsorPack::Duration() const {
    const tables::SponsorPack* row = Game::Parameters().PacksParameters.GetSponsorPack(_pack->pack_id());
    return row ? row->Timer : 0;
}

int64_t UISponsorPack::SkipPrice() const {
    return GameState::GetBoostCost(static_cast<float>(GetOpenTimeLeft(*_pack)));
}

void UISponsorPack::SignOnClick() {
    (IsOpeningInProgress(*_pack) ? OnSponsorPackCollectClick : OnSponsorPackOpenClick).Raise(*this);
}

void UISponsorPack::SkipOnClick() { OnSponsorPackBoostSkipClick.Raise(*this, SkipPrice()); }

void UISponsorPack::InfoOnClick() {
    if (GetPackState(*_pack) == PackState::OpeningComplete) return OnSponsorPackCollectClick.Raise(*this);
    const auto window = Game::WindowsManager().OpenWindow<ISponsorPackWindow>(PrefabNames::SponsorPackWindow, _pack);
    if (window) window->OnPackBoost.Do(this, [this] { OnSponsorPackBoostSkip.Raise(_pack); });
}

}  // namespace client
