#include "screens/competitions/centre/Cards.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/competitions/CompetitionRows.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/SeenDivisions.h"
#include "model/competitions/WorldTournamentManager.h"
#include "platform/space/ModelView.h"
#include "platform/storage/Preferences.h"
#include "screens/competitions/Dates.h"
#include "screens/competitions/brackets/Bracket.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/cups/Cup3D.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/windows/WindowsManager.h"

namespace client {

void CompetitionCard::Describe(Description& d) {
    d.FIELDS(_nameLbl, _subtitleLbl, _detailLbl, _stateLbl, _badgeStyle, _stateLblStyle, _art, _lock, _cupRender,
             _cupGlow, &CompetitionCard::OnClick);
}

void CompetitionCard::SetLocked(bool locked) {
    _lock->SetActive(locked);
    _cupGlow->SetActive(!locked);
    for (Graphic* picture : {_art.Get(), _cupRender->Get<Graphic>()})
        picture->SetMaterial(locked ? Material::Grey : Material::Usual);
}

void CompetitionCard::ShowRequirement(int managerLevel) {
    _detailLbl->SetAlias("competition_opens_at");
    UpdateStateLabel("manager_lvl_upper", BadgeColor::GrayBadge).Format(managerLevel);
}

TovikUIText& CompetitionCard::UpdateStateLabel(const char* alias, BadgeColor color) {
    _badgeStyle->UpdateStyle(static_cast<int>(color));
    _stateLblStyle->UpdateStyle(static_cast<int>(color));
    _stateLbl->SetAlias(alias);
    return *_stateLbl;
}

namespace {
constexpr double UNFOLD_SECONDS = .4;

const tables::ManagerProgress& Unlocks() { return Game::Parameters().ManagerProgress; }

class WorldTourCard : public CompetitionCard {
public:
    void Describe(Description& d) override {
        CompetitionCard::Describe(d);
        d.FIELDS(_zoneText);
    }
    void OnDisable() override { Game::ServerEventSystem().Remove(this); }

    void UpdateUI() override {
        const WorldTournamentManager& manager = Manager();
        const auto* visit = manager.CurrentTournamentParam();
        const tables::Country* country = manager.CurrentCountryParam();
        GetObject().SetActive(visit && country);
        if (!visit || !country) return;
        _cupRender->SetWorldTourMedal(country->region_code);
        _zoneText->SetAlias(visit->ZoneAlias);
        _subtitleLbl->SetText(LocalizedName(*country));
        if (manager.WorldTourCompleted()) {
            _detailLbl->SetAlias("world_tour_end");
            UpdateStateLabel("completed", BadgeColor::GoldBadge);
            return;
        }
        _detailLbl->SetAlias("tournament_recommended_best11");
        _detailLbl->Format(visit->Best11);
        if (manager.CooldownTime() > 0)
            UpdateStateLabel("world_tour_again_in", BadgeColor::GrayBadge).Format(DurationText(manager.CooldownTime()));
        else if (manager.CurrentPlayerStatus() == TournamentPlayerStatus::Win)
            UpdateStateLabel("world_tour_travel_on", BadgeColor::GoldBadge);
        else if (manager.CurrentPlayerStatus() == TournamentPlayerStatus::Lose ||
                 manager.PlayerLastStage() == ClientTournamentSchedule::NO_STAGE)
            UpdateStateLabel("world_tour_try_again", BadgeColor::GreenBadge);
        else
            UpdateStateLabel(StageAlias(manager.PlayerLastStage()).c_str(), BadgeColor::GreenBadge);
    }

private:
    static WorldTournamentManager& Manager() { return Game::State().WorldTournamentManager(); }

    void OnClick() override {
        WorldTournamentManager& manager = Manager();
        if (manager.WorldTourCompleted()) return;
        if (manager.CooldownTime() > 0 || manager.CurrentPlayerStatus() != TournamentPlayerStatus::Lose)
            return OnJoinTournament();
        if (!manager.JoinTournament()) return;
        Game::ServerEventSystem().Remove(this);
        Game::ServerEventSystem().Add(ServerCmd::WorldTournamentJoin, this, &WorldTourCard::OnJoinTournament);
    }
    void OnJoinTournament() { Game::WindowsManager().OpenWindow(PrefabNames::WorldTournamentScheduleWindow); }

    Weak<TovikUIText> _zoneText;
};

// What the cards of championship and champions league share. The badge marks a division or an opponent that the user
// has not looked at, or a reward.
class DivisionCard : public CompetitionCard {
public:
    void Describe(Description& d) override {
        CompetitionCard::Describe(d);
        d.FIELDS(_notificationIcon, _rewardAnimation);
    }

protected:
    void ShowPhase(const IDivision& division, bool hasNextMatch, const SeenMarks& marks) {
        const std::string left = DurationText(division.GetEndTime(), true);
        const bool reward = division.State() == vamra::DIVISION_REWARD;
        if (reward)
            UpdateStateLabel("champ_get_reward", BadgeColor::GoldBadge);
        else if (division.State() == vamra::DIVISION_NONE)
            UpdateStateLabel("champ_state_registration", BadgeColor::RedBadge).Format(left);
        else if (division.State() == vamra::DIVISION_REGISTERED)
            UpdateStateLabel("tournament_starts_in", BadgeColor::GrayBadge).Format(left);
        else if (!hasNextMatch || division.State() != vamra::DIVISION_PLAY)
            UpdateStateLabel("champ_state_ending", BadgeColor::GrayBadge);
        else if (division.IsMatchPrepareState())
            UpdateStateLabel("champ_state_next_match", BadgeColor::GrayBadge).Format(left);
        else if (division.IsMatchStartingState())
            UpdateStateLabel("champ_state_match_starts", BadgeColor::OrangeStyle).Format(left);
        else if (division.IsMatchFinishState())
            UpdateStateLabel("champ_start_match", BadgeColor::GreenBadge);
        else
            UpdateStateLabel("champ_state_waiting", BadgeColor::GrayBadge);
        UpdateNotification(reward, !HasBeenSeen(division, marks));
    }
    void UpdateNotification(bool reward, bool isNew) {
        _rewardAnimation->SetActive(reward);
        _notificationIcon->ManualUpdate = true;
        _notificationIcon->SetValue(reward, isNew, reward || isNew ? NotificationIcon::EXCLAMATION_MARK : "");
    }

private:
    Weak<NotificationIcon> _notificationIcon;
    Weak<Object> _rewardAnimation;
};

class ChampionshipCard : public DivisionCard {
public:
    void UpdateUI() override {
        const ChampionshipDivision& division = Game::State().ChampionshipManager().Division();
        GetObject().SetActive(division.Params());
        if (!division.Params()) return;
        _subtitleLbl->SetAlias("champ_division");
        _subtitleLbl->Format(division.DivisionNumberString());
        _cupRender->RenderChampionshipCup(division.DivisionId());
        SetLocked(!IsChampionshipUnlock());
        if (!IsChampionshipUnlock()) {
            ShowRequirement(Unlocks().ChampLevelUnlock);
            return UpdateNotification(false, false);
        }
        const bool plays = division.State() == vamra::DIVISION_PLAY && division.IsChampionshipProcess();
        _detailLbl->SetAlias(plays ? "champ_card_tour" : "champ_gm_lable_best11");
        if (plays) _detailLbl->Format(division.DailyGameIndex() + 1, division.DailyGames().size());
        ShowPhase(division, plays, CARD_CHAMPIONSHIP);
    }

private:
    void OnClick() override {
        for (const SeenMarks& marks : {CARD_CHAMPIONSHIP, MENU_CHAMPIONSHIP})
            MarkSeen(Game::State().ChampionshipManager().Division(), marks);
        if (IsChampionshipUnlock())
            Game::WindowsManager().OpenWindow(PrefabNames::ChampionshipWindow);
        else
            Game::WindowsManager().OpenWindow(PrefabNames::ManagerLockPopup, vamra::CHAMPIONSHIP);
    }
};

class ChampionsLeagueCard : public DivisionCard {
public:
    void UpdateUI() override {
        const ChampionsLeagueDivision& division = Game::State().ChampionsLeagueManager().Division();
        const bool qualified = division.ChampionsLeagueUnlocked();
        _subtitleLbl->SetAlias(qualified ? "cl_number" : "cl_card_subtitle");
        if (qualified) _subtitleLbl->Format(division.DivisionNumberString());
        const auto& divisions = Game::Parameters().ChampionsLeagueParameters.Divisions;
        if (division.Params() || !divisions.empty())
            _cupRender->RenderChampionsLeagueCup(division.Params() ? division.DivisionId() : divisions[0].DivisionID);
        SetLocked(!IsChampionsLeagueUnlock());
        if (!IsChampionsLeagueUnlock()) {
            ShowRequirement(Unlocks().ChampionsLeagueUnlock);
            return UpdateNotification(false, false);
        }
        if (!qualified) {
            _detailLbl->SetAlias("cl_card_qualify");
            UpdateStateLabel("cl_not_qualified", BadgeColor::GrayBadge);
            return UpdateNotification(false, false);
        }
        const bool plays = division.State() == vamra::DIVISION_PLAY && division.IsInProcess() &&
                           division.PlayerLastStage() != ClientTournamentSchedule::NO_STAGE;
        _detailLbl->SetAlias(plays ? StageAlias(division.PlayerLastStage()) : "champ_gm_lable_best11");
        ShowPhase(division, plays, CARD_CHAMPIONS_LEAGUE);
    }

private:
    void OnClick() override {
        const ChampionsLeagueDivision& division = Game::State().ChampionsLeagueManager().Division();
        for (const SeenMarks& marks : {CARD_CHAMPIONS_LEAGUE, MENU_CHAMPIONS_LEAGUE}) MarkSeen(division, marks);
        if (!IsChampionsLeagueUnlock())
            Game::WindowsManager().OpenWindow(PrefabNames::ManagerLockPopup, vamra::CHAMPIONS_LEAGUE);
        else if (division.ChampionsLeagueUnlocked())
            Game::WindowsManager().OpenWindow(PrefabNames::ChampionsLeagueScheduleWindow);
        else
            ShowCLUnavailableWindow();
    }
};

const Components<WorldTourCard, ChampionshipCard, ChampionsLeagueCard, PvPTourCard> registeredPvPTourCard;
}  // namespace

void PvPTourCard::Describe(Description& d) {
    CompetitionCard::Describe(d);
    d.FIELDS(_happyBadge, _cupGlowStyle, _width, _bgCanvasGroup, _bgCanvasGroupAlphaInPreview);
}

void PvPTourCard::UpdateUI() {
    const auto* tournament =
        Game::Parameters().PvPTournamentParameters.GetTournamentParameters(_eventParam->TournamentId);
    const int tierNumber = Game::State().PvPTournamentManager().GetTierForEvent(_eventParam->EventId);
    const auto* tier = tournament ? tournament->GetTierParameter(tierNumber) : nullptr;
    GetObject().SetActive(tier);
    if (!tier) return;
    const Moment now = GetTovikTimeMs();
    const bool active = _eventParam->IsActive(now), unlocked = IsPvPTournamentUnlock();
    _nameLbl->SetAlias(tournament->Name);
    _cupRender->RenderPvPTourCup(tier->Cup);
    SetLocked(!unlocked);
    if (!_unfolding) _bgCanvasGroup->SetAlpha(Opacity());
    _cupGlowStyle->UpdateStyle(active ? tierNumber : 0);
    _happyBadge->SetActive(active && unlocked && PvPTournamentManager::IsHappyTime());
    _subtitleLbl->SetAlias(active && unlocked ? "tournament_tier_progress" : "tournament_card_subtitle");
    if (!active) {
        _detailLbl->SetText(WhenLine(_eventParam->StartDateTime.ms));
        UpdateStateLabel("tournament_starts_in", BadgeColor::GrayBadge)
            .Format(DurationText(_eventParam->TimeToActivate(now)));
    } else if (!unlocked) {
        ShowRequirement(Unlocks().PvPTourLevelUnlock);
    } else {
        _subtitleLbl->Format(Format("{0} / {1}", tierNumber, tournament->Tiers.size()));
        _detailLbl->SetAlias("tournament_recommended_best11");
        _detailLbl->Format(GetCurrentDifficulty(*tier));
        UpdateStateLabel("tournament_ends_in", BadgeColor::RedBadge).Format(DurationText(_eventParam->TimeToEnd(now)));
    }
}

void PvPTourCard::OnClick() {
    if (!IsPvPTournamentUnlock())
        Game::WindowsManager().OpenWindow(PrefabNames::ManagerLockPopup, vamra::PVP_TOURNAMENT);
    else if (_eventParam->IsActive(GetTovikTimeMs()))
        Game::WindowsManager().OpenWindow(PrefabNames::TournamentTierSelectPopup, _eventParam);
}

float PvPTourCard::Opacity() const {
    return IsPvPTournamentUnlock() && _eventParam->TimeToActivate(GetTovikTimeMs()) > 0 ? _bgCanvasGroupAlphaInPreview
                                                                                        : 1;
}

void PvPTourCard::ShowUnfolded(float part) {
    Get<LayoutElement>()->SetMinimum({_width * part, -1});
    _bgCanvasGroup->SetAlpha(part * Opacity());
    _bgCanvasGroup->Transform().SetLocalScale(vec3(part));
}

void PvPTourCard::Open() {
    ShowUnfolded(0);
    _unfolding = StartTween(*this, Change(0.f, 1.f, UNFOLD_SECONDS, [this](float part) { ShowUnfolded(part); }));
}

void PvPTourCard::Close() {
    _bgCanvasGroup->SetBlocksHits(false);
    StopTweens(*this);
    StartTween(*this, Change(1.f, 0.f, UNFOLD_SECONDS, [this](float part) { ShowUnfolded(part); }).OnComplete([this] {
        GetObject().Destroy();
    }));
}

}  // namespace client
