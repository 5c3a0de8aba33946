// playtest motion: how well the 3D view's bodies fit the matches, measured on posed skeletons.
#include "base/Json.h"
#include "base/Random.h"
#include "match-lab/Match.h"
#include "match/TimeGeneration.h"
#include "playtest/Command.h"
#include "playtest/Laughs.h"
#include "ui/figures/FootballerBody.h"
#include "viewer/post/PostProcessor2d.h"
#include "viewer/post/PostProcessor3d.h"
#include "viewer/stadium/Catalogue.h"
#include "viewer/stadium/FootballerMover.h"

#include <algorithm>
#include <iostream>
#include <random>

namespace client::playtest {
namespace {

constexpr int SAMPLES = 6;  // In a frame.
constexpr float SAMPLE_SECONDS = 1 / FRAMES_PER_SECOND / SAMPLES;
constexpr float SPRINT_STEP = 1.15f;  // Metres in a frame.
constexpr int ONE_IN = 12;            // So many men are posed through a whole match; the others only in their clips.

struct MotionFigure {
    std::string name;
    double value = 0, budget = 0;
    void Describe(Description& d) { d.FIELDS(name, value, budget); }
};

// Of the kinds of movement in which some way was covered.
double Worst(const std::map<std::string, Ratio>& kinds) {
    double worst = kinds.empty();
    for (const auto& [kind, ratio] : kinds)
        if (ratio.whole > 20) worst = std::max(worst, ratio.Value());
    return worst;
}

bool BeginsWithOneOf(const std::string& name, std::initializer_list<std::string_view> beginnings) {
    return std::ranges::any_of(beginnings, [&name](std::string_view start) { return name.starts_with(start); });
}

// Heel and toe of both feet.
using Soles = std::array<vec3, 4>;
Soles SolesOf(const FootballerMover& body) {
    const float ankle = FootballerBody::Get().skeleton.rest[FOOT].position.y;
    Soles soles;
    for (size_t i = 0; i < soles.size(); ++i) {
        const BonePlace foot = body.InScene(Sided(FOOT, i < 2 ? RIGHT_SIDE : LEFT_SIDE));
        soles[i] = (foot * BonePlace{vec3(0, -ankle, i % 2 ? .14f : -.05f)}).position;
    }
    return soles;
}

class MotionMeter {
public:
    explicit MotionMeter(bool tellsFaults) : _tellsFaults(tellsFaults) {}

    void AddMatch(int seed) {
        _seed = seed;
        ++_matches;
        _frames.clear();
        const lab::Match match = lab::PlayMatch(MatchEngine(), {.home = {}, .guest = {}, .mode = lab::Mode::CUP}, seed);
        UnitMap<int> units;
        units[RefereePlayer()];
        for (const auto& time : match.times) {
            auto flat = PostProcessor2d(_timings, static_cast<int>(FRAMES_PER_SECOND)).PostProcess(*time, {});
            std::ranges::move(_processor.PostProcess(std::move(flat), static_cast<int>(_frames.size())),
                              back_inserter(_frames));
            for (const engine::FootballerPtr& footballer : time->Cast) units[footballer.get()];
        }
        for (const Frame3d& frame : _frames) CountOverlaps(frame);
        _laughs.AddMatch(_frames);
        for (int turn = seed; const auto& entry : units) Follow(entry.first, turn++ % ONE_IN == 0);
    }

    std::vector<MotionFigure> Figures() const {
        return {{"names_unresolved", static_cast<double>(_processor.MissingNames().size()), 0},
                {"frequent_names_with_a_borrowed_motion", Borrowers(), 0},
                {"ground_kicks_missed_by_30_cm", _kicks.Value(), .1},
                {"headers_missed_by_35_cm", _headers.Value(), .15},
                {"corrected_contact_metres", _worstContact, .1},
                {"planted_foot_slide_share", Worst(_slides), .15},
                {"gait_skimming_share", Worst(_skims), .15},
                {"running_on_the_spot_seconds", _longestTread, .3},
                {"gliding_seconds", _longestGlide, .3},
                {"step_metres", _longestStep, 1.3},
                {"faster_than_a_sprint_seconds", _longestRush, .5},
                {"frames_with_men_in_each_other", _overlaps.Value(), .03},
                {"ball_hand_over_metres", _longestHandOver, .5},
                {"free_ball_above_40_metres_a_second", _laughs.rushingBall.Value(), .06},
                {"free_ball_below_4_metres_a_second", _laughs.creepingBall.Value(), .03},
                {"keepers_down_without_the_ball", _laughs.earlyDives.Value(), .15},
                {"scorers_without_company", _laughs.lonelyScorers.Value(), .2},
                {"close_ups_with_the_scorer_covered", _laughs.coveredScorers.Value(), .1},
                {"balls_through_blockers_a_match", _laughs.throughBlockers / _matches, .6}};
    }

    void TellDetails() const {
        for (const std::string& name : _processor.MissingNames()) std::cerr << "no clip " << name << '\n';
        for (const auto& [name, count] : _uses) std::cerr << Format("{0:F2} a match: {1}\n", count / _matches, name);
        for (const auto& [what, kinds] : {std::pair("slide", &_slides), std::pair("skim", &_skims)})
            for (const auto& [kind, ratio] : *kinds)
                std::cerr << Format("{0} {1}: {2:F3} over {3:F0} m\n", what, kind, ratio.Value(), ratio.whole);
    }

private:
    struct Trail {  // Of the sample before.
        Soles soles{};
        vec3 place{0}, ball{0};
        bool isThere = false, hasBall = false;
        float tread = 0, glide = 0;
    };

    void CountOverlaps(const Frame3d& frame) {
        bool any = false;
        for (auto one = frame.FootballersInfo.begin(); one != frame.FootballersInfo.end() && !any; ++one)
            for (auto other = one + 1; other != frame.FootballersInfo.end(); ++other)
                any |= std::hypot(one->second.Coords.x - other->second.Coords.x,
                                  one->second.Coords.y - other->second.Coords.y) < .3f;
        _overlaps.Add(any);
    }

    void Follow(const engine::Footballer* unit, bool always) {
        FootballerMover body;
        Trail trail;
        const AnimationVamra* counted = nullptr;
        auto deed = engine::InstantUnitState::DEFAULT;  // His latest.
        float rush = 0;
        for (_frame = 0; _frame + 1 < static_cast<int>(_frames.size()); ++_frame) {
            const Playhead start{_frames, _frame};
            const UnitInfo3d *from = start.From().FootballersInfo.Find(unit),
                             *to = start.To().FootballersInfo.Find(unit);
            const bool goesOn = from && to && !IsCut(start.From(), start.To());
            if (from && StateIsEvent(from->State)) deed = from->State;
            // His track is limited to a longest step, so what is too far shows as a rush over several frames.
            const float step = goesOn ? glm::distance(from->Coords, to->Coords) : 0;
            Note(_longestStep, step, 1.3f, "step", body);
            if (step > SPRINT_STEP)
                rush += 1 / FRAMES_PER_SECOND;
            else
                Note(_longestRush, std::exchange(rush, 0), .5f, "rush", body);
            trail.isThere &= goesOn && (always || from->Deed());
            if (!goesOn || !(always || from->Deed())) continue;

            const AnimationVamra* clip = from->Deed();
            const bool isBeaten = deed == engine::InstantUnitState::GK_JUMP;  // He is not to touch the ball.
            if (clip && std::exchange(counted, clip) != clip) ++_uses[clip->Name()];
            for (int sample = 0; sample < SAMPLES; ++sample) {
                const Playhead at{_frames, _frame, static_cast<float>(sample) / SAMPLES};
                body.Update(at, unit);
                if (sample == 0 && clip && !isBeaten &&
                    clip->EventTime() == static_cast<float>(_frame - at.From().StartFrameIndex))
                    MeasureContact(*clip, body, at.From());
                if (sample == 0) MeasureBodyStep(body, trail);
                MeasureSample(body, at, trail);
            }
        }
    }

    void MeasureContact(const AnimationVamra& clip, const FootballerMover& body, const Frame3d& frame) {
        const std::string& name = clip.Name();
        const float miss = glm::distance(body.Contact(), ConvertBallCoords(frame.BallCoords3d));
        const auto count = [&](Ratio& ratio, float limit) {
            ratio.Add(miss > limit);
            if (miss > limit) Tell("miss", miss, body);
        };
        if (name.starts_with("Head Kick"))
            count(_headers, .35f);
        else if (BeginsWithOneOf(name, {"Handling Ball", "Gk Catch", "Catch Ball", "Gk Jump", "Gk Parry Stand",
                                        "Gk Fail", "One On One Gk Takes", "Pick Ball Up"}) &&
                 frame.BallCoords3d != frame.BallCoords2d)
            Note(_worstContact, miss, .1f, "contact", body);
        else if (BeginsWithOneOf(name, {"Shot", "Pass", "Cross", "Mini Pass", "Penalty"}))
            count(_kicks, .3f);
        if (name.starts_with("Cross") && frame.BallCoords2d.z > .4f) Note(_worstContact, miss, .1f, "contact", body);
    }

    // As it is drawn: a clip and the reach for the ball move his hips off the track.
    void MeasureBodyStep(const FootballerMover& body, const Trail& trail) {
        const vec3 before = std::exchange(_hips, body.InScene(PELVIS).position * vec3(1, 0, 1));
        if (trail.isThere) Note(_longestStep, glm::distance(before, _hips), 1.3f, "body step", body);
    }

    void MeasureSample(const FootballerMover& body, const Playhead& at, Trail& trail) {
        const vec3 played = ConvertBallCoords(BallBetween(at.From(), at.To(), at.bias));
        Trail now{SolesOf(body), body.Place().position, body.BallBone().value_or(played), true,
                  body.BallBone().has_value()};
        if (trail.isThere) {
            MeasureFeet(body, trail, now);
            const float flown = glm::distance(at.From().BallCoords3d, at.To().BallCoords3d);
            const float arrived =
                _frame > 0 ? glm::distance(_frames[_frame - 1].BallCoords3d, at.From().BallCoords3d) : 0;
            if (now.hasBall != trail.hasBall)
                Note(_longestHandOver, glm::distance(now.ball, trail.ball) - std::max(flown, arrived) / SAMPLES, .5f,
                     "hand-over", body);
        }
        trail = now;
    }

    void MeasureFeet(const FootballerMover& body, const Trail& before, Trail& now) {
        constexpr float ON_THE_GRASS = .012f, IN_THE_GRASS = .022f, NEAR_THE_GRASS = .05f, UPRIGHT = .7f;
        const vec3 way = now.place - before.place;
        const float step = glm::length(way), speed = step / SAMPLE_SECONDS;
        float slide = 1e6f, skim = 1e6f;  // Of the sole that moves least over the grass,
        float busiest = 0;                // and most beneath the body.
        std::array<bool, 2> drags{};
        for (size_t i = 0; i < now.soles.size(); ++i) {
            const vec3 moved = (now.soles[i] - before.soles[i]) * vec3(1, 0, 1);
            const float height = std::max(now.soles[i].y, before.soles[i].y);
            if (height < ON_THE_GRASS) slide = std::min(slide, glm::length(moved));
            if (height < IN_THE_GRASS) skim = std::min(skim, glm::length(moved));
            drags[i / 2] |= height < NEAR_THE_GRASS && glm::length(moved - way) < step * .4f;
            busiest = std::max(busiest, glm::length(moved - way) / SAMPLE_SECONDS);
        }
        const bool isUpright = body.InScene(PELVIS).position.y > UPRIGHT;
        now.glide = speed > 1 && isUpright && drags[0] && drags[1] ? before.glide + SAMPLE_SECONDS : 0;
        now.tread = speed < .1f && body.GaitShare() > .5f && busiest > .5f ? before.tread + SAMPLE_SECONDS : 0;
        if (now.glide == 0) Note(_longestGlide, before.glide, .3f, "glide", body);
        if (now.tread == 0) Note(_longestTread, before.tread, .3f, "tread", body);

        if (skim > 1 || speed < MovingCalculator::V_WALKING || speed > MovingCalculator::V_RUNNING_MAX) return;
        const float ahead = (glm::conjugate(body.Place().rotation) * way).z / step;
        const char* direction = ahead > .7f ? "forwards" : ahead < -.7f ? "backwards" : "sideways";
        if (body.Clip()) direction = "in a clip";
        const std::string kind = Format("{0} from {1} m/s", direction, speed < 3.3f ? 1.6 : speed < 6 ? 3.3 : 6);
        if (slide < 1) _slides[kind].Add(slide, step);
        // A foot that cannot stay is lifted just clear, so steps that don't fit his pace show only here.
        if (!body.Clip()) _skims[direction].Add(skim, step);
    }

    // A motion with its dials is a family's own: "Shot", "Cross", "Tackling" and so on.
    double Borrowers() const {
        const MotionSet& motions = FootballerBody::Get().motions;
        const auto family = [](const FigureState& state) { return state.name.substr(0, state.name.find(' ')); };
        int borrowers = 0;
        for (const auto& [name, count] : _uses) {
            const FigureState& state = motions.Get(name);
            const FigureState& first = *std::ranges::find_if(motions.States(), [&state](const FigureState& other) {
                return other.motion == state.motion && other.dials == state.dials &&
                       other.blends.size() == state.blends.size();
            });
            if (count <= _matches || family(first) == family(state)) continue;
            ++borrowers;
            if (_tellsFaults) std::cerr << name << " borrows from " << first.name << '\n';
        }
        return borrowers;
    }

    void Note(float& worst, float value, float budget, const char* what, const FootballerMover& body) const {
        worst = std::max(worst, value);
        if (value > budget) Tell(what, value, body);
    }
    void Tell(const char* what, float value, const FootballerMover& body) const {
        if (_tellsFaults)
            std::cerr << Format("{0} {1:F2} seed {2} frame {3}: {4}\n", what, value, _seed, _frame,
                                body.Animator().Latest().state->name);
    }

    bool _tellsFaults;
    ViewerTimings _timings = ViewerTimings::Load();
    PostProcessor3d _processor{FootballerCatalogue(), MatchEngine()};
    std::deque<Frame3d> _frames;
    int _seed = 0, _frame = 0;
    Laughs _laughs{[this](const char* what, float value, int frame) {
        if (_tellsFaults) std::cerr << Format("{0} {1:F2} seed {2} frame {3}\n", what, value, _seed, frame);
    }};
    vec3 _hips{0};  // A frame ago.
    double _matches = 0;

    std::map<std::string, double> _uses;
    std::map<std::string, Ratio> _slides, _skims;
    Ratio _kicks, _headers, _overlaps;
    float _worstContact = 0, _longestTread = 0, _longestGlide = 0, _longestStep = 0, _longestRush = 0,
          _longestHandOver = 0;
};

int MeasureMotion(const Arguments& arguments) {
    const auto seed = static_cast<int>(arguments.Number("--seed", 1));
    SetRandomSource([dice = std::mt19937_64(seed)]() mutable { return static_cast<double>(dice() >> 11) * 0x1p-53; });
    MotionMeter meter(arguments.Has("--faults"));
    for (int match = 0; match < arguments.Number("--matches", 5); ++match) meter.AddMatch(seed + match);
    if (arguments.Has("--faults")) meter.TellDetails();

    const std::vector<MotionFigure> figures = meter.Figures();
    const auto holds = [](const MotionFigure& figure) { return figure.value <= figure.budget; };
    if (arguments.Has("--json")) {
        std::cout << ToJson(figures, 2) << '\n';
        return 0;
    }
    for (const MotionFigure& figure : figures)
        std::cout << Format("{0} {1:F3} (at most {2}){3}\n", figure.name, figure.value, figure.budget,
                            holds(figure) ? "" : " TOO HIGH");
    return std::ranges::all_of(figures, holds) ? 0 : 1;
}

const Command motionCommand("motion", "[--seed S] [--matches N] [--json] [--faults]", MeasureMotion);

}  // namespace
}  // namespace client::playtest
