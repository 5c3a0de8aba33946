#include "viewer/post/AnimationBuilder.h"

#include "base/Random.h"

#include <stdexcept>

namespace client {

int RandomUnique(int max, int& last, int dif) {
    const int drawn = RandomInteger(0, max);
    return last = std::abs(drawn - last) < dif ? (last + dif) % std::max(max, 1) : drawn;
}

AnimationBuilder::AnimationBuilder(const AnimationsListCreator& animationsList) {
    for (const AnimationListData& entry : animationsList.GetList())
        if (!_coreAnimations.emplace(entry.AnimationName, std::make_shared<CoreAnimationVamra>(entry)).second)
            throw std::runtime_error("two clips are called " + entry.AnimationName);
}

const std::shared_ptr<const CoreAnimationVamra>& AnimationBuilder::Find(const std::string& name) {
    if (const auto found = _coreAnimations.find(name); found != _coreAnimations.end()) return found->second;
    _missingNames.push_back(name);
    std::string shorter = name;
    while (!_coreAnimations.contains(shorter) && shorter.find(' ') != shorter.npos) shorter.resize(shorter.rfind(' '));
    return _coreAnimations[name] = _coreAnimations.at(_coreAnimations.contains(shorter) ? shorter : "Stand Idle");
}

std::string AnimationBuilder::DrawVariant(const std::string& name, int most) {
    int count = 0;
    while (count < most && _coreAnimations.contains(name + " " + std::to_string(count))) ++count;
    int& latest = _latestVariants.try_emplace(name, -1).first->second;
    return name + " " + std::to_string(RandomUnique(count, latest, 1));
}

}  // namespace client
