/*
 * Keeps the user's league, rating and season in step with the server. League and rating are read
 * from and written to the detailed profile, while the season's id, end and waiting reward are
 * fields here. InitFrom sets these fields and registers the handlers that later change them.
 */
#include "model/competitions/LeagueManager.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/competitions/Top100Manager.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"

#include <pvp.pb.h>
#include <algorithm>

namespace client {

namespace {
// Before the profile is there, reads fall back to the message's default instance, so league and
// rating are 0.
const vamra::ProfilePvPLeague& Standing() {
    return Game::DetailedProfile() ? Game::DetailedProfile()->pvp_league()
                                   : vamra::ProfilePvPLeague::default_instance();
}
}  // namespace

void LeagueManager::InitFrom(const vamra::Profile& profile) {
    ServerEventSystem& server = Game::ServerEventSystem();
    // InitFrom can run again at a later login; without this the handlers would be registered
    // twice.
    server.Remove(this);
    server.Add(ServerCmd::PvpSeasonFinishEvent, this, &LeagueManager::PvpSeasonFinish, ServerEventPriority::High);
    server.Add(ServerCmd::KickersAged, this, &LeagueManager::OnKickersAged, ServerEventPriority::High);
    server.Add(ServerCmd::Debug, this, &LeagueManager::DebugMessage, ServerEventPriority::High);
    server.Add(ServerCmd::CollectSeasonReward, this, &LeagueManager::RewardCollected, ServerEventPriority::High);

    const vamra::LoginNotifications& news = profile.login_notifications();
    _seasonId = news.current_season_id();
    _lastPlayedSeasonId = news.last_played_season_id();
    _seasonEndDate = news.season_end_date();
    _positionForReward = news.ready_season_reward_for_position();
    Log(LogLevel::Info, Format("League Inited from profile: Current League ({0}) CurrentPoints ({1}) SeasonEnd ({2})",
                               CurrentLeague(), CurrentElo(), _seasonEndDate));
}

int LeagueManager::CurrentLeague() const { return Standing().league_level(); }
void LeagueManager::SetCurrentLeague(int league) {
    // Unlike the getter, both setters need a loaded profile.
    Game::DetailedProfile()->mutable_pvp_league()->set_league_level(league);
}
int LeagueManager::CurrentElo() const { return Standing().elo(); }
void LeagueManager::SetCurrentElo(int elo) { Game::DetailedProfile()->mutable_pvp_league()->set_elo(elo); }

const tables::League* LeagueManager::NextLeagueParam() const {
    return Game::Parameters().LeaguesParameters.GetLeagueParam(CurrentLeague() + 1);
}

int64_t LeagueManager::SeasonTimeLeft() const { return GetTimeToServerEndTime(_seasonEndDate); }

Moment LeagueManager::SeasonEndDate() const {
    const Moment now = Now();
    // The end date starts as the largest int64, so seconds times 1000 could overflow. The seconds
    // are first capped at what still fits: if the maximum were 10000 and now 4000, at most 6 would
    // be added, giving exactly 10000. An ordinary 3 seconds at 5000 give 8000.
    return now + std::min(SeasonTimeLeft(), (std::numeric_limits<Moment>::max() - now) / 1000) * 1000;
}

int64_t LeagueManager::RatingPositionInSeason() const {
    if (SeasonRewardWaiting()) return _positionForReward;
    // Until the game is set up there is no rating list to ask, and the largest number stands for a
    // place behind all others.
    if (!Game::Inited()) return std::numeric_limits<int64_t>::max();
    return Game::State().Top100Manager().GetGlobalByElo().GetSelfPlace();
}

void LeagueManager::OnCollectSeasonReward() { Game::ServerEventSystem().Request(ServerCmd::CollectSeasonReward); }

void LeagueManager::RewardCollected(const vamra::PvpSeasonReward& reward) {
    // Ends SeasonRewardWaiting, so RatingPositionInSeason goes back to the present place.
    _positionForReward = -1;
    for (const vamra::ShopPack& pack : reward.packs()) Game::State().Team().AddFootballersOf(pack);
}

void LeagueManager::PvpSeasonFinish(const vamra::PvpSeason& season) {
    // _lastPlayedSeasonId is left alone: if it is 12 and the new season is 13, IsInActiveSeason is
    // false until OnLeagueMatchPlayed is called.
    _seasonId = season.season_id();
    _seasonEndDate = season.finish_date();
    _positionForReward = season.awaitingrewardforposition();
    SetCurrentElo(season.currentelo());
}

void LeagueManager::OnKickersAged(const std::shared_ptr<vamra::UpdatedKickers>& aged) {
    for (const auto& kicker : protocol::Parts(aged, aged->mutable_updated_kickers()))
        Game::State().Team().UpdateTeam(kicker);
    // Cleared once, after all the footballers are updated, so that no scheme from before the
    // change is kept.
    Game::State().SchemesCombination().ClearSchemes();
}

void LeagueManager::DebugMessage(const vamra::DebugResourcesResponse& answer) {
    // The league is worked out from the rating in the profile, not from the value in the update.
    for (const vamra::ResourceUpdate& update : answer.resource_updates().resource_updates())
        if (update.type() == vamra::ELO)
            SetCurrentLeague(Game::Parameters().LeaguesParameters.GetLeagueNumberByPoints(CurrentElo()));
}

}  // namespace client
