/*
 * Reads the engine's texts from a folder into memory and builds a Generator from those below the
 * content folder.
 */
#include "engine/config/EngineTexts.h"

#include "base/Content.h"
#include "base/Files.h"
#include "engine/core/Generator.h"

#include <algorithm>

namespace engine {

EngineTexts readEngineTexts(const std::filesystem::path& folder) {
    EngineTexts texts{base::ReadFile(folder / "config.xml"), base::ReadFile(folder / "triggers.xml"), {}};
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "scripts"))
        if (entry.path().extension() == ".txt")
            texts.mults.emplace_back(entry.path().stem().string(), base::ReadFile(entry.path()));
    // Directory iteration has no fixed order, so sorting by name, then text, gives the same order
    // everywhere. Equal names stay in the list.
    std::ranges::sort(texts.mults);
    return texts;
}

std::unique_ptr<Generator> loadGenerator() {
    const EngineTexts texts = readEngineTexts(base::ContentPath("engine"));
    return std::make_unique<Generator>(texts.config, texts.triggers, texts.mults);
}

}  // namespace engine
