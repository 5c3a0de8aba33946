/*
 * Turns simulated matches into named numbers. Measure takes one match through a row of Add
 * functions, which append their values in a fixed order, and adds timing, counters, a digest,
 * oddities and the triggers that ran. Summary brings the matches together and prints them as JSON
 * or as a table, while OdditiesToWatch lists where to look at what was odd. Averages go by
 * position, so every match has to give the same names in the same order, whatever happened in it.
 */
#include "Figures.h"

#include "base/Hash.h"
#include "base/Text.h"
#include "engine/math/PitchMeasures.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <utility>

namespace lab {
namespace {

using namespace engine;
using Values = std::vector<std::pair<std::string, double>>;
using Times = std::span<const std::shared_ptr<TimeRecord>>;

int Both(const Scores& scores) { return scores.Home + scores.Guest; }

double CountEvents(Times times, GameEventType type) {
    double count = 0;
    for (const auto& time : times)
        count += double(std::ranges::count(time->GameEvents, type, &AbstractGameEvent::EventType));
    return count;
}

// Compares neighbours within one time, so the first frame of a time is never passed as frame, and
// a break between times is not mistaken for a change.
double CountFrames(Times times, bool (*holds)(const Frame& before, const Frame& frame)) {
    double count = 0;
    for (const auto& time : times)
        for (size_t i = 1; i < time->Frames.size(); ++i) count += holds(*time->Frames[i - 1], *time->Frames[i]);
    return count;
}

// Play stays suspended for a penalty.
bool IsDirectFreeKick(const Frame& before, const Frame& frame) {
    // The shot has to fall in the very frame in which play resumes; one frame later, before is
    // running already and the shot no longer counts.
    return !before.isMatchRunning && frame.isMatchRunning && HasEvent(frame, GameEventType::SHOT);
}

// Goals come from played, but who won comes from the statistics of the whole match. Yes and no go
// in as 1 and 0, so that the mean over matches is a share: 4 home wins in 10 matches give 0.4.
void AddResult(Values& values, const Match& match, const Scores& played) {
    const Scores& result = match.Stats().Scores;
    values.insert(values.end(), {{"goals", Both(played)},
                                 {"home_goals", played.Home},
                                 {"guest_goals", played.Guest},
                                 {"home_wins", result.Home > result.Guest},
                                 {"draws", result.Home == result.Guest},
                                 {"guest_wins", result.Home < result.Guest},
                                 {"goalless", Both(played) == 0},
                                 {"four_goals_or_more", Both(played) >= 4},
                                 {"extra_times", match.times.size() > 2},
                                 {"shoot_outs", match.times.size() > 3}});
}

// The engine's chances are those of one half, so they stand beside how the halves ended.
void AddHalves(Values& values, const Match& match) {
    // Needs two times. Scores run on from half to half, so the second half is a difference: 1:0 at
    // the break and 1:2 at the end give leads of 1 and -2, and each side has won 0.5 of the
    // halves.
    const Scores &first = match.times[0]->Stats.Scores, &both = match.times[1]->Stats.Scores;
    const std::array leads{first.Home - first.Guest, (both.Home - first.Home) - (both.Guest - first.Guest)};
    const auto share = [&](auto holds) { return double(std::ranges::count_if(leads, holds)) / 2; };
    values.insert(values.end(), {{"halves_won_by_home", share([](int lead) { return lead > 0; })},
                                 {"halves_won_by_guest", share([](int lead) { return lead < 0; })},
                                 {"chance_home", match.chances.winProbability},
                                 {"chance_guest", match.chances.loseProbability}});
}

void AddStatistics(Values& values, Times times) {
    const Statistics& stats = times.back()->Stats;
    const double penalties = CountEvents(times, GameEventType::PENALTY);
    values.insert(values.end(), {{"shots", Both(stats.Shots)},
                                 {"home_shots", stats.Shots.Home},
                                 {"guest_shots", stats.Shots.Guest},
                                 {"shots_on_goal", Both(stats.ShotsOnGoal)},
                                 {"direct_free_kicks", CountFrames(times, IsDirectFreeKick)},
                                 {"corners", Both(stats.Corners)},
                                 {"fouls", Both(stats.Fouls)},
                                 {"offsides", CountFrames(times, IsOffsideCall)},
                                 {"penalties", penalties},
                                 {"yellow_cards", Both(stats.YellowCards)},
                                 {"red_cards", Both(stats.RedCards)},
                                 {"injuries", stats.SeriousInjuredFootballers.size()},
                                 {"minor_injuries", stats.MinorInjuredFootballers.size()},
                                 {"home_passes", stats.AllPasses.Home},
                                 {"guest_passes", stats.AllPasses.Guest},
                                 {"accurate_passes", Both(stats.AccuratePasses)},
                                 {"possession_home", double(stats.BallPossession.Home) / Both(stats.BallPossession)},
                                 {"cuts", 0}});
    // Adds to the last pair, so "cuts" has to stay at the end of the list above.
    for (const auto& time : times)
        for (const auto& frame : time->Frames)
            values.back().second +=
                double(std::ranges::count(frame->GameEvents, GameEventType::FADE_IN, &AbstractGameEvent::EventType));
}

void AddScorers(Values& values, Times times) {
    double defenders = 0, midfielders = 0, forwards = 0, own = 0, onTheRight = 0;
    for (const auto& time : times)
        for (const auto& frame : time->Frames)
            for (const GameEventPtr& event : frame->GameEvents) {
                if (event->EventType != GameEventType::GOAL) continue;
                const auto& goal = *static_cast<const GameEvent&>(*event).As<GoalEventParams>();
                const Positions position = goal.Footballer->Position();
                // Both tests lean on the order of Positions, with RWD and AM named as exceptions.
                // An own goal is counted as such whatever the scorer's position, and what fits
                // neither test is a midfielder.
                const bool isDefender = position <= Positions::LWD || position == Positions::RWD;
                const bool isForward = position >= Positions::LW && position != Positions::AM;
                ++(goal.GoalType == GameEventType::AUTOGOAL ? own
                   : isDefender                             ? defenders
                   : isForward                              ? forwards
                                                            : midfielders);
                onTheRight += frame->ballCoords.X > 0;
            }
    values.insert(values.end(), {{"goals_by_forwards", forwards},
                                 {"goals_by_midfielders", midfielders},
                                 {"goals_by_defenders", defenders},
                                 {"own_goals", own},
                                 {"goals_on_the_right", onTheRight}});
}

// High, from the wing and within 25 m of the end line, and no set piece: play ran already.
bool IsCross(const Frame& before, const Frame& frame) {
    const UnitInfo* kicker = frame.FootballersInfo.Find(frame.FootballerWithBall);
    // kicker is tested first, since FootballerWithBall is dereferenced further on. Direction turns
    // the pitch so that the attack goes towards plus: X = -30 with direction -1 gives 30, which is
    // 15 m from an end line at 45.
    return kicker && kicker->State == InstantUnitState::CROSS_KICK && before.isMatchRunning &&
           frame.ballCoords.X * Direction(frame, frame.FootballerWithBall->TeamType()) > 20 &&
           std::abs(frame.ballCoords.Y) > 10;
}

// Where the chances of a match come from.
class Origins {
public:
    void Follow(const Frame& frame, const AbstractGameEvent& event) {
        if (event.EventType == GameEventType::SHOT) {
            // Kept until the next shot, so that a goal can be put down to the shot before it.
            // Distances are absolute, so the area at either end counts as near.
            _isFromAfar = std::abs(frame.ballCoords.X) < Pitch::PENALTY_AREA_X ||
                          std::abs(frame.ballCoords.Y) > Pitch::PENALTY_AREA_Y;
            shotsFromAfar += _isFromAfar;
        } else if (const auto* story = dynamic_cast<const GameEvent*>(&event)) {
            if (const auto* team = story->As<TeamEventParams>()) Follow(frame, event, team->InitiatorTeam);
        }
    }

    double shotsFromAfar = 0, goalsFromAfar = 0, goalsAfterSetPieces = 0, cornersAfterCorners = 0;

private:
    // The team is the one that scores, or the one that a set piece is given against.
    void Follow(const Frame& frame, const AbstractGameEvent& event, TeamType team) {
        using enum GameEventType;
        constexpr int AFTERMATH = 100;  // Frames in which whatever happens still comes from the set piece.
        const GameEventType type = event.EventType;
        const bool isAftermath = _setPiece && event.FrameNumber - _setPiece->FrameNumber < AFTERMATH;
        // A free kick matters only near the goal of the team it is given against: with direction 1
        // a ball at X = -30 counts and one at X = -10 doesn't. A goal counts as following the set
        // piece only if the other team scores it.
        if (type == GOAL) {
            goalsFromAfar += _isFromAfar;
            goalsAfterSetPieces += isAftermath && team != _against;
        } else if (type == CORNER || type == PENALTY ||
                   (type == FREEKICK && frame.ballCoords.X * Direction(frame, team) < -20)) {
            // Compares with the previous set piece, so it has to come before _setPiece and
            // _against are replaced.
            cornersAfterCorners += isAftermath && type == CORNER && _setPiece->EventType == CORNER && team == _against;
            _setPiece = &event;
            _against = team;
        }
    }

    // Borrowed from a frame of the match, which has to outlive this object.
    const AbstractGameEvent* _setPiece = nullptr;
    TeamType _against{};
    bool _isFromAfar = false;  // The last shot.
};

void AddOrigins(Values& values, Times times) {
    Origins origins;
    for (const auto& time : times)
        for (const auto& frame : time->Frames)
            for (const GameEventPtr& event : frame->GameEvents) origins.Follow(*frame, *event);
    values.insert(values.end(), {{"shots_from_afar", origins.shotsFromAfar},
                                 {"goals_from_afar", origins.goalsFromAfar},
                                 {"goals_after_set_pieces", origins.goalsAfterSetPieces},
                                 {"corners_after_corners", origins.cornersAfterCorners},
                                 {"crosses", CountFrames(times, IsCross)}});
}

// How far from its own goal line the home team's outfield stands.
double HomeHeight(const Frame& frame) {
    double sum = 0, count = 0;
    for (const auto& [footballer, unit] : frame.FootballersInfo)
        if (footballer->TeamType() == TeamType::HOME && footballer->Position() != Positions::GK)
            sum += unit.Coords.X, ++count;
    // Coordinates start at the centre and 45 is the way from there to the goal line: a mean X of
    // -5 with direction 1 gives 40 m. At least one home footballer besides the goalkeeper is
    // required, as the sum is divided by their count.
    return 45 + Direction(frame, TeamType::HOME) * sum / count;
}

// From the kick to the next touch of a team-mate.
double HomePassMetres(Times times) {
    double metres = 0, passes = 0;
    for (const auto& time : times) {
        const Frame* kick = nullptr;
        for (const auto& frame : time->Frames) {
            const Footballer* toucher = frame->FootballerWithBall;
            // A guest on the ball, or nobody, drops the kick, so a pass counts only if the ball
            // goes straight from one home footballer to the next.
            if (!toucher || toucher->TeamType() != TeamType::HOME) {
                kick = nullptr;
                continue;
            }
            if (kick && toucher != kick->FootballerWithBall) {
                // exchange clears kick while its coordinates are read, so one kick makes one pass.
                metres += (frame->ballCoords - std::exchange(kick, nullptr)->ballCoords).Length();
                ++passes;
            }
            const UnitInfo* unit = frame->FootballersInfo.Find(toucher);
            // Comes after the count, so that a footballer who passes on in the frame of his touch
            // starts the next pass. While he stays in that state, the start moves on to the latest
            // frame.
            if (unit && (unit->State == InstantUnitState::PASS || unit->State == InstantUnitState::CROSS_KICK))
                kick = frame.get();
        }
    }
    // Without a pass this gives 0 instead of 0 / 0.
    return metres / std::max(passes, 1.0);
}

void AddShape(Values& values, Times times) {
    double frames = 0, running = 0, onWings = 0, height = 0;
    for (const auto& time : times) {
        frames += double(time->Frames.size());
        for (const auto& frame : time->Frames) {
            // Wings and height are taken over the running frames alone, so there must be at least
            // one, while ball_in_play is their share of all: 600 of 1000 give 0.6.
            if (!frame->isMatchRunning) continue;
            ++running;
            onWings += std::abs(frame->ballCoords.Y) > 15;
            height += HomeHeight(*frame);
        }
    }
    values.insert(values.end(), {{"frames", frames},
                                 {"ball_in_play", running / frames},
                                 {"ball_on_wings", onWings / running},
                                 {"home_height", height / running},
                                 {"home_pass_metres", HomePassMetres(times)}});
}

// Name and value as they are printed.
std::vector<std::pair<std::string, std::string>> Lines(const std::vector<Figures>& matches) {
    std::vector<std::pair<std::string, std::string>> lines{{"matches", base::ToText(matches.size())}};
    const auto add = [&](const std::string& name, double value) {
        lines.emplace_back(name, base::Format("{0:F3}", value));
    };
    // Walks by index and takes the names from the first match, so matches can't be empty.
    for (size_t i = 0; i < matches[0].values.size(); ++i) {
        double sum = 0;
        for (const Figures& match : matches) sum += match.values[i].second;
        add(matches[0].values[i].first, sum / double(matches.size()));
    }

    Figures all;
    // Counters add up and mostFrames keeps the largest. Digests are joined in the order of the
    // matches, so that order is part of the final digest.
    for (const Figures& match : matches) {
        all.milliseconds.insert(all.milliseconds.end(), match.milliseconds.begin(), match.milliseconds.end());
        all.mostFrames = std::max(all.mostFrames, match.mostFrames);
        all.ceilingHits += match.ceilingHits;
        all.scriptErrors += match.scriptErrors;
        all.digest += match.digest;
        all.oddities.insert(all.oddities.end(), match.oddities.begin(), match.oddities.end());
        for (const auto& [name, count] : match.triggers) all.triggers[name] += count;
    }
    lines.emplace_back("frames_per_candidate_max", base::ToText(all.mostFrames));
    lines.emplace_back("ceiling_hits", base::ToText(all.ceilingHits));
    lines.emplace_back("script_errors", base::ToText(all.scriptErrors));
    lines.emplace_back("oddities", base::ToText(all.oddities.size()));
    for (const std::string_view kind : ODDITY_KINDS)
        lines.emplace_back("oddities_" + std::string(kind),
                           base::ToText(std::ranges::count(all.oddities, kind, &Oddity::kind)));
    // The mean is over candidates and not over matches: times of 10 and 20 in one match and 60 in
    // another give 30, not 37.5.
    add("ms_per_candidate",
        std::reduce(all.milliseconds.begin(), all.milliseconds.end()) / double(all.milliseconds.size()));
    add("ms_per_candidate_max", std::ranges::max(all.milliseconds));
    // A trigger that didn't run is absent from a match and counts as 0 there: 3 runs in one of 2
    // matches give 1.5.
    for (const auto& [name, count] : all.triggers) add("trigger_" + name, count / double(matches.size()));
    lines.emplace_back("digest", '"' + base::Sha256(all.digest) + '"');
    return lines;
}

}  // namespace

Figures Measure(const Match& match) {
    Figures figures{{}, {}, match.milliseconds, match.mostFrames, match.ceilingHits, match.scriptErrors, Digest(match)};
    figures.oddities = FindOddities(match);
    // A shoot-out decides, but its kicks are neither shots nor goals.
    const Times played = Times(match.times).first(std::min<size_t>(match.times.size(), 3));
    AddResult(figures.values, match, played.back()->Stats.Scores);
    AddHalves(figures.values, match);
    AddStatistics(figures.values, played);
    AddScorers(figures.values, played);
    AddOrigins(figures.values, played);
    AddShape(figures.values, played);
    // Runs over match.times and not over played, so the triggers of a shoot-out count too. Frames
    // that aren't a DebugFrame add nothing.
    for (const auto& time : match.times)
        for (const auto& frame : time->Frames)
            if (const auto* debug = dynamic_cast<const DebugFrame*>(frame.get()))
                for (const std::string& name : debug->triggersRun) ++figures.triggers[name];
    return figures;
}

std::string Summary(const std::vector<Figures>& matches, bool asJson) {
    std::string text;
    // An empty text marks the first value, which opens the object; later ones begin with the
    // comma, so none trails at the end.
    for (const auto& [name, value] : Lines(matches))
        text += asJson ? (text.empty() ? "{\n  \"" : ",\n  \"") + name + "\": " + value
                       : base::Format("{0,-32}{1}\n", name, value);
    return asJson ? text + "\n}\n" : text;
}

// Matches must stand in the order of their seeds without a gap, as the seed is counted up from
// firstSeed: starting at 7, an oddity in the third match is shown with --seed 9. The limit holds
// for a kind over all matches together, not for each match.
std::string OdditiesToWatch(const std::vector<Figures>& matches, int firstSeed) {
    constexpr int OF_A_KIND = 5;
    std::map<std::string_view, int> told;
    std::string text;
    for (int seed = firstSeed; const Figures& match : matches) {
        for (const auto& [kind, frame] : match.oddities)
            if (++told[kind] <= OF_A_KIND)
                text += base::Format("to watch: --seed {0} --frame {1} ({2})\n", seed, frame, kind);
        ++seed;
    }
    return text;
}

}  // namespace lab
