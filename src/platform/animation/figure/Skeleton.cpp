/*
 * Builds the resting skeleton from the "bone" lines of a description. Each line's place is its
 * parent's resting place followed by its own offset and spread, so a parent has to be placed
 * before its children. Only the right side is described; the left is derived from it as a mirror
 * image.
 */
#include "platform/animation/figure/Skeleton.h"

#include <algorithm>
#include <stdexcept>

namespace platform {

// Applied to a vector, pitch comes first, then roll, then yaw.
glm::quat Turned(glm::vec3 pitchYawRoll) {
    const glm::vec3 radians = glm::radians(pitchYawRoll);
    return glm::angleAxis(radians.y, glm::vec3(0, 1, 0)) * glm::angleAxis(radians.z, glm::vec3(0, 0, 1)) *
           glm::angleAxis(radians.x, glm::vec3(1, 0, 0));
}

Bone Skeleton::ReadBone(WordLine& line) {
    static constexpr std::string_view NAMES[] = {"pelvis",  "spine", "chest",   "neck",   "head",  "collar", "arm",
                                                 "forearm", "hand",  "fingers", "sleeve", "thigh", "shin",   "foot"};
    const auto found = std::ranges::find(NAMES, line.Word("a bone"));
    if (found == std::end(NAMES)) line.Fail("a bone");
    return static_cast<Bone>(found - NAMES);
}

Skeleton::Skeleton(std::vector<WordLine>& description) {
    int count = 0;
    for (WordLine& line : description) {
        if (!line.Take("bone")) continue;
        const Bone bone = ReadBone(line);
        // Since each bone must match the running count, a repeated or skipped one fails here, and
        // the final count shows whether the last ones are there.
        if (bone != count++) line.Fail("the bones in their usual order");
        const BonePlace parent = line.Take("-") ? BonePlace{} : rest[ReadBone(line)];
        offsets[bone] = line.Vector();
        rest[bone] = parent * BonePlace{offsets[bone], Turned({0, 0, line.Number()})};
        line.ExpectEnd();
        if (bone < COLLAR) continue;
        // The spread turns about z alone, and the mirror image of such a turn across x = 0 is its
        // inverse, hence the conjugate.
        const glm::vec3 across(-1, 1, 1);
        offsets[Sided(bone, LEFT_SIDE)] = offsets[bone] * across;
        rest[Sided(bone, LEFT_SIDE)] = {rest[bone].position * across, glm::conjugate(rest[bone].rotation)};
    }
    if (count != FOOT + 1) throw std::runtime_error("a figure needs all of its bones");
}

}  // namespace platform
