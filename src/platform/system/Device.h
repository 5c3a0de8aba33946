#pragma once

#include "base/Namespaces.h"

#include <string>

// What the program is and runs on.
namespace platform {

constexpr std::string_view APPLICATION_VERSION = "1.0.0";
constexpr std::string_view APPLICATION_IDENTIFIER = "tovik";

struct Device {
    std::string model;            // As its maker calls it; "Computer" where nothing is known.
    std::string operatingSystem;  // "Debian GNU/Linux 12 (bookworm)"
    int cores = 1;
    int memory = 0;        // Megabytes.
    std::string language;  // Two small letters, as the user's settings name it: "de".
    std::string region;    // Two capitals: "AT". "US" where there is none.
};
const Device& ThisDevice();

}  // namespace platform
