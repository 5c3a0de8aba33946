#pragma once

#include "viewer/post/AnimationAdder.h"
#include "viewer/post/Locomotion.h"

namespace client {

// Gives every unit of a time its track: a clip for each thing he does, and locomotion in between. One serves all the
// times of a match. Only stretches that end with a fade-in are worked on; the engine's scripts see to that.
class PostProcessor3d {
public:
    PostProcessor3d(const AnimationsListCreator& animationsList, const engine::Generator& engine)
        : _engine(engine), _animationBuilder(animationsList), _animationAdder(_animationBuilder, engine),
          _locomotion(_animationBuilder) {}

    Frames3d PostProcess(std::vector<Frame2d> frames2d, int startFrameIndex);

    const std::vector<std::string>& MissingNames() const { return _animationBuilder.MissingNames(); }

private:
    void AddEventsAnimations(Frames3d& frames, FramesSegment stretch);

    const engine::Generator& _engine;
    AnimationBuilder _animationBuilder;
    AnimationAdder _animationAdder;
    Locomotion _locomotion;
};

std::vector<FramesSegment> FindFadeInFadeOutSegments(const Frames3d& frames);

}  // namespace client
