#include "viewer/stadium/scenery/Bowl.h"

namespace client::bowl {

namespace {
constexpr vec2 CORNER_CENTRE(46, 31), UPPER_STEP(.8f, .6f);
constexpr float CORNER_RADIUS = 8, SEAT_WIDTH = .62f;
constexpr int SECTORS_OF_A_CORNER = 3, SECTORS_OF_AN_END = 6, SECTORS_OF_THE_SIDE = 8;

float LostRows(float x) { return 10 * glm::smoothstep(5.f, 57.f, std::abs(x)); }
}  // namespace

vec3 Sector::At(float along, vec2 point) const {
    return glm::mix(feet[0] + outwards[0] * point.x, feet[1] + outwards[1] * point.x, along) + vec3(0, point.y, 0);
}

vec3 Sector::OnRoof(float along, vec2 point) const {
    return At(along, point - UPPER_STEP * LostRows(glm::mix(feet[0].x, feet[1].x, along)));
}

std::array<Tier, 2> Sector::Tiers() const {
    const int upperRows = 14 - static_cast<int>(LostRows((feet[0].x + feet[1].x) / 2));
    return {{{{13.2f, 10.9f}, UPPER_STEP, upperRows, .74f, .42f}, {{.4f, .9f}, {.8f, .42f}, 16, .95f, .55f}}};
}

std::vector<Sector> Sectors() {
    std::vector<std::pair<vec3, vec3>> ring;  // Foot and outward direction.
    const auto add = [&](vec2 centre, float degrees) {
        const vec3 outward(std::sin(glm::radians(degrees)), 0, std::cos(glm::radians(degrees)));
        ring.emplace_back(vec3(centre.x, 0, centre.y) + outward * CORNER_RADIUS, outward);
    };
    const auto leg = [&](vec2 from, vec2 to, float fromAngle, float toAngle, int sectors) {
        for (int i = 0; i < sectors; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(sectors);
            add(glm::mix(from, to, share) * CORNER_CENTRE, glm::mix(fromAngle, toAngle, share));
        }
    };
    leg({-1, -1}, {-1, 1}, -90, -90, SECTORS_OF_AN_END);
    leg({-1, 1}, {-1, 1}, -90, 0, SECTORS_OF_A_CORNER);
    leg({-1, 1}, {1, 1}, 0, 0, SECTORS_OF_THE_SIDE);
    leg({1, 1}, {1, 1}, 0, 90, SECTORS_OF_A_CORNER);
    leg({1, 1}, {1, -1}, 90, 90, SECTORS_OF_AN_END);
    leg({1, -1}, {1, -1}, 90, 180, SECTORS_OF_A_CORNER);
    leg({1, -1}, {-1, -1}, 180, 180, SECTORS_OF_THE_SIDE);
    leg({-1, -1}, {-1, -1}, 180, 270, SECTORS_OF_A_CORNER);
    ring.push_back(ring.front());

    std::vector<Sector> sectors;
    for (size_t i = 0; i + 1 < ring.size(); ++i)
        sectors.push_back({{ring[i].first, ring[i + 1].first}, {ring[i].second, ring[i + 1].second}});
    return sectors;
}

bool IsGuestEnd(vec3 place) { return place.x > 23 && place.z > -8; }

std::vector<Seat> Seats(const Sector& sector) {
    std::vector<Seat> seats;
    for (const Tier& tier : sector.Tiers())
        for (int row = tier.rows - 1; row >= 0; --row) {
            const vec2 point = tier.front + tier.step * static_cast<float>(row);
            const float width = sector.Width(point);
            const float light =
                glm::mix(tier.frontLight, tier.backLight, static_cast<float>(row) / static_cast<float>(tier.rows));
            for (float x = AISLE_WIDTH + .4f; x < width - .1f; x += SEAT_WIDTH)
                seats.push_back({sector.At(x / width, point), light});
        }
    return seats;
}

}  // namespace client::bowl
