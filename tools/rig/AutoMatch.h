#pragma once

#include "match/Match.h"

#include <functional>
#include <span>

namespace client {

class LocalGame;

std::string DigestOf(std::span<const Match::TimeRecordPtr> times);  // Of every place, state and event in them.

// A user who plays a match without a screen: he is its lineup builder, its viewer and its result windows, and watches
// each time in no time. One for each match.
class AutoMatch : public Target, public IMatchViewer {
public:
    // Does what the match waits for from the user, if anything. True once it is over and its result is closed.
    bool Step();

    bool changesAtBreak = false;  // He brings on a substitute before the second time.

    std::vector<Match::TimeRecordPtr> times;  // All that he was given to watch.
    std::string Digest() const { return DigestOf(times); }
    float rewoundTo = 0;

    void ProcessFrames(const Match::TimeRecordPtr& time) override;
    int CurrentCountFrames() const override;
    bool Pause() const override { return _pause; }
    void SetPause(bool pause) override { _pause = pause; }
    void RewindOn(float seconds) override { rewoundTo = seconds; }

private:
    bool _pause = true;
};

// Plays the match that was asked for with Match::CreateMatch, restored or loaded as a replay; the clock stands still.
// Throws when it gets stuck. What it brought is in Match::LastMatchInfo() afterwards.
//
//   Game::State().WorldTournamentManager().PlayWithOpponent();
//   PlayMatch(game);
void PlayMatch(LocalGame& game, AutoMatch& user, const std::function<bool()>& stopWhen = {});
const LastMatchInfo& PlayMatch(LocalGame& game);

void OrderBotMatch(LocalGame& game, int choice = 1);  // Of the league; 0 is the weakest on offer.
inline const LastMatchInfo& PlayBotMatch(LocalGame& game, int choice = 1) {
    OrderBotMatch(game, choice);
    return PlayMatch(game);
}

bool RestoreMatch(LocalGame& game);  // After a log-in, as the start-up does; false when there is none.

// Tries the seeds of a world tour tie against an equal. Each is played until `stops`, and the first that `fits` stays.
// Throws when none does.
enum class AtBreak { NO_CHANGE, SUBSTITUTE };
void FindTie(LocalGame& game, int firstSeed, const std::function<bool()>& stops, const std::function<bool()>& fits,
             AtBreak atBreak = AtBreak::NO_CHANGE);

}  // namespace client
