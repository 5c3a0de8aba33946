#pragma once

#include "base/Namespaces.h"
#include "platform/animation/figure/Stance.h"

namespace client {

// Follows a target like a weight on a spring, at any length of step. `damping` 1 just avoids overshooting.
template <class T>
struct Sprung {
    T value{0}, rate{0};

    void Pull(T toTarget, float stiffness, float damping, float seconds) {
        const float swing = stiffness * seconds;
        rate = (rate + toTarget * stiffness * swing) / (1 + 2 * damping * swing + swing * swing);
    }
    void Move(float seconds) { value += rate * seconds; }
};

// How a man carries his weight when his pace or his way changes: he drives forwards into a start, sits back against a
// stop and leans into a bend, lower and with his arms out the harder it is, and sways back afterwards.
class Balance {
public:
    void Reset(glm::vec3 velocity) { *this = {}, _momentum = velocity; }

    // Metres a second in the scene: what he has, and what he is about to have.
    void Update(glm::vec3 velocity, glm::vec3 intended, float seconds);
    void Apply(Stance& stance, glm::quat facing, float share, bool hasArmsFree) const;

private:
    glm::vec3 _momentum{0};  // His velocity of a moment ago.
    Sprung<glm::vec3> _effort;
};

}  // namespace client
