#pragma once

#include "base/Describe.h"
#include "platform/scene/Task.h"
#include "platform/ui/RectTransform.h"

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
    RectTransform& Transform() const;
    const struct ComponentType* Type() const { return _type; }

    // Switched on, on an object that is active: between OnEnable and OnDisable.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool on);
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
    bool _on = true, _awake = false, _started = false, _enabled = false, _listed = false;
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
    RectTransform transform{*this};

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
    bool IsActive() const { return _active; }  // Its own switch, whatever stands above.
    bool IsActiveInHierarchy() const { return _active && (!_parent || _parent->IsActiveInHierarchy()); }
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

    World* _world;  // nullptr: a template, nothing in it lives.
    Object* _parent = nullptr;
    mutable Object* _clone = nullptr;  // Only while it is cloned.
    bool _active = true;
    std::vector<std::unique_ptr<Object>> _children;
    std::vector<std::unique_ptr<Component>> _components;
};

inline RectTransform& Component::Transform() const { return _object->transform; }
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

    // Places in a frame where other parts of the platform do their work; see Frame for the order.
    enum class Step { INPUT, TWEENS, ANIMATORS, LAYOUT, DRAW };
    void At(Step step, std::function<void()> work) { _steps[static_cast<size_t>(step)].push_back(std::move(work)); }

    // What all components of one kind share in this world: made by T(World&) when first asked for, gone after the last
    // object.
    template <class T>
    T& Shared() {
        static const size_t index = _sharedTypes++;
        if (_shared.size() <= index) _shared.resize(index + 1);
        if (!_shared[index]) _shared[index] = std::make_shared<T>(*this);
        return *static_cast<T*>(_shared[index].get());
    }

private:
    friend class Component;
    friend class Object;
    void Enter(Component& c);
    void Leave(Component& c);
    template <class F>
    void Walk(std::vector<Component*>& list, F call);

    void Run(Step step);

    std::array<std::vector<std::function<void()>>, 5> _steps;
    static inline size_t _sharedTypes = 0;
    std::vector<std::shared_ptr<void>> _shared;
    std::vector<Component*> _toStart, _updates, _lateUpdates;  // Those switched off stay until the frame's end.
    bool _anyLeft = false;
    std::vector<std::unique_ptr<Object>> _toDestroy;
    std::unique_ptr<Object> _root;
};

}  // namespace platform
