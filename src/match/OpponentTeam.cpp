#include "match/OpponentTeam.h"

#include "app/assets/Styles.h"

#include <glm/geometric.hpp>

namespace client {

namespace {
vec3 Cloth(int index) {
    const ColorStyle& colors = *Styles::All().Colors("Shirt");
    const Color color = colors.stylesList[colors.Has(index) ? index : 0].color;
    return {color.r, color.g, color.b};
}

// From the stands a kit is one colour: mostly its first.
vec3 FromAfar(const vamra::Tshirt& kit) {
    return glm::mix(Cloth(kit.primary_color()), Cloth(kit.secondary_color()), .35f);
}
}  // namespace

float Contrast(const vamra::Tshirt& one, const vamra::Tshirt& other) {
    return std::min(glm::distance(FromAfar(one), FromAfar(other)),
                    glm::distance(Cloth(one.primary_color()), Cloth(other.primary_color())));
}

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
    if (Contrast(*_tshirt, playerTeam.GetTshirt()) >= CLEAR_CONTRAST) return;

    // Red and blue stripes against blue and black: he changes into an away kit, trimmed in his club's colour.
    constexpr int WHITE = 0, YELLOW = 2, NAVY = 6, SILVER = 12, CREAM = 25, ROYAL = 16;
    _tshirt->set_ternary_color(colour);
    for (const auto& [first, second] : {std::pair(WHITE, SILVER), {NAVY, ROYAL}, {YELLOW, CREAM}}) {
        _tshirt->set_primary_color(first);
        _tshirt->set_secondary_color(second);
        if (Contrast(*_tshirt, playerTeam.GetTshirt()) >= CLEAR_CONTRAST) return;
    }
}

}  // namespace client
