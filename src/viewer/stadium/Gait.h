#pragma once

#include "base/Namespaces.h"
#include "platform/animation/figure/MotionSet.h"

#include <glm/vec2.hpp>

namespace client {

// Walking, running and shuffling as one blend over speed and direction. Its phase follows the ground that he covers, so
// that a foot on the grass stands still at any pace.
class Gait {
public:
    static constexpr float DAMP_TIME = .06f;

    // Metres a second, in his own space: x to his right, y ahead.
    void Update(glm::vec2 velocity, bool isFastRun, float seconds);
    // He lengthens or shortens his steps, so that a foot swings through after so many metres. After each update.
    void AimStride(float metresAhead, float metresGone);
    void Reset(float phase) { *this = {}, _phase = phase; }

    float Share() const;  // 0 while he stands, 1 on his way.
    platform::Stance GetStance() const;

private:
    struct Ingredient {
        const platform::FigureState* state;
        float weight;
        platform::Motion::Dials dials{0};
    };
    std::array<Ingredient, 4> Ingredients() const;
    float Stride() const;

    float _phase = 0, _speed = 0, _fastRun = 0, _strafing = 0;
    glm::vec2 _direction{0, 1};
};

}  // namespace client
