#pragma once

#include "model/squad/BaseTeam.h"

namespace client {

// The other side of a match, in a kit that can be told from the player's.
class OpponentTeam : public BaseTeam {
public:
    // Shares the record's footballers, kit and lineup, and changes the kit there. A bot is always the guest.
    OpponentTeam(const std::shared_ptr<vamra::Team>& team, bool isGuest, const BaseTeam& playerTeam);
    OpponentTeam(const OpponentTeam& source);  // The same footballers and kit, with a lineup of its own; not ready.

    bool IsGuest() const { return _isGuest; }
    void FormationReceived(std::shared_ptr<vamra::Formation> formation);  // Not copied. With none the last one stays.

    bool ReadyForTime = false;  // His lineup of the next time is known.

private:
    void SetupGuestKit(const BaseTeam& playerTeam);

    bool _isGuest;
};

// How well two kits can be told apart on the pitch: 0 for the same first colour, or the same two the other way round.
float Contrast(const vamra::Tshirt& one, const vamra::Tshirt& other);
inline constexpr float CLEAR_CONTRAST = .5f, LEAST_CONTRAST = .35f;  // Below the latter they count as equal.

using PVPTeam = OpponentTeam;  // Bots and other managers are described by the same record.

// Whether what this team did in a match was the opponent's doing.
inline bool IsOpponentEvent(engine::TeamType initiator, bool opponentIsGuest) {
    return (initiator == engine::TeamType::GUEST) == opponentIsGuest;
}

}  // namespace client
