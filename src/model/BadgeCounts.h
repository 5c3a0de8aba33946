#pragma once

#include <string>

namespace client {

// What the badge on a menu button shows.
struct BadgeCounts {
    int completedCount = 0;  // Red.
    int newCount = 0;        // Green.
    std::string str;         // In place of a number, unless empty.

    bool operator==(const BadgeCounts&) const = default;
};

}  // namespace client
