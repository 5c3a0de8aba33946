#include "viewer/stadium/scenery/Scenery.h"

#include "viewer/frames/PitchMeasures.h"
#include "viewer/stadium/scenery/Bowl.h"

#include <glm/gtc/noise.hpp>

namespace client {

namespace {
constexpr float GOAL_LINE = Pitch::GOAL_LINE, TOUCH_LINE = Pitch::TOUCH_LINE, BOARDS_BEYOND = 5;
constexpr float BOARDS_X = GOAL_LINE + BOARDS_BEYOND + .15f, BOARDS_Z = TOUCH_LINE + BOARDS_BEYOND + .15f;
constexpr float POST = Pitch::POST, CROSSBAR = Pitch::CROSSBAR, GOAL_DEPTH = 2, BAR_RADIUS = .065f;

// Pools of light, dry patches and worn goalmouths vary slowly enough to live in the vertices.
void AddGrass(MeshData& grass) {
    constexpr float CELL = 4;
    const auto corner = [](float x, float z) {
        const vec2 place(x, z), fromMiddle = place / vec2(GOAL_LINE + 4, TOUCH_LINE + 4);
        vec3 color = glm::mix(vec3(.25f, .5f, .2f), vec3(.33f, .54f, .2f), .5f + .6f * glm::perlin(place * .09f));
        const vec2 fromGoalmouth = (glm::abs(place) - vec2(GOAL_LINE - 2, 0)) / vec2(3.4f, 4.5f);
        color = glm::mix(color, vec3(.5f, .56f, .3f), .5f * std::exp(-glm::dot(fromGoalmouth, fromGoalmouth)));
        // The floodlights meet in the middle, warm and bright; the edges lie in the evening's blue.
        const float away = std::min(glm::dot(fromMiddle, fromMiddle) * .6f, 1.f);
        color *= glm::mix(vec3(1.14f, 1.09f, .96f), vec3(.68f, .75f, .86f), away);
        return Vertex{{x, 0, z}, {}, {color, 1}};
    };
    for (float x = -52; x < 52; x += CELL)
        for (float z = -60; z < 36; z += CELL)
            grass.AddQuad(corner(x, z), corner(x, z + CELL), corner(x + CELL, z + CELL), corner(x + CELL, z));
}

// Ribbons wider than their paint: the shader works out how much of each pixel the paint covers.
void AddMarkings(MeshData& lines, float end) {
    const auto piece = [&](vec2 from, vec2 fromSide, vec2 to, vec2 toSide) {
        const auto corner = [&](vec2 place, vec2 side, float off) {
            place = (place + side * off) * end;
            return Vertex{{place.x, .006f, place.y}, {}, glm::vec4(1), {off, 0, 0, 0}};
        };
        lines.AddQuad(corner(from, fromSide, -.3f), corner(from, fromSide, .3f), corner(to, toSide, .3f),
                      corner(to, toSide, -.3f));
    };
    const auto line = [&](vec2 from, vec2 to) {
        const vec2 along = glm::normalize(to - from), side(-along.y, along.x);
        piece(from - along * .05f, side, to + along * .05f, side);
    };
    const auto arc = [&](vec2 centre, float radius, float from, float to) {
        constexpr float PIECES = 32;
        const auto ray = [&](float i) {
            const float angle = glm::radians(glm::mix(from, to, i / PIECES));
            return vec2(std::cos(angle), std::sin(angle));
        };
        for (float i = 0; i < PIECES; ++i)
            piece(centre + ray(i) * radius, ray(i), centre + ray(i + 1) * radius, ray(i + 1));
    };
    line({-GOAL_LINE, TOUCH_LINE}, {GOAL_LINE, TOUCH_LINE});
    line({GOAL_LINE, -TOUCH_LINE}, {GOAL_LINE, TOUCH_LINE});
    line({0, 0}, {0, TOUCH_LINE});
    for (const vec2 area :
         {vec2(Pitch::PENALTY_AREA_X, Pitch::PENALTY_AREA_Y), vec2(Pitch::GOAL_AREA_X, Pitch::GOAL_AREA_Y)}) {
        line({area.x, -area.y}, area);
        for (const float side : {-area.y, area.y}) line({area.x, side}, {GOAL_LINE, side});
    }
    const vec2 spot(Pitch::PENALTY_SPOT, 0);
    arc({0, 0}, Pitch::CENTRE_CIRCLE, -90, 90);
    arc({0, 0}, .06f, -90, 90);
    arc(spot, Pitch::CENTRE_CIRCLE, 127, 233);
    arc(spot, .05f, 0, 360);
    arc({GOAL_LINE, TOUCH_LINE}, 1, 180, 270);
    arc({GOAL_LINE, -TOUCH_LINE}, 1, 90, 180);
}

// It sags towards its middle, and there the ball can push it out along `normal`.
void AddNetting(MeshData& nets, vec3 origin, vec3 u, vec3 v, vec3 outward, float sag, float meshWidth,
                float whiteness) {
    const glm::ivec2 knots = glm::clamp(glm::ivec2(glm::length(u) * 2.2f, glm::length(v) * 2.2f), 2, 16);
    const auto knot = [&](int i, int j) {
        const vec2 share = vec2(i, j) / vec2(knots), belly = glm::sin(share * glm::pi<float>());
        const vec3 slack = outward * std::sqrt(std::max(belly.x * belly.y, 0.f));
        return Vertex{origin + u * share.x + v * share.y - slack * sag, slack, glm::vec4(whiteness),
                      glm::vec4(share * vec2(glm::length(u), glm::length(v)) / meshWidth, 0, 0)};
    };
    for (int i = 0; i < knots.x; ++i)
        for (int j = 0; j < knots.y; ++j) nets.AddQuad(knot(i, j), knot(i + 1, j), knot(i + 1, j + 1), knot(i, j + 1));
}

void AddGoal(Scenery& scenery, float end) {
    constexpr float SIDE = POST + BAR_RADIUS, TOP = CROSSBAR + BAR_RADIUS, BACK = GOAL_DEPTH + .1f;
    const auto at = [&](float depth, float y, float z) { return vec3((GOAL_LINE + depth) * end, y, z); };
    const auto net = [&](vec3 origin, vec3 u, vec3 v, vec3 outward, float sag) {
        AddNetting(scenery.meshes[Scenery::NETS], origin, u, v, outward, sag, .13f, .9f);
    };
    const vec3 white(1), grey(.85f), across(0, 0, 2 * SIDE), deep(BACK * end, 0, 0);
    scenery.AddTube(at(0, TOP, -SIDE - BAR_RADIUS), at(0, TOP, SIDE + BAR_RADIUS), BAR_RADIUS, white);
    scenery.AddTube(at(BACK, .02f, -SIDE), at(BACK, .02f, SIDE), .025f, grey);
    net(at(0, TOP, -SIDE), across, deep, {0, 1, 0}, .14f);
    net(at(BACK, 0, -SIDE), across, {0, TOP, 0}, {end, 0, 0}, .08f);
    for (const float side : {-1.f, 1.f}) {
        const float z = side * SIDE;
        scenery.AddTube(at(0, 0, z), at(0, TOP, z), BAR_RADIUS, white);
        scenery.AddTube(at(0, .02f, z), at(BACK, .02f, z), .025f, grey);
        scenery.AddTube(at(2.9f, 0, z * 1.08f), at(2.9f, 2.8f, z * 1.08f), .035f, {.12f, .16f, .24f});
        scenery.AddTube(at(BACK, TOP, z), at(2.9f, 2.75f, z * 1.08f), .012f, grey, 3);
        net(at(0, 0, z), deep, {0, TOP, 0}, {0, 0, side}, .06f);
        scenery.AddTube(at(0, 0, side * TOUCH_LINE), at(0, 1.6f, side * TOUCH_LINE), .025f, white);
        scenery.AddFlag(at(0, 1.6f, side * TOUCH_LINE), {.44f, 0, .12f}, .34f, -1);
    }
}

// Shots that miss the goal come back from a high net.
void AddBallStop(Scenery& scenery, float end) {
    constexpr float REACH = 15, HEIGHT = 7;
    const float x = (GOAL_LINE + BOARDS_BEYOND + .2f) * end;
    const vec3 steel(.3f, .34f, .42f);
    for (float z = -REACH; z <= REACH; z += 2 * REACH / 3) scenery.AddTube({x, 0, z}, {x, HEIGHT, z}, .045f, steel, 4);
    scenery.AddTube({x, HEIGHT, -REACH}, {x, HEIGHT, REACH}, .02f, steel, 3);
    AddNetting(scenery.meshes[Scenery::NETS], {x, 1, -REACH}, {0, 0, 2 * REACH}, {0, HEIGHT - 1, 0}, {end, 0, 0}, 0,
               .3f, .22f);
}

// A shelter with a bent roof.
void AddDugout(Scenery& scenery, float x) {
    constexpr vec2 PROFILE[] = {
        {.45f, 0}, {.45f, 1.35f}, {.25f, 1.8f}, {-.15f, 2}, {-.6f, 2.02f}};  // Back, and height.
    const vec3 left(x - bowl::DUGOUT_WIDTH / 2, 0, bowl::DUGOUT_Z), along(bowl::DUGOUT_WIDTH, 0, 0),
        frame(.78f, .82f, .88f);
    const auto at = [&](vec2 point) { return left + vec3(0, point.y, point.x); };
    for (size_t i = 0; i + 1 < std::size(PROFILE); ++i) {
        const vec3 from = at(PROFILE[i]), to = at(PROFILE[i + 1]);
        const auto glass = [](size_t index) {
            return vec3(.07f, .12f, .2f) * (.6f + .75f * static_cast<float>(index));
        };
        scenery.AddWall(from, from + along, to - from, glass(i), glass(i + 1));
        for (const float share : {0.f, .25f, .5f, .75f, 1.f})
            scenery.AddTube(from + along * share, to + along * share, .03f, frame, 4);
    }
    const vec3 eaves = at(PROFILE[std::size(PROFILE) - 1]), front = at({-.6f, 0});
    scenery.AddTube(eaves, eaves + along, .04f, frame, 4);
    for (const vec3 end : {vec3(0), along}) scenery.AddTube(front + end, eaves + end, .03f, frame, 4);
    scenery.AddWall(front + vec3(0, .02f, 0), front + along + vec3(0, .02f, 0), {0, 0, 1.05f}, vec3(.1f, .12f, .16f),
                    vec3(.04f));
    scenery.AddBoard(front, front + along, .62f, 7);
    scenery.EndParts();
}

void AddBoards(Scenery& scenery, vec3 left, vec3 right, int count, int firstRow) {
    constexpr int ROWS_FOR_BOARDS = 6;
    const vec3 step = (right - left) / static_cast<float>(count),
               back = glm::normalize(glm::cross(step, vec3(0, 1, 0)));
    for (int i = 0; i < count; ++i) {
        const vec3 from = left + step * static_cast<float>(i);
        scenery.AddBoard(from, from + step, 1, (firstRow + i / 2) % ROWS_FOR_BOARDS);
    }
    scenery.AddWall(left + vec3(0, 1, 0), right + vec3(0, 1, 0), back * .22f, vec3(.2f, .23f, .3f),
                    vec3(.08f, .1f, .14f));
    scenery.EndParts();
}
}  // namespace

std::vector<std::pair<vec3, vec3>> Scenery::GoalFrames() {
    std::vector<std::pair<vec3, vec3>> bars;
    for (const float x : {-GOAL_LINE, GOAL_LINE}) {
        bars.emplace_back(vec3(x, CROSSBAR, -POST), vec3(x, CROSSBAR, POST));
        for (const float z : {-POST, POST}) bars.emplace_back(vec3(x, 0, z), vec3(x, CROSSBAR, z));
    }
    return bars;
}

void Scenery::AddPitch() {
    AddGrass(meshes[GRASS]);
    for (const float end : {-1.f, 1.f}) {
        AddMarkings(meshes[LINES], end);
        AddBallStop(*this, end);
        AddGoal(*this, end);
        EndParts();
    }
    for (const float side : {-1.f, 1.f}) AddDugout(*this, side * bowl::DUGOUT_X);
    constexpr float X = BOARDS_X, Z = BOARDS_Z;
    AddBoards(*this, {-X, 0, -Z}, {-X, 0, Z}, 10, 2);
    AddBoards(*this, {-X, 0, Z}, {X, 0, Z}, 14, 4);
    AddBoards(*this, {X, 0, Z}, {X, 0, -Z}, 10, 5);
}

void Scenery::AddNearBoards() { AddBoards(*this, {BOARDS_X, 0, -BOARDS_Z}, {-BOARDS_X, 0, -BOARDS_Z}, 14, 1); }

}  // namespace client
