#pragma once

#include "viewer/frames/Frame3d.h"

#include <deque>
#include <functional>

namespace client::playtest {

struct Ratio {
    double part = 0, whole = 0;
    void Add(double toPart, double toWhole = 1) { part += toPart, whole += toWhole; }
    double Value() const { return whole > 0 ? part / whole : 1; }  // What was never measured does not pass.
};

// What a fan would laugh at, counted on whole matches. It sees tracks and clips, no bodies.
class Laughs {
public:
    using Tell = std::function<void(const char* what, float value, int frame)>;  // For each fault.

    explicit Laughs(Tell tell) : _tell(std::move(tell)) {}
    void AddMatch(const std::deque<Frame3d>& frames);

    Ratio rushingBall, creepingBall;  // Of the frames in which it is free.
    Ratio earlyDives, lonelyScorers;
    Ratio coveredScorers;  // Of the frames of their close-ups.
    double throughBlockers = 0;

private:
    using Frames = const std::deque<Frame3d>&;
    void WatchBall(Frames frames, size_t at);
    void WatchKeepers(Frames frames, size_t at);
    void WatchScorer(Frames frames, size_t at);
    void WatchCloseUp(Frames frames, size_t at);
    void WatchBlockers(Frames frames, size_t at);

    Tell _tell;
};

}  // namespace client::playtest
