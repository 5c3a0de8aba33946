#pragma once

#include "platform/scene/Object.h"

#include <string_view>
#include <vector>

// Looking for objects and components. Finding by walking the tree is for single moments, not for every frame: keep a
// Weak of what was found.
namespace platform {

// Calls `visit` for each object of the tree, parents first, until it returns true; `visit` must not change the tree.
template <class Visit>
bool WalkTree(const Object& from, const Visit& visit) {
    if (visit(const_cast<Object&>(from))) return true;
    for (const auto& child : from.Children())
        if (WalkTree(*child, visit)) return true;
    return false;
}
// The same for those that are active.
template <class Visit>
bool WalkActive(const Object& from, const Visit& visit) {
    if (!from.IsActive()) return false;
    if (visit(const_cast<Object&>(from))) return true;
    for (const auto& child : from.Children())
        if (WalkActive(*child, visit)) return true;
    return false;
}

// In the whole world, among what is active; nullptr: nowhere.
Object* FindByName(World& world, std::string_view name);
Object* FindByTag(World& world, std::string_view tag);
std::vector<Object*> FindAllByTag(World& world, std::string_view tag);

template <class T>
T* FindComponent(World& world) {
    T* found = nullptr;
    WalkActive(world.Root(), [&](Object& object) { return (found = object.Get<T>()) != nullptr; });
    return found;
}

// Of the object itself or the nearest above it.
template <class T>
T* GetInParents(const Object& object) {
    for (const Object* o = &object; o; o = o->Parent())
        if (T* found = o->Get<T>()) return found;
    return nullptr;
}
// Of the object itself and everything below it, in the order of the tree.
enum class Inactive { SKIPPED, INCLUDED };
template <class T>
std::vector<T*> GetAllInChildren(const Object& object, Inactive inactive = Inactive::SKIPPED) {
    std::vector<T*> all;
    const auto collect = [&all](Object& o) {
        for (const auto& c : o.Components())
            if (T* found = dynamic_cast<T*>(c.get())) all.push_back(found);
        return false;
    };
    inactive == Inactive::INCLUDED ? WalkTree(object, collect) : WalkActive(object, collect);
    return all;
}

}  // namespace platform
