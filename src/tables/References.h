#pragma once

#include <string>
#include <vector>

namespace tables {

struct Parameters;

// Every id, name and level by which one row refers to another; a message with file and key for each that leads nowhere.
std::vector<std::string> CheckReferences(const Parameters& all);

}  // namespace tables
