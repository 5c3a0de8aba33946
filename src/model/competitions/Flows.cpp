#include "model/competitions/Flows.h"

#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "app/startup/ReinitHandler.h"
#include "match/Match.h"
#include "match/PlayerTeam.h"
#include "model/GameState.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

#include <pvp.pb.h>

namespace client {

int64_t UserProfileId() { return Game::DetailedProfile() ? Game::DetailedProfile()->profile_id() : 0; }
int UserBest11() { return Game::State().Team().Skill(); }

bool IsTeamBuilderOpen(BuilderType type) {
    const Weak<ITeamBuilder>& builder = Game::State().TeamBuilder;
    return builder && builder->BuilderType() == type;
}

void OpenTeamBuilder(BuilderType type) { Game::WindowsManager().OpenWindow(PrefabNames::TeamBuilder, type); }

void ShowRefusal(const SFSProtocolResponse& response) {
    if (Game::Preloader) Game::Preloader->Hide();
    if (response.IsCodePvPDisabled())
        WindowsManager::OpenPopup("tech_works_soon");
    else if (response.Code == vamra::NOT_EXISTED_TOURNAMENT)
        WindowsManager::OpenPopup("too_late");  // It ended while the request was on its way.
    else
        Game::Reinit->ShowError("something_goes_wrong");
}

bool MatchRequest::Send(int64_t opponentId, MatchType type, std::function<void()> then) {
    if (!Game::State().Match().CreateMatch(opponentId, type)) return false;
    _type = type;
    _then = std::move(then);
    Game::ServerEventSystem().Remove(this);
    Game::ServerEventSystem().Add(ServerCmd::StartMatch, this, &MatchRequest::OnOrder, ServerEventPriority::Default,
                                  &MatchRequest::OnRefusal);
    return true;
}

void MatchRequest::OnOrder() {
    Game::ServerEventSystem().Remove(this);
    const Match& match = Game::State().Match();
    const auto then = std::exchange(_then, {});
    if (then && match.Type() == _type && match.OpponentTeam()) then();
}

void MatchRequest::OnRefusal(const SFSProtocolResponse& response) {
    Game::ServerEventSystem().Remove(this);
    Game::State().Match().ClearAll();
    ShowRefusal(response);
}

void SetCurrentMatchId(int64_t matchId) { Game::State().Match().SetCurrentMatchId(matchId); }

void OpenLastMatchPack() {
    const std::shared_ptr<vamra::MatchFinish> rewards = Game::State().Match().LastMatchInfo()->Rewards;
    if (!rewards || !rewards->has_shop_pack_reward()) return;
    const vamra::ShopPack pack = rewards->shop_pack_reward();
    rewards->clear_shop_pack_reward();
    Game::State().Team().AddFootballersOf(pack);
    Game::State().OnShopPackWon.Raise(pack);
}

static std::shared_ptr<LastMatchInfo> TechWinInfo(std::shared_ptr<vamra::MatchFinish> finish) {
    const auto info = std::make_shared<LastMatchInfo>();
    info->Type = MatchType::PvPTournament;
    info->Result = PlayerMatchResult::Victory;
    info->ResultType = MatchResultType::TechWin;
    info->MatchStateStage = finish->tournament_stage();
    info->Rewards = std::move(finish);
    return info;
}

void ShowTechWin(std::shared_ptr<vamra::MatchFinish> finish) {
    const auto info = TechWinInfo(std::move(finish));
    Game::State().Match().SetLastMatchInfo(info);
    Game::WindowsQueue().AddWindow(PrefabNames::MatchRewardsWindow, true, info);
    OpenLastMatchPack();
}

TournamentPlayerStatus GetTournamentPlayerStatus(MatchType type) {
    GameState& state = Game::State();
    if (type == MatchType::PvEWorldTour) return state.WorldTournamentManager().CurrentPlayerStatus();
    if (type == MatchType::PvPTournament) return state.PvPTournamentManager().CurrentPlayerStatus();
    if (type == MatchType::PvEChampionsLeague) return state.ChampionsLeagueManager().Division().CurrentPlayerStatus();
    Log(LogLevel::Error, Format("[GetTournamentPlayerStatus] player status unknown for {0}", static_cast<int>(type)));
    return TournamentPlayerStatus::Win;
}

bool GetTournamentStageRewarded(int stage, MatchType type) {
    GameState& state = Game::State();
    if (type == MatchType::PvEWorldTour) return state.WorldTournamentManager().GetStageRewarded(stage);
    if (type == MatchType::PvPTournament) return state.PvPTournamentManager().GetStageRewarded(stage);
    if (type == MatchType::PvEChampionsLeague) return state.ChampionsLeagueManager().Division().GetStageRewarded(stage);
    Log(LogLevel::Error, Format("[GetTournamentStageRewarded] rewarded stage unknown for {0}", static_cast<int>(type)));
    return true;
}

}  // namespace client
