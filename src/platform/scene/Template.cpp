#include "platform/scene/Template.h"

#include "platform/scene/TemplateReader.h"

namespace platform {

Templates::Loaded& Templates::Read(const std::string& name) {
    const auto known = _loaded.find(name);
    if (known != _loaded.end()) return known->second;
    std::string text;
    try {
        text = _read(name);
    } catch (const std::exception&) { throw TemplateReader::Missing("no template \"" + name + "\""); }
    Loaded& loaded = _loaded[name];
    loaded.text = std::move(text);
    return loaded;
}

const Object& Templates::Get(const std::string& name) {
    Loaded& loaded = Read(name);
    if (loaded.isLoading) throw TemplateReader::Missing("template \"" + name + "\" uses itself");
    if (!loaded.holder) {
        loaded.isLoading = true;
        try {
            loaded.holder = TemplateReader(*this, name, loaded.text).Read();
        } catch (...) {
            _loaded.erase(name);  // It may be mended and read again.
            throw;
        }
        loaded.isLoading = false;
        loaded.text = {};
    }
    return *loaded.holder->Children().front();
}

}  // namespace platform
