// playtest match: any moment of a league match as the player sees it. And the steps that take a walk into one.
#include "app/assets/SceneLoader.h"
#include "match/MatchSurroundings.h"
#include "match/OpponentTeam.h"
#include "match/replays/MatchForReplay.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/squad/PlayerTeam.h"
#include "platform/render/Renderer.h"
#include "platform/space/Camera.h"
#include "playtest/Command.h"
#include "playtest/DebugMatch.h"
#include "playtest/Walk.h"
#include "rig/AutoMatch.h"
#include "ui/windows/WindowsManager.h"
#include "viewer/frames/AnimationVamra.h"
#include "viewer/playback/CameraManager.h"
#include "viewer/playback/FootballerPuppet.h"
#include "viewer/playback/MasterPuppeteer.h"
#include "viewer/playback/ViewerController.h"
#include "viewer/stadium/FootballerPuppet3d.h"

#include <epoxy/gl.h>

#include <fstream>
#include <iostream>
#include <ranges>

namespace client::playtest {
namespace {

// For stretches in which the match is paused and few frames will do.
constexpr double LONG_FRAME = .25;

Match& RunningMatch() { return Game::Match(); }

ViewerController& RunningViewer() {
    if (!ViewerController::Current()) throw std::runtime_error("no match is shown");
    return *ViewerController::Current();
}

void AwaitPhase(Stage& stage, MatchPhase phase) {
    // Up to 20 seconds of game time. A match that is stuck is explained by the first problem found
    // or, if there is none, by the last line of the log.
    if (!stage.RunUntil([phase] { return RunningMatch().Phase() == phase; }, 20))
        throw std::runtime_error("the match is stuck: " + RunningMatch().ToString() + "; " +
                                 (stage.Problems().empty() ? stage.game.log.back() : stage.Problems().front()));
}

void AwaitView(Stage& stage) {
    // Throws at once while there is no viewer at all, so the phase is awaited before the view.
    if (!stage.RunUntil([] { return RunningViewer().Puppeteer().IsReady(); }, 5))
        throw std::runtime_error("the view does not come");
}

// With the lineup as it stands, and past the lineup builder.
void KickOff(Stage& stage, bool shootOut = false, int seed = 0, const std::function<void()>& instead = {}) {
    OrderBotMatch(stage.game);
    AwaitPhase(stage, MatchPhase::LineUp);
    AutoMatch().Step();
    if (shootOut) {
        const auto replay = std::make_shared<MatchForReplay>();
        replay->MatchType = MatchType::PvEWorldTour;
        Match& match = RunningMatch();
        using enum engine::TimeNumber;
        // Each time gets a seed of its own: from 5 on they are 5, 6, 7 and 8.
        for (const auto time : {FIRST_TIME, SECOND_TIME, EXTRA_TIME, PENALTY_SHOOTOUT})
            replay->AddTime(time, match.PlayerTeam(), *match.OpponentTeam(), seed++, {});
        // The replay must be complete by now, as it is made from the teams of the match that is
        // cleared here.
        match.ClearAll();
        match.LoadReplay(replay);
    }
    // Comes after the lineup and before the viewer is loaded, so a match put in place here is the
    // one the scene opens on.
    if (instead) instead();
    Game::SceneLoader().LoadScene(surroundings::VIEWER_SCENE, false);
    AwaitPhase(stage, MatchPhase::Playing);
    AwaitView(stage);
}

// False: the match has no further time.
bool GoToNextTime(Stage& stage) {
    // Nothing has been touched yet, so the time on show can still be used after a false.
    if (RunningMatch().IsReplayMatch() || RunningMatch().IsItLastTime()) return false;
    RunningViewer().Skip();
    // The next time is started from the break, once its windows are closed.
    AwaitPhase(stage, MatchPhase::Break);
    Game::WindowsManager().CloseWindows(false);
    RunningMatch().StartPvPTime();
    AwaitPhase(stage, MatchPhase::Playing);
    return true;
}

// Each clip where it has its event, and each goal.
void ListMoments(int from) {
    // The frames of a time end where GetFrame gives null.
    for (int number = from; const Frame3d* frame = RunningViewer().GetFrame(number); ++number) {
        if (frame->IsFadeOut) std::cout << number << " cut\n";
        for (const engine::GameEventPtr& event : frame->FrameSource->GameEvents) {
            if (event->EventType == engine::GameEventType::GOAL) std::cout << number << " goal\n";
            if (const auto* perk = dynamic_cast<const engine::PerkEvent*>(event.get()))
                std::cout << number << " perk " << ToText(perk->Perk.First) << " (" << perk->Footballer->Number()
                          << ")\n";
        }
        // A clip spans many frames but is listed in one: with a StartFrameIndex of 100 and an
        // EventTime of 12.7 that is frame 112.
        for (const auto& [footballer, unit] : frame->FootballersInfo)
            if (unit.Deed() && frame->StartFrameIndex + static_cast<int>(unit.Animation->EventTime()) == number)
                std::cout << number << ' ' << unit.Animation->Name() << " (" << footballer->Number() << ")\n";
    }
}

// Both ends belong to the range, and they may lie between two frames. The step matters to
// TakePictures alone: ListTracks goes by whole frames, TimeFrames by the clock.
struct FrameRange {
    double first = 0, last = 0, step = 1;
};
FrameRange ReadRange(std::string_view text) {
    FrameRange range;
    // Copied because sscanf needs a terminated string, which a view doesn't promise.
    const int given = std::sscanf(std::string(text).c_str(), "%lf-%lf:%lf", &range.first, &range.last, &range.step);
    // "120" alone means that one frame; last would otherwise stay 0 and the range would be empty.
    if (given == 1) range.last = range.first;
    // A step of zero or less would never reach the end, and .01 is the finest that the two
    // decimals in a picture's name can tell apart.
    if (given < 1 || range.step < .01) throw std::invalid_argument("frames such as 120-140:0.5 expected");
    return range;
}

void AwaitFrame(Stage& stage, double frame) {
    // Frames count from 0 and run on through the times of the match. With 900 of them the last is
    // 899, so frame 900 calls for the next time.
    while (frame >= RunningViewer().CurrentCountFrames())
        if (!GoToNextTime(stage)) throw std::runtime_error("the match is over before that frame");
}

// The ball, and whoever is near it.
void ListTracks(Stage& stage, const FrameRange& range) {
    // Waits for the end of the range, because the loop uses each frame without asking whether it
    // exists.
    AwaitFrame(stage, range.last);
    for (auto number = static_cast<int>(range.first); number <= range.last; ++number) {
        const Frame3d& frame = *RunningViewer().GetFrame(number);
        const vec3 ball = frame.BallCoords3d;
        std::cout << Format("{0} ball {1:F2} {2:F2} {3:F2}", number, ball.x, ball.y, ball.z);
        for (const auto& [footballer, unit] : frame.FootballersInfo)
            if (glm::distance(unit.Coords, vec2(ball)) < 3)
                std::cout << Format(" | {0} at {1:F2} {2:F2} state {3} faces {4:F0} {5}", footballer->Number(),
                                    unit.Coords.x, unit.Coords.y, static_cast<int>(unit.State), unit.ViewAngle,
                                    unit.Animation ? unit.Animation->Name() : "");
        std::cout << '\n';
    }
}

// The first who plays a clip whose name begins so; without a name, or such a man, the ball.
const RectTransform& Followed(const FrameRange& range, const std::string& clip) {
    const ViewerController& viewer = RunningViewer();
    // The check for a missing frame is needed, since TakePictures has waited for the first frame
    // of the range and not for its last.
    for (int number = static_cast<int>(range.first); !clip.empty() && number <= range.last && viewer.GetFrame(number);
         ++number)
        for (const auto& [footballer, unit] : viewer.GetFrame(number)->FootballersInfo)
            if (unit.Animation && unit.Animation->Name().starts_with(clip))
                return (*viewer.Puppeteer().Puppets().Find(footballer))->Transform();
    // The transform is live, so its position has to be read anew for each picture.
    return *viewer.Puppeteer().Ball();
}

// Through a long lens, of that place.
void SaveZoomed(Stage& stage, const std::string& name, Camera& camera, vec3 place) {
    constexpr float METRES_HIGH = 5.5f;
    // Aims 1.1 above the ground, whatever the height of the place, so a high ball doesn't pull the
    // view upwards.
    const vec3 way = vec3(place.x, 1.1f, place.z) - camera.Transform().Position();
    const quat rotation = camera.Transform().Rotation();
    // For so narrow a view the angle is nearly height divided by distance: at 55 metres 5.5 / 55 =
    // .1 radians, or about 5.7 degrees.
    const float fieldOfView = std::exchange(camera.lens.fieldOfView, glm::degrees(METRES_HIGH / glm::length(way)));
    camera.Transform().SetRotation(glm::quatLookAtLH(glm::normalize(way), vec3(0, 1, 0)));
    // No time passes, so the figures stay at the moment that was played up to.
    stage.game.Frame(0);
    stage.SavePicture(name);
    // Lens and rotation are put back, so that the zoom leaves no trace in the frames played on
    // from here.
    camera.lens.fieldOfView = fieldOfView;
    camera.Transform().SetRotation(rotation);
}

// It plays up to each picture, so that camera and figures are as they would be.
void TakePictures(Stage& stage, const FrameRange& range, const Arguments& arguments) {
    constexpr double RUN_UP = 15, PANEL_SECONDS = 7;
    AwaitFrame(stage, range.first);
    ViewerController& viewer = RunningViewer();
    viewer.SetPause(true);
    // That is 28 frames; the pause holds the match back meanwhile.
    stage.Run(PANEL_SECONDS, LONG_FRAME);
    double now = 0;
    // From here on the match has to run again, because the loop reaches its pictures by letting
    // time pass.
    viewer.RewindOn(0, true);
    // The small allowance keeps the last picture when added steps of, say, .1 end up a hair above
    // it.
    for (double frame = range.first; frame <= range.last + 1e-6; frame += range.step) {
        // Far gaps are jumped, and the last 15 frames or a little more are played. For 120-140:0.5
        // it jumps to 105 and plays up to 120, then half a frame for each picture. Frame 10 is
        // simply played from the start.
        if (frame - now > RUN_UP) viewer.RewindOn(static_cast<int>(now = std::floor(frame - RUN_UP)), true);
        const double seconds = (frame - std::exchange(now, frame)) / FRAMES_PER_SECOND;
        // Splits the time into equal frames of at most 1/30 second that end exactly on the
        // picture: .05 seconds become two of .025. The subtraction keeps rounding from adding one
        // more. At frame 0 there is nothing to play.
        if (seconds > 0) stage.Run(seconds, seconds / std::ceil(seconds / Stage::FRAME - 1e-6));
        // Frame 120.5 becomes 0120.50, so the files sort in the order of play. The allowance turns
        // 120.9999999 into 121, in step with the rounded decimals.
        const std::string name =
            Format("{0:D4}.{1:D2}", static_cast<int>(frame + 1e-6), std::lround(frame * 100) % 100);
        if (arguments.Has("--zoom"))
            SaveZoomed(stage, name, *viewer.Puppeteer().GetCamera().Get<Camera>(),
                       Followed(range, arguments.Text("--zoom")).Position());
        else
            stage.SavePicture(name);
    }
}

// Plays and draws it at 60 pictures a second. On a busy machine only the processor's time says anything.
void TimeFrames(Stage& stage, const FrameRange& range) {
    // Waits for the last frame now, so that no change of time falls into the measurement.
    AwaitFrame(stage, range.last);
    RunningViewer().RewindOn(static_cast<int>(range.first), true);
    const auto milliseconds = [](clockid_t clock) {
        timespec time{};
        clock_gettime(clock, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    };
    // Time elapsed, this thread's work, and the work of all threads together; the last less the
    // second is what the other threads did.
    const auto now = [&] {
        return glm::dvec3(milliseconds(CLOCK_MONOTONIC), milliseconds(CLOCK_THREAD_CPUTIME_ID),
                          milliseconds(CLOCK_PROCESS_CPUTIME_ID));
    };
    std::array<std::vector<double>, 3> times;
    // Each round is 1/60 second of play, whatever the machine needs for it.
    for (double frame = range.first; frame <= range.last; frame += FRAMES_PER_SECOND / 60) {
        const glm::dvec3 before = now();
        // Goes past the Stage's own Frame, so afterFrame and the check for quitting are not
        // measured.
        stage.game.Frame(1. / 60);
        // OpenGL may put drawing off; glFinish waits until it is done, so that it counts in this
        // round.
        if (Renderer::Of(Game::World())->DrawFrame()) glFinish();
        const glm::dvec3 took = now() - before;
        for (int i = 0; i < 3; ++i) times[i].push_back(took[i]);
    }
    for (int i = 0; const char* name : {"wall", "main thread", "all threads"}) {
        std::vector<double>& sorted = times[i++];
        std::ranges::sort(sorted);
        std::cout << Format("{0}: least {1:F1}, median {2:F1}, most {3:F1} ms; ", name, sorted[0],
                            sorted[sorted.size() / 2], sorted.back());
    }
    std::ifstream status("/proc/self/status");
    // On Linux this is the resident memory that no file stands behind.
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("RssAnon")) std::cout << line << '\n';
}

int WatchMatch(const Arguments& arguments) {
    Stage::Setting setting = Stage::Setting::From(arguments);
    setting.club = Stage::Club::GROWN;
    // The Stage gets a copy; the seed and the folder are still read from setting below.
    Stage stage(setting);
    // Set before the kick-off, so that the viewer opens in this view. Anything but 3d means 2d.
    Game::Settings().SetMatchView3D(arguments.Text("--view", "3d") == "3d");
    // KickOff calls this before it returns, so capturing by reference is fine. With both options
    // given, the replay comes last.
    KickOff(stage, arguments.Has("--shoot-out"), setting.seed, [&] {
        if (arguments.Has("--debug"))
            StartDebugMatch(arguments.Text("--debug"), setting.seed,
                            arguments.Text("--perks", "SPRINTER,INTERCEPTOR_MASTER"));
        if (arguments.Has("--replay")) StartDebugMatchFromReplay(arguments.Text("--replay"));
    });
    if (arguments.Has("--frames")) {
        const std::string ranges = arguments.Text("--frames");
        // Without a folder it lists tracks, even with --time: timing needs the display that the
        // Stage makes for pictures.
        for (const auto& range : Split(ranges, ','))
            if (setting.pictures.empty())
                ListTracks(stage, ReadRange(range));
            else if (arguments.Has("--time"))
                TimeFrames(stage, ReadRange(range));
            else
                TakePictures(stage, ReadRange(range), arguments);
    } else {
        // The first round lists from frame 0. Later ones go to the next time first and start at
        // the count of frames before it: if the first time had 900, the second is listed from 900.
        for (int listed = 0; listed == 0 || GoToNextTime(stage);)
            ListMoments(std::exchange(listed, RunningViewer().CurrentCountFrames()));
    }
    for (const std::string& problem : stage.Problems()) std::cerr << problem << '\n';
    // The exit code tells a script whether anything was complained about.
    return stage.Problems().empty() ? 0 : 1;
}

const Command matchCommand("match",
                           "[--seed S] [--view 2d|3d] [--frames A-B[:STEP],... --pictures FOLDER] [--shoot-out] "
                           "[--debug halves|extra-time|shoot-out [--perks A,B] | --replay FILE] "
                           "[--zoom [CLIP] | --time] [--size WxH] [--language L]   without frames it lists the "
                           "moments, without pictures the tracks",
                           WatchMatch);

const Verb kickOffVerb("kick-off", [](Stage& stage, const Line& line) {
    // Without a word the view stays as the settings have it.
    if (line.Count() > 0) Game::Settings().SetMatchView3D(line.Word(1) == "3d");
    KickOff(stage);
});

void SwitchView(Stage& stage, bool to3d) {
    Game::Settings().SetMatchView3D(to3d);
    RunningViewer().ToggleMatchView();
    AwaitView(stage);
    // One more frame after the view is ready, before anybody measures it.
    stage.Run(Stage::FRAME);
}

const Verb viewVerb("view", [](Stage& stage, const Line& line) {
    // After a break the view is switched once play is on again.
    AwaitPhase(stage, MatchPhase::Playing);
    SwitchView(stage, line.Word(1) == "3d");
});

// The ball, and everybody's hips and head. Arms and legs are left out: a stride may be in any phase.
using Poses = std::vector<std::pair<std::string, vec3>>;
Poses ShownPoses() {
    const MasterPuppeteer& view = RunningViewer().Puppeteer();
    Poses poses{{"the ball", view.Ball()->Position()}};
    for (const auto& [footballer, puppet] : view.Puppets()) {
        // Puppets that are not active are left out, so the number of poses tells how many men are
        // shown.
        if (!puppet->GetObject().IsActive()) continue;
        // The cast throws in the 2d view, so poses can be taken in 3d alone.
        const FootballerMover& body = dynamic_cast<const FootballerPuppet3d&>(*puppet).Mover();
        for (const size_t bone : {PELVIS, HEAD})
            poses.emplace_back(Format("{0} in '{1}'", footballer->Number(), body.Animator().Latest().state->name),
                               body.InScene(bone).position);
    }
    return poses;
}

void ExpectPoses(const Poses& played, float leeway, const char* after) {
    const Poses shown = ShownPoses();
    // The lists are compared place by place, which makes sense only for equally many.
    if (shown.size() != played.size()) throw std::runtime_error(Format("other men are there after {0}", after));
    // Written as a negation so that a distance that is not a number fails too. With a leeway of 0
    // the poses must be identical.
    for (size_t i = 0; i < shown.size(); ++i)
        if (const float off = glm::distance(shown[i].second, played[i].second); !(off <= leeway))
            throw std::runtime_error(Format("frame {0}, after {1}: {2} is {3:F2} m from {4}",
                                            RunningViewer().CurrentFrame(), after, shown[i].first, off,
                                            played[i].first));
}

// Plays forward and notes the poses at some moments, then goes back through them and expects the
// same poses after a pause, a rewind and a change of the view. The walk's number says how many
// moments: with 3 they are the frames 58, 71 and 84.
const Verb samePosesVerb("same-poses", [](Stage& stage, const Line& line) {
    constexpr int FRAMES_APART = 13, FRAMES_BACK = 45;
    constexpr float LEEWAY = .3f;
    ViewerController& viewer = RunningViewer();
    std::map<int, Poses> played;
    // Starting at 45 leaves room for the seek 45 frames back: the earliest moment is 58, and 58 -
    // 45 = 13 still exists.
    viewer.RewindOn(FRAMES_BACK, true);
    for (int moment = 1; moment <= line.Number(1); ++moment) {
        stage.Run(FRAMES_APART / FRAMES_PER_SECOND, 1. / 40);
        viewer.SetPause(true);
        // The reference stays good, as a map doesn't move its entries when others are added.
        const Poses& poses = played[FRAMES_BACK + moment * FRAMES_APART] = ShownPoses();
        // A long frame in the pause must not move anybody at all.
        stage.Run(LONG_FRAME, LONG_FRAME);
        ExpectPoses(poses, 0, "a pause");
        viewer.SetPause(false);
    }
    viewer.SetPause(true);
    const auto seek = [&](int frame) {
        viewer.RewindOn(frame, false);
        stage.Run(Stage::FRAME);
    };
    // Backwards, so that each moment is reached by a rewind, from 84 to 71 to 58.
    for (const auto& [frame, poses] : played | std::views::reverse) {
        seek(frame);
        ExpectPoses(poses, LEEWAY, "a rewind");
        // Leaves the moment and comes back to it in the 2d view, so that the 3d view has to build
        // the poses from the frame and can't just keep its old ones.
        seek(frame - FRAMES_BACK);
        SwitchView(stage, false);
        seek(frame);
        SwitchView(stage, true);
        ExpectPoses(poses, LEEWAY, "a change of the view");
    }
    viewer.SetPause(false);
});

// Follows the play for the given seconds, or until the viewer pauses, and fails if the ball is too
// often out of the picture.
const Verb watchVerb("watch", [](Stage& stage, const Line& line) {
    int running = 0, seen = 0;
    const auto look = [&] {
        const ViewerController& viewer = RunningViewer();
        // Frames in which play is stopped don't count, wherever the ball is.
        if (!viewer.GetFrame(viewer.CurrentFrame())->FrameSource->isMatchRunning) return viewer.Pause();
        const MasterPuppeteer& view = viewer.Puppeteer();
        const vec3 ball = view.GetCamera().Get<Camera>()->WorldToScreenPoint(view.Ball()->Position());
        ++running;
        // Behind the camera z is not positive, though x and y might still fall within the screen.
        seen += ball.z > 0 && Rect{vec2(0), stage.Size()}.Contains(ball);
        return viewer.Pause();
    };
    stage.RunUntil(look, line.Number(1));
    // Of 100 pictures 99 must show the ball, as 98 are not enough. If no play was running at all,
    // 0 <= 0 fails the step as well.
    if (seen <= running * .98)
        throw std::runtime_error(Format("the ball is in {0} of {1} pictures of running play", seen, running));
});

const Verb seekVerb("seek", [](Stage& stage, const Line& line) {
    ViewerController& viewer = RunningViewer();
    int frame = 0;
    if (line.Word(1) == "goal") {
        const auto isGoal = [](const GameFrameEvent& event) { return event.Type == GameFrameEventType::GOAL; };
        for (frame = viewer.CurrentFrame(); viewer.GetFrame(frame); ++frame)
            if (std::ranges::any_of(viewer.GetFrame(frame)->Events, isGoal)) break;
        // Steps back to the frame before the goal, so that the goal is still to come: for one in
        // frame 500 it seeks 499.
        if (!viewer.GetFrame(frame--)) throw std::runtime_error("no goal follows in this time");
    } else {
        frame = static_cast<int>(line.Number(1));
    }
    // A negative number counts from the end of the frames so far: with 900 of them, -30 leads to
    // 870.
    viewer.RewindOn(frame < 0 ? viewer.CurrentCountFrames() + frame : frame, false);
    stage.Run(Stage::FRAME);
});

}  // namespace
}  // namespace client::playtest
