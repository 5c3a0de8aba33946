#pragma once

#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"

#include <memory>
#include <string>
#include <vector>

namespace platform {

// A thing in the world or a template: a name, a place, components and children in their order.
class Object : public Target {
public:
    std::string name, tag;
    int layer = 0;
    RectTransform transform{*this};

    explicit Object(std::string name, World* world) : name(std::move(name)), _world(world) {}
    ~Object() { Forget(); }
    Object& AddChild(std::string name);
    template <class T>
    T& Add() {
        return static_cast<T&>(Add(*Registered<T>::type));
    }
    Component& Add(const ComponentType& type);
    template <class T>
    T* Get() const {
        for (const auto& c : _components)
            if (T* found = dynamic_cast<T*>(c.get())) return found;
        return nullptr;
    }
    Object* Find(std::string_view path);  // "panel/buttons/ok", whether active or not.
    void SetActive(bool active);
    bool IsActive() const { return _active; }  // Its own switch, whatever stands above.
    bool IsActiveInHierarchy() const { return _active && !_destroyed && (!_parent || _parent->IsActiveInHierarchy()); }
    Object& CloneInto(Object& parent) const;  // References and bindings within the tree point to the clones.
    void Destroy();                           // At the end of the frame; out of its parent at once.

    enum class Keep { STORED_VALUES, WORLD_PLACE };
    void SetParent(Object& parent, Keep keep);  // As its last child.
    size_t SiblingIndex() const;
    void SetSiblingIndex(size_t index);  // Taken out first, then put in; too large: the last.

    World* GetWorld() const { return _world; }  // nullptr: a template.
    Object* Parent() const { return _parent; }
    const auto& Children() const { return _children; }
    const auto& Components() const { return _components; }

private:
    friend class World;
    friend class Component;
    Object& Copy(Object& parent) const;
    void CopyFields() const;
    void ForgetClones() const;
    void Activity(bool active);  // Wakes, enables or disables what is below.
    void MarkDestroyed();
    void End();  // Calls OnDestroy while all of the tree is still there.

    World* _world;  // nullptr: a template, nothing in it lives.
    Object* _parent = nullptr;
    mutable Object* _clone = nullptr;  // Only while it is cloned.
    bool _active = true, _destroyed = false;
    std::vector<std::unique_ptr<Object>> _children;
    std::vector<std::unique_ptr<Component>> _components;
};

inline RectTransform& Component::Transform() const { return _object->transform; }
template <class T>
T* Component::Get() const {
    return _object->Get<T>();
}

}  // namespace platform

#include "platform/scene/World.h"  // Whoever has an object works with its world as well.
