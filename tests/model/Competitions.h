/*
 * Drives whole competitions through the client's managers and the local server by moving the
 * game's clock and sending the requests of a match. Most helpers build on two steps: WaitFor runs
 * the clock to the end of a division's current state, and Play takes one match from its order to
 * its finish with a given score. Registration and qualification must come before the matches,
 * because a division has no opponent for the user until it has started. Changes go through the
 * server's request data or through managers, and Settle lets their messages arrive before anything
 * is checked.
 */
#pragma once

#include "model/GameState.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "model/squad/PlayerTeam.h"
#include "rig/LocalGame.h"
#include "server/competitions/Division.h"

#include <gmock/gmock.h>

namespace client {

// The competitions on both sides: the client's managers against the local server, with scores that the test dictates.
class Competitions : public testing::Test {
protected:
    // A Saturday morning with a tournament on, outside of happy time.
    Competitions() : game({.start = FromUtc({2026, 2, 28, 7})}) {
        // The level is set before the login so that the client already receives it with the
        // profile.
        game.Change([](server::Request& request) { request.info.set_manager_level(12); });
        game.LogIn();
    }
    // A problem noted by the rig at any point fails the test, even if all its own checks held.
    void TearDown() override { EXPECT_THAT(game.problems, testing::IsEmpty()); }

    // The state is looked up on each call and not kept, so the helpers follow whatever state is
    // current after another login.
    static GameState& State() { return Game::State(); }
    static ChampionshipDivision& Championship() { return State().ChampionshipManager().Division(); }
    static ChampionsLeagueDivision& ChampionsLeague() { return State().ChampionsLeagueManager().Division(); }
    static const Formation& Lineup() { return *State().Team().BeforeMatchFormation(); }
    static int64_t Own(vamra::ResourceType type) { return State().GetResourceCount(type); }

    // GetEndTime is the time left, not a date, so it can be passed on as the step. Calling this
    // twice crosses two states.
    void WaitFor(const IDivision& division) { game.Advance(static_cast<double>(division.GetEndTime())); }

    // Gives null when the server refuses; the reason is then in game.refusal.
    std::shared_ptr<vamra::PvPTimeOrder> Order(vamra::MatchType type, int64_t opponent) {
        vamra::StartMatchRequest wish;
        wish.set_match_type(type);
        wish.mutable_opponent_id()->set_value(opponent);
        return game.Ask<vamra::PvPTimeOrder>(ServerCmd::StartMatch, wish);
    }
    bool StartTime(int64_t matchId, vamra::PvPState state) {
        vamra::PvPTimeInfo info;
        info.set_match_id(matchId);
        info.set_state(state);
        *info.mutable_formation() = Lineup().FormationData();
        return game.Ask(ServerCmd::StartPvpTime, info) != nullptr;
    }
    // The user is always the first team. Each half is started and then reported as ready to view,
    // but only the first is closed with EndViewPvpTime, as FinishPvpMatch closes the second.
    std::shared_ptr<vamra::MatchFinish> Play(vamra::MatchType type, int64_t opponent, int goals, int against) {
        const auto order = Order(type, opponent);
        // Exceptions stop the test here, since going on without an order would dereference null.
        if (!order) throw std::runtime_error(game.refusal.Message);
        vamra::PvPTimeView view;
        view.set_match_id(order->match_id());
        // This refers into the view, so the score filled in once is sent with both halves. It is
        // the given result, not a share for each half.
        vamra::PvPTimeResult& result = *view.mutable_last_time_result();
        result.mutable_first_team_score()->set_profile_id(UserProfileId());
        result.mutable_first_team_score()->set_score(goals);
        result.mutable_second_team_score()->set_profile_id(opponent);
        result.mutable_second_team_score()->set_score(against);
        for (const auto state : {vamra::FIRST_TIME, vamra::SECOND_TIME}) {
            if (!StartTime(order->match_id(), state)) throw std::runtime_error(game.refusal.Message);
            view.set_state(state);
            view.set_final_time(state == vamra::SECOND_TIME);
            game.Ask(ServerCmd::ReadyToViewPvpTime, view);
            if (!view.final_time()) game.Ask(ServerCmd::EndViewPvpTime, view);
        }
        return game.Ask<vamra::MatchFinish>(ServerCmd::FinishPvpMatch, protocol::Int64(order->match_id()));
    }

    void RegisterForChampionship() {
        // The hour has to be chosen as well: a lineup saved without it does not enter the user
        // into a division.
        State().ChampionshipManager().SetChampionshipTimeId(2);
        State().ChampionshipManager().SavePreSeasonFormation(Lineup());
        game.Settle();
    }
    void PlayChampionship(int goals, int against) {
        PlayChampionshipSeason(goals, against);
        State().ChampionshipManager().SendGetReward();
        game.Settle();
    }
    void PlayChampionshipSeason(int goals, int against) {
        RegisterForChampionship();
        // The first wait ends the registration and leads to the preparation of a match. Each wait
        // in the loop goes on to the kick-off, before which the server refuses to start a half.
        WaitFor(Championship());
        while (Championship().IsChampionshipProcess()) {
            WaitFor(Championship());
            Play(vamra::CHAMPIONSHIP, *Championship().OpponentProfileId(), goals, against);
        }
    }
    void EnterChampionsLeague() {
        // Qualifies directly on the server, which spares the test the championship seasons that
        // would earn it.
        game.Change(server::QualifyForChampionsLeague);
        State().ChampionsLeagueManager().SavePreSeasonFormation(Lineup());
        game.Settle();
        WaitFor(ChampionsLeague());
    }
    void PlayChampionsLeagueRound(int goals, int against) {
        WaitFor(ChampionsLeague());
        Play(vamra::CHAMPIONS_LEAGUE, *ChampionsLeague().OpponentProfileId(), goals, against);
    }

    std::shared_ptr<vamra::MatchFinish> PlayOnTour(int goals, int against) {
        return Play(vamra::WORLD_TOUR, State().WorldTournamentManager().PlayerOpponent()->ProfileID(), goals, against);
    }

    const tables::TournamentEventParam& Event() {
        return *game.Tables().TouramentEventsParam.VisibleEvents(game.Now()).at(0);
    }
    // Joining only reserves a place. The participants are known once the start time has come, so
    // the cup is returned in a state where PlayerOpponent can be asked.
    PvPTournamentManager& JoinTournament(int tier) {
        PvPTournamentManager& cup = State().PvPTournamentManager();
        game.Give(vamra::TICKET, 5);
        cup.PrepareTournament(Event().EventId, Event().TournamentId, tier);
        cup.JoinPreparedTournament();
        game.Settle();
        EXPECT_FALSE(cup.IsParticipantsReady());
        game.Advance(static_cast<double>(cup.GetTournamentStartTime()));
        EXPECT_TRUE(cup.IsParticipantsReady());
        return cup;
    }
    void SetOpponentCame(bool came) {
        game.Change([came](server::Request& request) {
            request.club.mutable_competitions()->mutable_tournament()->set_opponent_came(came);
        });
    }

    LocalGame game;
};

}  // namespace client
