#include "app/assets/GObjectPoolManager.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"

#include <set>

namespace client {

const Registered<GObjectPoolManager> registeredGObjectPoolManager("GObjectPoolManager");

void GObjectPoolManager::PreLoadPrefabInfo::Describe(Description& d) { d.FIELDS(Name, Count); }
void GObjectPoolManager::Describe(Description& d) { d.FIELDS(_maxInstanceCount, _preloadInfos); }

void GObjectPoolManager::Awake() { Game::GOPool = this; }

bool GObjectPoolManager::CanPush(const IPoolObject& object) const {
    std::set<PrefabNames> groups;
    for (const auto& pooled : _objects) {
        if (pooled.Get() == &object) return false;
        if (pooled) groups.insert(pooled->Group());
    }
    return std::ssize(groups) + 1 < _maxInstanceCount;
}

bool GObjectPoolManager::Push(IPoolObject& object) {
    if (!CanPush(object)) return false;
    object.GObject().SetActive(false);
    object.GObject().SetParent(GetObject(), Object::Keep::STORED_VALUES);
    object.BeforePush();
    _objects.emplace_back(&object);
    return true;
}

bool GObjectPoolManager::Contains(PrefabNames group) const {
    return std::ranges::any_of(_objects, [group](const auto& pooled) { return pooled && pooled->Group() == group; });
}

IPoolObject* GObjectPoolManager::PopFirst(const std::function<bool(IPoolObject&)>& fits) {
    std::erase(_objects, nullptr);
    const auto found = std::ranges::find_if(_objects, [&](const auto& pooled) { return fits(*pooled); });
    if (found == _objects.end()) return nullptr;
    IPoolObject* object = found->Get();
    _objects.erase(found);
    object->Create();
    return object;
}

IPoolObject* GObjectPoolManager::PopOrCreate(PrefabNames group, Object& parent, bool (*fits)(IPoolObject&)) {
    IPoolObject* object = PopFirst([&](IPoolObject& pooled) { return pooled.Group() == group && fits(pooled); });
    if (object) {
        object->GObject().SetParent(parent, Object::Keep::STORED_VALUES);
        object->GObject().SetActive(true);
    } else {
        const Object* prefab = Game::AssetsManager().GetPrefab(group);
        IPoolObject* original = prefab ? prefab->Get<IPoolObject>() : nullptr;
        if (!original || !fits(*original)) return nullptr;
        object = prefab->CloneInto(parent).Get<IPoolObject>();
    }
    RectTransform& transform = object->GObject().transform;
    transform.SetLocalScale(vec3(1));
    transform.SetLocalPosition(vec3(0));
    transform.SetLocalEulerAngles(vec3(0));
    return object;
}

void GObjectPoolManager::PreloadPrefabs() { StartTask(PreloadPrefabsTask()); }

Task GObjectPoolManager::PreloadPrefabsTask() {
    for (const PreLoadPrefabInfo& info : _preloadInfos)
        for (int made = 0; made < info.Count; ++made) {
            co_await NextFrame();
            IPoolObject* object = Game::AssetsManager().AddObject<IPoolObject>(info.Name, GetObject());
            if (!object || !Push(*object)) Log(LogLevel::Error, "the pool cannot keep a " + ToText(info.Name));
        }
}

void GObjectPoolManager::ClearAll() {
    StopAllTasks();
    _objects.clear();
    while (!GetObject().Children().empty()) GetObject().Children().back()->Destroy();
}

}  // namespace client
