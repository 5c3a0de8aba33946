#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace platform {

// Where a bone lies and how it is turned, in the space of its figure.
struct BonePlace {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};

    BonePlace operator*(const BonePlace& child) const {
        return {position + rotation * child.position, rotation * child.rotation};
    }
    BonePlace Inverse() const { return {glm::conjugate(rotation) * -position, glm::conjugate(rotation)}; }
    bool operator==(const BonePlace&) const = default;
};

}  // namespace platform
