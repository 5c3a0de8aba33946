#include "match/OpponentTeam.h"

namespace client {

OpponentTeam::OpponentTeam(const std::shared_ptr<vamra::Team>& team, bool isGuest, const BaseTeam& playerTeam)
    : BaseTeam(team, KitOf::Opponent), _isGuest(isGuest || team->profile_id() < 0) {
    Log(LogLevel::Info,
        std::string("<color=red>Create Opponent team as ") + (_isGuest ? "GUEST" : "HOME") + "</color>");
    SetupGuestKit(playerTeam);
}

OpponentTeam::OpponentTeam(const OpponentTeam& source) : BaseTeam(source), _isGuest(source._isGuest) {}

void OpponentTeam::FormationReceived(std::shared_ptr<vamra::Formation> formation) {
    if (formation) HalfTimeFormation = std::make_shared<Formation>(std::move(formation));
}

void OpponentTeam::SetupGuestKit(const BaseTeam& playerTeam) {
    const int colour = _tshirt->primary_color();
    if (colour == playerTeam.GetTshirt().primary_color())
        _tshirt->set_primary_color(colour < 10 ? colour + 2 : colour - 2);
}

}  // namespace client
