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
void Component::SetEnabled(bool on) {
    if (_on == on) return;
    _on = on;
    World* world = _object->_world;
    if (world && _object->IsActiveInHierarchy()) on ? world->Enter(*this) : world->Leave(*this);
}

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
    child.transform.HierarchyChanged();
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
    transform.HierarchyChanged();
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
    to.transform = transform;
    _clone = &to;
    to._components.reserve(_components.size());
    to._children.reserve(_children.size());
    for (const auto& c : _components) {
        auto& made = to._components.emplace_back(c->_type->make());
        made->_object = &to;
        made->_type = c->_type;
        made->_on = c->_on;
        c->_clone = made.get();
    }
    for (const auto& child : _children) child->Copy(to);
    return to;
}
void Object::CopyFields() const {
    const Remap map = [](Target* t) -> Target* {
        if (auto* c = dynamic_cast<Component*>(t)) return c->_clone ? c->_clone : c;
        if (auto* o = dynamic_cast<Object*>(t)) return o->_clone ? o->_clone : o;
        auto* r = dynamic_cast<RectTransform*>(t);
        return r && r->GetObject()._clone ? &r->GetObject()._clone->transform : t;
    };
    for (const auto& c : _components)
        for (const auto& f : c->_type->Described().fields)
            f.type->copy(reinterpret_cast<char*>(c->_clone) + f.offset, reinterpret_cast<char*>(c.get()) + f.offset,
                         map);
    for (const auto& child : _children) child->CopyFields();
}
void Object::ForgetClones() const {
    _clone = nullptr;
    for (const auto& c : _components) c->_clone = nullptr;
    for (const auto& child : _children) child->ForgetClones();
}
Object& Object::CloneInto(Object& parent) const {
    Object& made = Copy(parent);
    CopyFields();
    ForgetClones();
    if (made._world && made.IsActiveInHierarchy()) made.Activity(true);
    return made;
}
void Object::SetParent(Object& parent, Keep keep) {
    if (_parent == &parent || !_parent) return SetSiblingIndex(parent._children.size());
    for (const Object* above = &parent; above; above = above->_parent)
        if (above == this) throw std::logic_error("\"" + name + "\" cannot go below itself");
    const vec3 position = transform.Position();
    const quat rotation = transform.Rotation();
    const bool wasActive = IsActiveInHierarchy();
    transform.HierarchyChanged();
    auto& siblings = _parent->_children;
    const auto at = siblings.begin() + SiblingIndex();
    parent._children.push_back(std::move(*at));
    siblings.erase(at);
    _parent = &parent;
    if (keep == Keep::WORLD_PLACE) {
        transform.SetRotation(rotation);
        transform.SetPosition(position);
    }
    transform.HierarchyChanged();
    if (_world && IsActiveInHierarchy() != wasActive) Activity(!wasActive);
}
size_t Object::SiblingIndex() const {
    if (!_parent) return 0;
    const auto& siblings = _parent->_children;
    return std::find_if(siblings.begin(), siblings.end(), [this](auto& o) { return o.get() == this; }) -
           siblings.begin();
}
void Object::SetSiblingIndex(size_t index) {
    if (!_parent) return;
    auto& siblings = _parent->_children;
    const size_t from = SiblingIndex(), to = std::min(index, siblings.size() - 1);
    if (from == to) return;
    auto self = std::move(siblings[from]);
    siblings.erase(siblings.begin() + from);
    siblings.insert(siblings.begin() + to, std::move(self));
    transform.HierarchyChanged();
}
void Object::Destroy() {
    if (!_parent) return;
    auto& siblings = _parent->_children;
    const auto at = std::find_if(siblings.begin(), siblings.end(), [this](auto& o) { return o.get() == this; });
    if (_world && IsActiveInHierarchy()) Activity(false);
    transform.HierarchyChanged();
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
        if (c._enabled || !c._on || !c._object->IsActiveInHierarchy()) return;  // Awake may switch these off.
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
void World::Run(Step step) {
    const auto& work = _steps[static_cast<size_t>(step)];
    for (size_t i = 0; i < work.size(); ++i) try {
            work[i]();
        } catch (...) { LogException("frame"); }
}
void World::Frame(double seconds) {
    tasks.now += seconds;
    Run(Step::INPUT);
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
    Run(Step::TWEENS);
    Run(Step::ANIMATORS);
    start();
    Walk(_lateUpdates, [](Component& c) { c.LateUpdate(); });
    Run(Step::LAYOUT);
    Run(Step::DRAW);
    tasks.Run(true);
    if (std::exchange(_anyLeft, false)) {
        for (auto* list : {&_toStart, &_updates, &_lateUpdates})
            std::erase_if(*list, [](Component* c) { return !c->_enabled && !(c->_listed = false); });
    }
    _toDestroy.clear();
}

}  // namespace platform
