/*
 * Tells a played match as text and finds single frames in it. Timeline, MomentAtFrame and
 * FrameAtMinute all count frames from zero across all times of the match, so a number read in the
 * timeline can be used to look up that frame. The match is only read, but a Moment points into it
 * and must not outlive it.
 */
#include "Watch.h"

#include "base/Text.h"

#include <map>
#include <stdexcept>

namespace lab {
namespace {

using namespace engine;
using enum GameEventType;

// Also decides what is told: an event whose type is missing here leaves no trace in the timeline.
const std::map<GameEventType, std::string> HEADLINES = {
    {START_TIME, "kick-off"},
    {END_TIME, "whistle"},
    {END_FIRST_EXTRA, "change of ends"},
    {GOAL, "GOAL"},
    {PENALTY, "penalty"},
    {PENALTY_FAIL, "penalty missed"},
    {MISSED_CHANCE, "missed"},
    {FOUL, "foul"},
    {FREEKICK, "free kick"},
    {SHOT, "shot"},
    {SHOT_ON_GOAL, "on goal"},
    {CORNER, "corner"},
    {YELLOW_CARD, "yellow card"},
    {SECOND_YELLOW_CARD, "second yellow card"},
    {RED_CARD, "red card"},
    {MINOR_INJURY, "knock"},
    {SERIUOS_INJURY, "injury"},
    {SUBSTITUTION, "substitution"},
};

std::string NameOf(const Footballer& footballer) {
    return base::Format("{0} {1} {2}", footballer.TeamType() == TeamType::HOME ? "home" : "guest", footballer.Number(),
                        PositionName(footballer));
}

std::string Tell(const GameEvent& event, const Frame& frame) {
    // Throws for a type without a headline, so callers ask HEADLINES first.
    std::string text = HEADLINES.at(event.EventType);
    if (const auto* about = event.As<FootballerEventParams>()) text += ": " + NameOf(*about->Footballer);
    // The man who shoots is taken from the frame and not from the event. If nobody has the ball,
    // the headline stands alone.
    if (event.EventType == SHOT && frame.FootballerWithBall) text += ": " + NameOf(*frame.FootballerWithBall);
    if (const auto* change = event.As<SubstitutionEventParams>())
        text += " gives way to " + NameOf(*change->Substitute);
    if (const auto* goal = event.As<GoalEventParams>()) {
        if (goal->GoalType == AUTOGOAL) text += ", own goal";
        if (goal->Assistant) text += ", from " + NameOf(*goal->Assistant);
    }
    return text;
}

std::string Tell(const Frame& frame) {
    // Stays empty when there is nothing to tell, by which Timeline knows that the frame needs no
    // line.
    std::string text;
    for (const GameEventPtr& event : frame.GameEvents)
        if (HEADLINES.contains(event->EventType)) text += "  " + Tell(static_cast<const GameEvent&>(*event), frame);
    if (const auto* debug = dynamic_cast<const DebugFrame*>(&frame))
        for (const std::string& trigger : debug->triggersRun) text += "  [" + trigger + "]";
    return text;
}

}  // namespace

// Minutes run on past the hour: 5405 seconds are 90:05.
std::string Clock(const Frame& frame) {
    return base::Format("{0:00}:{1:00}", frame.currentGameSeconds / 60, frame.currentGameSeconds % 60);
}

std::string Timeline(const Match& match) {
    std::string text = "frame   clock  score   ball\n";
    int number = 0;
    for (const auto& time : match.times)
        for (const auto& frame : time->Frames) {
            if (const std::string story = Tell(*frame); !story.empty())
                text += base::Format("{0,5} {1,7}  {2,2}:{3,-2} {4,3:F0} {5,3:F0}{6}\n", number, Clock(*frame),
                                     frame->scores.Home, frame->scores.Guest, frame->ballCoords.X, frame->ballCoords.Y,
                                     story);
            // Frames without a line count too, or the numbers would not fit MomentAtFrame.
            ++number;
        }
    return text;
}

Moment MomentAtFrame(const Match& match, int frame) {
    // A negative frame becomes a huge number here, runs past all times and ends in the same error
    // as one after the end.
    size_t left = size_t(frame);
    for (const auto& time : match.times) {
        if (left < time->Frames.size()) return {time.get(), left};
        // What is left is the place within the next time: if the first has 500 frames, frame 620
        // is number 120 of the second.
        left -= time->Frames.size();
    }
    throw std::runtime_error("The match has no frame " + base::ToText(frame));
}

int FrameAtMinute(const Match& match, double minute) {
    int number = 0;
    for (const auto& time : match.times) {
        // The 46th minute is that of the second half, not the one added to the first.
        const bool isOver =
            time != match.times.back() && minute >= TimeType::getBeginMinute(time->TimeNumber()) +
                                                        TimeType::getTimeDurationInMinutes(time->TimeNumber());
        // A time that is over is still walked through, because its frames count towards the
        // number. The last time is not treated as over, so its added minutes can be found.
        for (const auto& frame : time->Frames) {
            // The first frame at or after the minute, which may be a fraction: 45.5 looks for
            // second 2730.
            if (!isOver && frame->currentGameSeconds >= minute * 60) return number;
            ++number;
        }
    }
    throw std::runtime_error("The match has no minute " + base::ToText(minute));
}

}  // namespace lab
