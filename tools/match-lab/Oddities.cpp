#include "Oddities.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace lab {
namespace {

constexpr double REACH = 2.5;  // Who is further from the ball has no part in what happens to it.

bool IsOut(const engine::Frame& frame) {
    return std::abs(frame.ballCoords.X) > 45 || std::abs(frame.ballCoords.Y) > 30;
}

double ToBall(const engine::Frame& frame, const engine::UnitInfo& unit) {
    return (unit.Coords - frame.ballCoords.Coords2d()).Length();
}

bool IsKick(engine::InstantUnitState state) {
    using enum engine::InstantUnitState;
    static constexpr std::array KICKS{
        SHOT,      PASS,         SHORT_PASS,   CROSS_KICK,          PASS_FROM_HAND,           THROW_IN,
        GOAL_KICK, PANENKA_SHOT, PENALTY_SHOT, GOAL_KICK_FROM_HAND, TACKLING_SUCCESS_DEFENDER};
    return std::ranges::count(KICKS, state) > 0;
}

// Who kicks the ball in this frame; nullptr: nobody.
const engine::Footballer* Kicker(const engine::Frame& frame) {
    using enum engine::InstantUnitState;
    const engine::UnitInfo* unit = frame.FootballersInfo.Find(frame.FootballerWithBall);
    return unit && (unit->State == PASS || unit->State == CROSS_KICK) ? frame.FootballerWithBall : nullptr;
}

// Looks at the frames of one time with the eyes of a spectator, who knows nothing of triggers.
class Spectator {
public:
    Spectator(const engine::TimeRecord& time, int firstFrame, std::vector<Oddity>& found)
        : _time(time), _firstFrame(firstFrame), _found(found) {}

    void Watch() {
        for (_now = 1; _now < int(_time.Frames.size()); ++_now) {
            WatchBall();
            WatchPossession();
            WatchRebound();
            WatchKick();
            if (Has(_now - 1, Event::SHOT)) WatchShot();
            WatchLineups();
            if (Has(_now, Event::FOUL)) WatchFoul();
            if (Has(_now, Event::GOAL)) WatchGoal();
            if (Has(_now, Event::END_TIME) && _time.TimeNumber() != engine::TimeNumber::PENALTY_SHOOTOUT)
                WatchLastWhistle();
            if (IsOffsideCall(At(_now - 1), At(_now))) WatchOffside();
        }
    }

private:
    using Event = engine::GameEventType;

    const engine::Frame& At(int frame) const { return *_time.Frames[size_t(frame)]; }
    bool Has(int frame, Event type) const { return HasEvent(At(frame), type); }

    // What lasts for some frames counts once.
    void Note(std::string_view kind) {
        constexpr int ONE_SCENE = 10;
        const int frame = _firstFrame + _now;
        if (std::ranges::none_of(_found,
                                 [&](const Oddity& o) { return o.kind == kind && frame - o.frame < ONE_SCENE; }))
            _found.push_back({kind, frame});
    }

    void WatchBall() {
        constexpr double STANDS_X = 52, STANDS_Y = 38;
        constexpr int LONG_OUT = 10;
        const engine::Frame& frame = At(_now);
        if (std::abs(frame.ballCoords.X) > STANDS_X || std::abs(frame.ballCoords.Y) > STANDS_Y)
            Note("ball_in_the_stands");
        _framesOut = frame.isMatchRunning && IsOut(frame) ? _framesOut + 1 : 0;
        if (_framesOut == LONG_OUT) Note("out_not_judged");

        if (Has(_now, Event::FADE_OUT)) return;
        double height = At(_now - 1).ballCoords.Z;
        for (const engine::Coords3d& ball : frame.additionalBallCoords)
            if (std::exchange(height, ball.Z) - ball.Z > 1) Note("ball_drops");
    }

    void WatchPossession() {
        constexpr int IDLE = 150;
        constexpr double ATTACKED = 3;
        const engine::Frame& frame = At(_now);
        const engine::Footballer* toucher = frame.FootballerWithBall;
        const engine::Footballer* former = At(_now - 1).FootballerWithBall;
        const bool isLeftAlone =
            toucher && former && toucher->TeamType() == former->TeamType() &&
            std::ranges::none_of(frame.FootballersInfo, [&](const auto& entry) {
                return entry.first->TeamType() != toucher->TeamType() && ToBall(frame, entry.second) < ATTACKED;
            });
        _framesAlone = isLeftAlone ? _framesAlone + 1 : 0;
        if (_framesAlone == IDLE) Note("idle_spell");
    }

    void WatchKick() {
        constexpr int AT_HIS_FOOT = 4, LATER = 11;  // A short, slow pass is another man's by then.
        const engine::Footballer* kicker = Kicker(At(_now));
        if (!kicker || _now + LATER >= int(_time.Frames.size()) || At(_now + LATER).FootballerWithBall != kicker)
            return;
        for (int frame = _now + 1; frame <= _now + AT_HIS_FOOT; ++frame)
            if (At(frame).FootballerWithBall != kicker ||
                ToBall(At(frame), *At(frame).FootballersInfo.Find(kicker)) > 0.6)
                return;
        Note("kick_taken_back");
    }

    void WatchRebound() {
        constexpr double FAST = 150 / 3.6 / 10;  // 150 km/h in metres a frame.
        const engine::Frame& frame = At(_now);
        const double way = (frame.ballCoords - At(_now - 1).ballCoords).Length();
        if (way > FAST && _toucher && !_isKicked && !Has(_now, Event::FADE_OUT)) Note("rebound_too_fast");

        const engine::Footballer* toucher = frame.FootballerWithBall;
        if (toucher && std::exchange(_toucher, toucher) != toucher) _isKicked = false;
        for (const auto& [footballer, unit] : frame.FootballersInfo)
            if (IsKick(unit.State) && ToBall(frame, unit) < REACH) _isKicked = true;
        // Everybody stops at the last whistle, and who kicked the ball in that frame doesn't show it.
        if (Has(_now, Event::END_TIME) || Has(_now, Event::END_FIRST_EXTRA)) _isKicked = true;
    }

    void WatchShot() {
        const engine::Frame& kick = At(_now - 1);
        if (!kick.FootballerWithBall || Has(_now, Event::FADE_OUT)) return;
        const engine::Coords from = kick.ballCoords.Coords2d();
        const engine::Coords way = At(_now).ballCoords.Coords2d() - from;
        const engine::Coords goal{45 * Direction(kick, kick.FootballerWithBall->TeamType()),
                                  std::clamp(from.Y, -3.66, 3.66)};
        const engine::Coords toGoal = goal - from;
        if (way.X * toGoal.X + way.Y * toGoal.Y < 0) Note("shot_backwards");
    }

    void WatchLineups() {
        // The winners who come to celebrate were all seen before, or are announced as substitutes are.
        const auto& sentOff = _time.Stats.RedCardFootballers;
        if (Has(_now, Event::NEW_FOOTBALLER_ON_FIELD)) return;
        for (const auto& [footballer, unit] : At(_now).FootballersInfo)
            if (!At(_now - 1).FootballersInfo.Find(footballer) &&
                std::ranges::count(sentOff, footballer, &engine::FootballerPtr::get) == 0)
                Note("newcomer_unannounced");
    }

    void WatchFoul() {
        for (const engine::TeamType team : {engine::TeamType::HOME, engine::TeamType::GUEST})
            if (std::ranges::none_of(At(_now).FootballersInfo, [&](const auto& entry) {
                    return entry.first->TeamType() == team && ToBall(At(_now), entry.second) < REACH;
                }))
                Note("foul_from_afar");
    }

    void WatchGoal() {
        for (const engine::GameEventPtr& event : At(_now).GameEvents) {
            if (event->EventType != Event::GOAL) continue;
            const auto& goal = *static_cast<const engine::GameEvent&>(*event).As<engine::GoalEventParams>();
            if (goal.GoalType == Event::AUTOGOAL && goal.Footballer->Position() == engine::Positions::GK)
                Note("keeper_own_goal");
        }
    }

    void WatchLastWhistle() {
        const int minutes = engine::TimeType::getBeginMinute(_time.TimeNumber()) +
                            engine::TimeType::getTimeDurationInMinutes(_time.TimeNumber()) + _time.AddedMinutes();
        if (At(_now).currentGameSeconds < minutes * 60) Note("added_time_cut_short");

        // Back to the last frame of open play.
        int frame = _now - 1;
        for (; frame > 0 && !At(frame).isMatchRunning; --frame) {
            if (Has(frame, Event::GOAL) || Has(frame, Event::PENALTY_FAIL)) return;
            if (Has(frame, Event::FOUL) || Has(frame, Event::FREEKICK)) return Note("whistle_in_run_up");
        }
        const engine::Footballer* toucher = At(frame).FootballerWithBall;
        if (toucher && At(frame + 1).ballCoords.X * Direction(At(frame), toucher->TeamType()) < -45)
            Note("corner_denied");
    }

    void WatchOffside() {
        int pass = _now - 1;
        while (pass > 0 && !Kicker(At(pass))) --pass;
        const engine::Frame& frame = At(pass);
        if (!Kicker(frame)) return Note("offside_when_onside");

        const engine::TeamType attackers = Kicker(frame)->TeamType();
        const double direction = Direction(frame, attackers);
        double line = std::max(frame.ballCoords.X * direction, 0.0), receiver = 0;
        for (const auto& [footballer, unit] : frame.FootballersInfo) {
            const engine::UnitInfo* atWhistle = At(_now).FootballersInfo.Find(footballer);
            if (footballer->TeamType() != attackers) {
                if (footballer->Position() != engine::Positions::GK) line = std::max(line, unit.Coords.X * direction);
            } else if (atWhistle && ToBall(At(_now), *atWhistle) < REACH) {
                receiver = std::max(receiver, unit.Coords.X * direction);
            }
        }
        if (receiver <= line) Note("offside_when_onside");
    }

    const engine::TimeRecord& _time;
    int _firstFrame;
    std::vector<Oddity>& _found;
    int _now = 0;
    int _framesOut = 0;
    int _framesAlone = 0;
    const engine::Footballer* _toucher = nullptr;
    bool _isKicked = false;  // The ball by the toucher, and not only bounced off him.
};

}  // namespace

double Direction(const engine::Frame& frame, engine::TeamType team) {
    for (const auto& [footballer, unit] : frame.FootballersInfo)
        if (footballer->TeamType() == team && footballer->Position() == engine::Positions::GK)
            return unit.Coords.X < 0 ? 1 : -1;
    return 0;
}

bool HasEvent(const engine::Frame& frame, engine::GameEventType type) {
    return std::ranges::count(frame.GameEvents, type, &engine::AbstractGameEvent::EventType) > 0;
}

bool IsOffsideCall(const engine::Frame& before, const engine::Frame& frame) {
    using enum engine::InstantUnitState;
    const engine::InstantUnitState referee = frame.refereeInfo.State;
    return before.isMatchRunning && !frame.isMatchRunning && !HasEvent(frame, engine::GameEventType::FOUL) &&
           (referee == REFEREE_SHOW_SIDE_LEFT || referee == REFEREE_SHOW_SIDE_RIGHT);
}

std::vector<Oddity> FindOddities(const Match& match) {
    std::vector<Oddity> found;
    int firstFrame = 0;
    for (const auto& time : match.times) {
        Spectator(*time, firstFrame, found).Watch();
        firstFrame += int(time->Frames.size());
    }
    return found;
}

}  // namespace lab
