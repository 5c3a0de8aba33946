#include "ui/widgets/SceneHelpers.h"

#include "platform/scene/Search.h"

namespace client {

void SetActiveForAnimation(Object& object, bool useInAnimation) {
    constexpr std::string_view MARK = "DISABLED";
    object.SetActive(useInAnimation);
    const bool marked = object.name.starts_with(MARK);
    if (useInAnimation && marked) object.name.erase(0, MARK.size());
    if (!useInAnimation && !marked) object.name.insert(0, MARK);
}

void DestroyAllObjectsByThisTag(World& world, std::string_view tag) {
    const std::vector<Object*> found = FindAllByTag(world, tag);
    // One may lie within another.
    for (const Weak<Object>& object : std::vector<Weak<Object>>(found.begin(), found.end()))
        if (object) object->Destroy();
}

Task DeferredAction(double delay, std::function<void()> action) {
    co_await Seconds(delay);
    action();
}

}  // namespace client
