/*
 * Plays a match through with nobody at the screen, by doing in each phase what the user's windows
 * and viewer would have done. PlayMatch alternates AutoMatch::Step, which answers the phase the
 * match is in, with LocalGame::Settle, which carries the consequences between client and server. A
 * match must have been ordered, restored or loaded first, since an idle one is refused. FindTie
 * builds on the same loop: it rewrites the running match on the server, restarts the client and
 * plays again until a seed fits.
 */
#include "rig/AutoMatch.h"

#include "match-lab/Match.h"
#include "model/GameState.h"
#include "model/competitions/WorldTournamentManager.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/PlayerTeam.h"
#include "rig/LocalGame.h"
#include "server/matches/Bots.h"

#include <thread>

namespace client {

namespace {
// Leaves a valid lineup alone. Otherwise the repair is made on a copy, which reaches the team
// through SaveFormations.
void MendLineup(PlayerTeam& team) {
    if (team.BeforeMatchFormation()->IsValidPlayersOnField()) return;
    Formation lineup(*team.BeforeMatchFormation());
    Game::State().SchemesCombination().AutoSetupTeamScheme(lineup);
    team.SaveFormations(&lineup, nullptr);
}

void Substitute(PlayerTeam& team) {
    Formation& lineup = *team.HalfTimeFormation;
    const auto off =
        std::ranges::find_if(lineup.PlayersOnField(), [](const auto& place) { return place.value() != vamra::GK; });
    const auto on = std::ranges::find_if(team.TeamList(), [&](const PlayerPtr& player) {
        return !player->IsGoalkeeper() && !lineup.ContainsPlayer(*player) && player->CanBeOnField(&lineup);
    });
    // With no fitting field player outside the lineup, or with the substitutions used up, the
    // lineup stays as it is.
    if (on == team.TeamList().end() || lineup.Substitutions().size() >= engine::MaxSubstitutionsInMatch) return;
    vamra::Substitution& change = *lineup.Substitutions().Add();
    // The key of the place must be read before the last line overwrites it, or the newcomer would
    // be recorded as replacing himself.
    change.set_who_id(off->key());
    change.set_by_whom_id((*on)->PlayerId());
    off->set_key((*on)->PlayerId());
}
}  // namespace

bool AutoMatch::Step() {
    Match& match = Game::Match();
    switch (match.Phase()) {
        case MatchPhase::LineUp:
            if (!match.CurrentTimeRecord() && !match.IsChampOrCLMatchType()) MendLineup(match.PlayerTeam());
            if (changesAtBreak && match.NextTimeNumber() == engine::TimeNumber::SECOND_TIME)
                Substitute(match.PlayerTeam());
            match.StartPvPTime();
            break;
        case MatchPhase::AwaitingOpponent:
        case MatchPhase::Generating:
            if (!match.Viewer()) match.OnViewerReadyToGenerate(*this);
            break;
        case MatchPhase::Playing:
            // A pause, which is also the initial state, holds the time back. After SetPause(false)
            // the next step ends the time and sets the pause again, so one release ends one time.
            if (std::exchange(_pause, true)) break;
            match.ShowMatchStatistics();
            match.OnViewerTimeEnded();
            if (match.IsReplayMatch()) match.OnCloseMatchStatistic();
            break;
        case MatchPhase::Break:
        case MatchPhase::Finishing:
            match.OnCloseMatchStatistic();
            break;
        case MatchPhase::Result:
            match.OnCloseMatchRewards();
            // Closing the rewards may leave the match in this phase, and then the league change is
            // still to be closed.
            if (match.Phase() == MatchPhase::Result) match.OnCloseLeagueChange();
            break;
        default:
            break;
    }
    return match.Phase() == MatchPhase::Idle;
}

// The record is kept before the match hears that the viewer is ready, so CurrentCountFrames
// already speaks of this time if it is asked in between.
void AutoMatch::ProcessFrames(const Match::TimeRecordPtr& time) {
    times.push_back(time);
    Game::Match().OnViewerReadyToShowMatch();
}

int AutoMatch::CurrentCountFrames() const { return times.empty() ? 0 : times.back()->Stats.FramesCount; }

std::string DigestOf(std::span<const Match::TimeRecordPtr> times) {
    lab::Match match{};
    for (const auto& time : times) match.times.push_back(std::const_pointer_cast<engine::TimeRecord>(time));
    return lab::Digest(match);
}

// `stopWhen` is asked before each step and again right after it, ahead of the settling, so that a
// stop leaves the match just as the step left it.
void PlayMatch(LocalGame& game, AutoMatch& user, const std::function<bool()>& stopWhen) {
    constexpr int MOST_STEPS = 100;
    if (Game::Match().Phase() == MatchPhase::Idle) throw std::runtime_error("no match was asked for");
    const size_t knownProblems = game.problems.size();
    for (int steps = 0; !(stopWhen && stopWhen());) {
        const bool over = user.Step();
        if (stopWhen && stopWhen()) return;
        game.Settle();
        if (over) return;
        const Match& match = Game::Match();
        // Generating takes real time, so such a round sleeps a millisecond and is not counted.
        // Once a new problem is logged, these rounds count as well, and the hundredth counted
        // round throws instead of waiting forever.
        const bool engineWorks = match.Phase() == MatchPhase::Generating && game.problems.size() == knownProblems;
        if (engineWorks)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        else if (++steps == MOST_STEPS)
            throw std::runtime_error("the match is stuck: " + match.ToString() + "; " +
                                     (game.problems.empty() ? game.log.back() : game.problems.back()));
    }
}

const LastMatchInfo& PlayMatch(LocalGame& game) {
    AutoMatch user;
    PlayMatch(game, user);
    return *Game::Match().LastMatchInfo();
}

void OrderBotMatch(LocalGame& game, int choice) {
    const auto offer = game.Ask<vamra::PvpBotsResponse>(ServerCmd::PvpLeagueFindBot);
    if (!offer || !Game::Match().CreateMatch(offer->bots().at(choice).id(), MatchType::PvPLeague))
        throw std::runtime_error("no match against a bot can be asked for");
}

bool RestoreMatch(LocalGame& game) {
    const auto& matches = Game::LoginNotifications().matches_to_restore();
    if (matches.empty()) return false;
    const auto id = protocol::Int64(matches[0].match_id());
    // Only the first match on the list is restored.
    Game::Match().RestoreMatch(game.Ask<vamra::MatchRestore>(ServerCmd::RestorePvpMatch, id));
    return true;
}

void FindTie(LocalGame& game, int firstSeed, const std::function<bool()>& stops, const std::function<bool()>& fits,
             AtBreak atBreak) {
    constexpr int SEEDS = 200;
    game.Ask(ServerCmd::WorldTournamentSchedule);
    Game::State().WorldTournamentManager().JoinTournament();
    game.Settle();
    Game::State().WorldTournamentManager().PlayWithOpponent();
    game.Settle();
    // A firstSeed of 1 tries the seeds 1 to 200.
    for (int seed = firstSeed; seed < firstSeed + SEEDS; ++seed) {
        // The opponent keeps his profile id but gets a bot team made for the skill of the player's
        // own team. Times played under the former seed are dropped with it.
        game.Change([seed](server::Request& request) {
            server::RunningMatch& match = *request.club.mutable_matches()->mutable_running();
            *match.mutable_opponent() =
                server::BotTeam(request.tables, {match.opponent().profile_id(), Game::State().Team().Skill()});
            match.set_seed(seed);
            match.clear_times();
        });
        // The change was made on the server alone, so the client starts anew and fetches the
        // altered match from there.
        game.Restart();
        RestoreMatch(game);
        AutoMatch user;
        user.changesAtBreak = atBreak == AtBreak::SUBSTITUTE;
        PlayMatch(game, user, [&] { return Game::Match().Phase() == MatchPhase::Playing && stops(); });
        // The match is left where `stops` halted it, for the caller to go on from.
        if (fits()) return;
    }
    throw std::runtime_error("no such tie was found");
}

}  // namespace client
