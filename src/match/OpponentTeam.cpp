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

// In Oklab, where colours that are equally far apart look equally different.
vec3 AsSeen(vec3 color) {
    constexpr glm::mat3 CONES{{.4122f, .2119f, .0883f}, {.5363f, .6807f, .2817f}, {.0515f, .1074f, .6300f}};
    constexpr glm::mat3 OPPONENTS{{.2105f, 1.9780f, .0259f}, {.7936f, -2.4286f, .7828f}, {-.0041f, .4506f, -.8087f}};
    return OPPONENTS * glm::pow(CONES * glm::pow(color, vec3(2.2f)), vec3(1 / 3.f));
}

// From the stands a kit is one colour: mostly its first.
vec3 FromAfar(const vamra::Tshirt& kit) {
    return glm::mix(Cloth(kit.primary_color()), Cloth(kit.secondary_color()), .35f);
}
}  // namespace

float Contrast(const vamra::Tshirt& one, const vamra::Tshirt& other) {
    constexpr float BLACK_AND_WHITE = 1.8f;
    const auto between = [](vec3 a, vec3 b) { return BLACK_AND_WHITE * glm::distance(AsSeen(a), AsSeen(b)); };
    return std::min(between(FromAfar(one), FromAfar(other)),
                    between(Cloth(one.primary_color()), Cloth(other.primary_color())));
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

    // Red and blue stripes against blue and black: he changes into an away kit, trimmed in his club's colour. Which one
    // depends on that colour too, or all guests would look alike.
    constexpr int WHITE = 0, YELLOW = 2, NAVY = 6, BLACK = 8, PURPLE = 9, SILVER = 12, ROYAL = 16, GRAPHITE = 19;
    constexpr int CREAM = 25, PLUM = 27;
    constexpr std::pair<int, int> AWAY_KITS[] = {
        {WHITE, SILVER}, {NAVY, ROYAL}, {YELLOW, CREAM}, {BLACK, GRAPHITE}, {PLUM, PURPLE}};
    _tshirt->set_ternary_color(colour);
    for (size_t i = 0; i < std::size(AWAY_KITS); ++i) {
        const auto& [first, second] = AWAY_KITS[(static_cast<size_t>(colour) + i) % std::size(AWAY_KITS)];
        _tshirt->set_primary_color(first);
        _tshirt->set_secondary_color(second);
        if (Contrast(*_tshirt, playerTeam.GetTshirt()) >= CLEAR_CONTRAST) return;
    }
}

}  // namespace client
