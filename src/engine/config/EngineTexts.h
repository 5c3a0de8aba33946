#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

class Generator;

// What the engine is built from, as it lies in a folder: config.xml, triggers.xml and every text below scripts/.
struct EngineTexts {
    std::string config;
    std::string triggers;
    std::vector<std::pair<std::string, std::string>> mults;  // By the file's name without folder and extension.
};

// Throws when a file can't be read.
EngineTexts readEngineTexts(const std::filesystem::path& folder);

// The engine with the texts that the game is delivered with. Throws with the place of the fault when one is wrong.
std::unique_ptr<Generator> loadGenerator();

}  // namespace engine
