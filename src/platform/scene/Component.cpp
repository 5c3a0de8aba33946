#include "platform/scene/Component.h"

#include "platform/scene/Object.h"

namespace platform {

std::map<std::string_view, const ComponentType*>& ComponentType::All() {
    static std::map<std::string_view, const ComponentType*> all;
    return all;
}
const ComponentType* ComponentType::Find(std::string_view name) {
    auto it = All().find(name);
    return it == All().end() ? nullptr : it->second;
}
const Description& ComponentType::Described() const {
    if (!description) {
        const auto sample = make();
        description = std::make_unique<Description>(static_cast<Component*>(sample.get()));
        sample->Describe(*description);
    }
    return *description;
}

World& Component::GetWorld() const { return *_object->_world; }
Tasks::Id Component::StartTask(Task task) { return _object->_world->tasks.Start(this, std::move(task)); }
void Component::StopTask(const Tasks::Id& id) { _object->_world->tasks.Stop(id); }
void Component::StopAllTasks() { _object->_world->tasks.StopAll(this); }
void Component::SetEnabled(bool on) {
    if (_on == on) return;
    _on = on;
    World* world = _object->_world;
    if (world && _object->IsActiveInHierarchy()) on ? world->Enter(*this) : world->Leave(*this);
}

}  // namespace platform
