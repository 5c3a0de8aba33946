#include "platform/scene/Search.h"

namespace platform {

namespace {
template <class Test>
Object* FindFirst(World& world, const Test& test) {
    Object* found = nullptr;
    WalkActive(world.Root(), [&](Object& object) {
        if (test(object)) found = &object;
        return found != nullptr;
    });
    return found;
}
}  // namespace

Object* FindByName(World& world, std::string_view name) {
    return FindFirst(world, [name](const Object& object) { return object.name == name; });
}
Object* FindByTag(World& world, std::string_view tag) {
    return FindFirst(world, [tag](const Object& object) { return object.tag == tag; });
}
std::vector<Object*> FindAllByTag(World& world, std::string_view tag) {
    std::vector<Object*> found;
    WalkActive(world.Root(), [&](Object& object) {
        if (object.tag == tag) found.push_back(&object);
        return false;
    });
    return found;
}

}  // namespace platform
