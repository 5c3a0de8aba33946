#include "screens/team/builder/TeamInfo.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "app/text/Localization.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/squad/PlayerTeam.h"
#include "ui/cards/ShirtItem.h"
#include "ui/hints/TextHint.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIToggle.h"

namespace client {

namespace {
const Components<TeamInfoSide, TeamInfo, TeamBuilderToggles> registeredTeamBuilderToggles;
}  // namespace

void TeamInfoSide::Describe(Description& d) { d.FIELDS(_teamName, _best11, _scheme, _shirt); }

void TeamInfoSide::Show(const BaseTeam& team, const Formation* formation) {
    _teamName->SetText(Literal(team.Name));
    _shirt->UpdateShirt(team.GetTshirt());
    _best11->SetText(ToText(formation ? team.GetTop(*formation) : team.Skill()));
    _scheme->SetText(formation ? formation->FormationCode() : "");
}

void TeamInfoSide::ShowHint(const char* alias, const Formation& formation) const {
    if (!Game::HintsController) return;
    TextHintData hint;
    hint.Alias = alias;
    hint.Replacement = {
        Localization::Get(GetGeneralTacticAlias(static_cast<float>(formation.Strategy().general_tactic()))).String,
        formation.FormationCode()};
    Game::HintsController->ShowHint(Transform(), hint);
}

void TeamInfo::Describe(Description& d) {
    d.FIELDS(_player, _enemy, _versus, &TeamInfo::ShowPlayerHint, &TeamInfo::ShowOpponentHint);
}

void TeamInfo::OnEnable() {
    Game::ServerEventSystem().Add(
        {ServerCmd::KickerLvlChangeEvent, ServerCmd::ReceivePvpFormationEvent, ServerCmd::KickersAged}, this,
        &TeamInfo::UpdateState);
}

void TeamInfo::OnDisable() { Game::ServerEventSystem().Remove(this); }

void TeamInfo::Init(TeamBuilder& builder) {
    _teamBuilder = &builder;
    UpdateState();
}

void TeamInfo::UpdateState() {
    if (!_teamBuilder || !_teamBuilder->IsActive()) return;
    _player->Show(Game::State().Team(), &_teamBuilder->CurrentFormation());
    const auto& opponent = Game::Match().OpponentTeam();
    const bool inMatch = opponent && (_teamBuilder->IsBeforeMatch() || _teamBuilder->IsHalfTime());
    _versus->SetActive(inMatch);
    _enemy->GetObject().SetActive(inMatch);
    if (inMatch) _enemy->Show(*opponent, opponent->HalfTimeFormation.get());
}

void TeamInfo::ShowPlayerHint() { _player->ShowHint("player_tactics", _teamBuilder->CurrentFormation()); }

void TeamInfo::ShowOpponentHint() {
    const Match& match = Game::Match();
    if (!match.OpponentTeam() || !match.OpponentTeam()->HalfTimeFormation) return;
    _enemy->ShowHint(!match.IsPvPMatchType()      ? "enemy_tactics_known"
                     : _teamBuilder->IsHalfTime() ? "enemy_tactics_last_time"
                                                  : "enemy_tactics_var",
                     *match.OpponentTeam()->HalfTimeFormation);
    if (IsInTutorial() && Game::HintsController) Game::HintsController->SetAutoCloseTime(-1);
}

void TeamBuilderToggles::Describe(Description& d) { d.FIELDS(_builderTabButtons, &TeamBuilderToggles::OnToggleClick); }

void TeamBuilderToggles::SetTabState(BuilderTabType state) {
    _tabState = state;
    _builderTabButtons.at(static_cast<size_t>(state))->Toggle().SetIsOn(true);
    onTabSwitch.Raise(state);
}

void TeamBuilderToggles::OnToggleClick(int tab) {
    if (tab != static_cast<int>(_tabState)) onTabSwitch.Raise(_tabState = static_cast<BuilderTabType>(tab));
}

}  // namespace client
