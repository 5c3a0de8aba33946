#include "platform/assets/Assets.h"

#include "base/Content.h"
#include "base/Files.h"
#include "platform/assets/Bundle.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace platform {

std::optional<std::string> ReadAsset(const std::string& path) {
    for (const Bundle* bundle : Bundle::All())
        if (auto file = bundle->Read(path)) return file;
    return ReadFileIfThere(ContentPath(path));
}

bool HasAsset(const std::string& path) {
    for (const Bundle* bundle : Bundle::All())
        if (std::ranges::count(bundle->Files(), path) > 0) return true;
    std::error_code none;
    return std::filesystem::is_regular_file(ContentPath(path), none);
}

bool IsPlainAssetName(std::string_view name) { return std::ranges::all_of(Split(name, '/'), IsPlainFileName); }

unsigned AssetsVersion() { return Bundle::Version(); }

namespace {
constexpr std::string_view FOLDER = "templates/", EXTENSION = ".xml";

// Name of a template -> its path below content/.
std::map<std::string, std::string> TemplatePaths() {
    std::map<std::string, std::string> paths;
    const auto add = [&paths](const std::string& path) {
        if (!path.starts_with(FOLDER) || !path.ends_with(EXTENSION)) return;
        paths.emplace(std::filesystem::path(path).stem().string(), path);
    };
    for (const Bundle* bundle : Bundle::All())
        for (const std::string& path : bundle->Files()) add(path);
    for (const auto& file : ContentFiles(FOLDER, EXTENSION)) add(file.lexically_relative(ContentFolder()).string());
    return paths;
}

std::unique_ptr<Templates> ReadTemplates() {
    return std::make_unique<Templates>([paths = TemplatePaths()](const std::string& name) {
        const auto path = paths.find(name);
        const auto text = path == paths.end() ? std::nullopt : ReadAsset(path->second);
        if (!text) throw std::runtime_error("no file " + name + std::string(EXTENSION));
        return *text;
    });
}
}  // namespace

Templates& ContentTemplates() {
    // Never destroyed: at the program's end their components would look for what is gone already.
    static auto& templates = *new std::unique_ptr<Templates>(ReadTemplates());
    static unsigned version = AssetsVersion();
    if (version != AssetsVersion()) {
        templates = ReadTemplates();
        version = AssetsVersion();
    }
    return *templates;
}

}  // namespace platform
