#pragma once

#include "base/Describe.h"
#include "platform/scene/Task.h"

#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

namespace platform {

class Object;
class World;

// Something that an object can do or show. Override what is needed; nothing is called that isn't overridden.
class Component : public Target {
public:
    virtual ~Component() = default;
    virtual void Describe(Description&) {}

    virtual void Awake() {}  // Once, when the object is first active.
    virtual void OnEnable() {}
    virtual void Start() {}  // Once, before the first frame, when all others of the scene are awake.
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    Object& GetObject() const { return *_object; }
    const struct ComponentType* Type() const { return _type; }
    template <class T>
    T* Get() const;
    Tasks::Id StartTask(Task task);
    void StopAllTasks();

private:
    friend class Object;
    friend class World;
    Object* _object = nullptr;
    const struct ComponentType* _type = nullptr;
    Component* _clone = nullptr;  // Only while it is cloned.
    bool _awake = false, _started = false, _enabled = false, _listed = false;
};

// Makes a component type known by name: `static const Registered<Button> registered("Button");` in its source.
struct ComponentType {
    std::string_view name;
    std::unique_ptr<Component> (*make)();
    bool starts, updates, updatesLate;
    const Description& Described() const;

    static const ComponentType* Find(std::string_view name);
    static std::map<std::string_view, const ComponentType*>& All();
    mutable std::unique_ptr<Description> description;
};
template <class T>
struct Registered : ComponentType {
    explicit Registered(std::string_view name)
        : ComponentType{name,
                        []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
                        !std::is_same_v<decltype(&T::Start), void (Component::*)()>,
                        !std::is_same_v<decltype(&T::Update), void (Component::*)()>,
                        !std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>,
                        nullptr} {
        type = this;
        All()[name] = this;
    }
    static inline const ComponentType* type = nullptr;
};

class Object : public Target {
public:
    std::string name, tag;
    int layer = 0;
    struct Placement {
        float anchors[4] = {.5f, .5f, .5f, .5f}, pivot[2] = {.5f, .5f}, size[2] = {100, 100}, position[3] = {};
        float rotation[4] = {0, 0, 0, 1}, scale[3] = {1, 1, 1};
    } placement;

    explicit Object(std::string name, World* world) : name(std::move(name)), _world(world) {}
    ~Object();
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
    Object* Find(std::string_view path);  // "panel/buttons/ok"
    void SetActive(bool active);
    bool IsActiveInHierarchy() const { return _active && (!_parent || _parent->IsActiveInHierarchy()); }
    Object& CloneInto(Object& parent) const;  // References and bindings within the tree point to the clones.
    void Destroy();                           // At the end of the frame; out of its parent at once.

    Object* Parent() const { return _parent; }
    const auto& Children() const { return _children; }
    const auto& Components() const { return _components; }

private:
    friend class World;
    friend class Component;
    Object& Copy(Object& parent) const;
    void CopyFields() const;
    void Activity(bool active);  // Wakes, enables or disables what is below.

    World* _world;  // nullptr: a template, nothing in it lives.
    Object* _parent = nullptr;
    bool _active = true;
    std::vector<std::unique_ptr<Object>> _children;
    std::vector<std::unique_ptr<Component>> _components;
};

template <class T>
T* Component::Get() const {
    return _object->Get<T>();
}

// One tree of living objects and its frame.
class World {
public:
    World() : _root(std::make_unique<Object>("", this)) {}
    ~World() { _root.reset(); }
    Object& Root() { return *_root; }
    void Frame(double seconds);
    Tasks tasks;

private:
    friend class Object;
    void Enter(Component& c);
    void Leave(Component& c);
    template <class F>
    void Walk(std::vector<Component*>& list, F call);

    std::vector<Component*> _toStart, _updates, _lateUpdates;  // Those switched off stay until the frame's end.
    bool _anyLeft = false;
    std::vector<std::unique_ptr<Object>> _toDestroy;
    std::unique_ptr<Object> _root;
};

}  // namespace platform
