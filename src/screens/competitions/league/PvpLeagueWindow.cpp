#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "app/text/Localization.h"
#include "match/Match.h"
#include "model/GameState.h"
#include "model/SponsorPacks.h"
#include "model/Tutorial.h"
#include "model/competitions/LeagueManager.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/Top100Manager.h"
#include "model/shop/SponsorPacksManager.h"
#include "platform/ui/Slider.h"
#include "screens/competitions/league/UISponsorPack.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/cards/RewardBox.h"
#include "ui/cups/Cup3D.h"
#include "ui/rewards/RewardQueue.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// The home of the ladder: where the club stands, the way to its next match, and what sponsors have offered.
class PvpLeagueWindow : public Window {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void OnActivateWindow() override;
    void Close(bool removeFromStack) override;

private:
    static LeagueManager& League() { return Game::State().LeagueManager(); }
    static SponsorPacksManager& Sponsors() { return Game::State().SponsorPacksManager(); }
    void StopListening();

    void SetupElo();
    void UpdateSeasonStatus();
    void OnTimerTick();
    void PvpSeasonFinish();

    void PlayOnClick();
    void OnBotsFound(const std::shared_ptr<vamra::PvpBotsResponse>& bots);
    void RewardCollected(const vamra::PvpSeasonReward& reward);
    void RewardInfoClick();
    void OnRatingUpdated();
    void Top100Click() { Game::WindowsManager().OpenWindow(PrefabNames::Top100Window); }
    void LeagueInfoOnClick() { Game::WindowsManager().OpenWindow(PrefabNames::PvpLeagueInfoWindow); }

    void FillSponsorPacks();
    void OnSponsorPackOpenClick(UISponsorPack& slot);
    void OnSponsorPackCollectClick(UISponsorPack& slot);
    void OnSponsorPackBoostSkipClick(UISponsorPack& slot, int64_t boosters);
    void OnSponsorPackBoostSkip(const UISponsorPack::PackPtr& pack) { Await(pack); }
    void Await(UISponsorPack::PackPtr pack);
    void OnSponsorPackCollect(const vamra::SponsorPackCollectResult& result);

    Weak<TovikUIText> _leagueInfoText1, _leagueInfoText2, _pointsSeasonInProgress, _pointsSeasonEnd, _nextLeague;
    Weak<TovikUIText> _seasonTimer1, _seasonTimer2, _seasonPlace, _playBtnText, _ratingText;
    Weak<Object> _seasonEnd, _seasonInProgressObjects, _seasonEndObjects;
    Weak<RewardBox> _seasonRewardBox;
    Weak<Slider> _wayUp;
    Weak<TovikUIButton> _ratingBtn;
    Weak<UIColorStyle> _styleLayoutUp, _styleLayoutDown;
    std::vector<Weak<UIColorStyle>> _leagueStyles;
    std::vector<Weak<UISponsorPack>> _uiSponsorPacks;
    std::vector<Weak<Object>> _emptyPacks;
    ResourceNames _openPackSound = ResourceNames::NoSound, _boostPackSound = ResourceNames::NoSound,
                  _collectPackSound = ResourceNames::NoSound;
    UISponsorPack::PackPtr _sponsorPackToCollect;  // From its request until the answer.
    Weak<Cup3D> _cup3D;
};
const Registered<PvpLeagueWindow> registeredPvpLeagueWindow("PvpLeagueWindow");

void PvpLeagueWindow::Describe(Description& d) {
    Window::Describe(d);
    d.FIELDS(_leagueInfoText1, _leagueInfoText2, _nextLeague, _pointsSeasonInProgress, _pointsSeasonEnd, _wayUp,
             _seasonTimer1, _seasonTimer2, _seasonPlace, _seasonEnd, _seasonInProgressObjects, _seasonEndObjects,
             _seasonRewardBox, _playBtnText, _ratingBtn, _ratingText, _leagueStyles, _cup3D, _styleLayoutUp,
             _styleLayoutDown, _uiSponsorPacks, _emptyPacks, _openPackSound, _boostPackSound, _collectPackSound,
             &PvpLeagueWindow::PlayOnClick, &PvpLeagueWindow::RewardInfoClick, &PvpLeagueWindow::Top100Click,
             &PvpLeagueWindow::LeagueInfoOnClick);
}

void PvpLeagueWindow::Awake() {
    for (const auto& slot : _uiSponsorPacks) {
        slot->OnSponsorPackOpenClick.Add(this, &PvpLeagueWindow::OnSponsorPackOpenClick);
        slot->OnSponsorPackCollectClick.Add(this, &PvpLeagueWindow::OnSponsorPackCollectClick);
        slot->OnSponsorPackBoostSkipClick.Add(this, &PvpLeagueWindow::OnSponsorPackBoostSkipClick);
        slot->OnSponsorPackBoostSkip.Add(this, &PvpLeagueWindow::OnSponsorPackBoostSkip);
    }
}

void PvpLeagueWindow::OnActivateWindow() {
    if (!Game::Inited()) return;
    const int league = League().CurrentLeague();
    for (const auto& title : {_leagueInfoText1, _leagueInfoText2}) title->SetAlias("upper_league_" + ToText(league));
    for (const auto& style : _leagueStyles) style->UpdateStyle(league);
    _cup3D->SetPvPLeagueCup(league);
    StopListening();
    PvpSeasonFinish();
    FillSponsorPacks();
    Sponsors().OnSponsorPacksUpdate.Add(this, &PvpLeagueWindow::FillSponsorPacks);
    Game::ServerEventSystem().Add(ServerCmd::PvpSeasonFinishEvent, this, &PvpLeagueWindow::PvpSeasonFinish);
}

void PvpLeagueWindow::Close(bool removeFromStack) {
    StopListening();
    Window::Close(removeFromStack);
}

// Answers to its own requests are still heard: each ends a wait, or shows what was won.
void PvpLeagueWindow::StopListening() {
    Sponsors().OnSponsorPacksUpdate.RemoveAll(this);
    Game::ServerEventSystem().Remove(ServerCmd::PvpSeasonFinishEvent, this, &PvpLeagueWindow::PvpSeasonFinish);
    Game::Routiner().RemoveOnTimerTick(this);
}

void PvpLeagueWindow::PvpSeasonFinish() {
    SetupElo();
    UpdateSeasonStatus();
}

void PvpLeagueWindow::SetupElo() {
    const int elo = League().CurrentElo();
    const tables::League* next = League().NextLeagueParam();
    std::string points = "<color=orange>" + std::to_string(elo) + "</color>";
    if (next) points += " / " + std::to_string(next->MinPoints);
    _pointsSeasonInProgress->SetText(points);
    _pointsSeasonEnd->SetText(points);

    const tables::League* own = Game::Parameters().LeaguesParameters.GetLeagueParam(League().CurrentLeague());
    _wayUp->SetRange(own && next ? static_cast<float>(own->MinPoints) : 0,
                     static_cast<float>(next ? next->MinPoints : elo));
    _wayUp->SetValue(static_cast<float>(elo));
    _nextLeague->SetAlias(next ? "league_next" : "league_highest");
    if (next) _nextLeague->Format(Localization::Get(next->Name).String);

    const bool isRanked = elo > Game::Parameters().SeasonsParams.MinElo;
    _styleLayoutUp->UpdateStyle(isRanked ? 0 : 2);
    _styleLayoutDown->UpdateStyle(isRanked ? 1 : 3);
}

void PvpLeagueWindow::UpdateSeasonStatus() {
    const bool rewardWaits = League().SeasonRewardWaiting();
    Game::Routiner().RemoveOnTimerTick(this);
    _seasonEnd->SetActive(rewardWaits);
    _seasonEndObjects->SetActive(rewardWaits);
    _seasonInProgressObjects->SetActive(!rewardWaits);
    _seasonTimer1->GetObject().SetActive(!rewardWaits);
    _seasonTimer2->GetObject().SetActive(!rewardWaits);
    _playBtnText->SetAlias(rewardWaits ? "get_reward" : "play");
    if (rewardWaits) {
        const int64_t place = League().RatingPositionInSeason();
        const auto* rewards = Game::Parameters().SeasonsParams.Prize.GetRewardsByPlace(place);
        _seasonPlace->Format(place);
        _seasonRewardBox->Init(rewards ? *rewards : std::vector<tables::ResourcesParameter>(), RewardBox::Packs::Shown);
    } else {
        _seasonTimer1->SetAlias("league_season_end_timer_1");
        _seasonTimer2->SetAlias("league_season_end_timer_2");
        Game::Routiner().AddOnTimerTick(this, &PvpLeagueWindow::OnTimerTick);
        OnTimerTick();
    }
    _ratingBtn->SetButtonEnabled(League().IsInActiveSeason());
    _ratingText->SetAlias(League().IsInActiveSeason() ? "need_sponsor" : "not_in_active_season");
}

void PvpLeagueWindow::OnTimerTick() {
    if (const int64_t left = League().SeasonTimeLeft(); left > 0) return _seasonTimer2->Format(DurationText(left));
    _seasonTimer1->SetAlias("league_wait_reward");
    _seasonTimer2->GetObject().SetActive(false);
    Game::Routiner().RemoveOnTimerTick(this);
}

void PvpLeagueWindow::PlayOnClick() {
    if (!IsTutorialComplete()) return;
    if (Game::State().PvPTournamentManager().IsInTheRunning()) {
        WindowsManager::OpenPopup("playing_pvp_tournament_right_now");
        return;
    }
    if (League().SeasonRewardWaiting()) {
        Game::ServerEventSystem().Add(ServerCmd::CollectSeasonReward, this, &PvpLeagueWindow::RewardCollected);
        return League().OnCollectSeasonReward();
    }
    if (Game::Preloader) Game::Preloader->Show();
    Game::ServerEventSystem().Add(ServerCmd::PvpLeagueFindBot, this, &PvpLeagueWindow::OnBotsFound);
    Game::Match().FindBots();
}

void PvpLeagueWindow::OnBotsFound(const std::shared_ptr<vamra::PvpBotsResponse>& bots) {
    if (Game::Preloader) Game::Preloader->Hide();
    Game::ServerEventSystem().Remove(ServerCmd::PvpLeagueFindBot, this, &PvpLeagueWindow::OnBotsFound);
    if (IsActive()) Game::WindowsManager().OpenWindow(PrefabNames::ChooseOpponentWindow, bots);
}

void PvpLeagueWindow::RewardCollected(const vamra::PvpSeasonReward& reward) {
    Game::ServerEventSystem().Remove(ServerCmd::CollectSeasonReward, this, &PvpLeagueWindow::RewardCollected);
    if (IsActive()) UpdateSeasonStatus();
    ShowResourceAndPacksRewardsQueue(reward.resources(), reward.packs());
}

void PvpLeagueWindow::RewardInfoClick() {
    Top100Manager& boards = Game::State().Top100Manager();
    if (!League().IsInActiveSeason() || boards.GetGlobalByElo().TimeToUpdate() > 0) {
        Game::WindowsManager().OpenWindow(PrefabNames::SeasonRewardPopup);
        return;
    }
    if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur, "waiting_raiting_update");
    Game::ServerEventSystem().Add(ServerCmd::PlayerLeaderboard, this, &PvpLeagueWindow::OnRatingUpdated);
    boards.UpdateLeaderBoards();
}

void PvpLeagueWindow::OnRatingUpdated() {
    if (Game::Preloader) Game::Preloader->Hide();
    Game::ServerEventSystem().Remove(ServerCmd::PlayerLeaderboard, this, &PvpLeagueWindow::OnRatingUpdated);
    if (IsActive()) Game::WindowsManager().OpenWindow(PrefabNames::SeasonRewardPopup);
}

void PvpLeagueWindow::FillSponsorPacks() {
    const SponsorPacksManager::Packs& packs = Sponsors().SponsorPacks();
    for (size_t i = 0; i < std::min(_uiSponsorPacks.size(), _emptyPacks.size()); ++i) {
        UISponsorPack& slot = *_uiSponsorPacks[i];
        const auto pack =
            std::ranges::find(packs, static_cast<int>(i), &vamra::SponsorPack::index_in_player_packs_list);
        slot.InOpen = false;
        slot.GetObject().SetActive(pack != packs.end());
        _emptyPacks[i]->SetActive(pack == packs.end());
        if (pack != packs.end()) slot.Init(*pack);
    }
}

void PvpLeagueWindow::OnSponsorPackOpenClick(UISponsorPack& slot) {
    const auto isOpening = [&slot](const Weak<UISponsorPack>& other) { return other.Get() != &slot && other->InOpen; };
    if (std::ranges::any_of(_uiSponsorPacks, isOpening)) return slot.InfoOnClick();
    if (Sponsors().RequestPackOpen(*slot.Pack())) PlaySound(_openPackSound);
}

void PvpLeagueWindow::OnSponsorPackCollectClick(UISponsorPack& slot) {
    if (_sponsorPackToCollect || !Sponsors().RequestPackCollect(*slot.Pack())) return;
    PlaySound(_collectPackSound);
    Await(slot.Pack());
}

void PvpLeagueWindow::OnSponsorPackBoostSkipClick(UISponsorPack& slot, int64_t boosters) {
    if (_sponsorPackToCollect) return;
    const auto boost = [self = Weak(this), pack = slot.Pack()](bool spend) {
        if (!self || !spend || GetPackState(*pack) != PackState::OpeningInProgress) return;
        if (!Sponsors().RequestPackBoost(*pack)) return;
        PlaySound(self->_boostPackSound);
        self->Await(pack);
    };
    TryToSpendBoostersWithConfirmation(boosters, Confirmation::Skip, boost);
}

void PvpLeagueWindow::Await(UISponsorPack::PackPtr pack) {
    if (std::exchange(_sponsorPackToCollect, std::move(pack))) return;
    Game::ServerEventSystem().Add({ServerCmd::SPackCollect, ServerCmd::SPackBoost}, this,
                                  &PvpLeagueWindow::OnSponsorPackCollect);
}

void PvpLeagueWindow::OnSponsorPackCollect(const vamra::SponsorPackCollectResult& result) {
    for (const ServerCmd command : {ServerCmd::SPackCollect, ServerCmd::SPackBoost})
        Game::ServerEventSystem().Remove(command, this, &PvpLeagueWindow::OnSponsorPackCollect);
    Game::WindowsManager().OpenWindow(PrefabNames::SponsorPackRewardsWindow,
                                      std::exchange(_sponsorPackToCollect, nullptr), result.resource_updates());
}

}  // namespace
}  // namespace client
