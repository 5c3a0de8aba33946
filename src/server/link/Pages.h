#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

namespace server {

// What a client reads on the web side before it connects: configuration, balancer and bundles.
struct Pages {
    uint16_t webPort, socketPort;
    std::filesystem::path bundles;

    std::optional<std::string> At(const std::string& path) const;  // nullopt: there is no such page.
};

}  // namespace server
