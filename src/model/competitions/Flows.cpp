/*
 * Connects the competitions with the match flow, the team builder and the windows. MatchRequest
 * has the match flow create a match, waits for the server's answer to StartMatch, and then either
 * runs the caller's next step or clears the flow and shows the refusal. The bracket questions at
 * the end are passed on to the manager of the given match type.
 */
#include "model/competitions/Flows.h"

#include "app/Game.h"
#include "app/IWindows.h"
#include "app/ReinitHandler.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/IMatchFlow.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "model/squad/PlayerTeam.h"

namespace client {

int64_t UserProfileId() { return Game::DetailedProfile() ? Game::DetailedProfile()->profile_id() : 0; }

bool IsTeamBuilderOpen(BuilderType type) {
    const Weak<ITeamBuilder>& builder = Game::State().TeamBuilder;
    // The builder is held weakly, so it is tested before its type is read.
    return builder && builder->BuilderType() == type;
}

void OpenTeamBuilder(BuilderType type) { Game::Windows().Open(PrefabNames::TeamBuilder, type); }

void ShowRefusal(const SFSProtocolResponse& response) {
    // The tournament or its round ended while the request was on its way.
    static constexpr int OVER[] = {vamra::NOT_EXISTED_TOURNAMENT, vamra::BOT_NOT_FOUND, vamra::WRONG_TOUR_NUMBER};
    // Hidden first, whichever message follows.
    if (Game::Preloader) Game::Preloader->Hide();
    if (response.IsCodePvPDisabled())
        Game::Windows().ShowMessage("tech_works_soon");
    else if (std::ranges::count(OVER, response.Code))
        Game::Windows().ShowMessage("too_late");
    else
        Game::Reinit->ShowError("something_goes_wrong");
}

bool MatchRequest::Send(int64_t opponentId, MatchType type, std::function<void()> then) {
    // If no match is created, _type and _then stay as they were, so a request still under way
    // keeps its next step.
    if (!Game::State().MatchFlow->CreateMatch(opponentId, type)) return false;
    _type = type;
    _then = std::move(then);
    // Removing the former handlers first keeps one answer from being handled twice.
    Game::ServerEventSystem().Remove(this);
    Game::ServerEventSystem().Add(ServerCmd::StartMatch, this, &MatchRequest::OnOrder, ServerEventPriority::Default,
                                  &MatchRequest::OnRefusal);
    return true;
}

void MatchRequest::OnOrder() {
    Game::ServerEventSystem().Remove(this);
    // Moved out before the call, so that the next step may call Send again without replacing the
    // function that is running.
    const auto then = std::exchange(_then, {});
    // If the match type has changed meanwhile or no opponent came, the step is dropped silently.
    if (then && Game::State().MatchStatus().Type == _type && Game::State().MatchFlow->HasOpponent()) then();
}

void MatchRequest::OnRefusal(const SFSProtocolResponse& response) {
    Game::ServerEventSystem().Remove(this);
    // The match created by Send is discarded before the user is told. The stored step can't run
    // any more, as its handler is gone.
    Game::State().MatchFlow->ClearAll();
    ShowRefusal(response);
}

TournamentPlayerStatus GetTournamentPlayerStatus(MatchType type) {
    GameState& state = Game::State();
    if (type == MatchType::PvEWorldTour) return state.WorldTournamentManager().CurrentPlayerStatus();
    if (type == MatchType::PvPTournament) return state.PvPTournamentManager().CurrentPlayerStatus();
    if (type == MatchType::PvEChampionsLeague) return state.ChampionsLeagueManager().Division().CurrentPlayerStatus();
    // A type without a bracket is logged and answered with Win.
    Log(LogLevel::Error, Format("[GetTournamentPlayerStatus] player status unknown for {0}", ToText(type)));
    return TournamentPlayerStatus::Win;
}

bool GetTournamentStageRewarded(int stage, MatchType type) {
    GameState& state = Game::State();
    if (type == MatchType::PvEWorldTour) return state.WorldTournamentManager().GetStageRewarded(stage);
    if (type == MatchType::PvPTournament) return state.PvPTournamentManager().GetStageRewarded(stage);
    if (type == MatchType::PvEChampionsLeague) return state.ChampionsLeagueManager().Division().GetStageRewarded(stage);
    Log(LogLevel::Error, Format("[GetTournamentStageRewarded] rewarded stage unknown for {0}", ToText(type)));
    // An unknown type counts as rewarded already.
    return true;
}

}  // namespace client
