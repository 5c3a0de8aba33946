#pragma once

namespace client {

class IDivision;

// Which division and which next opponent the player has looked at. The device keeps it for each place that marks what
// is new, under keys of its own.
struct SeenMarks {
    const char *division, *opponent;
};
inline constexpr SeenMarks MENU_CHAMPIONSHIP{"NEW_CHAMPIONSHIP_ID", "NEW_CHAMPIONSHIP_OPPONENT"},
    MENU_CHAMPIONS_LEAGUE{"NEW_CL_ID", "NEW_CL_OPPONENT"},
    CARD_CHAMPIONSHIP{"CHAMPIONSHIP_CARD_CHAMPIONSHIP_ID", "CHAMPIONSHIP_CARD_CHAMPIONSHIP_OPPONENT"},
    CARD_CHAMPIONS_LEAGUE{"CL_CARD_DIVISION_ID", "CL_CARD_OPPONENT"};

bool HasBeenSeen(const IDivision& division, const SeenMarks& marks);
void MarkSeen(const IDivision& division, const SeenMarks& marks);

}  // namespace client
