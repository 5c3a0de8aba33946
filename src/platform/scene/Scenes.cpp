#include "platform/scene/Scenes.h"

#include "base/Log.h"
#include "platform/assets/Assets.h"

namespace platform {

Scenes::Scenes(World& world)
    : _world(world), _source([](const std::string& name) -> const Object& { return ContentTemplates().Get(name); }) {
    world.At(World::Step::END, [this] { Advance(); });
}

void Scenes::Load(const std::string& name) {
    LoadSlowly(name);
    _atOnce = true;
}
Weak<Scenes::Loading> Scenes::LoadSlowly(const std::string& name) {
    _loading = std::make_unique<Loading>();
    _loading->name = name;
    _atOnce = false;
    return _loading.get();
}

// Reading the template takes longest. Once it has been read it is at hand, so asking again costs nothing.
void Scenes::Advance() {
    if (!_loading) return;
    const std::string name = _loading->name;
    try {
        const Object& scene = _source(name);
        if (!_atOnce && _loading->progress < 1) {
            _loading->progress += .5f;
            return;
        }
        Exchange(scene);
    } catch (...) {
        LogException(("scene \"" + name + "\"").c_str());
        _loading.reset();
    }
}
void Scenes::Exchange(const Object& scene) {
    const auto done = std::exchange(_loading, nullptr);  // Whoever wakes may ask for the next one.
    if (_active) _active->Destroy();
    _world.DestroyPending();
    _activeName = done->name;
    _active = &scene.CloneInto(_world.Root());
    OnLoaded.Raise(_activeName);
}

void Scenes::Keep(Object& object) { object.SetParent(_world.Root(), Object::Keep::WORLD_PLACE); }

}  // namespace platform
