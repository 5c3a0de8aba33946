#include "screens/team/builder/TeamBuilder.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "base/Hash.h"
#include "base/Text.h"
#include "match/Match.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "model/competitions/DivisionManagers.h"
#include "model/squad/AutoSchemesCombination.h"
#include "platform/scene/Application.h"
#include "platform/storage/Preferences.h"
#include "screens/team/builder/BuilderButtons.h"
#include "screens/team/builder/BuilderFieldFormation.h"
#include "screens/team/builder/BuilderRoles.h"
#include "screens/team/builder/BuilderTactics.h"
#include "screens/team/builder/TeamInfo.h"
#include "ui/cards/lists/PlayersCellsFilter.h"
#include "ui/cards/lists/TeamPanel.h"
#include "ui/widgets/Controls.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
const Registered<TeamBuilder> registeredTeamBuilder("TeamBuilder");
constexpr auto BREAK_LINEUP = "BreakLineup", BREAK_ROLES_EDITED = "BreakRolesEdited";
}  // namespace

TeamBuilder::TeamBuilder() = default;
TeamBuilder::~TeamBuilder() = default;
TeamBuilder* TeamBuilder::Opened() { return dynamic_cast<TeamBuilder*>(Game::State().TeamBuilder.Get()); }

void TeamBuilder::Describe(Description& d) {
    Window::Describe(d);
    d.FIELDS(_toggles, _teamInfo, _teamPanel, _filter, _fieldFormation, _tactics, _roles, _advice, _btnFirst,
             _btnSecond, _closeButton, &TeamBuilder::OnCloseButtonClick);
}

void TeamBuilder::Awake() {
    _filter->PostFilterUpdate.Add(this, &TeamBuilder::UpdateStatuses);
    _toggles->onTabSwitch.Add(this, &TeamBuilder::OnSelectTab);
    _tactics->OnBuilderTacticsChange.Add(this, &TeamBuilder::UpdateButtons);
    _roles->OnRolesChanged.Add(this, &TeamBuilder::OnRolesChanged);
    auto& application = GetWorld().Shared<Application>();
    application.OnFocus.Add(this, &TeamBuilder::OnFocus);
    application.OnQuit.Add(this, &TeamBuilder::KeepLineup);
    ConnectField();
}

bool TeamBuilder::IsShowCards() const { return _builderType == client::BuilderType::BeforeMatch || IsHalfTime(); }

bool TeamBuilder::IsBeforeMatch() const {
    using enum client::BuilderType;
    return _builderType == BeforeMatch || _builderType == ChampionshipBeforeMatch ||
           _builderType == ChampionsLeagueBeforeMatch;
}

bool TeamBuilder::IsPreSeason() const {
    using enum client::BuilderType;
    return _builderType == ChampionshipPreSeason || _builderType == ChampionsLeaguePreSeason;
}

FootballerRole TeamBuilder::CurrentRoleType() const { return _roles->CurrentRoleType(); }

DivisionManager* TeamBuilder::Competition() const {
    using enum client::BuilderType;
    if (_builderType == ChampionshipPreSeason || _builderType == ChampionshipBeforeMatch)
        return &Game::State().ChampionshipManager();
    if (_builderType == ChampionsLeaguePreSeason || _builderType == ChampionsLeagueBeforeMatch)
        return &Game::State().ChampionsLeagueManager();
    return nullptr;
}

const Formation& TeamBuilder::OriginFormation() const {
    const PlayerTeam& team = Game::State().Team();
    if (_builderType == client::BuilderType::Team) return *team.TeamBuilderFormation();
    if (IsHalfTime() && team.HalfTimeFormation) return *team.HalfTimeFormation;
    if (DivisionManager* competition = Competition(); competition && competition->Lineup())
        return *competition->Lineup();
    return *team.BeforeMatchFormation();
}

void TeamBuilder::Open(const WindowArgs& args) {
    Window::Open(args);
    OpenBuilder(args, false);
}

void TeamBuilder::ReOpen(const WindowArgs& args) {
    Window::ReOpen(args);
    OpenBuilder(args, true);
}

void TeamBuilder::OpenBuilder(const WindowArgs& args, bool reopen) {
    GameState& state = Game::State();
    _builderType = args.Get<client::BuilderType>(0);
    _btnController = nullptr;
    state.TeamBuilder = this;
    // Another match may have been played while this window waited in the stack.
    if (_builderType == client::BuilderType::ChampionshipPreSeason) Game::Match().CreateChampionshipPreSeasonMatch();
    if (_builderType == client::BuilderType::ChampionsLeaguePreSeason)
        Game::Match().CreateChampionsLeaguePreSeasonMatch();
    TakeFormation();

    _tactics->GetObject().SetActive(true);
    _tactics->Init(_currentFormation);
    _roles->Init(_currentFormation, *_teamPanel);
    AddAvatarsToField();
    _teamInfo->Init(*this);
    _teamPanel->PanelType = PlayerCellType::TeamBuilder;
    const PlayerList squad = state.Team().SortedByPosition();
    reopen ? _teamPanel->ReInit(squad) : _teamPanel->Init(squad);
    _btnController = BaseBtnController::Create(*this, *_btnFirst, *_btnSecond);
    _toggles->SetTabState(reopen ? _toggles->TabState() : BuilderTabType::Formation);

    EventManager::AddEventListener(InGameEvent::PlayerAvatarDragBegin, this, &TeamBuilder::OnAvatarStartDrag);
    EventManager::AddEventListener(InGameEvent::PlayerAvatarDragEnd, this, &TeamBuilder::OnAvatarEndDrag);
    Game::ServerEventSystem().Remove(this);
    StartToSendPvpFormation();
    const bool* restored = args.Find<bool>(1);
    const bool canLeaveRestored = IsBeforeMatch() && !Game::Match().IsPvPMatchType();
    _closeButton->SetButtonEnabled(!restored || !*restored || canLeaveRestored);
    StartTimedClose();
    Tutor().TeamBuilderOpened();
}

void TeamBuilder::TakeFormation() {
    const PlayerTeam& team = Game::State().Team();
    _currentFormation = std::make_shared<Formation>(OriginFormation());
    _rolesEdited = false;
    if (IsHalfTime()) TakeBreakLineup();
    if (IsBeforeMatch())
        for (const PlayerPtr& player : team.TeamList()) player->SetStamina(1);
    if (IsHalfTime())
        _currentFormation->MaxPlayersCount = OriginFormation().PlayersOnField().size();
    else
        team.RemoveInvalidPlayers(*_currentFormation);
    _currentFormation->OnFormationChanged.Add(this, &TeamBuilder::OnFormationChanged);
}

void TeamBuilder::OnBackReaction() {
    if (!_closeButton->ButtonEnabled()) return;
    OnBack.Raise();
    OnCloseButtonClick();
}

void TeamBuilder::OnCloseButtonClick() {
    if (!IsActive()) return;
    Match& match = Game::Match();
    if (IsBeforeMatch()) {
        if (!match.IsPvPMatchType()) match.LeaveBotMatch();
        EndEditing();  // While the competition's squad is still his.
        // The match goes first: what lies beneath may come back at once, and must find the club's own squad.
        match.ClearAll();
    }
    Close(true);
    if (!IsHalfTime()) return;
    constexpr bool postTime = true, startCountdown = true;
    Game::WindowsManager().OpenWindow(PrefabNames::MatchStatisticWindow, postTime, startCountdown);
    match.UpdateMatchStatistics.Raise();
}

void TeamBuilder::Close(bool removeFromStack) {
    if (IsActive()) {
        EndEditing();
        if (removeFromStack) LeavePreSeason();
    }
    Window::Close(removeFromStack);
}

void TeamBuilder::EndEditing() {
    if (Opened() != this || !_currentFormation) return;
    KeepLineup();
    Game::State().TeamBuilder = nullptr;
    StopAllTasks();
    _currentFormation->OnFormationChanged.RemoveAll(this);
    EventManager::RemoveEventListeners(this);
    Game::ServerEventSystem().Remove(this);
    if (_btnController) _btnController->Clear();
}

// What is edited stays, however the player leaves it; in front of a match only a whole eleven does. A competition's
// first lineup stays while the game runs: only the button enters the club.
void TeamBuilder::KeepLineup() {
    if (!IsActive() || !_currentFormation) return;
    CancelDrag();
    if (!Game::Inited()) return;
    if (IsHalfTime()) return KeepBreakLineup();
    PlayerTeam& team = Game::State().Team();
    if (_builderType == client::BuilderType::Team) return void(team.SaveFormations(nullptr, _currentFormation.get()));
    CompleteEleven();
    if (_currentFormation->Equals(OriginFormation())) return;
    DivisionManager* competition = Competition();
    if (!competition)
        team.SaveFormations(_currentFormation.get(), nullptr);
    else if (competition->IsPlaying())
        competition->SavePreSeasonFormation(*_currentFormation);
    else
        competition->Division().Formation = std::make_shared<Formation>(*_currentFormation);
}

void TeamBuilder::KeepBreakLineup() {
    if (Game::Match().Phase() != MatchPhase::LineUp) return;  // The next time has it already.
    Game::Preferences().SetInt(BREAK_ROLES_EDITED, _rolesEdited);
    Game::Preferences().SetText(BREAK_LINEUP,
                                BreakName() + ToHex(_currentFormation->FormationData().SerializeAsString()));
}

void TeamBuilder::TakeBreakLineup() {
    const std::string kept = Game::Preferences().GetText(BREAK_LINEUP), name = BreakName();
    if (!kept.starts_with(name)) return;
    const auto bytes = FromHex(kept.substr(name.size()));
    const auto lineup = bytes ? protocol::Decode<vamra::Formation>(*bytes) : nullptr;
    if (!lineup) return;
    _currentFormation->FormationData() = *lineup;
    _rolesEdited = Game::Preferences().GetInt(BREAK_ROLES_EDITED) != 0;
}

// Each time has a seed of its own. After an update it may also have ended with other men on the pitch.
std::string TeamBuilder::BreakName() const {
    return Format("{0} {1} ", Game::Match().Seed(), Md5(OriginFormation().FormationData().SerializeAsString()));
}

void TeamBuilder::OnCloseAnimationEnd() {
    _fieldFormation->ClearAllCells();
    _roles->ClearAllCells();
    Window::OnCloseAnimationEnd();
}

// Until then the team plays with the competition's copies of its footballers.
void TeamBuilder::LeavePreSeason() {
    if (!IsPreSeason() || !Game::Inited()) return;
    if (Match& match = Game::Match(); match.Phase() == MatchPhase::Idle) match.ClearAll();
}

TeamBuilder::Avatar& TeamBuilder::CreateAvatar(const PlayerPtr& player, Object* parent) {
    Avatar& avatar = *Weak(
        Game::GOPool->PopOrCreate<Avatar>(PrefabNames::TeamBuilderAvatarPlayerCell, parent ? *parent : GetObject()));
    avatar.Init(player, *this);
    return avatar;
}

TeamBuilder::Avatar* TeamBuilder::DraggedAvatar() const {
    for (const auto& child : GetObject().Children())
        if (auto* avatar = child->Get<Avatar>()) return avatar;
    return nullptr;
}

void TeamBuilder::OnFocus(bool focused) {
    if (!focused && IsActive()) CancelDrag();
}

void TeamBuilder::CancelDrag() {
    if (Avatar* avatar = DraggedAvatar()) avatar->CancelDrag();
}

void TeamBuilder::OnSelectTab(BuilderTabType type) {
    _currentTabType = type;
    _teamPanel->ResetPlacedPlayers();
    _fieldFormation->GetObject().SetActive(type == BuilderTabType::Formation);
    _tactics->GetObject().SetActive(type == BuilderTabType::Tactics);
    _roles->GetObject().SetActive(type == BuilderTabType::Roles);
    if (type == BuilderTabType::Roles) {
        _roles->Init(_currentFormation, *_teamPanel);  // Who has left the field has lost his set pieces meanwhile.
        _filter->RemovePlayers(engine::Positions::GK);
    } else {
        _filter->ReInitFilter(Game::State().Team().SortedByPosition());
    }
    UpdateStatuses();
    UpdateButtons();
}

void TeamBuilder::UpdateStatuses() {
    UpdateAdvice();
    if (_currentTabType == BuilderTabType::Tactics) return;
    if (_currentTabType == BuilderTabType::Roles) return _roles->UpdateByRoleType();
    std::vector<int> placed;
    for (const auto& entry : _currentFormation->PlayersOnField()) placed.push_back(entry.key());
    _teamPanel->UpdatePlacedPlayers(placed);
    _teamPanel->UpdateInOutStatuses();
}

void TeamBuilder::UpdateAdvice() {
    if (_currentTabType != BuilderTabType::Formation)
        return _advice->SetAlias(_currentTabType == BuilderTabType::Roles ? "builder_advice_roles"
                                                                          : "builder_advice_tactics");
    _advice->SetAlias(IsHalfTime() ? "builder_advice_break" : "builder_advice_field");
    if (IsHalfTime())
        _advice->Format(OriginFormation().Substitutions().size() + GetPlayerSubstitutionsInCount(),
                        MaxSubstitutionsCount);
}

void TeamBuilder::UpdateButtons() {
    if (_btnController && IsActive()) _btnController->UpdateBtnState();
}

void TeamBuilder::OnFormationChanged() {
    _teamInfo->UpdateState();
    UpdateButtons();
    UpdateStatuses();
}

void TeamBuilder::OnRolesChanged() {
    _rolesEdited = true;
    UpdateButtons();
    UpdateStatuses();
}

void TeamBuilder::RandomizePlayerOnField() {
    Game::State().SchemesCombination().AutoSetupTeamScheme(*_currentFormation);
    AddAvatarsToField();
    OnFormationChanged();
}

void TeamBuilder::RandomizeTactic() { _tactics->Randomize(); }
void TeamBuilder::RandomizeRoles() { _roles->RandomizeCurTab(); }

// Who was taken off the field has lost his set pieces, and comes back with them.
void TeamBuilder::ResetFormation() {
    _currentFormation->PlayersOnField() = OriginFormation().PlayersOnField();
    if (!_rolesEdited) _currentFormation->SetRoles(OriginFormation().Roles());
    AddAvatarsToField();
    OnFormationChanged();
}

// An unfinished eleven gives way to the stored one with its set pieces. The tactics stay his.
void TeamBuilder::CompleteEleven() {
    if (_currentFormation->IsValidPlayersOnField()) return;
    _rolesEdited = false;
    ResetFormation();
}

void TeamBuilder::ResetTactics() {
    _currentFormation->SetStrategy(OriginFormation().Strategy());
    _tactics->Init(_currentFormation);
    UpdateButtons();
}

void TeamBuilder::ResetRoles() {
    _rolesEdited = false;
    _currentFormation->SetRoles(OriginFormation().Roles());
    _roles->Init(_currentFormation, *_teamPanel);
    UpdateButtons();
}

}  // namespace client
