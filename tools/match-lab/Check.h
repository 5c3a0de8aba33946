#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace lab {

// Every mistake in a folder of engine texts, each with its file and line. Beside what the engine refuses to load, that
// is what it would pass over in silence or meet only in some match: a name that leads nowhere, a script that nothing
// starts, a bracket left open.
std::vector<std::string> FindMistakes(const std::filesystem::path& folder);

}  // namespace lab
