#pragma once

#include <algorithm>
#include <chrono>

namespace platform {

// When frames end. Those that the screen shows are paced by the screen, at whatever rate it has: a clock of our own
// beside it would make some stand longer than others. All others keep to the program's own rate.
class FramePace {
public:
    using Clock = std::chrono::steady_clock;

    explicit FramePace(Clock::time_point start) : _due(start) {}

    // How many refreshes of the screen each frame is shown for, so that they stand equally long and come about as often
    // as is wanted.
    static int RefreshesPerFrame(int refreshRate, int frameRate) {
        return std::max(1, (2 * refreshRate + frameRate - 1) / (2 * frameRate));
    }

    Clock::time_point EndOf(Clock::time_point began, int frameRate) { return End(began, 1. / frameRate); }

    // A hair before the screen lets go of it, so that it is the screen that is waited for. One that holds nothing back,
    // as in a virtual machine, is then not drawn for without end.
    Clock::time_point EndOfShown(Clock::time_point began, double seconds) { return End(began, seconds * .95); }

private:
    // Counted on from when this frame was due, so that the rate holds; after a long one there is nothing to make up.
    Clock::time_point End(Clock::time_point began, double seconds) {
        const auto length = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
        return _due = std::max(_due + length, began);
    }

    Clock::time_point _due;
};

}  // namespace platform
