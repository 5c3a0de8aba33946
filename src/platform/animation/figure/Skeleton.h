#pragma once

#include "platform/animation/figure/WordLine.h"
#include "platform/space/BonePlace.h"

#include <array>

namespace platform {

// The bones of a human figure. Those from COLLAR on exist twice: these are the right side's, see Sided.
enum Bone { PELVIS, SPINE, CHEST, NECK, HEAD, COLLAR, ARM, FOREARM, HAND, FINGERS, SLEEVE, THIGH, SHIN, FOOT };
enum BodySide { RIGHT_SIDE, LEFT_SIDE };
constexpr size_t BONES_OF_A_SIDE = FOOT + 1 - COLLAR, BONE_COUNT = FOOT + 1 + BONES_OF_A_SIDE;
constexpr size_t Sided(Bone bone, BodySide side) { return bone + (side == LEFT_SIDE ? BONES_OF_A_SIDE : 0); }

// In the figure's space: x to its right, y up, z ahead.
using Pose = std::array<BonePlace, BONE_COUNT>;

// Degrees: pitch bows forwards, yaw turns to the right, roll leans to the left.
glm::quat Turned(glm::vec3 pitchYawRoll);

struct Skeleton {
    // From the lines "bone NAME PARENT X Y Z SPREAD" of a figure's description; it leaves the others unread.
    explicit Skeleton(std::vector<WordLine>& description);
    static Bone ReadBone(WordLine& line);

    Pose rest;
    std::array<glm::vec3, BONE_COUNT> offsets{};  // From the parent, in its frame.
};

}  // namespace platform
