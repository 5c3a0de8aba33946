#pragma once

#include "app/assets/PrefabNames.h"
#include "platform/scene/Object.h"

#include <functional>
#include <vector>

namespace client {

// A widget's component that can wait in the pool.
class IPoolObject {
public:
    virtual ~IPoolObject() = default;
    virtual PrefabNames Group() const = 0;  // The template that it was made from.
    virtual void Create() {}                // It leaves the pool.
    virtual void BeforePush() {}

    Object& GObject() const { return dynamic_cast<const Component&>(*this).GetObject(); }
};

// Keeps the widgets of long lists for their next use, switched off, over scenes.
//
//   Row* row = Game::GOPool->PopOrCreate<Row>(PrefabNames::TaskRow, list);
//   Game::GOPool->Push(*row);
class GObjectPoolManager : public Component {
public:
    struct PreLoadPrefabInfo {
        PrefabNames Name{};
        int Count = 0;
        void Describe(Description& d);
    };

    void Describe(Description& d) override;
    void Awake() override;

    // Refused, and left as it is: an object that is in the pool already, and any once there are too many groups.
    bool CanPush(const IPoolObject& object) const;
    bool Push(IPoolObject& object);
    bool Contains(PrefabNames group) const;

    // Active, as the parent's last child, at its origin. nullptr: there is no such template, or it has no T.
    template <class T>
    T* PopOrCreate(PrefabNames group, Object& parent) {
        return dynamic_cast<T*>(PopOrCreate(group, parent, &Is<T>));
    }
    // The one that came first, still switched off and below the pool; nullptr when there is none.
    template <class T>
    T* Pop(PrefabNames group) {
        return dynamic_cast<T*>(
            PopFirst([group](IPoolObject& object) { return object.Group() == group && Is<T>(object); }));
    }

    // The same, of any group.
    template <class T>
    T* Pop(const std::function<bool(T&)>& comparer = nullptr) {
        return dynamic_cast<T*>(PopFirst(
            [&](IPoolObject& object) { return Is<T>(object) && (!comparer || comparer(dynamic_cast<T&>(object))); }));
    }

    void PreloadPrefabs();  // One a frame.
    void ClearAll();

private:
    template <class T>
    static bool Is(IPoolObject& object) {
        return dynamic_cast<T*>(&object);
    }
    IPoolObject* PopFirst(const std::function<bool(IPoolObject&)>& fits);
    IPoolObject* PopOrCreate(PrefabNames group, Object& parent, bool (*fits)(IPoolObject&));
    Task PreloadPrefabsTask();

    int _maxInstanceCount = 256;
    std::vector<PreLoadPrefabInfo> _preloadInfos;
    std::vector<Weak<IPoolObject>> _objects;  // In the order in which they came.
};

}  // namespace client
