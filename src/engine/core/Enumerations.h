#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

enum class TeamType : int32_t { HOME, GUEST };

// In a play-off a level score after the second time does not end the match.
enum class MatchType : int32_t { REGULAR, PLAYOFF };

// Both halves of extra time are one time.
enum class TimeNumber : int32_t { FIRST_TIME, SECOND_TIME, EXTRA_TIME, PENALTY_SHOOTOUT };

// The half of the pitch whose goal a team defends.
enum class Side : int32_t { Left, Right };

enum class GameStyle : int32_t { TECH = 500, COMBO = 600, SHOOT = 700 };
enum class PassStyle : int32_t { SHORT = 200, MID = 300, LONG = 400 };

constexpr TeamType opponentOf(TeamType team) { return team == TeamType::HOME ? TeamType::GUEST : TeamType::HOME; }
constexpr Side oppositeOf(Side side) { return side == Side::Left ? Side::Right : Side::Left; }

struct TimeType {
    // The minute at which a time begins, and how long it lasts without added minutes.
    static constexpr int getBeginMinute(TimeNumber time) {
        switch (time) {
            case TimeNumber::SECOND_TIME:
                return 45;
            case TimeNumber::EXTRA_TIME:
                return 90;
            case TimeNumber::PENALTY_SHOOTOUT:
                return 120;
            default:
                return 0;
        }
    }
    static constexpr int getTimeDurationInMinutes(TimeNumber time) {
        switch (time) {
            case TimeNumber::EXTRA_TIME:
                return 30;
            case TimeNumber::PENALTY_SHOOTOUT:
                return 15;
            default:
                return 45;
        }
    }
};

}  // namespace engine
