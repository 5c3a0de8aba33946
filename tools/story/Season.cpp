// A season of all competitions, client against local game server on a fast clock, told step by step. The engine plays
// every match that the manager comes to. Fails when anything turns out otherwise than the tables promise.
//
//   story season [--every-match]   Without the option he leaves most matchdays to his team.
#include "engine/core/TimeRecord.h"
#include "match/OpponentTeam.h"
#include "model/competitions/CompetitionRows.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/LeagueManager.h"
#include "model/competitions/MarathonsManager.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/Top100Manager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "rig/AutoMatch.h"
#include "rig/LocalGame.h"
#include "server/competitions/Division.h"
#include "server/squad/Footballers.h"
#include "story/Story.h"

#include <iostream>

namespace client::story {
namespace {

using Status = TournamentPlayerStatus;

// Rows of other resources count as nothing: boosters 50, another resource 10 and boosters 5 give
// 55. No rows give 0.
template <class Rows>
int64_t BoostersIn(const Rows& rows) {
    int64_t sum = 0;
    for (const auto& row : rows) sum += row.ResourceType() == vamra::BOOSTERS ? row.Amount : 0;
    return sum;
}

// One game runs through all the steps, and each goes on from the clock and the club that the step
// before has left. Begin must come first, as it logs in; MonthAway comes last and claims what
// League and ChampionsLeague have earned.
class Season {
public:
    explicit Season(bool everyMatch) : _everyMatch(everyMatch) {}

    void Begin();
    void Cup();
    void League();
    void WorldTour();
    void Marathons();
    void Championship();
    void ChampionsLeague();
    void MonthAway();

private:
    void Tell(const std::string& text);
    // Takes a span of game time, not a moment.
    void Wait(int64_t seconds) { _game.Advance(static_cast<double>(seconds)); }
    void Register(DivisionManager& manager);
    void Matchday(DivisionManager& manager, bool attend);
    void PlayOrderedMatch();
    int64_t Collect(const std::function<void()>& collect, ServerCmd again,
                    const protocol::Record& data = server::Empty());

    bool _everyMatch;
    LocalGame _game{{.start = FromUtc({2026, 3, 30, 9})}};  // On the Monday on which a league season begins.
};

void Season::Tell(const std::string& text) {
    // Checked before the line is printed, so that a step with a problem is not told as done.
    ExpectAllIsWell(_game);
    std::cout << FormatDate(UtcDate(_game.Now()), "dd.MM. HH:mm  ") << text << "\n";
}

// Gives the boosters that it brought.
int64_t Season::Collect(const std::function<void()>& collect, ServerCmd again, const protocol::Record& data) {
    // The gain is the difference in the balance, whatever the prize was said to be: 120 before and
    // 170 after give 50. Settling comes in between, so that the answer has arrived before the
    // balance is read again.
    const int64_t before = Has(vamra::BOOSTERS);
    collect();
    _game.Settle();
    const int64_t gained = Has(vamra::BOOSTERS) - before;
    // The same order is sent once more, past the manager that would hold it back, and the server
    // itself must refuse it.
    Expect(!_game.Ask(again, data), "a prize is paid once");
    return gained;
}

void Season::PlayOrderedMatch() {
    // The order for the match may still be on its way.
    _game.Settle();
    AutoMatch user;
    PlayMatch(_game, user);
    const LastMatchInfo& match = *Game::Match().LastMatchInfo();
    Game::Match().OpenLastMatchPack();  // As the bracket's window does when it comes back.
    // The last entry holds the final score. More than two entries mean that the match went on
    // after its two halves.
    const engine::Statistics& stats = user.times.back()->Stats;
    Tell(Format("    {0}:{1} against {2}{3}", stats.Scores.Home, stats.Scores.Guest, match.Opponent->Name,
                user.times.size() > 2 ? ", after more than ninety minutes" : ""));
}

// A club that has come some way: far too good for its league, so that cups can be won.
void Season::Begin() {
    constexpr int MANAGER_LEVEL = 10, SKILL = 20;
    // The change is made on the server before the log-in, so the client gets the stronger club as
    // if it had always been so.
    _game.Change([](server::Request& request) {
        request.info.set_manager_level(MANAGER_LEVEL);
        request.info.set_tickets(3);
        for (vamra::Kicker& kicker : *request.details.mutable_kickers()) {
            // MakeFootballer builds a new man, so the id and the shirt number are saved first and
            // put back; what refers to the old man by id then finds the new one.
            const int id = kicker.id(), number = kicker.number();
            kicker = MakeFootballer(request.tables, request.dice, {kicker.position(), SKILL, 5});
            kicker.set_id(id);
            kicker.set_number(number);
        }
    });
    _game.LogIn();
    Tell(Format("{0} begin the season with a best eleven of {1}.", Team().Name, Team().Skill()));
}

// Enters the club with the formation that the division already holds, then lets the rest of the
// registration time pass, so that the caller finds the competition under way.
void Season::Register(DivisionManager& manager) {
    const IDivision& division = manager.Division();
    manager.OpenPreSeasonBuilder();
    manager.SavePreSeasonFormation(*division.Formation);
    Game::Match().ClearAll();
    _game.Settle();
    Expect(division.State() == vamra::DIVISION_REGISTERED, "the club is registered");
    // GetEndTime is used as the seconds that remain in the current state.
    Wait(division.GetEndTime());
}

// Plays one match of a division, or lets it pass. It may be called before the time for preparation
// or within it; either way that time is reached first.
void Season::Matchday(DivisionManager& manager, bool attend) {
    const IDivision& division = manager.Division();
    if (!division.IsPrepareForMatchTime()) Wait(division.GetEndTime());
    Expect(division.IsMatchStartingState(), "the match can be started");
    // Read before the match, since the manager may show the next opponent afterwards.
    const std::string opponent = manager.Opponent()->opponent_info().team_name();
    if (attend) {
        manager.OpenPreSeasonBuilder();
        return PlayOrderedMatch();
    }
    // Beyond the rest of the preparation, the time for watching must pass too: with 300 seconds
    // left and 120 for watching the clock moves by 420.
    Wait(division.GetEndTime() + _game.Tables().ServerRules.Divisions.WatchSeconds);
    Tell("    The team meets " + opponent + " without its manager.");
}

// Goes through a whole championship. Without the option the manager attends the first match of
// each day, the one with daily index 0, and leaves the others to the team.
void Season::Championship() {
    ChampionshipManager& manager = State().ChampionshipManager();
    ChampionshipDivision& division = manager.Division();
    const tables::DivisionsParams& rules = *division.Params();
    // The time of day must be chosen before the registration.
    manager.SetChampionshipTimeId(rules.TimeChoice.front().id);
    Register(manager);
    Tell("The championship begins in division " + division.DivisionNumberString() + ".");
    while (division.IsChampionshipProcess()) Matchday(manager, _everyMatch || division.DailyGameIndex() == 0);

    for (const auto& club : division.Participants())
        std::cout << Format("{0}{1}. {2}: {3} points, {4}:{5}{6}\n", std::string(18, ' '), club->Place(), club->Name(),
                            club->Score(), club->GoalScored, club->GoalMissed, club->IsPlayer() ? "  <" : "");
    // Read before the prize is claimed, because the claim moves the club on to its next division.
    const int place = division.FindParticipant(UserProfileId())->Place();
    // The first row that reaches down to the place, so the rows must be in rising order: with rows
    // for 1, 3 and 10, place 2 falls into the second. The row's index is then used in the sorted
    // rewards, which must have the same order.
    const auto row = std::ranges::find_if(rules.RewardsCoefs, [&](const auto& row) { return place <= row.Place; });
    const int64_t prize = Collect([&] { manager.SendGetReward(); }, ServerCmd::ChampionshipReward);
    Expect(prize == BoostersIn(GetSortedRewards(rules).at(row - rules.RewardsCoefs.begin())),
           "the place pays as shown");
    // `rules` was taken before the claim and still describes the division just played. The
    // comparison counts as 1 or 0: from division 7 a good place leads to 6, and any other stays at
    // 7.
    Expect(division.DivisionNumber() == rules.DivisionNum - (place <= rules.PlayersWinCount), "the best rise");
    Tell(Format("Place {0} pays {1} boosters. Next season: division {2}.", place, prize,
                division.DivisionNumberString()));
}

void Season::League() {
    LeagueManager& league = State().LeagueManager();
    Tell(Format("A league match, at a rating of {0}.", league.CurrentElo()));
    OrderBotMatch(_game);
    PlayOrderedMatch();
    // The boards are asked for after the match, so that the place told below takes the new rating
    // into account.
    State().Top100Manager().UpdateLeaderBoards();
    _game.Settle();
    Expect(league.IsInActiveSeason(), "the club takes part in the season");
    Tell(Format("The rating is {0}: about place {1}, far behind {2}.", league.CurrentElo(),
                league.RatingPositionInSeason(), State().Top100Manager().GetGlobalByElo().Items().front().Name));
}

void Season::Cup() {
    _game.Advance(LocalGame::DAY);  // The marathon that counts matches begins on Tuesday.
    PvPTournamentManager& cup = State().PvPTournamentManager();
    // The events are looked up afresh after each six hours, as the list may be empty or its first
    // event not yet open.
    while (VisibleEvents().empty() || !VisibleEvents().front()->IsActive(_game.Now()))
        _game.Advance(6 * LocalGame::HOUR);
    const tables::TournamentEventParam& event = *VisibleEvents().front();
    const int squad = Team().PlayersCount();
    // The tier leaves 1 when the cup is won. A defeat keeps it there, and the club enters again;
    // Begin has given it three tickets.
    while (cup.GetTierForEvent(event.EventId) == 1) {
        cup.PrepareTournament(event.EventId, event.TournamentId, 1);
        cup.JoinPreparedTournament();
        _game.Settle();
        Tell("A ticket for the tournament " + cup.CurrentTournamentParam()->Name + ".");
        Wait(cup.GetTournamentStartTime());
        // A defeat or the final victory ends this loop, and the club leaves the tournament in both
        // cases before the tier is looked at again.
        while (cup.CurrentPlayerStatus() == Status::InGame) {
            cup.PlayWithOpponent();
            PlayOrderedMatch();
        }
        cup.LeaveTournament();
    }
    Expect(Team().PlayersCount() > squad, "the first cup brings a pack");
    Tell(Format("The cup is won; its pack makes the squad grow by {0}.", Team().PlayersCount() - squad));
}

void Season::WorldTour() {
    WorldTournamentManager& tour = State().WorldTournamentManager();
    // The schedule must be there before the current country is read.
    _game.Ask(ServerCmd::WorldTournamentSchedule);
    // Kept to be compared by address later on, which shows whether the tour has moved to another
    // country.
    const tables::Country* first = tour.CurrentCountryParam();
    Tell("The world tour begins in " + first->name + ".");
    // One match without the option; with it, he plays on until he is out or has won the tour.
    do {
        tour.PlayWithOpponent();
        PlayOrderedMatch();
    } while (_everyMatch && tour.CurrentPlayerStatus() == Status::InGame);
    const bool won = Game::Match().LastMatchInfo()->Result == PlayerMatchResult::Victory;
    Expect(won ? tour.GetStageRewarded(2) : tour.CooldownTime() > 0, "a win pays, a defeat calls for a rest");
    if (tour.CurrentPlayerStatus() != Status::Win) return;
    // Joining again after a victory is what leads to the next country.
    tour.JoinTournament();
    _game.Settle();
    Expect(tour.CurrentCountryParam() != first, "the tour goes on");
    Tell("On to " + tour.CurrentCountryParam()->name + ".");
}

void Season::Marathons() {
    MarathonsManager& manager = State().MarathonsManager();
    int steps = 0;
    for (const auto& marathon : manager.CurrentActiveMarathons()) {
        if (!marathon->HasReward()) continue;
        const auto claim = [&] {
            // A marathon can have several rewards waiting, so they are claimed one by one, each
            // settled before the next is looked for. A problem ends the loop, which might
            // otherwise go on for ever over a claim that fails.
            for (; marathon->HasReward() && _game.problems.empty(); _game.Settle()) manager.CollectReward(marathon);
        };
        // The boosters gained are of no interest here, but Collect also proves that a further
        // claim is refused.
        Collect(claim, ServerCmd::MarathonReward, protocol::Int32(marathon->EventID()));
        steps += marathon->ClaimedRewardCount();
        Tell(Format("{0} points in {1} are worth {2} of its rewards.", marathon->Score(), marathon->Params().Name,
                    marathon->ClaimedRewardCount()));
    }
    // Counted over all marathons, as a single one may have earned nothing.
    Expect(steps > 0, "the matches have earned a marathon's reward");
}

void Season::ChampionsLeague() {
    ChampionsLeagueManager& manager = State().ChampionsLeagueManager();
    // The server's own code does the qualifying; settling lets the client learn of it before it
    // registers.
    _game.Change(server::QualifyForChampionsLeague);
    _game.Settle();
    Register(manager);
    Tell("Some seasons are skipped: the club plays in the champions league.");
    // At least one match is played, even without the option.
    do Matchday(manager, true);
    while (_everyMatch && manager.Division().State() == vamra::DIVISION_PLAY);
}

void Season::MonthAway() {
    // The month passes while nobody is logged in, and then both sides start anew, so the prizes
    // claimed below must come from what was stored.
    _game.LogOut();
    _game.Advance(30 * LocalGame::DAY);
    _game.RestartServer();
    _game.Restart();
    Tell("The manager is back after a month.");

    ChampionsLeagueManager& manager = State().ChampionsLeagueManager();
    int rounds = 0;
    int64_t shown = 0;
    // Adds up, from the client's tables, the rounds marked as rewarded, to be held against what
    // the server pays.
    for (const auto& round : manager.Division().Params()->Rounds) {
        if (!manager.Division().GetStageRewarded(round.Round)) continue;
        ++rounds;
        shown += BoostersIn(round.Rewards);
    }
    const int64_t prize = Collect([&] { manager.SendGetReward(); }, ServerCmd::ChampionsLeagueReward);
    // The payment may be more than the listed rounds, but not less, and without a round won it
    // must be nothing.
    Expect(prize >= shown && (rounds > 0 || prize == 0), "each round won is paid");
    Tell(Format("Rounds won in the champions league: {0}. They pay {1} boosters.", rounds, prize));

    LeagueManager& league = State().LeagueManager();
    // Read before the claim, since the prize is looked up by this place.
    const int64_t place = league.RatingPositionInSeason();
    Expect(league.SeasonRewardWaiting(), "the league's season has ended");
    const int64_t paid = Collect([&] { league.OnCollectSeasonReward(); }, ServerCmd::CollectSeasonReward);
    Expect(paid == BoostersIn(*_game.Tables().SeasonsParams.Prize.GetRewardsByPlace(place)),
           "the season pays as shown");
    Tell(Format("Place {0} in the league's season pays {1} boosters.", place, paid));
}

}  // namespace

void TellSeason(bool everyMatch) {
    Season season(everyMatch);
    // The order is that of the story: later steps need the club, the matches and the dates that
    // the earlier ones bring about.
    for (const auto step : {&Season::Begin, &Season::Cup, &Season::League, &Season::WorldTour, &Season::Marathons,
                            &Season::Championship, &Season::ChampionsLeague, &Season::MonthAway})
        (season.*step)();
}

}  // namespace client::story
