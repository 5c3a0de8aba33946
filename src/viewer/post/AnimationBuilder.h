#pragma once

#include "viewer/frames/AnimationVamra.h"
#include "viewer/post/UnitMoment.h"

#include <limits>
#include <map>

namespace client {

// One of `max` numbers, and at least `dif` away from the last, which it replaces.
int RandomUnique(int max, int& last, int dif);

// Fits the catalogue's clips, by name, to a unit and a moment. It writes nothing onto his track.
class AnimationBuilder {
public:
    explicit AnimationBuilder(const AnimationsListCreator& animationsList);  // Throws if a name occurs twice.

    // A name that the catalogue lacks loses words from its end until it is found, and at last becomes "Stand Idle".
    const std::shared_ptr<const CoreAnimationVamra>& Find(const std::string& name);
    const std::vector<std::string>& MissingNames() const { return _missingNames; }

    // One of the catalogue's "Wall Idle 0", "Wall Idle 1" and so on, or of the first `most`. Never the same twice
    // running.
    std::string DrawVariant(const std::string& name, int most = std::numeric_limits<int>::max());

    template <class Clip = AnimationVamra>
    std::shared_ptr<Clip> BuildAnimation(const std::string& name, const UnitMoment& at, float eventOffset, float angle,
                                         BlendParams blend = {}) {
        return std::make_shared<Clip>(Find(name), at.frames, at.footballer, at.Time(eventOffset), angle,
                                      std::move(blend));
    }
    AnimationPtr BuildRandomAnimation(const std::string& name, const UnitMoment& at, float angle) {
        return BuildAnimation<RandomAnimationVamra>(name, at, 0, angle);
    }

private:
    std::map<std::string, std::shared_ptr<const CoreAnimationVamra>> _coreAnimations;
    std::vector<std::string> _missingNames;
    std::map<std::string, int> _latestVariants;
};

}  // namespace client
