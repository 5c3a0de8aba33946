#pragma once

#include "server/Commands.h"

// The one way in which a club plays a match of any competition: order, the handshake of each time, finish, restore.
// A club plays one match at a time, and each match that kicked off is settled exactly once.
// A competition joins with Commands::AddCompetition.
namespace server {

// What a competition says of a match before it begins.
struct Fixture {
    vamra::Team opponent;        // With footballers and lineup. The club is always the home side.
    int64_t matchId = 0;         // From NewMatchId(), where it was published beforehand; 0 takes a new one.
    int64_t lineupDeadline = 0;  // What the client counts down to; 0 gives it two minutes.
    int64_t breakSeconds = 60;
    int64_t patienceSeconds = 0;  // After kick-off: how long the club may be silent; 0 waits for ever.
};

struct Outcome {
    enum class End { Played, TechWin, TechLoss };

    vamra::MatchType type = vamra::UNDEFINED_MATCH_TYPE;
    int64_t matchId = 0, opponentId = 0;
    End end = End::Played;
    int goals = 0, goalsAgainst = 0;            // Without the shoot-out; a technical end is 3:0.
    int penalties = -1, penaltiesAgainst = -1;  // -1 without a shoot-out.

    bool Won() const { return goals + penalties > goalsAgainst + penaltiesAgainst; }
    bool Lost() const { return goals + penalties < goalsAgainst + penaltiesAgainst; }
};

bool IsKnockOut(vamra::MatchType type);
int64_t NewMatchId(Request& request);

// Kicked off and not settled yet: the match of this id, or any. The client plays it once more from the squad after a
// restart, so that nothing may change a footballer's skills meanwhile.
bool MatchUnderWay(const Request& request, int64_t matchId);
bool MatchUnderWay(const Request& request);

// Starts a match with a lineup given earlier; the client finds it at its next log-in. False while another is under way.
bool KickOff(Request& request, vamra::MatchType type, const Fixture& fixture, const vamra::Formation& lineup);

// Orders a match as start_match does, for a request of another name.
vamra::PvPTimeOrder OrderMatch(Request& request, vamra::MatchType type, const Fixture& fixture);

// Forgets the order of this competition that did not kick off. True when there was one: its client still waits.
bool DropOrder(Request& request, vamra::MatchType type);

// The same for one whose kick-off the club has let pass: its client hears that it has lost.
void ForfeitOrder(Request& request, vamra::MatchType type);

// The opponent gives up the match that is ordered or under way, if there is one.
void AwardTechWin(Request& request);

}  // namespace server
