#pragma once

#include "base/Describe.h"
#include "platform/scene/Tasks.h"

#include <map>
#include <memory>
#include <string_view>
#include <type_traits>

namespace platform {

class Object;
class RectTransform;
class World;
struct ComponentType;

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
    virtual void OnDestroy() {}  // Only if it was ever awake.

    Object& GetObject() const { return *_object; }
    World& GetWorld() const;
    RectTransform& Transform() const;
    const ComponentType* Type() const { return _type; }

    // Switched on, on an object that is active: between OnEnable and OnDisable.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool on);
    template <class T>
    T* Get() const;

    // A task ends with its component's being disabled.
    Tasks::Id StartTask(Task task);
    void StopTask(const Tasks::Id& id);
    void StopAllTasks();

private:
    friend class Object;
    friend class World;
    Object* _object = nullptr;
    const ComponentType* _type = nullptr;
    Component* _clone = nullptr;  // Only while it is cloned.
    bool _on = true, _awake = false, _started = false, _enabled = false, _listed = false;
};

// What is known of a component type by its name.
struct ComponentType {
    std::string_view name;
    std::unique_ptr<Component> (*make)();
    bool starts, updates, updatesLate;
    const Description& Described() const;

    static const ComponentType* Find(std::string_view name);
    static std::map<std::string_view, const ComponentType*>& All();
    mutable std::unique_ptr<Description> description;
};

// Makes a component type known: `const Registered<Button> registeredButton("Button");` in its source.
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
// Several, each by the name of its class: `const Components<Button, Toggle> registeredButtons;`
template <class... T>
struct Components : Registered<T>... {
    Components() : Registered<T>(TypeName<T>())... {}
};

}  // namespace platform
