#pragma once

namespace client {

// Why the club cannot afford something; several may hold at once. The server has the last word.
enum class ShopProblems {
    None = 0,
    NotEnoughResourcesMoney = 2,
    NotEnoughResourcesXp = 4,
    NotEnoughResourcesBoosters = 8,
    NotEnoughBuildingSlots = 16,
    NotEnoughSpaceForPlayer = 32,
    UpgradeNotFound = 64,
    MaxLevelAlreadyReached = 128,
    NotEnoughResourcesProPoints = 16384,
    NotEnoughBuildingUpgrade = 32768,
    NotEnoughContracts = 65536,
};

constexpr ShopProblems operator|(ShopProblems a, ShopProblems b) {
    return static_cast<ShopProblems>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool HasFlag(ShopProblems all, ShopProblems one) { return (all | one) == all; }
constexpr ShopProblems ProblemIf(bool holds, ShopProblems problem) { return holds ? problem : ShopProblems::None; }

}  // namespace client
