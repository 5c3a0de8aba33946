#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/assets/SceneLoader.h"
#include "app/connection/ServerEventSystem.h"
#include "match/Match.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/PvPTournamentManager.h"
#include "screens/team/builder/TeamBuilder.h"
#include "screens/team/builder/TeamInfo.h"
#include "tables/Parameters.h"
#include "ui/windows/WindowsManager.h"

#include <pvp.pb.h>

// How a time of a match starts from the builder, and what goes on meanwhile in a match with a deadline.
namespace client {

namespace {
constexpr double SYNC_SECONDS = 2;
}

bool TeamBuilder::StartTime() {
    GameState& state = Game::State();
    CancelDrag();
    if (const auto popup = Game::WindowsManager().GetCurrentPopup()) popup->Close(true);
    if (Game::Match().NextTimeNumber() != engine::TimeNumber::FIRST_TIME) {
        StartTask(CloseNextFrame());
    } else if (StoreFirstLineup()) {
        Game::ServerEventSystem().Add(ServerCmd::StartPvpTime, this, &TeamBuilder::FirstStartPvpTimeCallback);
    } else {
        _closeButton->SetButtonEnabled(true);
        OnInvalidFormationTechLoss();
        return false;
    }
    DisableCloseButton();
    if (IsHalfTime()) StoreSubstitutions();
    if (state.PvPTournamentManager().IsInTournament()) state.PvPTournamentManager().StopTimer();
    Game::Match().StartPvPTime();
    return true;
}

// Where no whole eleven is stored either, the automatic one plays.
bool TeamBuilder::StoreFirstLineup() {
    CompleteEleven();
    if (!_currentFormation->IsValidPlayersOnField()) RandomizePlayerOnField();
    if (!_currentFormation->IsValidPlayersOnField()) return false;
    if (DivisionManager* competition = Competition())
        competition->Division().Formation = std::make_shared<Formation>(*_currentFormation);
    else
        Game::State().Team().SaveFormations(_currentFormation.get(), nullptr);
    return true;
}

void TeamBuilder::StoreSubstitutions() {
    CompleteEleven();
    KeepBreakLineup();  // The line may be cut before the server has it.
    if (GetPlayerSubstitutionsInCount() + OriginFormation().Substitutions().size() > MaxSubstitutionsCount) return;
    for (const vamra::Substitution& made : GetTempSubstituteCount()) *_currentFormation->Substitutions().Add() = made;
    Game::State().Team().UpdateHalfTimeFormation(*_currentFormation);
}

Task TeamBuilder::CloseNextFrame() {
    co_await NextFrame();
    Close(true);
}

void TeamBuilder::FirstStartPvpTimeCallback() {
    Game::ServerEventSystem().Remove(this);
    Game::SceneLoader().LoadScene("Viewer 3D", true);
}

// The match itself hears the server's word, and ends the waiting.
void TeamBuilder::OnInvalidFormationTechLoss() {
    if (Game::Match().Type() != MatchType::PvPTournament) return;
    Game::State().PvPTournamentManager().StopTimer();
    Close(true);
    if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur);
}

// Leaving is over when the window beneath would at once lead here again.
void TeamBuilder::StartTimedClose() {
    const Match& match = Game::Match();
    int64_t limit = GetTimeToServerEndTime(match.MatchStartTime());
    if (match.Type() == MatchType::PvPTournament) {
        const auto& options = Game::Parameters().PvPTournamentParameters.Options;
        limit = IsHalfTime() ? limit - options.TimeInStatsScreen : IsBeforeMatch() ? limit - options.TimeInBuilder : 0;
    } else if (match.IsChampOrCLMatchType() && IsHalfTime()) {
        limit -= match.TimeoutBeforeNextTime() - match.TimeInStatsScreen();
    } else {
        return;
    }
    if (limit < 1)
        DisableCloseButton();
    else
        StartTask(DisableCloseButtonAfter(limit - 1));
}

void TeamBuilder::DisableCloseButton() { _closeButton->SetButtonEnabled(false); }

Task TeamBuilder::DisableCloseButtonAfter(int64_t seconds) {
    co_await RealSeconds(static_cast<double>(seconds));
    DisableCloseButton();
}

void TeamBuilder::StartToSendPvpFormation() {
    if (Game::Match().IsPvPMatchType() && (IsBeforeMatch() || IsHalfTime())) StartTask(SendPvPFormationToOpponent());
}

Task TeamBuilder::SendPvPFormationToOpponent() {
    vamra::Formation sent = _currentFormation->FormationData();
    for (;;) {
        co_await RealSeconds(SYNC_SECONDS);
        GameState& state = Game::State();
        const MatchType type = Game::Match().Type();
        const bool isAwaited =
            type == MatchType::PvEChampionship      ? state.ChampionshipManager().Division().IsPrepareForMatchTime()
            : type == MatchType::PvEChampionsLeague ? state.ChampionsLeagueManager().Division().IsPrepareForMatchTime()
                                                    : true;
        const bool isSending = Game::ServerEventSystem().IsLocked(ServerCmd::SendPvpFormation);
        if (isAwaited && !isSending && Game::Match().Phase() == MatchPhase::LineUp &&
            !protocol::Equal(sent, _currentFormation->FormationData())) {
            vamra::PvPTimeInfo info;
            info.set_match_id(Game::Match().CurrentMatchId());
            info.set_state(vamra::FIRST_TIME);
            *info.mutable_formation() = _currentFormation->FormationData();
            if (Game::ServerEventSystem().Request(ServerCmd::SendPvpFormation, info)) sent = info.formation();
        }
        _teamInfo->UpdateState();
    }
}

}  // namespace client
