/*
 * Finds assets in the bundles first and in the content folder after them, and serves the templates
 * from both. ReadAsset and TemplatePaths go through the bundles in the same order, so the path
 * listed for a template leads to the text of the source that won. ContentTemplates keeps one set
 * and rebuilds it when the bundles' version has changed.
 */
#include "platform/assets/Assets.h"

#include "base/Content.h"
#include "base/Files.h"
#include "base/Log.h"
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
    // With an error code, a path that cannot be examined counts as absent instead of throwing.
    std::error_code none;
    return std::filesystem::is_regular_file(ContentPath(path), none);
}

bool IsPlainAssetName(std::string_view name) { return std::ranges::all_of(Split(name, '/'), IsPlainFileName); }

unsigned AssetsVersion() { return Bundle::Version(); }

namespace {
constexpr std::string_view FOLDER = "templates/", EXTENSION = ".xml";

// Name of a template -> its path below content/.
using PathsByName = std::map<std::string, std::string>;

PathsByName TemplatesAmong(const std::vector<std::string>& files) {
    PathsByName paths;
    for (const std::string& path : files) {
        if (!path.starts_with(FOLDER) || !path.ends_with(EXTENSION)) continue;
        // The name is the file's stem without folders, so templates/a/x.xml and templates/b/x.xml
        // clash as "x"; the first stays and the second is logged.
        const auto [first, isNew] = paths.emplace(std::filesystem::path(path).stem().string(), path);
        if (!isNew) Log(LogLevel::Error, "two templates of one name: " + first->second + " and " + path);
    }
    return paths;
}

// A bundle's template goes before the content folder's of the same name.
PathsByName TemplatePaths() {
    PathsByName paths;
    // merge leaves names that are there already, so an earlier source hides a later one without a
    // message.
    for (const Bundle* bundle : Bundle::All()) paths.merge(TemplatesAmong(bundle->Files()));
    std::vector<std::string> files;
    for (const auto& file : ContentFiles(FOLDER, EXTENSION))
        files.push_back(file.lexically_relative(ContentFolder()).string());
    paths.merge(TemplatesAmong(files));
    return paths;
}

std::unique_ptr<Templates> ReadTemplates() {
    // The loader owns its copy of the paths but reads a template's text only when asked for it.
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
    // Replacing the set destroys the old one, so a reference from an earlier call must not be kept
    // across a change of version.
    if (version != AssetsVersion()) {
        templates = ReadTemplates();
        version = AssetsVersion();
    }
    return *templates;
}

}  // namespace platform
