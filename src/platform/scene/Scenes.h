#pragma once

#include "platform/scene/Object.h"

#include <functional>
#include <string>

namespace platform {

// One scene is there at a time, made from the template of its name: `world.Shared<Scenes>().Load("Main")`. The next one
// takes its place at the end of a frame, when all objects of the last one are gone, but for those that are kept.
class Scenes {
public:
    explicit Scenes(World& world);

    // A scene on its way. It reads as none once the scene is there, or could not be read.
    struct Loading : Target {
        std::string name;
        float progress = 0;  // From 0 to 1.
    };

    // At the end of this frame. Each replaces one that is still on its way.
    void Load(const std::string& name);
    // Over several frames, for a bar that shows how far it is.
    Weak<Loading> LoadSlowly(const std::string& name);

    const std::string& ActiveName() const { return _activeName; }
    Object* Active() const { return _active.Get(); }  // The scene's objects are its children.

    // Out of the scene, so that it outlives it.
    void Keep(Object& object);

    Event<const std::string&> OnLoaded;  // All objects of the new scene are awake; none has started.

    // Where scenes come from, if not from the content's templates.
    void SetSource(std::function<const Object&(const std::string& name)> source) { _source = std::move(source); }

private:
    void Advance();
    void Exchange(const Object& scene);

    World& _world;
    std::function<const Object&(const std::string&)> _source;
    std::unique_ptr<Loading> _loading;
    bool _atOnce = false;
    Weak<Object> _active;
    std::string _activeName;
};

}  // namespace platform
