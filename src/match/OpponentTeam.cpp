#include "match/OpponentTeam.h"

#include "app/assets/Styles.h"

#include <glm/geometric.hpp>

#include <algorithm>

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
}  // namespace

float Contrast(const vamra::Tshirt& one, const vamra::Tshirt& other) {
    constexpr float BLACK_AND_WHITE = 1.8f;
    const auto between = [](int color, int otherColor) {
        return BLACK_AND_WHITE * glm::distance(AsSeen(Cloth(color)), AsSeen(Cloth(otherColor)));
    };
    const float theOtherWayRound = std::max(between(one.primary_color(), other.secondary_color()),
                                            between(one.secondary_color(), other.primary_color()));
    return std::min(between(one.primary_color(), other.primary_color()), theOtherWayRound);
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
    constexpr int MOST_STEPS = 16;  // Through all colours.
    const int step = _tshirt->primary_color() < 10 ? 2 : -2;
    for (int i = 0; i < MOST_STEPS && Contrast(*_tshirt, playerTeam.GetTshirt()) < LEAST_CONTRAST; ++i)
        _tshirt->set_primary_color(_tshirt->primary_color() + step);
}

}  // namespace client
