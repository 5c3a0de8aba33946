#include "Watch.h"
#include "base/Text.h"

#include <algorithm>
#include <cmath>

namespace lab {
namespace {

using namespace engine;

// Drawn in metres, with the centre spot at 0, 0 and y turned over.
constexpr int WIDTH = 100, HEIGHT = 70;
constexpr size_t STEPS_SHOWN = 8, BALL_FRAMES_SHOWN = 45;

constexpr const char* PITCH = R"svg(<rect x="-49.7" y="-35.7" width="99.4" height="69.4" fill="#2f7a3f"/>
<g fill="none" stroke="#dfeee0" stroke-width="0.18"><circle r="9.15"/>
<path d="M-45-30h90v60h-90zM0-30v60M-45-20.16h16.5v40.32h-16.5M45-20.16h-16.5v40.32h16.5M-45-9.16h5.5v18.32h-5.5
M45-9.16h-5.5v18.32h5.5M-45-3.66h-2v7.32h2M45-3.66h2v7.32h-2"/></g>
)svg";

const char* ColourOf(const Footballer& footballer) {
    const bool isKeeper = footballer.Position() == Positions::GK;
    if (footballer.TeamType() == TeamType::HOME) return isKeeper ? "#e8850c" : "#d62839";
    return isKeeper ? "#7b3fc4" : "#1d5fd1";
}

// The frames that lead up to the moment, the latest first; not beyond a cut.
std::vector<const Frame*> Past(const Moment& moment, size_t count) {
    std::vector<const Frame*> frames;
    for (size_t back = 0; back <= std::min(count, moment.frame); ++back) {
        frames.push_back(moment.time->Frames[moment.frame - back].get());
        if (std::ranges::count(frames.back()->GameEvents, GameEventType::FADE_OUT, &AbstractGameEvent::EventType))
            break;
    }
    return frames;
}

std::string Point(double x, double y) { return base::Format("{0:F2},{1:F2} ", x, -y); }

std::string Disc(double x, double y, double radius, const char* colour) {
    return base::Format(R"(<circle cx="{0:F2}" cy="{1:F2}" r="{2:F2}" fill="{3}" stroke="#111" stroke-width="0.1"/>)",
                        x, -y, radius, colour);
}

std::string Trail(const std::string& points, const char* colour, double width) {
    return base::Format(R"(<polyline points="{0}" fill="none" stroke="{1}" stroke-width="{2}" opacity="0.75"/>)",
                        points, colour, width);
}

std::string Label(double x, double y, double size, const std::string& text) {
    return base::Format(R"(<text x="{0:F2}" y="{1:F2}" font-size="{2}" fill="#fff">{3}</text>)", x, -y, size, text);
}

std::string DrawFootballer(const Moment& moment, const Footballer& footballer, const Coords& place) {
    std::string steps;
    for (const Frame* frame : Past(moment, STEPS_SHOWN))
        if (const UnitInfo* unit = frame->FootballersInfo.Find(&footballer))
            steps += Point(unit->Coords.X, unit->Coords.Y);
    return Trail(steps, ColourOf(footballer), 0.4) + Disc(place.X, place.Y, 1.05, ColourOf(footballer)) +
           Label(place.X, place.Y - 0.4, 1.1, PositionName(footballer)) + "\n";
}

// With a dot wherever somebody else took it.
std::string DrawBall(const Moment& moment) {
    const std::vector<const Frame*> past = Past(moment, BALL_FRAMES_SHOWN);
    std::string way, touches;
    for (size_t i = 0; i < past.size(); ++i) {
        const Coords3d& ball = past[i]->ballCoords;
        way += Point(ball.X, ball.Y);
        const Footballer* toucher = past[i]->FootballerWithBall;
        if (toucher && i + 1 < past.size() && toucher != past[i + 1]->FootballerWithBall)
            touches += Disc(ball.X, ball.Y, 0.4, ColourOf(*toucher));
    }
    const Coords3d& ball = past[0]->ballCoords;
    return Trail(way, "#ffe95c", 0.22) + touches + Disc(ball.X, ball.Y, 0.5 + ball.Z * 0.06, "#fff");
}

std::string Draw(const Moment& moment) {
    const Frame& frame = *moment.time->Frames[moment.frame];
    std::string svg = PITCH + Disc(frame.refereeInfo.Coords.X, frame.refereeInfo.Coords.Y, 0.7, "#222");
    for (const auto& [footballer, unit] : frame.FootballersInfo)
        svg += DrawFootballer(moment, *footballer, unit.Coords);
    std::string caption = base::Format("{0} · red {1} : {2} blue", Clock(frame), frame.scores.Home, frame.scores.Guest);
    if (const auto* debug = dynamic_cast<const DebugFrame*>(&frame); debug && !debug->currentTrigger.empty())
        caption += " · " + debug->currentTrigger;
    return svg + DrawBall(moment) + Label(0, 32, 2.4, caption);
}

}  // namespace

std::string Picture(const std::vector<Moment>& moments) {
    const int count = int(moments.size());
    const int columns = int(std::ceil(std::sqrt(count)));
    const int rows = (count + columns - 1) / columns;
    const int pixelsInMetre = count == 1 ? 12 : 7;
    std::string svg =
        base::Format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {0} {1}" width="{2}" height="{3}" )"
                     R"(font-family="Inter, sans-serif" font-weight="bold" text-anchor="middle">)",
                     columns * WIDTH, rows * HEIGHT, columns * WIDTH * pixelsInMetre, rows * HEIGHT * pixelsInMetre);
    for (int i = 0; i < count; ++i)
        svg += base::Format("\n<g transform=\"translate({0} {1})\">", i % columns * WIDTH + 50,
                            i / columns * HEIGHT + 36) +
               Draw(moments[i]) + "</g>";
    return svg + "\n</svg>\n";
}

}  // namespace lab
