#include "model/competitions/SeenDivisions.h"

#include "app/Game.h"
#include "model/competitions/Division.h"
#include "platform/storage/Preferences.h"

namespace client {

bool HasBeenSeen(const IDivision& division, const SeenMarks& marks) {
    const Preferences& stored = Game::Preferences();
    const bool matchIsAhead = division.IsMatchPrepareState() || division.IsMatchStartingState();
    return (division.IsInDivision() || stored.GetInt(marks.division, -1) == division.DivisionId()) &&
           (!matchIsAhead || stored.GetText(marks.opponent) == division.OpponentProfileIdString());
}

void MarkSeen(const IDivision& division, const SeenMarks& marks) {
    Game::Preferences().SetInt(marks.division, division.DivisionId());
    Game::Preferences().SetText(marks.opponent, division.OpponentProfileIdString());
}

}  // namespace client
