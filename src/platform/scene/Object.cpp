#include "platform/scene/Object.h"

#include <algorithm>
#include <cstdio>

namespace platform {

void Tasks::LogTask() { LogException("task"); }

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

Tasks::Id Component::StartTask(Task task) { return _object->_world->tasks.Start(this, std::move(task)); }
void Component::StopAllTasks() { _object->_world->tasks.StopAll(this); }

Object::~Object() {
    if (_world)
        for (auto& c : _components) {
            if (c->_enabled) _world->Leave(*c);
            if (c->_awake) try {
                    c->OnDestroy();
                } catch (...) { LogException("OnDestroy"); }
        }
    Forget();
}
Object& Object::AddChild(std::string childName) {
    auto& child = *_children.emplace_back(std::make_unique<Object>(std::move(childName), _world));
    child._parent = this;
    return child;
}
Component& Object::Add(const ComponentType& type) {
    auto& c = *_components.emplace_back(type.make());
    c._object = this;
    c._type = &type;
    if (_world && IsActiveInHierarchy()) _world->Enter(c);
    return c;
}
Object* Object::Find(std::string_view path) {
    const auto cut = path.find('/');
    for (auto& child : _children)
        if (child->name == path.substr(0, cut))
            return cut == path.npos ? child.get() : child->Find(path.substr(cut + 1));
    return nullptr;
}
void Object::SetActive(bool active) {
    if (_active == active) return;
    const bool above = !_parent || _parent->IsActiveInHierarchy();
    _active = active;
    if (_world && above) Activity(active);
}
void Object::Activity(bool active) {
    for (size_t i = 0; i < _components.size() && _active == active; ++i)
        active ? _world->Enter(*_components[i]) : _world->Leave(*_components[i]);
    for (size_t i = 0; i < _children.size(); ++i)
        if (_children[i]->_active) _children[i]->Activity(active);
}
Object& Object::Copy(Object& parent) const {
    Object& to = parent.AddChild(name);
    to.tag = tag;
    to.layer = layer;
    to._active = _active;
    to.placement = placement;
    to._components.reserve(_components.size());
    to._children.reserve(_children.size());
    for (const auto& c : _components) {
        auto& made = to._components.emplace_back(c->_type->make());
        made->_object = &to;
        made->_type = c->_type;
        c->_clone = made.get();
    }
    for (const auto& child : _children) child->Copy(to);
    return to;
}
void Object::CopyFields() const {
    const Remap map = [](Target* t) -> Target* {
        auto* c = static_cast<Component*>(t);
        return c->_clone ? c->_clone : c;
    };
    for (const auto& c : _components)
        for (const auto& f : c->_type->Described().fields)
            f.type->copy(reinterpret_cast<char*>(c->_clone) + f.offset, reinterpret_cast<char*>(c.get()) + f.offset,
                         map);
    for (const auto& child : _children) child->CopyFields();
}
Object& Object::CloneInto(Object& parent) const {
    Object& made = Copy(parent);
    CopyFields();
    if (made._world && made.IsActiveInHierarchy()) made.Activity(true);
    return made;
}
void Object::Destroy() {
    if (!_parent) return;
    auto& siblings = _parent->_children;
    const auto at = std::find_if(siblings.begin(), siblings.end(), [this](auto& o) { return o.get() == this; });
    if (_world && IsActiveInHierarchy()) Activity(false);
    auto self = std::move(*at);
    siblings.erase(at);
    _parent = nullptr;
    if (_world) _world->_toDestroy.push_back(std::move(self));
}

void World::Enter(Component& c) {
    try {
        if (!c._awake) {
            c._awake = true;
            c.Awake();
        }
        if (c._enabled || !c._object->IsActiveInHierarchy()) return;  // Awake may switch its own object off.
        c._enabled = true;
        c.OnEnable();
    } catch (...) { LogException("Awake"); }
    if (!c._enabled || c._listed) return;
    c._listed = true;
    if (c._type->starts && !c._started) _toStart.push_back(&c);
    if (c._type->updates) _updates.push_back(&c);
    if (c._type->updatesLate) _lateUpdates.push_back(&c);
}
void World::Leave(Component& c) {
    if (!c._enabled) return;
    c._enabled = false;
    _anyLeft = true;
    tasks.StopAll(&c);
    try {
        c.OnDisable();
    } catch (...) { LogException("OnDisable"); }
}
template <class F>
void World::Walk(std::vector<Component*>& list, F call) {
    for (size_t i = 0, count = list.size(); i < count; ++i)
        if (list[i]->_enabled) try {
                call(*list[i]);
            } catch (...) { LogException("frame"); }
}
void World::Frame(double seconds) {
    tasks.now += seconds;
    auto start = [this] {
        for (size_t i = 0; i < _toStart.size(); ++i)
            if (Component* c = _toStart[i]; c->_enabled && !c->_started) {
                c->_started = true;
                try {
                    c->Start();
                } catch (...) { LogException("Start"); }
            }
        std::erase_if(_toStart, [](Component* c) { return c->_started; });
    };
    start();
    Walk(_updates, [](Component& c) { c.Update(); });
    tasks.Run(false);
    start();
    Walk(_lateUpdates, [](Component& c) { c.LateUpdate(); });
    tasks.Run(true);
    if (std::exchange(_anyLeft, false)) {
        for (auto* list : {&_toStart, &_updates, &_lateUpdates})
            std::erase_if(*list, [](Component* c) { return !c->_enabled && !(c->_listed = false); });
    }
    _toDestroy.clear();
}

}  // namespace platform
