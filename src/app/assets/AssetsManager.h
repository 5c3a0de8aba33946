#pragma once

#include "app/assets/PrefabNames.h"
#include "app/assets/ResourceNames.h"
#include "platform/audio/AudioClip.h"
#include "platform/render/Sprite.h"
#include "platform/scene/Object.h"

#include <map>
#include <optional>
#include <string>

namespace client {

// Templates, pictures and texts by the names that the code has for them; a bundle's go before those that the game was
// delivered with. A template's file has the name of its PrefabNames value; content/settings/ways.json leads from
// ResourceNames to a file or a folder. What is missing is logged and gives nothing.
class AssetsManager {
public:
    enum class IfMissing { LOG, SAY_NOTHING };

    const Object* GetPrefab(PrefabNames name) const;
    Object* AddObject(PrefabNames name, Object& parent) const;
    template <class T>
    T* AddObject(PrefabNames name, Object& parent) const {
        const Object* prefab = GetPrefab(name);
        return prefab && prefab->Get<T>() ? prefab->CloneInto(parent).Get<T>() : nullptr;
    }

    // `file`: within the folder that the name leads to. It may come from outside: none leads out of that folder.
    std::optional<std::string> GetPath(ResourceNames name, const std::string& file = {}) const;
    std::optional<std::string> GetText(ResourceNames name, const std::string& file = {},
                                       IfMissing = IfMissing::LOG) const;
    SpriteRef GetSprite(ResourceNames name, const std::string& file = {}, IfMissing = IfMissing::LOG) const;
    AudioClipRef GetSound(ResourceNames name, const std::string& file = {}) const;

    // A table's text: that of the player's A/B group, else the common one, else empty.
    std::string GetParameterJson(const std::string& key) const;

private:
    mutable std::map<ResourceNames, std::string> _ways;  // Read when first needed.
};

}  // namespace client
