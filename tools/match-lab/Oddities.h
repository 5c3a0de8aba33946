#pragma once

#include "Match.h"

#include <array>
#include <string_view>

namespace lab {

// What a viewer would laugh at. The delivered data give none of it.
inline constexpr auto ODDITY_KINDS = std::to_array<std::string_view>({
    "kick_taken_back",      // A man kicks, and the ball stays at his foot.
    "offside_when_onside",  // Judged in the frame of the pass.
    "keeper_own_goal",
    "whistle_in_run_up",
    "corner_denied",
    "added_time_cut_short",
    "out_not_judged",
    "newcomer_unannounced",  // The viewer has no figure for him.
    "ball_drops",            // By more than a metre in a third of a frame.
    "ball_in_the_stands",
    "idle_spell",        // One side has the ball for 15 seconds, and nobody goes for it.
    "shot_backwards",    // He kicks it away from the goal that he attacks.
    "rebound_too_fast",  // Above 150 km/h off somebody who didn't kick it.
    "foul_from_afar",
});

struct Oddity {
    std::string_view kind;
    int frame;  // Counted over the whole match.
};

std::vector<Oddity> FindOddities(const Match& match);

// 1 when the team attacks towards +x, else -1.
double Direction(const engine::Frame& frame, engine::TeamType team);
bool HasEvent(const engine::Frame& frame, engine::GameEventType type);
// The engine has no event for it: the referee stops play and points, and nobody was fouled.
bool IsOffsideCall(const engine::Frame& before, const engine::Frame& frame);

}  // namespace lab
