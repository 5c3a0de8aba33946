/*
 * Closes a match and turns it into what the club keeps of it. Settle takes the running match out
 * of the club's record, brings injuries and suspensions up to date, condenses the match to an
 * Outcome and passes that to EnterOutcome, which lets the competition finish it before the quests
 * count it. The same MatchFinish travels through these steps and collects what the client is told.
 */
#include "server/matches/MatchSettlement.h"

#include "server/economy/Quests.h"
#include "server/squad/Squad.h"

#include <map>

namespace server {

namespace {
constexpr int TECHNICAL_GOALS = 3;

Outcome OutcomeOf(const RunningMatch& match, Outcome::End end) {
    Outcome outcome{
        .type = match.type(), .matchId = match.id(), .opponentId = match.opponent().profile_id(), .end = end};
    // A technical win is 3:0 and a loss 0:3, and both return before the last time is read, since
    // an order may end this way with no time played.
    if (end != Outcome::End::Played) {
        (end == Outcome::End::TechWin ? outcome.goals : outcome.goalsAgainst) = TECHNICAL_GOALS;
        return outcome;
    }
    const vamra::PvPTimeResult& result = match.times().rbegin()->report().last_time_result();
    outcome.goals = result.first_team_score().score();
    outcome.goalsAgainst = result.second_team_score().score();
    // A shoot-out that ends 4:3 after 2:2 stays apart from the goals; Won() adds it, 6 against 5.
    if (match.times_size() == vamra::PENALTY) {
        outcome.penalties = result.first_team_score().penalty();
        outcome.penaltiesAgainst = result.second_team_score().penalty();
    }
    return outcome;
}

struct Harm {
    vamra::InjuryType injury = vamra::NONE;
    bool sentOff = false;
};

// Keeps the worst injury over all times and enters each reported footballer, even an unhurt one,
// so that UpdateSquad lists him in the finish.
std::map<int, Harm> ReportedHarm(const RunningMatch& match) {
    std::map<int, Harm> harm;
    for (const PlayedTime& time : match.times()) {
        for (const vamra::UpdatedKicker& reported : time.report().kickers()) {
            Harm& his = harm[reported.kicker_id()];
            if (reported.injury() == vamra::LIGHT || reported.injury() == vamra::HEAVY)
                his.injury = std::max(his.injury, reported.injury());
            his.sentOff |= (reported.disqual() & match.type()) != 0;
        }
    }
    return harm;
}

// The client holds a footballer for injured or sent off until the finish names him. After a technical end that may be
// anybody, since a time may have been computed and not yet reported. A suspension lasts for the competition's next
// match.
void UpdateSquad(Request& request, const RunningMatch& match, Outcome::End end, vamra::MatchFinish& finish) {
    std::map<int, Harm> harm = ReportedHarm(match);
    for (vamra::Kicker& kicker : *request.details.mutable_kickers()) {
        if (end == Outcome::End::Played && !harm.contains(kicker.id()) && !(kicker.disqual() & match.type())) continue;
        const Harm& his = harm[kicker.id()];
        if (his.injury > kicker.injury()) Injure(request, kicker, his.injury);
        // Without a new sending-off the bit of this competition is cleared, as the ban has been
        // served: disqual 6 after a match of type 2 becomes 4.
        kicker.set_disqual(his.sentOff ? kicker.disqual() | match.type() : kicker.disqual() & ~match.type());

        vamra::InjuryKicker& injury = *finish.add_kickers_injuries();
        injury.set_kicker_id(kicker.id());
        injury.set_injury(kicker.injury());
        injury.set_injury_update_time(kicker.injury_update_time());
        vamra::KickerCards& cards = *finish.add_kickers_cards();
        cards.set_kicker_id(kicker.id());
        cards.set_disqual(kicker.disqual());
    }
}
}  // namespace

const Competition& CompetitionOf(const Request& request, vamra::MatchType type) {
    for (const Competition& competition : request.commands.competitions)
        if (competition.type == type) return competition;
    throw Refusal(vamra::BAD_REQUEST, "no such kind of match");
}

bool IsDecided(const RunningMatch& match) {
    return match.times_size() > 0 && match.times().rbegin()->report().final_time();
}

vamra::MatchFinish Settle(Request& request, Outcome::End end) {
    Matches& matches = *request.club.mutable_matches();
    // A copy, since clearing the record empties the original while the steps below still read it.
    const RunningMatch match = matches.running();
    matches.clear_running();
    // Steps of this match that still arrive are then passed over by CameTooLate instead of
    // refused.
    matches.set_last_settled(match.id());

    vamra::MatchFinish finish;
    if (!PlaysWithCopies(match.type())) UpdateSquad(request, match, end, finish);
    const Outcome outcome = OutcomeOf(match, end);
    EnterOutcome(request, outcome, finish);
    return finish;
}

void EnterOutcome(Request& request, const Outcome& outcome, vamra::MatchFinish& finish) {
    using enum tables::Action;
    CompetitionOf(request, outcome.type).finish(request, outcome, finish);
    // A technical win counts as played and won, but its 3:0 feeds neither the goals nor the clean
    // sheet.
    if (outcome.end != Outcome::End::TechLoss) Count(request, MatchPlayed);
    if (outcome.Won()) Count(request, MatchWon);
    if (outcome.end != Outcome::End::Played) return;
    if (outcome.goals > 0) Count(request, GoalScored, outcome.goals);
    if (outcome.goalsAgainst == 0) Count(request, CleanSheet);
}

}  // namespace server
