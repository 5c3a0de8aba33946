/*
 * Picks a clip for a penalty shot and leads the taker along the path that belongs to it. A path is
 * a table of way points around the ball, keyed by frames from the kick; InterpolateCoord turns it
 * into a place for a given frame, and GetPenaltyShotAnimation writes that place over the engine's
 * coordinates. The tables are written for one goal and turned round for the other. Once a path is
 * used up, the last displacement is carried on, so the engine's later movement continues without a
 * jump.
 */
#include "viewer/post/AnimationAdder.h"

#include <glm/common.hpp>

// In the engine a penalty's taker stands beside the ball. Here he gets a run-up.
namespace client {

namespace {
// Frames from the kick, and metres from the spot for a kick towards -x.
struct WayPoint {
    // Has to rise strictly within a path, as InterpolateCoord searches by it and divides by the
    // difference of two neighbours.
    int Offset;
    float CoordX, CoordY;
};
using Path = std::vector<WayPoint>;
struct RunUp {
    const char* clip;
    // Last frame after the kick in which the path rules. It may lie past the last way point:
    // PENALTY_LEFT_PATH ends at 5 but rules until 9, so from 5 to 9 he stands at (-1.79, -0.25).
    int endOffset;
    const Path& path;
};

// clang-format off
const Path PANENKA_PATH{
    {-13, 3.56f, -1.49f}, {-12, 3.52f, -1.56f}, {-10, 3.26f, -1.53f}, {-7, 2.53f, -1.3f}, {-6, 2.18f, -1.17f},
    {-4, 1.73f, -0.99f}, {-3, 1.46f, -0.87f}, {-1, 0.51f, -0.5f}, {0, 0, -0.4f}, {1, -0.51f, -0.39f},
    {3, -1.31f, -0.58f}, {5, -1.87f, -0.77f}, {7, -2.28f, -0.97f}, {9, -2.48f, -1.12f}, {12, -2.48f, -1.12f}};
const Path PENALTY_LEFT_PATH{
    {-13, 3.75f, -1.05f}, {-11, 3.57f, -1.05f}, {-9, 3.28f, -0.95f}, {-7, 2.78f, -0.83f}, {-5, 2.19f, -0.74f},
    {-4, 1.83f, -0.69f}, {-3, 1.5f, -0.62f}, {-1, 0.48f, -0.37f}, {0, 0, -0.4f}, {1, -0.56f, -0.46f},
    {2, -0.97f, -0.45f}, {4, -1.6f, -0.34f}, {5, -1.79f, -0.25f}};
const Path PENALTY_RIGHT_PATH{
    {-13, 3.53f, -1.28f}, {-10, 3.26f, -1.29f}, {-6, 2.59f, -1.06f}, {-4, 2.09f, -0.88f}, {-2, 1.22f, -0.61f},
    {0, 0, -0.5f}, {1, -0.47f, -0.4f}, {2, -0.87f, -0.44f}, {3, -1.2f, -0.54f}, {4, -1.53f, -0.72f},
    {5, -1.72f, -0.75f}};
const Path PENALTY_STRAIGHT_PATH{
    {-12, 4.29f, -0.38f}, {-10, 4.26f, -0.31f}, {-9, 4.24f, -0.28f}, {-7, 4.18f, -0.33f}, {-6, 4.01f, -0.34f},
    {-5, 3.66f, -0.42f}, {-4, 3.08f, -0.42f}, {-3, 2.31f, -0.46f}, {-2, 1.52f, -0.49f}, {-1, 0.72f, -0.46f},
    {0, 0, -0.4f}, {1, -0.71f, -0.38f}, {2, -1.36f, -0.41f}, {4, -2.36f, -0.41f}, {6, -2.75f, -0.34f},
    {7, -2.81f, -0.33f}};
const Path PENALTY_STEP_BACK_1_PATH{
    {-22, 0.96f, -0.21f}, {-21, 1.11f, -0.33f}, {-19, 1.53f, -0.35f}, {-16, 2.36f, -0.63f}, {-14, 2.81f, -0.89f},
    {-12, 3.15f, -0.88f}, {-11, 3.2f, -0.9f}, {-10, 3.2f, -0.89f}, {-7, 3.2f, -0.89f}, {-6, 3.15f, -0.85f},
    {-4, 2.72f, -0.8f}, {-2, 1.59f, -0.61f}, {0, 0, -0.4f}, {2, -1.34f, -0.42f}, {4, -2.12f, -0.38f},
    {6, -2.26f, -0.46f}};
const Path PENALTY_STEP_BACK_2_PATH{
    {-22, 1.02f, -0.35f}, {-21, 1.2f, -0.39f}, {-18, 2.11f, -0.31f}, {-14, 3.2f, -0.63f}, {-13, 3.4f, -0.56f},
    {-12, 3.47f, -0.58f}, {-10, 3.47f, -0.62f}, {-7, 3.52f, -0.66f}, {-6, 3.5f, -0.64f}, {-5, 3.37f, -0.62f},
    {-4, 3.04f, -0.62f}, {-3, 2.48f, -0.58f}, {-2, 1.65f, -0.47f}, {0, 0, -0.4f}, {2, -1.23f, -0.47f},
    {4, -1.99f, -0.45f}, {6, -2.47f, -0.41f}, {8, -2.62f, -0.24f}};
const Path PENALTY_STEP_BACK_3_PATH{
    {-13, 3.27f, -0.62f}, {-11, 3.4f, -0.57f}, {-9, 3.4f, -0.54f}, {-8, 3.41f, -0.59f}, {-6, 3.26f, -0.55f},
    {-4, 2.67f, -0.54f}, {-2, 1.46f, -0.51f}, {0, 0, -0.4f}, {2, -1.27f, -0.41f}, {4, -2.17f, -0.55f},
    {6, -2.54f, -0.59f}, {8, -2.62f, -0.51f}};
// clang-format on

constexpr int END_POINT = 9, END_POINT_PANENKA = 12;  // Frames after the kick.
const RunUp PANENKA{"Penalty Panenka Shot", END_POINT_PANENKA, PANENKA_PATH};
const std::array<RunUp, 6> RUN_UPS{{{"Penalty Shot To Left", END_POINT, PENALTY_LEFT_PATH},
                                    {"Penalty Shot To Right", END_POINT, PENALTY_RIGHT_PATH},
                                    {"Penalty Straight", END_POINT, PENALTY_STRAIGHT_PATH},
                                    {"Penalty Step Back 1", END_POINT, PENALTY_STEP_BACK_1_PATH},
                                    {"Penalty Step Back 2", END_POINT, PENALTY_STEP_BACK_2_PATH},
                                    {"Penalty Step Back 3", END_POINT, PENALTY_STEP_BACK_3_PATH}}};

glm::vec2 InterpolateCoord(int offset, const Path& path) {
    const auto point = [](const WayPoint& way) { return glm::vec2(way.CoordX, way.CoordY); };
    // The first way point later than `offset`; the one before it is not later, so the divisor
    // below is above 0. For -12 in PENALTY_LEFT_PATH they are -11 and -13, which gives a share of
    // 0.5 and the place (3.66, -1.05).
    const auto next = std::ranges::upper_bound(path, offset, {}, &WayPoint::Offset);
    // Before the first way point he waits on it, and after the last he stays there.
    if (next == path.begin()) return point(*next);
    const WayPoint& last = *(next - 1);
    if (next == path.end()) return point(last);
    return glm::mix(point(last), point(*next), float(offset - last.Offset) / float(next->Offset - last.Offset));
}
}  // namespace

AnimationPtr AnimationAdder::GetPenaltyShotAnimation(At at, bool panenka) {
    // A Panenka leaves _lastPenalty as it is, since just the chosen branch is evaluated.
    const RunUp& runUp = panenka ? PANENKA : RUN_UPS[RandomUnique(RUN_UPS.size(), _lastPenalty, 1)];
    const glm::vec2 spot = at.BallPlace(-1);
    // Applied to both coordinates, so it is half a turn about the spot and not a reflection: he
    // passes the ball on the same side of his body at either goal.
    const float mirror = spot.x > 0 ? -1 : 1;
    glm::vec2 shift(0);  // Afterwards he goes on from where the run-up has left him.
    for (int frame = at.stretch.StartFrame; frame <= at.stretch.EndFrame; ++frame) {
        UnitInfo3d* taker = GetUnitInfo(at.frames, frame, at.footballer);
        if (!taker) continue;
        const int offset = frame - at.frame;
        // Measured from the engine's place in this frame, so adding it below puts him exactly on
        // the path.
        if (offset <= runUp.endOffset) shift = spot + mirror * InterpolateCoord(offset, runUp.path) - taker->Coords;
        if (offset <= runUp.endOffset + 1) taker->Sight = {-mirror * Pitch::GOAL_LINE, 0};
        taker->Coords += shift;
    }
    return Build(runUp.clip, at, 0, spot.x > 0 ? 0 : 180);
}

}  // namespace client
