#include "app/Game.h"
#include "app/assets/SceneLoader.h"
#include "app/connection/ServerEventSystem.h"
#include "base/Date.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "model/CurrentRows.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/ui/Slider.h"
#include "ui/cards/ShirtItem.h"
#include "ui/cards/lists/TeamPanel.h"
#include "ui/cups/Cup3D.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/Durations.h"
#include "ui/widgets/FlagItem.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

enum class ManagerInfoTabType { Profile, Lineup };

LocalizedText LastSeen(Moment lastOnline) {
    const int64_t minutes = (GetTovikTimeMs() - lastOnline) / 60'000, hours = minutes / 60, days = hours / 24;
    if (days > 364) return {"years_ago", {days / 365}};
    if (days > 29) return {"months_ago", {days / 30}};
    if (days >= 1) return {"days_ago", {days}};
    return hours >= 1 ? LocalizedText{"hours_ago", {hours}}
                      : LocalizedText{"minutes_ago", {std::max<int64_t>(minutes, 1)}};
}

// A manager's club in figures, and his squad. The player's own leads on to name, kit and trophies, but not in a match
// or a tournament. Arguments: the shared vamra::ManagerProfileInfo, and whether a match is on.
class ManagerInfoWindow : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_profileTab, _profilePanel, _teamPanel, _shirt, _countryFlag, _managerTeamName, _best11text,
                 _onlineStateText, _idText, _levelValueText, _managerExpText, _levelBar, _pvpWinsValueText,
                 _favoriteFormation, _favoriteStyle, _profileCreateDate, _leagueName, _leagueCup, _ratingValueText,
                 _bestRatingValueText, _trophyCounts, _allianceName, _changeNameObj, _changeShirtObj, _trophiesButton,
                 _logoObj, _lockObj, &ManagerInfoWindow::OnSelectTab, &ManagerInfoWindow::OnChangeNameClick,
                 &ManagerInfoWindow::OnChangeFormClick, &ManagerInfoWindow::OnTrophiesClick);
    }

    using BasePopupWindow::Open;
    void ReOpen(const WindowArgs& args) override { Open(args); }
    void Open(const WindowArgs& args) override {
        BasePopupWindow::Open(args);
        _info = args.Get<std::shared_ptr<vamra::ManagerProfileInfo>>(0);
        _userProfile = _info->profile_id() == Game::DetailedProfile()->profile_id();
        const bool inMatch = args.Find<bool>(1) && args.Get<bool>(1);
        const bool canChange = _userProfile && !inMatch && !Game::State().PvPTournamentManager().IsInTheRunning();
        if (_userProfile) *_info->mutable_tshirt() = Game::State().Team().GetTshirt();
        if (const auto& opponent = Game::Match().OpponentTeam(); opponent && inMatch && !_userProfile)
            *_info->mutable_tshirt() = opponent->GetTshirt();

        OnTeamNameChanged();
        UserBoxUpdate(canChange);
        LevelUpdate();
        ShowStatistics();
        ShowTrophies(canChange);
        Game::ServerEventSystem().Add(ServerCmd::PurchaseNickname, this, &ManagerInfoWindow::OnTeamNameChanged);
        _profileTab->SetIsOn(true);
        ShowTab(ManagerInfoTabType::Profile);
    }

    void Close(bool removeFromStack) override {
        Game::ServerEventSystem().Remove(this);
        BasePopupWindow::Close(removeFromStack);
    }

private:
    // The player's own may have changed since the server was asked.
    void OnTeamNameChanged() {
        _managerTeamName->SetText(
            Literal(_userProfile ? Game::DetailedProfile()->display_name() : _info->display_name()));
        _countryFlag->SetFlagID(_userProfile ? Game::ClubInfo().country_id() : _info->country_id());
    }

    void UserBoxUpdate(bool canChange) {
        _changeNameObj->SetActive(canChange);
        _changeShirtObj->SetActive(canChange);
        _shirt->UpdateShirt(_info->tshirt());
        const LocalizedText state = _info->online() ? LocalizedText{"online", {}} : LastSeen(_info->last_online_date());
        _onlineStateText->SetAlias(state.Key);
        _onlineStateText->FormatWith({state.Values.begin(), state.Values.end()});
        _onlineStateText->SetColor(NamedColor(_info->online() ? "accent" : "muted"));
        _idText->SetText("<b>ID</b> " + ToText(_info->profile_id()));
    }

    void LevelUpdate() {
        _levelValueText->Format(_info->manager_level());
        _levelBar->GetObject().SetActive(_userProfile);
        _managerExpText->GetObject().SetActive(_userProfile);
        const tables::ManagerProgressLevel* row = GetCurrentManagerLevelParm();
        const bool rises = row && row->Experience != tables::ManagerProgress::NEVER;
        const int64_t experience = Game::ClubInfo().manager_xp();
        rises ? _managerExpText->SetText(Format("{0} / {1}", experience, row->Experience))
              : _managerExpText->SetAlias("max_manager_lvl");
        _levelBar->SetValue(rises ? static_cast<float>(experience) / static_cast<float>(row->Experience) : 0);
    }

    void ShowStatistics() {
        _best11text->SetText(ToText(_info->best11()));
        _pvpWinsValueText->SetText(ToText(_info->pvp_league_win_count()));
        const bool hasFavourite = !_info->favourite_formation().empty();
        _favoriteFormation->SetText(hasFavourite ? Literal(_info->favourite_formation()) : "-");
        hasFavourite ? _favoriteStyle->SetAlias(GetGeneralTacticAlias(static_cast<float>(_info->favourite_tactic())))
                     : _favoriteStyle->SetText("-");
        _profileCreateDate->SetText(FormatDate(LocalDate(_info->create_date()), "dd/MM/yyyy"));
        _info->has_alliance() ? _allianceName->SetText(Literal(_info->alliance().title()))
                              : _allianceName->SetAlias("no_union");
        _logoObj->SetActive(_info->has_alliance());
        _lockObj->SetActive(!_info->has_alliance());
        _leagueName->SetAlias("league_" + ToText(_info->pvp_league_level()));
        _leagueCup->SetPvPLeagueCup(_info->pvp_league_level());
        _ratingValueText->SetText(NumberWithSpaces(_info->elo()));
        _bestRatingValueText->Format(NumberWithSpaces(_info->max_elo()));
    }

    void ShowTrophies(bool canVisit) {
        const std::array<int, 3> won =
            _userProfile ? CountWonTournament(Game::DetailedProfile()->pvp_tournaments().won_tournaments())
                         : CountWonTournament(_info->won_tournaments());
        for (size_t tier = 0; tier < won.size(); ++tier) _trophyCounts.at(tier)->SetText(ToText(won[tier]));
        _trophiesButton->SetButtonEnabled(canVisit);
    }

    void OnSelectTab(int number) { ShowTab(static_cast<ManagerInfoTabType>(number)); }

    void ShowTab(ManagerInfoTabType tab) {
        _profilePanel->SetActive(tab == ManagerInfoTabType::Profile);
        _teamPanel->GetObject().SetActive(tab == ManagerInfoTabType::Lineup);
        if (tab == ManagerInfoTabType::Profile) return;
        if (_userProfile) return _teamPanel->InitOpponent(Game::State().Team().OwnList(), _info->tshirt(), KitOf::Own);
        _teamPanel->InitOpponent(PlayerList(_info, _info->mutable_kickers()), _info->tshirt());
    }

    void OnChangeNameClick() { Game::WindowsManager().OpenWindow(PrefabNames::TeamRenameWindow); }

    void OnChangeFormClick() {
        if (Game::WindowsManager().GetActiveWindow(PrefabNames::ChangeFormWindow)) return Close(true);
        Game::WindowsManager().OpenWindow(PrefabNames::ChangeFormWindow);
    }

    void OnTrophiesClick() { Game::SceneLoader().LoadScene("HallOfFame", true); }

    Weak<TovikUIToggle> _profileTab;
    Weak<Object> _profilePanel, _changeNameObj, _changeShirtObj, _logoObj, _lockObj;
    Weak<TeamPanel> _teamPanel;
    Weak<ShirtItem> _shirt;
    Weak<FlagItem> _countryFlag;
    Weak<TovikUIText> _managerTeamName, _best11text, _onlineStateText, _idText, _levelValueText, _managerExpText;
    Weak<TovikUIText> _pvpWinsValueText, _favoriteFormation, _favoriteStyle, _profileCreateDate, _allianceName;
    Weak<TovikUIText> _leagueName, _ratingValueText, _bestRatingValueText;
    std::vector<Weak<TovikUIText>> _trophyCounts;  // Bronze, silver, gold.
    Weak<Slider> _levelBar;
    Weak<Cup3DRender> _leagueCup;
    Weak<TovikUIButton> _trophiesButton;

    std::shared_ptr<vamra::ManagerProfileInfo> _info;
    bool _userProfile = false;
};
const Registered<ManagerInfoWindow> registeredManagerInfo("ManagerInfoWindow");

}  // namespace
}  // namespace client
