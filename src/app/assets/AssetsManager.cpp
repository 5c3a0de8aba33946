#include "app/assets/AssetsManager.h"

#include "app/Game.h"
#include "base/Files.h"
#include "base/Json.h"
#include "platform/assets/Assets.h"

namespace client {

namespace {
constexpr auto WAYS = "settings/ways.json";

void LogMiss(ResourceNames name, const std::string& file) {
    Log(LogLevel::Error, Format("Failed to load resource [{0}] by path [{1}]", ToText(name), file));
}
}  // namespace

const Object* AssetsManager::GetPrefab(PrefabNames name) const {
    try {
        return &ContentTemplates().Get(ToText(name));
    } catch (const std::exception& error) {
        Log(LogLevel::Error, error.what());
        return nullptr;
    }
}

Object* AssetsManager::AddObject(PrefabNames name, Object& parent) const {
    const Object* prefab = GetPrefab(name);
    return prefab ? &prefab->CloneInto(parent) : nullptr;
}

std::optional<std::string> AssetsManager::GetPath(ResourceNames name, const std::string& file) const {
    if (_ways.empty()) ReadJson(_ways, ReadAsset(WAYS).value_or(""), WAYS);
    const auto way = _ways.find(name);
    if (way == _ways.end()) {
        Log(LogLevel::Error, Format("{0} has no {1}", WAYS, ToText(name)));
        return std::nullopt;
    }
    if (file.empty()) return way->second;
    if (!std::ranges::all_of(Split(file, '/'), IsPlainFileName)) return std::nullopt;
    return way->second + "/" + file;
}

std::optional<std::string> AssetsManager::GetText(ResourceNames name, const std::string& file,
                                                  IfMissing missing) const {
    const auto path = GetPath(name, file);
    auto text = path ? ReadAsset(*path) : std::nullopt;
    if (!text && missing == IfMissing::LOG) LogMiss(name, path.value_or(file));
    return text;
}

SpriteRef AssetsManager::GetSprite(ResourceNames name, const std::string& file, IfMissing missing) const {
    const auto path = GetPath(name, file);
    // A sprite's name has no ending: "Money.png" is as often made from a drawing.
    SpriteRef sprite =
        path ? Sprite::Find(path->ends_with(".png") ? path->substr(0, path->size() - 4) : *path) : nullptr;
    if (!sprite && missing == IfMissing::LOG) LogMiss(name, path.value_or(file));
    return sprite;
}

AudioClipRef AssetsManager::GetSound(ResourceNames name, const std::string& file) const {
    const auto path = GetPath(name, file);
    AudioClipRef clip = path ? AudioClip::Find(*path) : nullptr;
    if (!clip) LogMiss(name, path.value_or(file));
    return clip;
}

std::string AssetsManager::GetParameterJson(const std::string& key) const {
    if (const std::string& group = Game::ABGroup(); IsPlainFileName(group))
        if (auto text = GetText(ResourceNames::Parameters, group + "/" + key + ".json", IfMissing::SAY_NOTHING))
            return *text;
    return GetText(ResourceNames::Parameters, key + ".json").value_or("");
}

}  // namespace client
