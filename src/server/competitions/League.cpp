/*
 * Runs the PvP seasons and moves the club's rating. Season number and end follow from the calendar
 * alone, so one step leads from any old season to the present one. RateLeagueMatch marks the
 * season as played; when its end has passed, EndSeason ranks only a club with that mark, ages its
 * squad, begins the new season and tells the client. The place reached waits in the login
 * notifications until CollectReward pays for it.
 */
#include "server/competitions/League.h"

#include "server/Features.h"
#include "server/competitions/Ladder.h"
#include "server/economy/Resources.h"
#include "server/economy/Rewards.h"
#include "server/matches/Matches.h"
#include "server/squad/Squad.h"

namespace server {

namespace {
constexpr int64_t FIRST_MONDAY = 4 * DAY_MS;  // Of 1970: seasons follow each other from there, for all clubs alike.

vamra::LoginNotifications& News(Request& request) {
    return *request.club.mutable_profile()->mutable_login_notifications();
}

// The rating falls towards the league's least, never below it: the client keeps its league.
void RankClub(Request& request) {
    vamra::LoginNotifications& news = News(request);
    vamra::ProfilePvPLeague& standing = *request.details.mutable_pvp_league();
    // The last millisecond before the end still belongs to the season's last day, whose ratings
    // count. The place must be found before the rating is lowered below and before BeginSeason
    // moves the end date.
    const int place = PlaceOf(request.tables, standing.elo(), news.season_end_date() - 1);
    const int waiting = news.ready_season_reward_for_position();
    // Of two rewards that wait, the better place stays: 40 remains 40 after a season at 65. A
    // rating below the least earns no place but leaves a waiting one alone.
    if (standing.elo() >= request.tables.SeasonsParams.MinElo)
        news.set_ready_season_reward_for_position(waiting > 0 ? std::min(waiting, place) : place);

    const tables::League* league = request.tables.LeaguesParameters.GetLeagueParam(request.League());
    if (league && standing.elo() > league->MinPoints) {
        const auto above = static_cast<float>(standing.elo() - league->MinPoints);
        // With MinPoints 1,200 and EloKept .5 a rating of 1,500 becomes 1,350.
        standing.set_elo(league->MinPoints + static_cast<int>(above * request.tables.ServerRules.Season.EloKept));
    }
}

// Seasons in which the club didn't play pass it by: they cost it neither rating nor years.
void EndSeason(Request& request) {
    const vamra::LoginNotifications& news = News(request);
    // A match that runs past the end holds the season open, so its result still counts for the old
    // one.
    if (request.now < news.season_end_date() || MatchUnderWay(request)) return;
    // The ids of a club without any season are both 0, which must not pass for a season played.
    if (news.last_played_season_id() == news.current_season_id() && news.current_season_id() != 0) {
        RankClub(request);
        request.Push("kickers_aged", AgeSquad(request));
    }
    // `news` refers to the profile itself, so the event below carries the new season's id and end.
    BeginSeason(request);

    vamra::PvpSeason season;
    season.set_season_id(news.current_season_id());
    season.set_finish_date(news.season_end_date());
    season.set_awaitingrewardforposition(news.ready_season_reward_for_position());
    season.set_currentelo(request.details.pvp_league().elo());
    request.Push("pvp_season_finish_event", season);
}

vamra::PvpSeasonReward CollectReward(Request& request, const Empty&) {
    const int place = News(request).ready_season_reward_for_position();
    if (place <= 0) throw Refusal(vamra::WRONG_STAGE, "no reward waits");
    // Cleared at once, so a second call is refused. A place without a prize in the tables is
    // cleared too and gives an empty reward.
    News(request).set_ready_season_reward_for_position(0);

    Rewards given;
    if (const auto* rows = request.tables.SeasonsParams.Prize.GetRewardsByPlace(place)) Give(request, *rows, given);
    vamra::PvpSeasonReward reward;
    reward.set_final_position(place);
    *reward.mutable_resources() = given.resources;
    *reward.mutable_packs() = given.packs;
    return reward;
}
}  // namespace

void BeginSeason(Request& request) {
    const int64_t length = std::max<int64_t>(request.tables.ServerRules.Season.Days, 1) * DAY_MS;
    // With seasons of 7 days, day 25 since 1970 is in season (25 - 4) / 7 + 1 = 4, which ends as
    // day 32 begins. That moment itself already counts as season 5.
    const int64_t id = (request.now - FIRST_MONDAY) / length + 1;
    News(request).set_current_season_id(id);
    News(request).set_season_end_date(FIRST_MONDAY + id * length);
    News(request).set_season_status(vamra::PLAYABLE_SEASON_STAGE);
    if (News(request).last_played_season_id() > id)
        News(request).clear_last_played_season_id();  // The clock was wrong.
    request.details.mutable_pvp_league()->set_season_id(id);
}

void RateLeagueMatch(Request& request, int eloDelta, bool won, vamra::MatchFinish& finish) {
    vamra::ProfilePvPLeague& standing = *request.details.mutable_pvp_league();
    // The rating stops at 0: with 10 points left, a loss of 25 takes 10. The lines below read the
    // new rating, so this comes first.
    Change(request, vamra::ELO, std::max(eloDelta, -standing.elo()), *finish.mutable_resource_updates());
    standing.set_max_elo(std::max(standing.max_elo(), standing.elo()));
    standing.set_win_count(standing.win_count() + won);
    // Nobody falls back into the tutorial's league.
    const int league = request.tables.LeaguesParameters.GetLeagueNumberByPoints(standing.elo());
    // From level 3 a rating worth 0 leads to level 1, while a club still on level 0 may stay
    // there.
    standing.set_league_level(std::max(league, std::min(standing.league_level(), 1)));
    finish.mutable_league()->set_value(standing.league_level());
    News(request).set_last_played_season_id(News(request).current_season_id());
}

void AddLeague(Commands& commands) {
    commands.On("collect_season_reward", CollectReward);
    // Without this a new club would have an end date of 0, and EndSeason would announce the end of
    // a season it never had.
    commands.ForNewClub(BeginSeason);
    commands.AsTimePasses(EndSeason);
}

}  // namespace server
