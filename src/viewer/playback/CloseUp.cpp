#include "viewer/playback/CloseUp.h"

#include "viewer/frames/PostProcessorUtils.h"

namespace client {

namespace {
constexpr int LONGEST = 40, FRAMES_OF_HIS_WAY = 10;
constexpr float LENS = 8, HALF_A_MAN = .35f;  // Metres.

// For how much of him is hidden, or how much of the picture is somebody else's back.
float Hindrance(const Frame3d& frame, const engine::Footballer* footballer, vec2 place, vec2 back) {
    constexpr float CROWDING_FROM = 2.5f, CROWDING = 1.2f;
    float worst = 0;
    for (const auto& [other, unit] : frame.FootballersInfo) {
        const vec2 way = unit.Coords - place;
        const float along = glm::dot(way, back), aside = std::abs(way.x * back.y - way.y * back.x);
        if (other == footballer || along < .2f || along > LENS) continue;
        if (aside < HALF_A_MAN * (2 - along / LENS))
            worst = 1;
        else if (along > CROWDING_FROM && aside < CROWDING)
            worst = std::max(worst, .5f);
    }
    return worst;
}

// Of the whole shot from there. The lens may not be in a goal or the stands either.
float Hindrances(const Playhead& at, const engine::Footballer* footballer, float direction) {
    constexpr float TO_THE_BOARDS = 4.5f, BESIDE_THE_GOAL = 6, OFF_LIMITS = 2;
    const vec2 back = -Direction(direction);
    float hindrances = 0;
    for (int count = 0; count <= LONGEST; count += 2) {
        const Frame3d& frame = at.Ahead(count);
        const UnitInfo3d* unit = frame.FootballersInfo.Find(footballer);
        if (!unit || (count > 0 && &frame == &at.Ahead(count - 1))) break;
        const vec2 lens = glm::abs(unit->Coords + back * LENS);
        const float farthest = Pitch::GOAL_LINE + (lens.y < BESIDE_THE_GOAL ? -.5f : TO_THE_BOARDS);
        if (lens.y > Pitch::TOUCH_LINE + TO_THE_BOARDS || lens.x > farthest) hindrances += OFF_LIMITS;
        hindrances += Hindrance(frame, footballer, unit->Coords, back);
    }
    return hindrances;
}
}  // namespace

float DirectionOfCloseUp(const Playhead& at, const engine::Footballer* footballer) {
    constexpr float BEST_ASIDE = 22, DEGREES_FOR_A_HINDRANCE = 30;
    const UnitInfo3d* unit = at.From().FootballersInfo.Find(footballer);
    if (!unit) return 90;
    const UnitInfo3d* then = at.Ahead(FRAMES_OF_HIS_WAY).FootballersInfo.Find(footballer);
    const vec2 later = then ? then->Coords : unit->Coords;
    const float against =
        (glm::distance(unit->Coords, later) > 1 ? GetAngleNorm(unit->Coords, later) : unit->ViewAngle) + 180;
    constexpr std::array ASIDE{22.f, -22.f, 0.f, 11.f, -11.f, 33.f, -33.f, 45.f, -45.f, 60.f, -60.f, 75.f, -75.f};
    return against + std::ranges::min(ASIDE, {}, [&](float aside) {
               return Hindrances(at, footballer, against + aside) +
                      std::abs(std::abs(aside) - BEST_ASIDE) / DEGREES_FOR_A_HINDRANCE;
           });
}

bool IsCovered(const Frame3d& frame, const engine::Footballer* footballer, float direction) {
    const UnitInfo3d* unit = frame.FootballersInfo.Find(footballer);
    return unit && Hindrance(frame, footballer, unit->Coords, -Direction(direction)) >= 1;
}

}  // namespace client
