#pragma once

#include "Match.h"

#include <string>

namespace lab {

// A frame of one of the match's times.
struct Moment {
    const engine::TimeRecord* time;
    size_t frame;
};

// One line for each event, and for each frame in which triggers started if the frames tell.
std::string Timeline(const Match& match);

// Frames are numbered through the whole match, as in the timeline. Both throw when the match was over by then.
Moment MomentAtFrame(const Match& match, int frame);
int FrameAtMinute(const Match& match, double minute);

std::string Clock(const engine::Frame& frame);

// An SVG picture of the pitch for each moment, with everybody's last steps and the ball's way of the last seconds.
std::string Picture(const std::vector<Moment>& moments);

}  // namespace lab
