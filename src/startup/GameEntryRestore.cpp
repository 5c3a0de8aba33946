#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "match/Match.h"
#include "model/GameState.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/quests/DailyLoginManager.h"
#include "protocol/Values.h"
#include "startup/GameEntry.h"
#include "ui/windows/WindowsManager.h"

// The last step of the start-up: what the player left unfinished. Its answers are taken the moment they come, since the
// server's next news may already refer to them.
namespace client {

namespace {
const vamra::MatchToRestore* FirstMatchToRestore() {
    constexpr vamra::MatchType RESTORED[] = {vamra::PVP_LEAGUE, vamra::WORLD_TOUR, vamra::CHAMPIONSHIP,
                                             vamra::PVP_TOURNAMENT, vamra::CHAMPIONS_LEAGUE};
    for (const vamra::MatchToRestore& match : Game::LoginNotifications().matches_to_restore())
        if (match.participated() && std::ranges::count(RESTORED, match.match_type())) return &match;
    return nullptr;
}
}  // namespace

Task GameEntry::Restore() {
    GameState& state = Game::State();
    ServerEventSystem& server = Game::ServerEventSystem();
    state.DailyLoginManager().UpdateSubscription(true);

    const vamra::DetailedProfile& details = *Game::DetailedProfile();
    if (details.has_pvp_tournaments() && details.pvp_tournaments().tournament_id() >= 0) {
        server.Add(ServerCmd::PvpTournamentSchedule, this, &GameEntry::OnTournamentSchedule, ServerEventPriority::High);
        co_await Ask(ServerCmd::PvpTournamentSchedule);
    }

    const vamra::MatchToRestore* match = FirstMatchToRestore();
    if (!match) co_return;
    if (match->match_type() == vamra::CHAMPIONSHIP)
        co_await PrepareDivision(state.ChampionshipManager(), ServerCmd::ChampionshipGet);
    if (match->match_type() == vamra::CHAMPIONS_LEAGUE)
        co_await PrepareDivision(state.ChampionsLeagueManager(), ServerCmd::ChampionsLeagueGet);

    server.Add(ServerCmd::RestorePvpMatch, this, &GameEntry::OnMatchRestore, ServerEventPriority::High);
    server.Request(ServerCmd::RestorePvpMatch, protocol::Int64(match->match_id()));
    // Refused if the match has ended meanwhile: then he begins in the main scene.
    co_await Until([&server] { return !server.IsLocked(ServerCmd::RestorePvpMatch); });
}

Task GameEntry::PrepareDivision(DivisionManager& manager, ServerCmd get) {
    if (!manager.Lineup()) co_await Ask(get);
    manager.RenewPlayerList();
}

void GameEntry::OnTournamentSchedule(const std::shared_ptr<vamra::PvPTournament>& tournament) {
    Game::ServerEventSystem().Remove(ServerCmd::PvpTournamentSchedule, this, &GameEntry::OnTournamentSchedule);
    Game::State().PvPTournamentManager().Restore(tournament);
    Game::WindowsManager().AddToStack(MainSceneName, PrefabNames::TournamentScheduleWindow, true);
}

void GameEntry::OnMatchRestore(const std::shared_ptr<vamra::MatchRestore>& restore) {
    _sceneName = Game::Match().RestoreMatch(restore);
}

}  // namespace client
