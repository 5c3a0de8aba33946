#include "platform/scene/Object.h"

#include "base/Log.h"

#include <algorithm>
#include <stdexcept>

namespace platform {

Object& Object::AddChild(std::string childName) {
    auto& child = *_children.emplace_back(std::make_unique<Object>(std::move(childName), _world));
    child._parent = this;
    child._destroyed = _destroyed;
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
    if (_active == active || _destroyed) return;
    const bool above = !_parent || _parent->IsActiveInHierarchy();
    _active = active;
    // Also below one that is off: it may be going off right now, and would pass this one by.
    if (_world && (above || !active)) Activity(active);
    transform.HierarchyChanged();
}
void Object::Activity(bool active) {
    // What hears of it may switch the object back, or destroy it.
    for (size_t i = 0; i < _components.size() && IsActiveInHierarchy() == active; ++i)
        active ? _world->Enter(*_components[i]) : _world->Leave(*_components[i]);
    for (size_t i = 0; i < _children.size() && IsActiveInHierarchy() == active;) {
        const Object* child = _children[i].get();
        if (_children[i]->_active) _children[i]->Activity(active);
        // One that destroys itself while it wakes makes room for the next.
        if (i < _children.size() && _children[i].get() == child) ++i;
    }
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
// A record is copied as a whole, so that its slots still point into the original.
static void RepointRecords(const ValueType& type, void* value, Remap map) {
    if (type.element && type.element->record)
        type.walk(value,
                  [&](std::string_view, const void* e) { RepointRecords(*type.element, const_cast<void*>(e), map); });
    if (!type.record) return;
    for (const auto& field : type.record().fields) {
        char* part = static_cast<char*>(value) + field.offset;
        if (field.type->point || (field.type->element && field.type->element->point)) field.type->copy(part, part, map);
        RepointRecords(*field.type, part, map);
    }
}
void Object::CopyFields() const {
    const Remap map = [](Target* t) -> Target* {
        if (auto* c = dynamic_cast<Component*>(t)) return c->_clone ? c->_clone : c;
        if (auto* o = dynamic_cast<Object*>(t)) return o->_clone ? o->_clone : o;
        auto* r = dynamic_cast<RectTransform*>(t);
        return r && r->GetObject()._clone ? &r->GetObject()._clone->transform : t;
    };
    for (const auto& c : _components)
        for (const auto& f : c->_type->Described().fields) {
            char* to = reinterpret_cast<char*>(c->_clone) + f.offset;
            f.type->copy(to, reinterpret_cast<char*>(c.get()) + f.offset, map);
            RepointRecords(*f.type, to, map);
        }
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
    if (_destroyed || !_parent) return;
    if (_parent == &parent) return SetSiblingIndex(parent._children.size());
    for (const Object* above = &parent; above; above = above->_parent)
        if (above == this || above->_destroyed)
            throw std::logic_error("\"" + name + "\" cannot go below itself or what is destroyed");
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
    if (!_parent || _destroyed) return;
    const bool wasActive = IsActiveInHierarchy();
    _destroyed = true;
    if (_world && wasActive) Activity(false);
    transform.HierarchyChanged();
    auto& siblings = _parent->_children;
    const auto at = std::find_if(siblings.begin(), siblings.end(), [this](auto& o) { return o.get() == this; });
    auto self = std::move(*at);
    siblings.erase(at);
    _parent = nullptr;
    if (_world) _world->_toDestroy.push_back(std::move(self));
}
void Object::MarkDestroyed() {
    _destroyed = true;
    for (const auto& child : _children) child->MarkDestroyed();
}
void Object::End() {
    for (size_t i = 0; i < _components.size(); ++i) {
        Component& c = *_components[i];
        _world->Leave(c);
        if (std::exchange(c._awake, false)) try {
                c.OnDestroy();
            } catch (...) { LogException("OnDestroy"); }
    }
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->End();
}

}  // namespace platform
