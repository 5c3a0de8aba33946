#pragma once

#include "engine/core/Autobalance.h"

#include <algorithm>

namespace client {

// Whole per cents for the home side that add up to 100; no outcome is ever called certain or impossible.
struct WinChances {
    enum class Draws { Shown, Shared };

    WinChances(const engine::OutcomeProbabilities& outcome, Draws draws) {
        const auto percent = [](double probability, int most) {
            return std::clamp(static_cast<int>(static_cast<float>(probability) * 100), 1, most);
        };
        if (draws == Draws::Shown) {
            lose = percent(outcome.loseProbability, 98);
            draw = percent(outcome.drawProbability, 99 - lose);
        } else {
            lose = percent(outcome.loseProbability + outcome.drawProbability * .5, 99);
        }
        win = 100 - draw - lose;
    }

    int win = 0, draw = 0, lose = 0;
};

}  // namespace client
