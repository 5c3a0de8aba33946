#pragma once

namespace client {

enum class RestoreType { None, InTime, InHalfTimeBuilder };

// Where a match stands; each phase is named after what it waits for, or after what the user does in it.
enum class MatchPhase {
    Idle,
    AwaitingOrder,
    LineUp,  // Left by StartPvPTime().
    AwaitingOpponent,
    Generating,  // Until the viewer has the time; for a restore or a replay, all times so far.
    AwaitingView,
    Playing,
    AwaitingBreak,
    Break,      // Left by OnCloseMatchStatistic().
    Finishing,  // Until the server's finish has come and the statistics are closed, in either order.
    Result,     // Left by OnCloseMatchRewards().
};

}  // namespace client
