#include "platform/time/FramePace.h"

#include <gmock/gmock.h>

#include <numeric>

namespace platform {
namespace {

using std::chrono::duration;
using std::chrono::duration_cast;

// Seconds between the pictures that a screen shows, for frames that take between 2 and 8 ms.
std::vector<double> Shown(int refreshRate, int frameRate, bool holdsBack = true) {
    const FramePace::Clock::time_point start;
    const int refreshes = FramePace::RefreshesPerFrame(refreshRate, frameRate);
    const double period = 1. / refreshRate;
    FramePace pace(start);
    double now = 0, last = 0;
    std::vector<double> lengths;
    for (int frame = 0; frame < 600; ++frame) {
        const auto began = start + duration_cast<FramePace::Clock::duration>(duration<double>(now));
        now += .002 + .006 * (frame * 7 % 10) / 10;
        if (holdsBack) now = std::max(std::ceil(now / period) * period, last + refreshes * period);
        if (frame > 0) lengths.push_back(now - last);
        last = now;
        now = std::max(now, duration<double>(pace.EndOfShown(began, refreshes * period) - start).count());
    }
    return lengths;
}

TEST(FramePace, EveryFrameStandsEquallyLongOnAnyScreen) {
    using testing::DoubleNear;
    using testing::Each;
    EXPECT_THAT(Shown(60, 60), Each(DoubleNear(1. / 60, 1e-6)));
    EXPECT_THAT(Shown(75, 60), Each(DoubleNear(1. / 75, 1e-6)));
    EXPECT_THAT(Shown(144, 60), Each(DoubleNear(2. / 144, 1e-6)));
    EXPECT_THAT(Shown(165, 60), Each(DoubleNear(3. / 165, 1e-6)));
    EXPECT_THAT(Shown(60, 30), Each(DoubleNear(2. / 60, 1e-6)));
}

TEST(FramePace, AScreenThatHoldsNothingBackIsNotDrawnForWithoutEnd) {
    const std::vector<double> lengths = Shown(60, 60, false);
    EXPECT_NEAR(std::accumulate(lengths.begin(), lengths.end(), 0.) / std::ssize(lengths), 1. / 60, .001);
}

}  // namespace
}  // namespace platform
