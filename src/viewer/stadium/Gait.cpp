#include "viewer/stadium/Gait.h"

#include "ui/figures/FootballerBody.h"

namespace client {

namespace {
constexpr float WALKS_UP_TO = 2.3f, RUNS_FROM = 3, FASTEST_GAIT = 9.5f;
constexpr int32_t VELOCITY_HASH = FigureHash("Velocity");
}  // namespace

float Gait::Share() const { return glm::smoothstep(.1f, .6f, _speed); }

std::array<Gait::Ingredient, 4> Gait::Ingredients() const {
    static const MotionSet& motions = FootballerBody::Get().motions;
    static const FigureState *walk = &motions.Get("Walk"), *run = &motions.Get("Run"),
                             *dash = &motions.Get("Run Forward Fast"), *strafe = &motions.Get("Strafe");
    const float ahead = 1 - _strafing, running = glm::smoothstep(WALKS_UP_TO, RUNS_FROM, _speed);
    std::array<Ingredient, 4> all{{{walk, ahead * (1 - running)},
                                   {run, ahead * running * (1 - _fastRun)},
                                   {dash, ahead * running * _fastRun},
                                   {strafe, _strafing}}};
    for (Ingredient& each : all) each.state->TurnDial(each.dials, VELOCITY_HASH, _speed);
    return all;
}

void Gait::Update(glm::vec2 velocity, bool isFastRun, float seconds) {
    const auto approach = [seconds](float& value, float target, float time) {
        value = glm::mix(target, value, std::exp(-seconds / time));
        if (std::abs(value - target) < .005f) value = target;
    };
    const float speed = std::min(glm::length(velocity), FASTEST_GAIT);
    approach(_speed, speed, DAMP_TIME);
    approach(_fastRun, isFastRun, .15f);
    if (speed > .05f) {
        const glm::vec2 direction = glm::normalize(velocity);
        _direction = glm::mix(direction, _direction, std::exp(-seconds / .03f));
        approach(_strafing, 1 - glm::smoothstep(.55f, .88f, direction.y), .08f);
    }
    _phase = glm::fract(_phase + speed * seconds / Stride());
}

float Gait::Stride() const {
    float stride = 0;
    for (const Ingredient& each : Ingredients()) stride += each.weight * each.state->motion->Stride(each.dials);
    return stride;
}

void Gait::AimStride(float metresAhead, float metresGone) {
    constexpr float SWINGS_THROUGH = .89f, MOST_CHANGE = .3f;
    const float stride = Stride(), lacking = std::remainder(SWINGS_THROUGH - _phase - metresAhead / stride, .5f);
    _phase +=
        std::clamp(lacking / std::max(metresAhead, .01f), -MOST_CHANGE / stride, MOST_CHANGE / stride) * metresGone;
}

Stance Gait::GetStance() const {
    Stance stance;
    float mixed = 0;
    for (const Ingredient& each : Ingredients()) {
        if (each.weight <= 0) continue;
        mixed += each.weight;
        stance.MixIn(each.state->At(_phase, each.dials), each.weight / mixed, each.weight / mixed);
    }
    // The steps are written straight ahead, and turned here to where he goes. Sideways one foot keeps behind the other.
    for (const int foot : {Stance::FOOT_R, Stance::FOOT_L}) {
        const float step = stance[foot].z;
        stance[foot].x += step * _direction.x;
        stance[foot].z = step * _direction.y + (foot == Stance::FOOT_R ? .09f : -.09f) * _direction.x * _strafing;
    }
    return stance;
}

}  // namespace client
