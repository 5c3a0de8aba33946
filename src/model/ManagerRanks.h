#pragma once

#include <cstdint>
#include <string>

namespace client {

// The manager's licence. The server tells nothing about it, so that every manager holds the first one.
struct ManagerRanks {
    int Level = 0;
    int64_t Points = 0, PointsEndValue = 0;

    float Progress() const {
        return PointsEndValue > 0 ? static_cast<float>(Points) / static_cast<float>(PointsEndValue) : 0;
    }
    std::string CurrentRankAlias() const { return "license_" + std::to_string(Level); }
    std::string NextRankAlias() const { return "license_" + std::to_string(Level + 1); }
};

}  // namespace client
