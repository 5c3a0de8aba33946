#include "app/GameEntry.h"
#include "app/NextAnswer.h"
#include "match/Match.h"
#include "model/GameState.h"
#include "model/quests/DailyLoginManager.h"
#include "protocol/Values.h"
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

    const vamra::MatchToRestore* match = FirstMatchToRestore();
    if (!match) co_return;

    server.Add(ServerCmd::RestorePvpMatch, this, &GameEntry::OnMatchRestore, ServerEventPriority::High);
    NextAnswer answer(ServerCmd::RestorePvpMatch);
    server.Request(ServerCmd::RestorePvpMatch, protocol::Int64(match->match_id()));
    co_await answer.Comes();
}

void GameEntry::OnMatchRestore(const std::shared_ptr<vamra::MatchRestore>& restore) {
    _sceneName = Game::State().Match().RestoreMatch(restore);
}

}  // namespace client
